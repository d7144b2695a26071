import type { IncomingMessage } from 'node:http'

/**
 * Pages for trying things out have no log-in: they answer only windows of this machine that were opened on them. Not
 * a page from elsewhere that calls them through the browser, and not a phone whose request the device host passes on.
 */
export function isLocalWindow(request: IncomingMessage): boolean {
  const { headers, socket, method } = request
  const isLoopback = ['127.0.0.1', '::1', '::ffff:127.0.0.1'].includes(socket.remoteAddress ?? '')
  return isLoopback && namesThisMachine(request) && !headers.via && (method === 'GET' || !isForeignPage(request))
}

/** Browsers name the page that sends a request; the app's come through its host, without that name. */
export function isForeignPage(request: IncomingMessage): boolean {
  const { origin, host } = request.headers
  return origin !== undefined && !(namesThisMachine(request) && origin === `http://${host}`)
}

const namesThisMachine = ({ headers }: IncomingMessage) =>
  /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/.test(headers.host ?? '')
