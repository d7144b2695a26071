/*
 * Installs what is missing, then starts the launcher and its programs straight from their
 * TypeScript sources. The order is fixed: tsx comes out of the installed packages, and
 * `launcher.ts` can be imported only once tsx is registered. That is why both are dynamic imports.
 */
import { fork } from 'node:child_process'
import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { installMissing } from './install.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const { PORT = '8500', PRINTER_PORT = '9501', DATA_DIR = 'data-dev' } = process.env
const programs = { host: 'host/development.ts', backend: 'backend/main.ts' }

try {
  installMissing()
  const { register } = await import('tsx/esm/api')
  register()
  const { launch } = await import('../host/launcher.ts')
  await launch({
    run: (program, { env, ...options }) =>
      fork(join(root, programs[program]), {
        ...options,
        env: { ...env, PRINTER_PORT },
        execArgv: ['--import', import.meta.resolve('./runSources.mjs')],
      }),
    port: Number(PORT),
    dataDir: resolve(root, DATA_DIR),
    afresh: process.argv.includes('--afresh'),
  })
} catch (failure) {
  console.error(`\n${failure.message}`)
  process.exit(1)
}
