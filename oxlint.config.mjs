import { defineConfig } from 'oxlint'

/** Imports run one way only: a folder may use what stands in its own row or before it, never what comes after. */
const layers = [
  ['common', 'i18n'],
  ['database/schema', 'billing', 'slips'],
  ['platform', 'store', 'net', 'analytics'],
  ['ui'],
  ['database'],
  ['access', 'print'],
  ['shared'],
  ['orders', 'cash', 'settings', 'webhost'],
  ['dashboard', 'ordering', 'payments'],
  ['home'],
  ['app'],
]
/** The areas of one row don't import each other: they meet in the store, or in shared/. */
const areaRows = layers.slice(7, 9)

/** The record schemas lie inside database/ but stand near the ground, so everyone above may import them. */
const asPattern = (folder) => (folder === 'database' ? 'database(/([^s]|s[^c]|sc[^h]).*)?$' : `${folder}(/|$)`)

const nativeInput = {
  name: 'react-native',
  importNames: ['TextInput'],
  allowTypeImports: true,
  message: 'What staff type into is a TypedInput, which keeps the browser and stray keys out.',
}

function importRule(folder, rank) {
  const later = layers.slice(rank + 1).flat()
  const siblings = areaRows.find((row) => row.includes(folder))?.filter((area) => area !== folder) ?? []
  const regex = `^(\\.\\./)+(${[...later, ...siblings].map(asPattern).join('|')})`
  const patterns = [{ regex, message: 'Imports run one way: see the layers in oxlint.config.mjs.' }]
  return ['error', { patterns, paths: folder === 'platform' ? [] : [nativeInput] }]
}

const directions = layers.slice(0, -1).flatMap((folders, rank) =>
  folders.map((folder) => ({
    files: [`src/${folder}/**`],
    rules: { 'no-restricted-imports': importRule(folder, rank) },
  })),
)
/** A later override wins, so the schemas' own rule comes after that of the folder around them. */
const isSchema = ({ files }) => files[0].includes('schema')

/** The engine knows neither store nor restaurant: of the schemas it takes only the means to declare and merge. */
const groundOfEngine = ['common/{clock,log}', 'platform/*', 'schema/{kinds,records,changes,objectId}']
const engine = Object.entries({ '*': '../', 'sync/*': '../../' }).map(([files, wayOut]) => {
  const group = [`${wayOut}**`, ...groundOfEngine.map((path) => `!**/${path}`)]
  const message = 'The engine knows neither store nor restaurant.'
  const rules = { 'no-restricted-imports': ['error', { patterns: [{ group, message }] }] }
  return { files: [`src/database/engine/${files}`], rules }
})

export default defineConfig({
  plugins: ['typescript', 'react', 'import', 'unicorn', 'oxc'],
  categories: { correctness: 'error' },
  rules: {
    'import/no-cycle': 'error',
    'no-var': 'error',
    'prefer-const': 'error',
    'react/rules-of-hooks': 'error',
    eqeqeq: ['error', 'smart'],
    'typescript/no-explicit-any': 'error',
  },
  overrides: [...directions.filter((rule) => !isSchema(rule)), ...directions.filter(isSchema), ...engine],
  ignorePatterns: ['dist', 'data', 'data-dev', 'node_modules'],
})
