import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import type { Duplex, Writable } from 'node:stream'
import type { HostCalls } from '../src/common/hostCalls'
import { sendAppFile } from './appFiles'
import type { Inside } from './inside'
import { createWatch, type Door } from './ownWindow'
import { comeBackPage } from './pages'
import { createPairing } from './pairing'
import { relay, relaySocket, serviceBehind } from './relay'
import { readText, redirect, refuse, sendJson, sendPage, type Answer } from './replies'

/** Who gets an answer: anyone, the app's own window, or only that of a paired device. */
type Route = ['anyone' | 'window' | 'paired', Answer]

const removalsCheckedEvery = 1000

/** Lets a server answer at one of the host's doors. */
export function serveApp(server: Server, door: Door, inside: Inside): Server {
  const watch = createWatch(door, inside.devices)
  const pairing = createPairing(door, watch, inside)
  const { settings, capabilities, appDir } = inside

  const call: Answer = async (request, response, { pathname }) => {
    const name = pathname.slice('/host/call/'.length)
    if (!Object.hasOwn(capabilities, name)) return refuse(response, 404, 'unknown-call', name)
    const args = JSON.parse(await readText(request))
    try {
      const answer = capabilities[name as keyof HostCalls] as (args: unknown) => Promise<unknown>
      sendJson(response, 200, { reply: await answer(args) })
    } catch (cause) {
      const { code = 'failed', message } = cause as NodeJS.ErrnoException
      refuse(response, 500, code, message)
    }
  }

  // A device that is removed at the counter is out at once, not when it next asks.
  const endOnRemoval = (request: IncomingMessage, line: Writable) => {
    const check = setInterval(() => watch.isPaired(request) || line.destroy(), removalsCheckedEvery)
    line.once('close', () => clearInterval(check))
  }

  const passOn: Answer = (request, response, { pathname, search }) => {
    const service = serviceBehind(pathname + search, settings)
    if (!service) return refuse(response, 403, 'unknown-service', 'The settings name no such service')
    relay(service, request, response)
    endOnRemoval(request, response)
  }

  const routes: Record<string, Route> = {
    'GET /hello': ['anyone', (_request, response) => response.writeHead(204).end()],
    'GET /pair': ['anyone', pairing.askForCode],
    'POST /pair': ['window', pairing.takeCode],
    'GET /': ['window', pairing.openApp],
    'GET /host/settings': ['paired', (_request, response) => sendJson(response, 200, settings)],
    ...(door.isCounter && {
      'GET /devices': ['paired', pairing.showDevices],
      'POST /devices/remove': ['paired', pairing.removeDevice],
    }),
  }
  const routeOf = (method: string, pathname: string): Route => {
    if (pathname.startsWith('/service/')) return ['paired', passOn]
    if (pathname.startsWith('/host/call/') && method === 'POST') return ['paired', call]
    return routes[`${method} ${pathname}`] ?? ['anyone', (_request, response) => sendAppFile(appDir, pathname, response)]
  }

  const answer: Answer = (request, response, url) => {
    if (!watch.isMeant(request)) return sendElsewhere(door, request, response)
    const { method = 'GET', headers } = request
    const [asker, reply] = routeOf(method, url.pathname)
    const isVisit = method === 'GET' && headers['sec-fetch-mode'] === 'navigate'
    if (asker !== 'anyone' && !watch.isFromOwnPage(request)) {
      if (isVisit) return sendPage(response, comeBackPage(url.pathname + url.search))
      return refuse(response, 403, 'foreign-window', "Only the app's own window may ask")
    }
    if (asker === 'paired' && !watch.isPaired(request)) {
      if (isVisit) return redirect(response, '/pair')
      return refuse(response, 401, 'not-paired', 'Pair this device first')
    }
    return reply(request, response, url)
  }

  server.on('request', guarded(door, answer))
  server.on('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    socket.on('error', () => socket.destroy())
    const service = serviceBehind(request.url ?? '', settings)
    const isAllowed = watch.isMeant(request) && watch.isFromOwnPage(request) && watch.isPaired(request)
    if (!service || !isAllowed) return void socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    relaySocket(service, request, socket, head)
    endOnRemoval(request, socket)
  })
  return server
}

/** No request, however odd, may end the host. */
const guarded = (door: Door, answer: Answer) => async (request: IncomingMessage, response: ServerResponse) => {
  response.setHeader('x-frame-options', 'DENY')
  response.setHeader('x-content-type-options', 'nosniff')
  try {
    await answer(request, response, new URL(request.url ?? '/', door.origin))
  } catch (cause) {
    const isMalformed = cause instanceof URIError || cause instanceof SyntaxError || cause instanceof RangeError
    if (!isMalformed) console.error(`${request.method} ${request.url?.split('?')[0]} failed`, cause)
    if (response.headersSent) response.destroy()
    else refuse(response, 400, 'failed', 'The request could not be answered')
  }
}

/** "127.0.0.1" in place of "localhost" would be another address, and so another database. */
function sendElsewhere({ origin, isCounter }: Door, request: IncomingMessage, response: ServerResponse) {
  const { headers, method, url } = request
  const isOtherSpelling = isCounter && /^(127\.0\.0\.1|\[::1\])(:\d+)?$/.test(headers.host ?? '')
  if (isOtherSpelling && method === 'GET') redirect(response, origin + url)
  else refuse(response, 421, 'foreign-name', `This host is ${origin}`)
}
