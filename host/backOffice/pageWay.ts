import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http'
import { pipeline } from 'node:stream'
import { without, type Way } from '../relay'
import { readBytes, sendPage } from '../replies'
import { cookiesToSet, framedPolicy, unreachablePage, withBridge, type Origins } from './pages'

interface Place {
  target: URL
  /** The host's own, to be set with the reply. */
  cookies: string[]
}

/** What would forbid the frame, or reach beyond this port: to the app's cookies, or to how its address is reached. */
const heldBack = /^(x-frame-options|clear-site-data|strict-transport-security|alt-svc|access-control-.*)$/
const ofOneConnection = /^(connection|keep-alive|transfer-encoding)$/

/** How a request of the back office travels: a page gets the bridge, all else passes as it is. */
export function pageWay(request: IncomingMessage, place: Place, origins: Origins, headers: IncomingHttpHeaders): Way {
  const isVisit = request.method !== 'HEAD' && request.headers.accept?.includes('text/html')

  async function passBack(reply: IncomingMessage, response: ServerResponse): Promise<void> {
    const { statusCode = 502, headers: given } = reply
    const returned = returnedHeaders(given, place, origins)
    const isPage = isVisit && /^text\/html/i.test(given['content-type'] ?? '') && !given['content-encoding']
    if (!isPage || statusCode === 304) return void pipeline(reply, response.writeHead(statusCode, returned), () => {})
    // Byte for byte, whatever the page's own character set is.
    const html = withBridge((await readBytes(reply)).toString('latin1'), `${given['content-security-policy']}`, origins)
    response.writeHead(statusCode, { ...returned, 'content-length': html.length }).end(html, 'latin1')
  }

  return {
    headers: { ...headers, ...(isVisit && { 'accept-encoding': 'identity' }) },
    onReply: (reply, response) => void passBack(reply, response).catch(() => response.destroy()),
    onUnreachable(response) {
      response.setHeader('content-security-policy', framedPolicy('', origins))
      sendPage(response, unreachablePage(origins), 502)
    },
  }
}

function returnedHeaders(given: IncomingHttpHeaders, { target, cookies }: Place, origins: Origins) {
  const next = given.location && URL.canParse(given.location, target.href) ? new URL(given.location, target) : null
  return {
    ...without(heldBack, without(ofOneConnection, given)),
    ...(next?.origin === target.origin && { location: origins.office + next.pathname + next.search + next.hash }),
    'set-cookie': [...cookiesToSet(given), ...cookies],
    'content-security-policy': framedPolicy(String(given['content-security-policy'] ?? ''), origins),
    // A thread of its own where the browser can: a busy page must not freeze the till.
    'origin-agent-cluster': '?1',
  }
}
