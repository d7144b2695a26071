/*
 * Installs what is missing, builds the app and the programs, then runs the launcher out of that
 * build and forks each program it asks for. Packages come first, since the build runs Vite from
 * them.
 */
import { fork } from 'node:child_process'
import { join, resolve } from 'node:path'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { goOnAsOwnerOf } from './asOwner.mjs'
import { build } from './build.mjs'
import { installMissing } from './install.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const dataDir = resolve(root, process.env.DATA_DIR ?? 'data')

try {
  goOnAsOwnerOf(root)
  installMissing()
  const appDir = build('app')
  const programsDir = build('programs')
  // `import()` would take the drive letter of a Windows path for a URL scheme, hence the file URL.
  const { launch } = await import(pathToFileURL(join(programsDir, 'launcher.js')))
  goOnAsOwnerOf(dataDir)
  await launch({
    run: (program, { env, ...options }) =>
      fork(join(programsDir, `${program}.js`), {
        ...options,
        env: { ...env, APP_DIR: appDir },
        execArgv: ['--enable-source-maps'],
      }),
    port: Number(process.env.PORT ?? 8300),
    dataDir,
    afresh: process.argv.includes('--afresh'),
  })
} catch (failure) {
  console.error(`\n${failure.message}`)
  process.exit(1)
}
