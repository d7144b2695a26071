import { mkdtempSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createPrinters } from '../host/printers'

export const name = 'Printing: six printers at once, and the first byte'

const printerCount = 6
/** What a docket takes on a usual printer. */
const printingTime = 400

interface Stopwatch {
  address: string
  firstByteAt: number
  close(): void
}

export default async function run(report: (line: string) => void): Promise<void> {
  const journal = join(mkdtempSync(join(tmpdir(), 'bench-')), 'printed')
  const printers = createPrinters({ journal, isPrinterAddress: () => true })
  const watches = await Promise.all(Array.from({ length: printerCount }, startStopwatch))
  const print = ({ address }: Stopwatch) =>
    printers.print({
      id: crypto.randomUUID(),
      address,
      bytes: btoa('2     Nasi Lemak          24.00\n'.repeat(20)),
    })

  await print(watches[0])
  const alone = await timed(() => print(watches[0]))
  const together = await timed(() => Promise.all(watches.map(print)))
  report(
    `one printer: ${alone.toFixed(0)} ms; six at once: ${together.toFixed(0)} ms (${(together / alone).toFixed(2)} times as long)`,
  )

  const delays: number[] = []
  for (const watch of watches) {
    watch.firstByteAt = 0
    const start = performance.now()
    await print(watch)
    delays.push(watch.firstByteAt - start)
  }
  report(`from the request to the printer's first byte: at most ${Math.max(...delays).toFixed(1)} ms`)
  watches.forEach((watch) => watch.close())
}

/** A printer that answers status requests and takes its time over a slip. */
async function startStopwatch(): Promise<Stopwatch> {
  const server = createServer((socket) =>
    socket.on('data', (bytes) => {
      watch.firstByteAt ||= performance.now()
      if (bytes[0] === 0x10) socket.write(Uint8Array.of(0x12))
      else if (bytes.at(-3) === 0x1d) setTimeout(() => socket.write(Uint8Array.of(0)), printingTime)
    }),
  )
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  const watch = {
    address: `127.0.0.1:${(server.address() as { port: number }).port}`,
    firstByteAt: 0,
    close: () => server.close(),
  }
  return watch
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}
