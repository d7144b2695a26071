import { readdirSync } from 'node:fs'
import { register } from 'node:module'
import { fileURLToPath, pathToFileURL } from 'node:url'

/** A benchmark prints its figures line by line. */
interface Benchmark {
  name: string
  default(report: (line: string) => void): Promise<void>
}

/** As in the app's build. */
const resolve = `(name, context, next) => next(name === 'react-native' ? 'react-native-web' : name, context)`
register(`data:text/javascript,export const resolve = ${encodeURIComponent(resolve)}`)

/** `npm run bench` runs all of them, `npm run bench -- startup sync` those whose file names begin so. */
const chosen = process.argv.slice(2)
const folder = fileURLToPath(new URL('.', import.meta.url))
const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.bench.ts'))
  .filter((file) => chosen.length === 0 || chosen.some((name) => file.startsWith(name)))
  .sort()

// One after another: side by side they would slow each other down.
for (const file of files) {
  const benchmark: Benchmark = await import(pathToFileURL(folder + file).href)
  console.log(`\n${benchmark.name}`)
  await benchmark.default((line) => console.log(`  ${line}`))
}
process.exit()
