import { execFile } from 'node:child_process'
import { createReadStream, createWriteStream } from 'node:fs'
import { connect } from 'node:net'
import type { Readable, Writable } from 'node:stream'
import { promisify } from 'node:util'

const CONNECT_LIMIT = 2500

/** An open line to one printer: bytes out, answers in. */
export interface Connection {
  /** Ends when the bytes have been taken over by the line. */
  write(bytes: Uint8Array | readonly number[]): Promise<void>
  /** The newest byte that `accept` recognises, or null after `limit` milliseconds or when the line is gone. */
  answer(accept: (byte: number) => boolean, limit: number): Promise<number | null>
  readonly lost: boolean
  close(): Promise<void>
}

/** `host:port` for network printers, a device path for a serial Bluetooth line. */
export async function openConnection(target: string): Promise<Connection> {
  return target.startsWith('/') || /^COM\d+$/i.test(target) ? openSerial(target) : openNetwork(target)
}

async function openNetwork(address: string): Promise<Connection> {
  const separator = address.lastIndexOf(':')
  const port = Number(address.slice(separator + 1))
  if (separator < 1 || !Number.isInteger(port) || port < 1 || port > 65535) throw new Error(`No printer address: ${address}`)
  const socket = connect({ host: address.slice(0, separator), port, noDelay: true })
  await new Promise<void>((resolve, reject) => {
    const timer = setTimeout(() => socket.destroy(new Error(`Printer ${address} does not answer`)), CONNECT_LIMIT)
    socket.once('error', reject)
    socket.once('connect', () => {
      clearTimeout(timer)
      resolve()
    })
    socket.once('close', () => clearTimeout(timer))
  })
  return overStreams(socket, socket, () => {
    socket.end()
    socket.destroySoon()
  })
}

async function openSerial(path: string): Promise<Connection> {
  // Without raw mode the line discipline would swallow or rewrite control bytes.
  if (path.startsWith('/')) await promisify(execFile)('stty', ['-F', path, 'raw', '-echo'])
  const output = createWriteStream(path, { flags: 'r+' })
  await new Promise<void>((resolve, reject) => {
    output.once('open', () => resolve())
    output.once('error', reject)
  })
  const input = createReadStream(path)
  return overStreams(input, output, () => {
    input.destroy()
    output.end()
  })
}

function overStreams(input: Readable, output: Writable, end: () => void): Connection {
  let received: number[] = []
  let lost = false
  let wake = () => {}
  const lose = () => {
    lost = true
    wake()
  }
  input.on('data', (chunk: Buffer) => {
    received.push(...chunk)
    wake()
  })
  for (const stream of new Set([input, output])) stream.on('error', lose).on('close', lose)

  return {
    get lost() {
      return lost
    },
    async write(bytes) {
      if (lost) throw new Error('The printer closed the connection')
      await new Promise<void>((resolve, reject) => {
        const failed = () => reject(new Error('The printer closed the connection'))
        output.once('close', failed)
        output.write(Uint8Array.from(bytes), (error) => {
          output.off('close', failed)
          if (error) reject(error)
          else resolve()
        })
      })
    },
    async answer(accept, limit) {
      const deadline = Date.now() + limit
      for (;;) {
        const newest = received.filter(accept).at(-1)
        if (newest !== undefined) {
          received = received.filter((byte) => !accept(byte))
          return newest
        }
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
      if (!lost) end()
    },
  }
}
