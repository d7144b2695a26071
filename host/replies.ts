import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http'
import type { Readable } from 'node:stream'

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

const largestBody = 20_000_000
const largestForm = 10_000

export const readText = async (request: IncomingMessage, limit?: number) => (await readBytes(request, limit)).toString()

export async function readBytes(request: Readable, limit = largestBody): Promise<Buffer> {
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

/** No request, however odd, may end the host. */
export const guarded =
  (origin: string, answer: Answer): RequestListener =>
  async (request, response) => {
    response.setHeader('x-frame-options', 'DENY')
    response.setHeader('x-content-type-options', 'nosniff')
    const { url = '/' } = request
    if (!URL.canParse(url, origin)) return refuse(response, 400, 'failed', 'There is no such address')
    try {
      await answer(request, response, new URL(url, origin))
    } catch (cause) {
      const isMalformed = cause instanceof URIError || cause instanceof SyntaxError || cause instanceof RangeError
      if (!isMalformed) console.error(`${request.method} ${url.split('?')[0]} failed`, cause)
      if (response.headersSent) response.destroy()
      else refuse(response, 400, 'failed', 'The request could not be answered')
    }
  }
