import { execFileSync, spawn } from 'node:child_process'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'

export interface System {
  /** What `npm start` prints: opens the app and pairs the browser. */
  address: string
  greeting: string
  dataDir: string
  /** Ends the device host without warning. It is started again at once. */
  killHost(): void
  close(signal?: NodeJS.Signals): Promise<void>
}

const startScript = fileURLToPath(new URL('../scripts/start.mjs', import.meta.url))

/** Starts everything as `npm start` does, on free ports and with a data folder of its own unless `env` names them. */
export async function startSystem(env: NodeJS.ProcessEnv = {}, script = startScript): Promise<System> {
  const dataDir = env.DATA_DIR ?? mkdtempSync(join(tmpdir(), 'corvana-e2e-'))
  const port = env.PORT ? Number(env.PORT) : await freePorts(20)
  const launcher = spawn(process.execPath, [script], {
    env: { ...process.env, PORT: `${port}`, PRINTER_PORT: `${port + 10}`, BROWSER: 'none', ...env, DATA_DIR: dataDir },
    // Over the last one the system learns of the end of a test run that was killed.
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
  })
  const gone = new Promise<void>((resolve) => launcher.once('exit', () => resolve()))
  const greeting = await new Promise<string>((resolve, reject) => {
    let printed = ''
    launcher.stdout!.on('data', (text) => {
      printed += text
      if (printed.includes('Ctrl-C')) resolve(printed)
    })
    void gone.then(() => reject(new Error(`The system did not start:\n${printed}`)))
  })
  return {
    address: /http:\/\/localhost:\S+/.exec(greeting)![0],
    greeting,
    dataDir,
    killHost() {
      const processes = execFileSync('ps', ['-axo', 'ppid=,pid=,args='], { encoding: 'utf8' })
      const [, host] = new RegExp(`^ *${launcher.pid} +(\\d+) .*host\\.js`, 'm').exec(processes)!
      process.kill(Number(host), 'SIGKILL')
    },
    async close(signal = 'SIGINT') {
      launcher.kill(signal)
      await gone
      if (!env.DATA_DIR) rmSync(dataDir, { recursive: true, force: true })
    },
  }
}

/** The first of so many free ports in a row. Test files that run side by side look in different thousands. */
export async function freePorts(count: number): Promise<number> {
  const thousand = 20_000 + (Number(process.env.VITEST_POOL_ID ?? 0) % 10) * 1000
  for (;;) {
    const first = thousand + Math.floor(Math.random() * (1000 - count))
    const ports = Array.from({ length: count }, (_, index) => first + index)
    if ((await Promise.all(ports.map(isFree))).every(Boolean)) return first
  }
}

const isFree = (port: number) =>
  new Promise<boolean>((resolve) => {
    const server = createServer()
    server.once('error', () => resolve(false))
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(true)))
  })
