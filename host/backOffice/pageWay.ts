import { STATUS_CODES, type IncomingHttpHeaders, type IncomingMessage, type ServerResponse } from 'node:http'
import { pipeline } from 'node:stream'
import { decoded } from '../decoded'
import { without, type Way } from '../relay'
import { readBytes, sendPage } from '../replies'
import { cookiesToSet, framedPolicy, unreachablePage, withBridge, type Origins } from './pages'

interface Place {
  target: URL
  /** Cookies of the host itself, set with the reply. */
  cookies: string[]
}

/** Headers that would forbid the frame, delete the app's cookies, or change how browsers reach this address. */
const heldBack = /^(x-frame-options|clear-site-data|strict-transport-security|alt-svc|access-control-.*)$/
const ofOneConnection = /^(connection|keep-alive|transfer-encoding)$/
const ofTheBytes = /^content-(type|length|encoding)$/
const longestSilence = 30_000

/** How a request of the back office travels: a page gets the bridge, all else passes as it is. */
export function pageWay(request: IncomingMessage, place: Place, origins: Origins, headers: IncomingHttpHeaders): Way {
  const isVisit = request.method !== 'HEAD' && request.headers.accept?.includes('text/html')

  async function passBack(reply: IncomingMessage, response: ServerResponse): Promise<void> {
    const { statusCode = 502, headers: given } = reply
    const returned = returnedHeaders(given, place, origins)
    const isHtml = /^text\/html/i.test(given['content-type'] ?? '')
    // A failure needs the bridge too, in whatever form it comes: without it the app would not learn of the failure, and
    // not try again.
    const isPage = isVisit && (isHtml ? !given.location && statusCode !== 304 : statusCode >= 500)
    if (!isPage) return void pipeline(reply, response.writeHead(statusCode, returned), () => {})
    // Latin-1 keeps every byte as it is, whatever character set the page has.
    const page = isHtml ? (await readBytes(decoded(reply))).toString('latin1') : (STATUS_CODES[statusCode] ?? '')
    const html = withBridge(page, statusCode, `${given['content-security-policy']}`, origins)
    const type = isHtml ? given['content-type'] : 'text/html'
    response.writeHead(statusCode, { ...without(ofTheBytes, returned), 'content-type': type }).end(html, 'latin1')
  }

  return {
    headers: { ...headers, ...(isVisit && { 'accept-encoding': 'identity' }) },
    timeout: isVisit ? longestSilence : undefined,
    onReply: passBack,
    onUnreachable: (response) => sendUnreachable(response, origins, 502),
  }
}

export function sendUnreachable(response: ServerResponse, origins: Origins, status: number): void {
  response.setHeader('content-security-policy', framedPolicy('', origins))
  sendPage(response, unreachablePage(origins), status)
}

function returnedHeaders(given: IncomingHttpHeaders, { target, cookies }: Place, origins: Origins) {
  const next = given.location && URL.canParse(given.location, target.href) ? new URL(given.location, target) : null
  const policy = String(given['content-security-policy'] ?? '').replace(/[^\s;,]+/g, (source) =>
    source === target.origin ? `${source} 'self'` : source,
  )
  return {
    ...without(heldBack, without(ofOneConnection, given)),
    ...(next?.origin === target.origin && { location: origins.office + next.pathname + next.search + next.hash }),
    'set-cookie': [...cookiesToSet(given), ...cookies],
    'content-security-policy': framedPolicy(policy, origins),
    // Asks the browser for a thread of its own: a busy page must not freeze the till.
    'origin-agent-cluster': '?1',
  }
}
