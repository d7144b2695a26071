import { fileURLToPath } from 'node:url'

interface Service {
  /** What the launcher prints once everything runs. */
  greeting?: string
  /** What it opens in the browser. */
  address?: string
  close(): Promise<void>
}

export type Ready = Pick<Service, 'greeting' | 'address'>

/** True when the module was started as a program, not imported by another. */
export const isEntry = (moduleUrl: string) => process.argv[1] === fileURLToPath(moduleUrl)

/**
 * Runs a part of the system as its own process: tells the launcher when it's ready, and closes in good order on
 * Ctrl-C, on SIGTERM, and when the launcher is gone, so that nothing is left behind holding a port or a database.
 */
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
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, close)
  process.on('disconnect', close)
  try {
    const { greeting, address } = await starting
    process.send?.({ greeting, address } satisfies Ready)
  } catch (cause) {
    console.error(reasonOf(cause as StartFailure))
    process.exit(1)
  }
}

type StartFailure = NodeJS.ErrnoException & { port?: number }

const reasonOf = ({ code, port, message }: StartFailure) =>
  code === 'EADDRINUSE' ? `Port ${port} is taken by another program.` : message
