import { defineConfig } from 'oxfmt'

/** Their rows are laid out to be read as tables. A single table elsewhere has "oxfmt-ignore" above it. */
const tables = ['backend/sample/houses', 'backend/sample/menus', 'src/common/appConstants.ts']

export default defineConfig({
  printWidth: 120,
  semi: false,
  singleQuote: true,
  // An empty line keeps an import in its place, for a test whose fixture must load before the app.
  sortImports: { groups: ['builtin', 'external', 'unknown'], newlinesBetween: false, partitionByNewline: true },
  ignorePatterns: ['dist', 'data', 'data-dev', 'package-lock.json', '**/*.md', ...tables],
})
