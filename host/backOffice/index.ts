import type { IncomingHttpHeaders, IncomingMessage, Server, ServerResponse } from 'node:http'
import { backOfficeOf, backOfficePortOf, bridgePaths, isBelow } from '../../src/common/backOffice'
import { guarded, type Upgrade } from '../guard'
import type { Inside } from '../inside'
import { createWatch, type Door } from '../ownWindow'
import { relay, relaySocket } from '../relay'
import { hangUp, refuse, type Answer } from '../replies'
import { bridge, pageCookies, type Origins } from './pages'
import { pageWay, sendUnreachable } from './pageWay'

const forgotten: Record<string, string> = {
  [bridgePaths.forgetCache]: '"cache"',
  [bridgePaths.forgetAll]: '"cache", "storage"',
}

/**
 * Shows the configured back office, and nothing else, to the paired devices of a door. The app can put no script into a
 * frame with foreign pages, so the host adds the bridge to them on their way. They come from a port of their own,
 * because under the app's address their scripts could read its data.
 */
export function serveBackOffice(server: Server, door: Door, { settings, devices }: Inside): Server {
  const watch = createWatch(door, devices)
  const { protocol, hostname, port } = new URL(door.origin)
  const host = `${hostname}:${backOfficePortOf(Number(port))}`
  const origins: Origins = { app: door.origin, office: `${protocol}//${host}` }
  const countryCookie = `corvana-office-${port}`

  /** True for the page itself, the app's frame that opens it, and the app when it clears the browser's cache. */
  function isFromOwnPage({ headers, method, url = '' }: IncomingMessage): boolean {
    const site = headers['sec-fetch-site'] ?? 'none'
    if (Object.hasOwn(forgotten, url)) return headers.origin === origins.app
    if ((headers.origin ?? origins.office) !== origins.office) return false
    const isFramed = site === 'same-site' && method === 'GET' && headers['sec-fetch-dest'] === 'iframe'
    return isFramed || site === 'same-origin' || site === 'none'
  }

  function refusalOf(request: IncomingMessage): [status: number, code: string, message: string] | undefined {
    if (request.headers.host !== host) return [421, 'foreign-name', `This host is ${origins.office}`]
    if (!isFromOwnPage(request)) return [403, 'foreign-window', "Only the app's own frame may ask"]
    // A service worker would answer from its own cache, with pages that have no bridge.
    if (request.headers['service-worker']) return [403, 'no-worker', 'The back office runs without a service worker']
  }

  /**
   * Where a request goes. Pages name their files by absolute paths, so a path can't carry the country whose back office
   * is meant: a cookie remembers the one that the app opened.
   */
  function placeOf({ headers }: IncomingMessage, { pathname, search, searchParams }: URL) {
    const isOpening = searchParams.get('rn') === 'true' && headers['sec-fetch-site'] !== 'same-origin'
    const isID = isOpening ? searchParams.get('country') === 'ID' : headers.cookie?.includes(`${countryCookie}=ID`)
    const country = isID ? 'ID' : 'MY'
    const base = backOfficeOf(settings, country)
    // The server behind may read an encoded slash as a real one, and so be led out of the back office.
    if (!URL.canParse(base) || /(\.|%2e){2}(%2f|%5c|;)|(%2f|%5c)(\.|%2e){2}/i.test(pathname)) return null
    const target = new URL(new URL(base).origin + pathname + search)
    const cookies = isOpening ? [`${countryCookie}=${country}; Path=/; HttpOnly; SameSite=Strict`] : []
    return isBelow(target, base) ? { target, cookies } : null
  }

  const answer: Answer = async (request, response, url) => {
    const refusal = refusalOf(request)
    if (refusal) return refuse(response, ...refusal)
    if (url.pathname === bridgePaths.script) return sendBridge(response)
    if (Object.hasOwn(forgotten, request.url!)) {
      return response.writeHead(204, { 'clear-site-data': forgotten[request.url!] }).end()
    }
    if (!watch.isPaired(request)) return refuseUnpaired(request, response, origins)
    const place = placeOf(request, url)
    if (!place) return refuse(response, 404, 'not-back-office', 'This address is no part of the back office')
    response.removeHeader('x-frame-options')
    response.removeHeader('x-content-type-options')
    watch.endOnRemoval(request, response)
    return relay(place.target, request, response, pageWay(request, place, origins, pageHeaders(request, place.target)))
  }

  const upgrade: Upgrade = (request, socket, head, url) => {
    const place = !refusalOf(request) && watch.isPaired(request) && placeOf(request, url)
    if (!place) return hangUp(socket, '403 Forbidden')
    watch.endOnRemoval(request, socket)
    return relaySocket(place.target, request, socket, head, pageHeaders(request, place.target))
  }

  return guarded(server, origins.office, answer, upgrade)
}

/**
 * When a page has set so many cookies that the browser dropped the device's own, its frame tells the app, which gets
 * the cookie back and opens the frame again.
 */
function refuseUnpaired({ headers }: IncomingMessage, response: ServerResponse, origins: Origins): void {
  if (headers['sec-fetch-dest'] !== 'iframe') return refuse(response, 401, 'not-paired', 'Pair this device first')
  response.removeHeader('x-frame-options')
  sendUnreachable(response, origins, 401)
}

/** The server of the back office sees its page's own address and cookies, not those of the host. */
function pageHeaders({ headers }: IncomingMessage, { origin }: URL): IncomingHttpHeaders {
  const cookie = pageCookies(headers)
  return { ...(cookie && { cookie }), ...(headers.origin && { origin }) }
}

function sendBridge(response: ServerResponse): void {
  response.writeHead(200, { 'content-type': 'text/javascript; charset=utf-8', 'cache-control': 'no-cache' }).end(bridge)
}
