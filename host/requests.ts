import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { keyHeader } from '../src/common/deviceKey'
import type { HostCalls } from '../src/common/hostCalls'
import { readJson } from '../src/common/readJson'
import { sendDownload } from './downloads'
import { guarded, longestAddress, type Upgrade } from './guard'
import type { Inside } from './inside'
import { createWatch, type Door } from './ownWindow'
import { comeBackPage } from './pages'
import { createPairing } from './pairing'
import { relay, relaySocket, serviceBehind } from './relay'
import { hangUp, readText, redirect, refuse, sendJson, sendPage, type Answer } from './replies'

/** Who gets an answer: anyone, the app's own window, or only that of a paired device. */
type Route = ['anyone' | 'window' | 'paired', Answer]

/** Room for the dockets of a rush that waited for the line: each says a dozen things of its dishes. */
const mostLists = 10_000

/** Lets a server answer at one of the host's doors. */
export function serveApp(server: Server, door: Door, inside: Inside): Server {
  const watch = createWatch(door, inside.devices)
  const pairing = createPairing(door, watch, inside)
  const { settings, capabilities, app } = inside

  const call: Answer = async (request, response, { pathname }) => {
    const name = pathname.slice('/host/call/'.length)
    if (!Object.hasOwn(capabilities, name)) return refuse(response, 404, 'unknown-call', name)
    const args = readJson(await readText(request), mostLists)
    try {
      const answer = capabilities[name as keyof HostCalls] as (args: unknown) => Promise<unknown>
      sendJson(response, 200, { reply: await answer(args) })
    } catch (cause) {
      const { code = 'failed', message } = cause as NodeJS.ErrnoException
      refuse(response, 500, code, message)
    }
  }

  const tellSettings: Answer = (request, response) => {
    response.setHeader(keyHeader, watch.credentialOf(request))
    sendJson(response, 200, settings)
  }

  const passOn: Answer = (request, response, { pathname, search }) => {
    const service = serviceBehind(pathname + search, settings)
    if (!service) return refuse(response, 403, 'unknown-service', 'The settings name no such service')
    watch.endOnRemoval(request, response)
    return relay(service, request, response)
  }

  const download: Answer = async (request, response) => {
    watch.endOnRemoval(request, response)
    await sendDownload(await readText(request, longestAddress), settings, response)
  }

  const routes: Record<string, Route> = {
    'GET /hello': ['anyone', (_request, response) => response.writeHead(204).end()],
    'GET /pair': ['anyone', pairing.askForCode],
    'POST /pair': ['window', pairing.takeCode],
    'GET /': ['window', pairing.openApp],
    'GET /host/settings': ['paired', tellSettings],
    'POST /host/download': ['paired', download],
    ...(door.isCounter && {
      'GET /devices': ['paired', pairing.showDevices],
      'POST /devices/remove': ['paired', pairing.removeDevice],
    }),
  }
  const routeOf = (method: string, pathname: string): Route => {
    if (pathname.startsWith('/service/')) return ['paired', passOn]
    if (pathname.startsWith('/host/call/') && method === 'POST') return ['paired', call]
    return routes[`${method} ${pathname}`] ?? ['anyone', app.send]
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
      const isRemoved = inside.devices.isRemoved(watch.credentialOf(request))
      return refuse(response, 401, isRemoved ? 'removed' : 'not-paired', 'Pair this device first')
    }
    if (asker === 'paired') watch.restoreCookie(request, response)
    return reply(request, response, url)
  }

  const upgrade: Upgrade = (request, socket, head, { pathname, search }) => {
    const service = serviceBehind(pathname + search, settings)
    const isAllowed = watch.isMeant(request) && watch.isFromOwnPage(request) && watch.isPaired(request)
    const takeOver = service ? relaySocket.bind(null, service) : app.onSocket
    if (!takeOver || !isAllowed) return hangUp(socket, '403 Forbidden')
    watch.endOnRemoval(request, socket)
    return takeOver(request, socket, head)
  }

  return guarded(server, door.origin, answer, upgrade)
}

/** Leads a browser from "127.0.0.1" to "localhost". It keeps a database per address, and would show an empty one. */
function sendElsewhere({ origin, isCounter }: Door, request: IncomingMessage, response: ServerResponse) {
  const { headers, method, url } = request
  const isOtherSpelling = isCounter && /^(127\.0\.0\.1|\[::1\])(:\d+)?$/.test(headers.host ?? '')
  if (isOtherSpelling && method === 'GET') redirect(response, origin + url)
  else refuse(response, 421, 'foreign-name', `This host is ${origin}`)
}
