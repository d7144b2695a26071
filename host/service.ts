import { fileURLToPath } from 'node:url'

interface Service {
  /** What the launcher prints once everything runs. */
  greeting?: string
  /** What it opens in the browser. */
  address?: string
  close(): Promise<void>
}

export type Ready = Pick<Service, 'greeting' | 'address'>

/** What a program tells the launcher of its start. */
export type Report = Ready | { failure: string }

/** True when the module was started as a program, not imported by another. */
export const isEntry = (moduleUrl: string) => process.argv[1] === fileURLToPath(moduleUrl)

/**
 * Calls `close` on Ctrl-C, on SIGTERM, when the terminal closes, and when the program that started this one hangs up or
 * is gone: nothing is left behind holding a port or a database.
 */
export function onEnd(close: () => void): void {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, close)
  process.on('disconnect', close)
  if (process.connected === false) close()
  // The terminal may be gone already; writing to it then fails, and must not stop the closing.
  for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
}

/** Runs a part of the system as its own process, and tells the launcher when it's ready. */
export async function runService(start: () => Promise<Service>): Promise<void> {
  const starting = start()
  let closing = false
  const close = async () => {
    if (closing) return
    closing = true
    const running = await starting.catch(() => null)
    await running?.close()
    process.exit(0)
  }
  onEnd(close)
  try {
    const { greeting, address } = await starting
    if (!closing) process.send?.({ greeting, address } satisfies Ready)
  } catch (cause) {
    // Ctrl-C in the middle of a start breaks it off: that is no failure.
    if (!closing) await tellFailure(reasonOf(cause as StartFailure))
    process.exit(1)
  }
}

const tellFailure = (failure: string) =>
  new Promise((told) =>
    process.send ? process.send({ failure } satisfies Report, told) : told(console.error(failure)),
  )

type StartFailure = NodeJS.ErrnoException & { port?: number }

const reasonOf = ({ code, port, message }: StartFailure) =>
  port && ['EADDRINUSE', 'EACCES'].includes(code!) ? takenPort(port) : message

/** What to do about a port that can't be had. Windows also keeps some for Hyper-V or Docker, whether they run or not. */
export function takenPort(port: number): string {
  const firstPrinter = Number(process.env.PRINTER_PORT ?? 9101)
  const setting = port >= firstPrinter && port < firstPrinter + 10 ? 'PRINTER_PORT=9201' : 'PORT=8400'
  const command = process.platform === 'win32' ? `set ${setting}&& npm start` : `${setting} npm start`
  const trouble = `Port ${port} is taken by another program, or the system keeps it.`
  return `${trouble} End that program, or choose another port: ${command}`
}
