import { defineConfig } from 'oxfmt'

/** Their rows are laid out to be read as tables. A single table elsewhere has "oxfmt-ignore" above it. */
const tables = ['backend/sample/houses', 'backend/sample/menus', 'src/common/appConstants.ts']

export default defineConfig({
  printWidth: 120,
  semi: false,
  singleQuote: true,
  ignorePatterns: ['dist', 'data', 'package-lock.json', '**/*.md', ...tables],
})
