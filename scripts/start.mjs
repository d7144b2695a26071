import { resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { buildApp } from './build.mjs'
import { installMissing } from './install.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))

try {
  installMissing()
  const appDir = buildApp()
  // From here on the packages are there, and with them TypeScript.
  const { register } = await import('tsx/esm/api')
  register()
  const { launch } = await import('../host/launcher.ts')
  await launch({
    appDir,
    port: Number(process.env.PORT ?? 8300),
    dataDir: resolve(root, process.env.DATA_DIR ?? 'data'),
    afresh: process.argv.includes('--afresh'),
  })
} catch (failure) {
  console.error(`\n${failure.message}`)
  process.exit(1)
}
