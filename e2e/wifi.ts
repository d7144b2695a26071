import { connect, createServer, type Socket } from 'node:net'
import { Transform } from 'node:stream'

/** Bytes that are on their way when the line breaks are lost with it, or arrive once it is back. */
type Break = 'loses' | 'keeps'

/**
 * The way from devices to the system, which breaks without a word: what was under way neither answers nor fails. The
 * browser's own offline switch is kinder. Each answer takes `lag` milliseconds more.
 */
export async function openWifi(address: string, lag = 0) {
  const { port } = new URL(address)
  const lines = new Set<[Socket, Socket]>()
  let broken: Break | null = null
  let hear = (_bytes: Buffer) => {}

  const join = (line: [Socket, Socket]) => {
    const [device, host] = line
    device.pipe(host)
    host.pipe(late(lag)).pipe(device)
  }
  const cut = (line: [Socket, Socket]) => {
    const [device, host] = line
    device.unpipe()
    host.unpipe()
    if (broken === 'loses') for (const end of line) end.on('data', () => {}).resume()
    else for (const end of line) end.pause()
    if (broken === 'loses') lines.delete(line)
  }
  const server = createServer((device) => {
    const line: [Socket, Socket] = [device, connect(Number(port), '127.0.0.1')]
    lines.add(line)
    for (const [end, other] of [line, line.toReversed()]) {
      end
        .on('error', () => {})
        .on('close', () => {
          lines.delete(line)
          other.destroySoon()
        })
    }
    if (broken) cut(line)
    else join(line)
    device.on('data', (bytes: Buffer) => hear(bytes))
  })
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const { port: own } = server.address() as { port: number }

  return {
    /** For a browser whose pages are to go this way. */
    args: [`--host-resolver-rules=MAP localhost:${port} 127.0.0.1:${own}`],
    /** Resolves when a device has sent this. Its browser tells of a request a little before it is on the line. */
    hears: (text: string) =>
      new Promise<void>((resolve) => {
        hear = (bytes) => bytes.includes(text) && resolve()
      }),
    /** Resolves when the line is back. */
    async breakFor(seconds: number, kind: Break = 'loses') {
      broken = kind
      lines.forEach(cut)
      await new Promise((resolve) => setTimeout(resolve, seconds * 1000))
      broken = null
      lines.forEach(join)
    },
    close: () => void server.close(),
  }
}

const late = (lag: number) =>
  new Transform({
    transform(chunk, _encoding, done) {
      setTimeout(() => this.push(chunk), lag)
      done()
    },
    flush: (done) => void setTimeout(done, lag),
  })
