import { fork, type ChildProcess } from 'node:child_process'
import { existsSync, readdirSync, rmSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { hasDesktop, openCounterWindow } from './browser'
import type { Ready } from './service'
import { readSettings } from './settings'

const root = fileURLToPath(new URL('..', import.meta.url))
const secondsToClose = 15
const crashesPerMinute = 5

export interface Launch {
  /** Folder of the built app. */
  appDir: string
  port: number
  dataDir: string
  /** Forget everything but the settings. */
  afresh: boolean
}

/** Runs host and back end as processes of their own until Ctrl-C, and brings back whichever breaks down. */
export async function launch({ appDir, port, dataDir, afresh }: Launch): Promise<void> {
  const backendPort = port + 1
  const settings = readSettings({ dataDir, backendPort })
  const hasOwnBackend = Object.values(settings).some((value) => value.includes(`127.0.0.1:${backendPort}`))
  const programs = ['host/main.ts', ...(hasOwnBackend ? ['backend/main.ts'] : [])].filter((file) => existsSync(join(root, file)))
  for (const taken of [port, backendPort].slice(0, programs.length)) await expectFree(taken, port)
  if (afresh) forget(dataDir)

  const env = { ...process.env, PORT: `${port}`, BACKEND_PORT: `${backendPort}`, DATA_DIR: dataDir, APP_DIR: appDir }
  const close = async (code: number) => {
    await Promise.all(parts.map((part) => part.close()))
    process.exit(code)
  }
  const parts = programs.map((program) =>
    keepRunning(program, env, () => {
      console.error(`${program} does not run, so everything ends here. The reason stands above.`)
      void close(1)
    }),
  )
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => void close(0))

  const ready = await Promise.all(parts.map((part) => part.ready))
  console.log(`\n${ready.map(({ greeting }) => greeting).join('\n')}\n\nCtrl-C ends it.`)
  const address = ready.find((part) => part.address)?.address
  if (address && process.env.BROWSER !== 'none' && hasDesktop()) openCounterWindow(address, join(dataDir, 'browser'))
}

/** The app's data hang on the address, so another port is never taken in its place. */
async function expectFree(taken: number, port: number): Promise<void> {
  const isTaken = await new Promise<boolean>((resolve) => {
    const socket = connect(taken, '127.0.0.1')
    socket.on('connect', () => resolve(true)).on('error', () => resolve(false))
    socket.on('connect', () => socket.destroy())
  })
  if (!isTaken) return
  throw new Error(
    `Port ${taken} is taken by another program. If CorvanaPartner runs already, it is at http://localhost:${port}; ` +
      'else end that program, or choose another port: PORT=8400 npm start',
  )
}

function forget(dataDir: string): void {
  if (!existsSync(dataDir)) return
  for (const name of readdirSync(dataDir)) {
    if (name !== 'settings.json') rmSync(join(dataDir, name), { recursive: true })
  }
}

/** One program with its restarts. It gives up when the program doesn't start, or breaks down again and again. */
function keepRunning(program: string, env: NodeJS.ProcessEnv, giveUp: () => void) {
  let crashes: number[] = []
  let isClosing = false
  let child: ChildProcess
  const ready = new Promise<Ready>((resolve) => {
    const run = () => {
      let wasReady = false
      child = fork(join(root, program), { cwd: root, env, execArgv: ['--import', 'tsx'] })
      child.once('message', (message) => {
        wasReady = true
        resolve(message as Ready)
      })
      child.once('exit', () => {
        if (isClosing) return
        crashes = [...crashes.filter((time) => time > Date.now() - 60_000), Date.now()]
        if (!wasReady || crashes.length > crashesPerMinute) return giveUp()
        console.error(`${program} broke down and starts again.`)
        run()
      })
    }
    run()
  })
  return {
    ready,
    async close() {
      isClosing = true
      if (child.exitCode !== null || child.signalCode !== null) return
      const gone = new Promise((resolve) => child.once('exit', resolve))
      const patience = setTimeout(() => child.kill('SIGKILL'), secondsToClose * 1000)
      child.kill('SIGTERM')
      await gone
      clearTimeout(patience)
    },
  }
}
