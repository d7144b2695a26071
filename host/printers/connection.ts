import { connect, Socket } from 'node:net'
import type { Duplex } from 'node:stream'
import { setTimeout as delay } from 'node:timers/promises'
import { replyReader, type Reply } from './replies'

const connectLimit = 2500
const writeLimit = 60_000
const releaseLimit = 4000

/** An open line to one printer: bytes out, answers in. */
export interface Connection {
  /** Ends when the bytes have been taken over by the line. */
  write(bytes: Uint8Array | readonly number[]): Promise<void>
  /** The first byte of the newest such reply, or null after `limit` milliseconds or when the line is gone. */
  answer(reply: Reply, limit: number): Promise<number | null>
  /** Drops replies of this kind that came before their question. */
  forget(reply: Reply): void
  readonly lost: boolean
  /** The printer has asked to be sent nothing more for now. */
  readonly isPaused: boolean
  /** Hangs up, and waits until the printer has done so too: many refuse a new connection before that. */
  close(): Promise<void>
  /** Cuts the connection. What the printer has not received by then never reaches it. */
  abort(): void
}

export async function openNetwork(address: string): Promise<Connection> {
  const [host, port] = address.split(':')
  const socket = connect({ host, port: Number(port), noDelay: true })
  await new Promise<void>((resolve, reject) => {
    const timer = setTimeout(() => socket.destroy(new Error(`Printer ${address} does not answer`)), connectLimit)
    socket.once('error', reject)
    socket.once('connect', resolve)
    for (const event of ['connect', 'close']) socket.once(event, () => clearTimeout(timer))
  })
  return overLine(socket)
}

export function overLine(line: Duplex): Connection {
  const newest = new Map<Reply, number>()
  const read = replyReader()
  let lost = false
  let isPaused = false
  let wake = () => {}
  const gone = new Promise<void>((resolve) => line.once('close', resolve))
  line.on('data', (chunk: Buffer) => {
    for (const byte of chunk) {
      const reply = read(byte)
      if (reply) newest.set(reply, byte)
      if (reply === 'pause' || reply === 'goOn') isPaused = reply === 'pause'
    }
    wake()
  })
  for (const event of ['end', 'error', 'close']) {
    line.on(event, () => {
      lost = true
      wake()
    })
  }
  const abort = () => (line instanceof Socket ? line.resetAndDestroy() : line.destroy())

  return {
    get lost() {
      return lost
    },
    get isPaused() {
      return isPaused
    },
    forget: (reply) => void newest.delete(reply),
    async write(bytes) {
      if (lost) throw new Error('The printer closed the connection')
      const limit = setTimeout(abort, writeLimit)
      try {
        await new Promise<void>((resolve, reject) => {
          void gone.then(() => reject(new Error('The printer closed the connection')))
          line.write(Uint8Array.from(bytes), (error) => (error ? reject(error) : resolve()))
        })
      } finally {
        clearTimeout(limit)
      }
    },
    async answer(reply, limit) {
      const deadline = Date.now() + limit
      for (;;) {
        const byte = newest.get(reply)
        newest.delete(reply)
        if (byte !== undefined) return byte
        const left = deadline - Date.now()
        if (lost || left <= 0) return null
        await new Promise<void>((resolve) => {
          const timer = setTimeout(resolve, left)
          wake = () => {
            clearTimeout(timer)
            resolve()
          }
        })
      }
    },
    async close() {
      line.end()
      await Promise.race([gone, delay(releaseLimit, undefined, { ref: false })])
      line.destroy()
    },
    abort,
  }
}
