import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { hangUp, refuse, type Answer } from './replies'

/** Takes a connection over that is to become a WebSocket. */
export type Upgrade = (request: IncomingMessage, socket: Duplex, head: Buffer, url: URL) => unknown

/**
 * Lets a server answer. If a handler throws, that one connection ends, and the host goes on with the dockets that wait
 * in it for a printer. Handlers return their promises, since a failure that isn't awaited here would still end the
 * host.
 */
export function guarded(server: Server, origin: string, answer: Answer, upgrade?: Upgrade): Server {
  server.on('request', async (request: IncomingMessage, response: ServerResponse) => {
    response.setHeader('x-frame-options', 'DENY')
    response.setHeader('x-content-type-options', 'nosniff')
    try {
      await answer(request, response, addressOf(request, origin))
    } catch (cause) {
      report(request, cause)
      if (response.headersSent) return void response.destroy()
      // Half of the request may still be unread, and would spoil the connection for the next one.
      response.setHeader('connection', 'close')
      refuse(response, 400, 'failed', 'The request could not be answered')
    }
  })
  if (!upgrade) return server
  server.on('upgrade', async (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    socket.on('error', () => socket.destroy())
    try {
      await upgrade(request, socket, head, addressOf(request, origin))
    } catch (cause) {
      report(request, cause)
      hangUp(socket, '400 Bad Request')
    }
  })
  return server
}

/**
 * Headers may be very long, because pages can set many cookies. An address of that length would take so long to read
 * that everybody else would wait.
 */
export const longestAddress = 100_000

function addressOf({ url = '/' }: IncomingMessage, origin: string): URL {
  if (url.length > longestAddress || !URL.canParse(url, origin)) throw new URIError('There is no such address')
  return new URL(url, origin)
}

/** Logs a failure, but not a malformed request, nor a device that has left in the middle of one. */
function report({ method, url, errored }: IncomingMessage, cause: unknown): void {
  const isMalformed = cause instanceof URIError || cause instanceof SyntaxError || cause instanceof RangeError
  const hasLeft = cause === errored
  if (!isMalformed && !hasLeft) console.error(`${method} ${url?.split('?')[0]} failed`, cause)
}
