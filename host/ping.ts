import { execFile } from 'node:child_process'
import { connect } from 'node:net'

const hostName = /^[A-Za-z0-9.:][A-Za-z0-9.:-]*$/

/** Whether a device on the network answers within the time. */
export async function ping(host: string, timeoutMs: number): Promise<boolean> {
  if (!Number.isInteger(timeoutMs) || timeoutMs < 1 || timeoutMs > 60_000) throw new RangeError('No such time-out')
  if (typeof host !== 'string' || !hostName.test(host)) return false
  return (await echo(host, timeoutMs)) ?? knock(host, timeoutMs)
}

/** Asks with the system's own ping. Null where that isn't installed, or may not send. */
function echo(host: string, timeoutMs: number): Promise<boolean | null> {
  return new Promise((resolve) => {
    const options = { timeout: timeoutMs + 500, windowsHide: true }
    execFile('ping', [...onceWithin(timeoutMs), host], options, (failure, output) => {
      // Windows also calls it a success that its own network card says "Destination host unreachable".
      if (!failure) resolve(process.platform !== 'win32' || /TTL=/i.test(output))
      else resolve(failure.code === noAnswer || failure.killed ? false : null)
    })
  })
}

/** What it ends with when the device is silent. */
const noAnswer = process.platform === 'darwin' ? 2 : 1

function onceWithin(timeoutMs: number): string[] {
  if (process.platform === 'win32') return ['-n', '1', '-w', `${timeoutMs}`]
  if (process.platform === 'darwin') return ['-c', '1', '-W', `${timeoutMs}`]
  return ['-c', '1', '-W', `${Math.ceil(timeoutMs / 1000)}`]
}

/** Without `ping`, connects to the printers' port. A device that refuses the connection is there too. */
function knock(host: string, timeoutMs: number): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect({ host, port: 9100 })
    const end = (answered: boolean) => {
      socket.destroy()
      resolve(answered)
    }
    socket.on('connect', () => end(true))
    socket.on('error', (failure: NodeJS.ErrnoException) => end(failure.code === 'ECONNREFUSED'))
    socket.setTimeout(timeoutMs, () => end(false))
  })
}
