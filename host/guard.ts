import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { hangUp, refuse, type Answer } from './replies'

/** Takes a connection over that is to become a WebSocket. */
export type Upgrade = (request: IncomingMessage, socket: Duplex, head: Buffer, url: URL) => unknown

/**
 * Lets a server answer. Whatever is thrown on the way ends that one connection and never the host, with its dockets
 * that wait for a printer. So handlers return their promises: what a listener of their own throws can't be caught here.
 */
export function guarded(server: Server, origin: string, answer: Answer, upgrade?: Upgrade): Server {
  server.on('request', async (request: IncomingMessage, response: ServerResponse) => {
    response.setHeader('x-frame-options', 'DENY')
    response.setHeader('x-content-type-options', 'nosniff')
    try {
      await answer(request, response, addressOf(request, origin))
    } catch (cause) {
      report(request, cause)
      if (response.headersSent) response.destroy()
      else refuse(response, 400, 'failed', 'The request could not be answered')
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

/** Headers may be long, for the cookies of a page. An address as long would hold up everybody while it is read. */
const longestAddress = 100_000

function addressOf({ url = '/' }: IncomingMessage, origin: string): URL {
  if (url.length > longestAddress || !URL.canParse(url, origin)) throw new URIError('There is no such address')
  return new URL(url, origin)
}

/** What only the asker has got wrong is not worth a line. */
function report({ method, url, errored }: IncomingMessage, cause: unknown): void {
  const isMalformed = cause instanceof URIError || cause instanceof SyntaxError || cause instanceof RangeError
  const hasLeft = cause === errored
  if (!isMalformed && !hasLeft) console.error(`${method} ${url?.split('?')[0]} failed`, cause)
}
