import { existsSync } from 'node:fs'
import { createRequire } from 'node:module'
import { relative } from 'node:path'
import { fileURLToPath } from 'node:url'
import { compileFunction } from 'node:vm'
import { build, type Plugin } from 'vite'
import type * as app from './app'

const root = fileURLToPath(new URL('../..', import.meta.url))
const standIns = fileURLToPath(new URL('instead/', import.meta.url))

/** Files of src/ that need a browser give way to those of the same name in `instead/`. */
const withoutBrowser: Plugin = {
  name: 'without-browser',
  enforce: 'pre',
  async resolveId(name, importer, options) {
    if (!importer || !name.startsWith('.') || importer.startsWith(standIns)) return null
    const found = await this.resolve(name, importer, options)
    const path = found && relative(`${root}src`, found.id).replace(/\.tsx?$/, '.ts')
    return path && existsSync(standIns + path) ? standIns + path : found
  },
}

/** What a page finds around it in place of a browser's globals. */
export type Surroundings = Record<string, unknown>

/**
 * The app as one script. Each call of the function is a page of its own, with its own store, clock and timers: as many
 * devices as one likes run side by side, and a device that starts again remembers nothing but its disk.
 */
export async function buildApp(): Promise<(surroundings: Surroundings) => typeof app> {
  const result = await build({
    root,
    configFile: false,
    logLevel: 'error',
    plugins: [withoutBrowser],
    resolve: { alias: { 'react-native': 'react-native-web' } },
    ssr: { noExternal: ['dayjs', 'axios', 'axios-retry'] },
    build: {
      ssr: fileURLToPath(new URL('app.ts', import.meta.url)),
      write: false,
      minify: false,
      rolldownOptions: { output: { format: 'cjs', codeSplitting: false } },
    },
  })
  const [{ code }] = (result as { output: { code: string }[] }).output
  const require = createRequire(import.meta.url)
  let run: Function | null = null
  return (surroundings) => {
    run ??= compileFunction(code, ['require', 'exports', ...Object.keys(surroundings)], { filename: 'year/app.js' })
    const exports = {}
    run(require, exports, ...Object.values(surroundings))
    return exports as typeof app
  }
}
