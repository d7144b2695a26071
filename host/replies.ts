import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Duplex, Readable } from 'node:stream'

export type Answer = (request: IncomingMessage, response: ServerResponse, url: URL) => unknown

export function sendJson(response: ServerResponse, status: number, value: unknown): void {
  response.writeHead(status, { 'content-type': 'application/json', 'cache-control': 'no-store' })
  response.end(JSON.stringify(value))
}

export function sendPage(response: ServerResponse, html: string, status = 200): void {
  response.writeHead(status, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' }).end(html)
}

export function redirect(response: ServerResponse, location: string): void {
  response.writeHead(302, { location }).end()
}

/** Refusals and failures carry a code for the program and a message for the log. */
export const refuse = (response: ServerResponse, status: number, code: string, message: string): void =>
  sendJson(response, status, { code, message })

/** Ends a connection that is to become a WebSocket, unless it has ended already. */
export function hangUp(socket: Duplex, status: string): void {
  if (socket.writable) socket.end(`HTTP/1.1 ${status}\r\n\r\n`, () => socket.destroy())
}

const largestPage = 20_000_000
/** Room for a banquet's docket in large letters that the printer lacks: each line of them is a picture. */
const largestCall = 4_000_000
const largestForm = 10_000

export const readText = async (request: IncomingMessage, limit = largestCall) =>
  (await readBytes(request, limit)).toString()

export async function readBytes(request: Readable, limit = largestPage): Promise<Buffer> {
  const chunks: Buffer[] = []
  let length = 0
  for await (const chunk of request) {
    length += chunk.length
    if (length > limit) throw new RangeError('The request is too large')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

export const readForm = async (request: IncomingMessage) => new URLSearchParams(await readText(request, largestForm))
