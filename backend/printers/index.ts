/*
 * Runs a set of virtual printers and serves their paper over HTTP. Each print goes from its
 * printer through `show` to all open event streams, which share one set of watchers. A new watcher
 * first gets what is already on the paper, then whatever follows. Requests may also switch a
 * printer's fault, which the watchers hear of in the same form as a print.
 */
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Print } from './paper'
import { modulesOf } from './qrCode'
import { VirtualPrinter, type Fault } from './virtualPrinter'

const faults: readonly Fault[] = ['none', 'off', 'jam', 'paper', 'cover', 'slow']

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
    (name, index) => new VirtualPrinter(name, firstPort + index, (printer, print) => tell(show(printer, [print]))),
  )
  await Promise.all(printers.map((printer) => printer.start()))

  function watch(response: ServerResponse) {
    response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' })
    // Nothing here waits, so no print can slip in between this replay and joining the watchers.
    for (const printer of printers) response.write(`data: ${JSON.stringify(show(printer, printer.prints))}\n\n`)
    watchers.add(response)
    response.on('close', () => watchers.delete(response))
  }

  async function switchFault(path: string, response: ServerResponse) {
    // For a POST to `/printers/9101/jam` the path is `9101/jam`. An unknown port or fault gets a
    // 404 and changes nothing.
    const [port, fault] = path.split('/')
    const printer = printers.find((one) => one.port === Number(port))
    const wanted = faults.find((one) => one === fault)
    if (!printer || !wanted) return void response.writeHead(404).end()
    await printer.setFault(wanted)
    // An empty list of prints tells the page of the new fault without adding paper.
    tell(show(printer, []))
    response.writeHead(204).end()
  }

  return {
    printers,
    async handle(request, response) {
      const path = (request.url ?? '').split('?')[0]
      if (path === '/printers' && request.method === 'GET') {
        response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' })
        response.end(await readFile(new URL('./page.html', import.meta.url)))
      } else if (path === '/printers/paper' && request.method === 'GET') {
        response.writeHead(200, { 'content-type': 'application/json' })
        // Here QR codes keep their content and dots, without the drawing that `show` adds.
        response.end(JSON.stringify(printers.map(({ name, port, prints }) => ({ name, port, prints }))))
      } else if (path === '/printers/events' && request.method === 'GET') {
        watch(response)
      } else if (path.startsWith('/printers/') && request.method === 'POST') {
        await switchFault(path.slice('/printers/'.length), response)
      } else {
        // The response is still untouched, so the caller can answer it.
        return false
      }
      return true
    },
    async close() {
      // Event streams have no end of their own and would stay open.
      for (const watcher of watchers) watcher.end()
      await Promise.all(printers.map((printer) => printer.close()))
    },
  }
}

/** What the page needs to draw; QR codes travel as pictures. */
function show({ name, port, fault }: VirtualPrinter, prints: readonly Print[]) {
  const drawn = prints.map((print) => (print.kind === 'qr' ? { ...print, ...drawQr(print) } : print))
  return { name, port, fault, prints: drawn }
}

function drawQr({ content, dots }: { content: string; dots: number }) {
  const { size, data } = modulesOf(content)
  // Each dark module becomes a square of 1 by 1. In a code of size 25, index 27 is column 2 of row
  // 1 and gives `M2 1h1v1h-1z`; light ones give nothing.
  const squares = Array.from(data, (isDark, at) => (isDark ? `M${at % size} ${Math.floor(at / size)}h1v1h-1z` : ''))
  const svg = `<svg viewBox="0 0 ${size} ${size}" shape-rendering="crispEdges"><path d="${squares.join('')}"/></svg>`
  // The viewBox counts modules, while this size is in the printer's dots: 25 modules of 3 dots are
  // 75 wide.
  return { size: size * dots, svg }
}
