import type { ChildProcess, ForkOptions } from 'node:child_process'
import { existsSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { backOfficePortOf } from '../src/common/backOffice'
import { hasDesktop, openCounterWindow } from './browser'
import { forget, settle } from './forget'
import { keepRunning, secondsToClose } from './keepRunning'
import { onEnd, takenPort } from './service'
import { readSettings } from './settings'

export interface Launch {
  /** Starts one of the two with these options. */
  run(program: 'host' | 'backend', options: ForkOptions): ChildProcess
  port: number
  dataDir: string
  /** Forget everything but the settings and keys. */
  afresh: boolean
}

/** Runs host and back end as processes of their own until Ctrl-C, and brings back whichever breaks down. */
export async function launch({ run, port, dataDir, afresh }: Launch): Promise<void> {
  if (afresh && process.env.DATABASE_URL) throw new Error(keptDatabase)
  const backendPort = port + 1
  const settings = readSettings({ dataDir, backendPort })
  const hasOwnBackend = Object.values(settings).some((value) => value.includes(`127.0.0.1:${backendPort}`))
  const programs: ('host' | 'backend')[] = hasOwnBackend ? ['host', 'backend'] : ['host']
  const lastNote = await expectUnused(dataDir)
  settle(dataDir)
  await expectFree(port)
  await expectFree(backOfficePortOf(port))
  if (hasOwnBackend) await expectFree(backendPort)
  const place = `${port} ${statSync(dataDir).ino}`
  const note = `${place} ${process.pid}`
  if (!changeNote(dataDir, lastNote, note)) throw new Error('CorvanaPartner is being started already.')
  if (afresh) forget(dataDir)

  const env = {
    ...process.env,
    PORT: `${port}`,
    BACKEND_PORT: `${backendPort}`,
    DATA_DIR: dataDir,
    AFRESH: afresh ? 'yes' : 'no',
  }
  const close = async (code: number) => {
    const closing = Promise.all(parts.map((part) => part.close()))
    try {
      // Without this launcher's number the next start doesn't refuse, but waits for the last slip.
      changeNote(dataDir, note, place)
    } finally {
      await closing
      process.exit(code)
    }
  }
  const parts = programs.map((program) => keepRunning(program, () => run(program, { ...apart, env })))
  onEnd(() => void close(0))

  const [host, ...others] = parts
  const { address, greeting } = (await host.firstRun) ?? (await close(1))
  // The log-in screen needs no more than the host, so it doesn't wait for the database.
  if (address && process.env.BROWSER !== 'none' && hasDesktop()) openCounterWindow(address, join(dataDir, 'browser'))
  console.log(`\n${greeting}`)
  for (const part of others) void part.ready.then((ready) => console.log(ready.greeting))
  const isComplete = (await Promise.all(others.map((part) => part.firstRun))).every(Boolean)
  console.log(`\n${isComplete ? '' : 'Devices and printers work meanwhile, and it is tried again. '}Ctrl-C ends it.`)
}

/**
 * Ctrl-C, the end of the console's window and the end of the launcher reach only the launcher: the two then hear that
 * their channel to it is gone, and close in good order. Windows would otherwise kill them with it. They have no console
 * of their own, so it prints what they say.
 */
const apart: ForkOptions = { detached: true, stdio: ['ignore', 'pipe', 'pipe', 'ipc'] }

const keptDatabase = `--afresh does not empty the database that DATABASE_URL names.
Nothing was deleted. To begin again, let DATABASE_URL name an empty database, and start without --afresh.`

/** What a start notes in the folder: its port, the folder's number, and the launcher's until that closes. */
const noteFile = (dataDir: string) => join(dataDir, 'port')
const noteIn = (dataDir: string) => (existsSync(noteFile(dataDir)) ? readFileSync(noteFile(dataDir), 'utf8') : '')

/** False if another start has been quicker. */
function changeNote(dataDir: string, known: string, next: string): boolean {
  if (noteIn(dataDir) !== known) return false
  writeFileSync(noteFile(dataDir), next)
  return true
}

/**
 * Two systems on one data folder would spoil each other's database. A copy of the folder may run beside the original,
 * also where that ran before: the numbers of the folder and of the process tell them apart. Returns the folder's note.
 */
async function expectUnused(dataDir: string): Promise<string> {
  const patience = secondsToClose * 1000
  for (const end = Date.now() + patience; ; await pause(200)) {
    const note = noteIn(dataDir)
    const [lastPort, folder, launcher] = note.split(' ')
    if (folder !== `${statSync(dataDir).ino}` || Date.now() > end) return note
    const isLaunched = launcher && isRunning(Number(launcher))
    // Whoever closes the console's window and starts again at once finds the old host still printing its last slip.
    const isAnswered = await isAnswering(lastPort)
    if (isLaunched && isAnswered) throw new Error(`CorvanaPartner runs already, at http://localhost:${lastPort}`)
    // Whoever starts it twice finds no host yet. After a power cut the launcher's number may be another program's.
    const isStarting = isLaunched && Date.now() - statSync(noteFile(dataDir)).mtimeMs < patience
    if (!isAnswered && !isStarting) return note
  }
}

/** By now the port may belong to another program, one that never answers. */
const isAnswering = (port: string) =>
  fetch(`http://localhost:${port}/hello`, { signal: AbortSignal.timeout(2000) }).then(
    ({ status }) => status === 204,
    () => false,
  )

function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0)
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM'
  }
}

/** Another port is never taken instead: browsers keep the app's data per address, and would begin with none. */
async function expectFree(port: number): Promise<void> {
  const isTaken = await new Promise<boolean>((resolve) => {
    const socket = connect(port, '127.0.0.1', () => socket.destroy())
    socket.on('connect', () => resolve(true)).on('error', () => resolve(false))
  })
  if (isTaken) throw new Error(takenPort(port))
}
