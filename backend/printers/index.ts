import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import QRCode from 'qrcode'
import type { Print } from './paper'
import { VirtualPrinter, type Fault } from './virtualPrinter'

const faults: readonly Fault[] = ['none', 'off', 'jam', 'paper', 'slow']

export interface VirtualPrinters {
  readonly printers: readonly VirtualPrinter[]
  /** Answers requests below `/printers`; false for all others. */
  handle(request: IncomingMessage, response: ServerResponse): Promise<boolean>
  close(): Promise<void>
}

/** Starts one printer a name, on ports that follow each other, and shows their paper on a page. */
export async function startVirtualPrinters(names: readonly string[], firstPort: number): Promise<VirtualPrinters> {
  const watchers = new Set<ServerResponse>()
  const tell = (event: object) => {
    for (const watcher of watchers) watcher.write(`data: ${JSON.stringify(event)}\n\n`)
  }
  const printers = names.map(
    (name, index) => new VirtualPrinter(name, firstPort + index, (printer, print) => void show(printer, [print]).then(tell)),
  )
  await Promise.all(printers.map((printer) => printer.start()))

  async function watch(response: ServerResponse) {
    response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' })
    for (const printer of printers) response.write(`data: ${JSON.stringify(await show(printer, printer.prints))}\n\n`)
    watchers.add(response)
    response.on('close', () => watchers.delete(response))
  }

  async function switchFault(path: string, response: ServerResponse) {
    const [port, fault] = path.split('/')
    const printer = printers.find((one) => one.port === Number(port))
    const wanted = faults.find((one) => one === fault)
    if (!printer || !wanted) return void response.writeHead(404).end()
    await printer.setFault(wanted)
    tell(await show(printer, []))
    response.writeHead(204).end()
  }

  return {
    printers,
    async handle(request, response) {
      const path = (request.url ?? '').split('?')[0]
      if (path === '/printers' && request.method === 'GET') {
        response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' })
        response.end(await readFile(new URL('./page.html', import.meta.url)))
      } else if (path === '/printers/events' && request.method === 'GET') {
        await watch(response)
      } else if (path.startsWith('/printers/') && request.method === 'POST') {
        await switchFault(path.slice('/printers/'.length), response)
      } else {
        return false
      }
      return true
    },
    async close() {
      for (const watcher of watchers) watcher.end()
      await Promise.all(printers.map((printer) => printer.close()))
    },
  }
}

/** What the page needs to draw; QR codes travel as pictures. */
async function show(printer: VirtualPrinter, prints: readonly Print[]) {
  const { name, port, fault } = printer
  return { name, port, fault, prints: await Promise.all(prints.map(drawn)) }
}

async function drawn(print: Print) {
  if (print.kind !== 'qr') return print
  const svg = await QRCode.toString(print.content || ' ', { type: 'svg', margin: 0, errorCorrectionLevel: 'M' })
  const modules = QRCode.create(print.content || ' ', { errorCorrectionLevel: 'M' }).modules.size
  return { ...print, size: modules * print.dots, svg }
}
