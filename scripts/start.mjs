import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import { buildApp } from './build.mjs'
import { installMissing } from './install.mjs'

const root = fileURLToPath(new URL('..', import.meta.url))
const port = Number(process.env.PORT ?? 8300)

installMissing()
const appDir = buildApp()
const parts = ['backend/main.ts', 'host/main.ts'].filter((file) => existsSync(join(root, file))).map(run)
await Promise.all(parts.map((part) => part.ready))
console.log(`\n  CorvanaPartner runs at http://localhost:${port}\n`)

function run(file) {
  const child = spawn(process.execPath, ['--import', 'tsx', file], {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
    env: {
      ...process.env,
      PORT: String(port),
      BACKEND_PORT: String(port + 1),
      DATA_DIR: resolve(process.env.DATA_DIR ?? join(root, 'data')),
      APP_DIR: appDir,
    },
  })
  child.on('exit', (code) => stop(code ?? 1))
  return { child, ready: new Promise((ready) => child.once('message', ready)) }
}

function stop(code) {
  process.exitCode ||= code
  for (const { child } of parts) child.kill('SIGTERM')
}
process.on('SIGINT', () => stop(0))
process.on('SIGTERM', () => stop(0))
