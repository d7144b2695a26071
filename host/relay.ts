import {
  request as httpRequest,
  type ClientRequest,
  type IncomingHttpHeaders,
  type IncomingMessage,
  type OutgoingHttpHeaders,
  type ServerResponse,
} from 'node:http'
import { request as httpsRequest } from 'node:https'
import { pipeline, type Duplex } from 'node:stream'
import type { Settings } from '../src/common/config'
import { keyHeader, keyProtocol } from '../src/common/deviceKey'
import { servicePathOf } from '../src/common/servicePath'
import { inPlainLetters } from './fileNames'
import { hangUp } from './replies'

/** The service address that a relay path stands for, when it belongs to a service that the settings name. */
export function serviceBehind(path: string, settings: Settings): URL | null {
  const [, scheme, rest] = /^\/service\/(https?|wss?)\/(.+)$/.exec(path) ?? []
  if (!scheme || !URL.canParse(`${scheme}://${rest}`)) return null
  const target = new URL(`${scheme}://${rest}`)
  return servicesOf(settings).includes(target.origin) ? target : null
}

export const servicesOf = (settings: Settings) =>
  [
    settings.baseUrlNest,
    settings.baseUrlPHP,
    settings.paymentBaseUrl,
    settings.cloudFront,
    settings.syncUrl,
    settings.trackingHost,
    settings.sentryDSN,
  ]
    .filter((address) => URL.canParse(address))
    .map((address) => new URL(address).origin)

/** What is added to a request on its way, and what becomes of its outcome. */
export interface Way {
  headers?: IncomingHttpHeaders
  /** A service that is silent for so many milliseconds counts as unreachable. */
  timeout?: number
  onReply(reply: IncomingMessage, response: ServerResponse): unknown
  onUnreachable(response: ServerResponse): void
}

const serviceWay = (target: URL): Way => ({
  onReply(reply, response) {
    response.writeHead(reply.statusCode ?? 502, returned(reply.headers, target))
    pipeline(reply, response, () => {})
  },
  onUnreachable: (response) => response.writeHead(502, { 'x-service-unreachable': '1' }).end(),
})

/** Passes a request on to a service, and its reply back. A reply that can't be passed on counts as none. */
export async function relay(target: URL, request: IncomingMessage, response: ServerResponse, way = serviceWay(target)) {
  const upstream = open(target, request, way.headers)
  if (way.timeout) upstream.setTimeout(way.timeout, () => upstream.destroy(new Error('No answer')))
  response.on('close', () => upstream.destroy())
  request.pipe(upstream)
  const ownHeaders = response.getHeaders()
  try {
    const [reply] = await answerOf<[IncomingMessage]>('response', upstream)
    if (reply.statusCode! < 200) throw new Error('No answer')
    const { 'content-disposition': disposition } = reply.headers
    if (disposition) reply.headers['content-disposition'] = inPlainLetters(disposition)
    await way.onReply(reply, response)
  } catch {
    // The window gets a reply even now. If its connection were cut instead, Chromium would send the request again, a
    // payment included.
    if (response.headersSent) return void response.destroy()
    withdrawHeaders(response, ownHeaders)
    way.onUnreachable(response)
  }
}

/** The same for a WebSocket: once both sides agree, the bytes flow through untouched. */
export async function relaySocket(target: URL, request: IncomingMessage, socket: Duplex, head: Buffer, more = {}) {
  const upstream = open(target, request, { ...more, connection: 'Upgrade', upgrade: 'websocket' })
  upstream.on('response', ({ statusCode, statusMessage }) => hangUp(socket, `${statusCode} ${statusMessage}`))
  socket.on('close', () => upstream.destroy())
  upstream.end()
  const agreement = await answerOf<[IncomingMessage, Duplex, Buffer]>('upgrade', upstream).catch(() => null)
  if (!agreement) return hangUp(socket, '502 Bad Gateway')
  const [reply, service, serviceHead] = agreement
  // The app names its key as the WebSocket's protocol. The reply repeats it, or the browser would hang up.
  const agreed = { ...without(/^set-cookie$/, reply.headers), ...keyAsProtocol(request.headers) }
  const lines = Object.entries(agreed).map(([name, value]) => `${name}: ${value}\r\n`)
  socket.write(`HTTP/1.1 101 Switching Protocols\r\n${lines.join('')}\r\n`)
  socket.write(serviceHead)
  service.write(head)
  socket.pipe(service).pipe(socket)
  socket.on('close', () => service.destroy())
  service.on('close', () => socket.destroy()).on('error', () => service.destroy())
}

/** Waits for the service's answer. Fails when the service hangs up, or answers with something else. */
const answerOf = <Answer extends unknown[]>(event: 'response' | 'upgrade', upstream: ClientRequest) =>
  new Promise<Answer>((resolve, reject) => {
    upstream.on(event, (...answer) => resolve(answer as unknown as Answer))
    upstream.on('error', reject).on('close', () => reject(new Error('No answer')))
  })

function withdrawHeaders(response: ServerResponse, kept: OutgoingHttpHeaders): void {
  for (const name of response.getHeaderNames()) response.removeHeader(name)
  for (const [name, value] of Object.entries(kept)) response.setHeader(name, value!)
  response.statusMessage = ''
}

function open(target: URL, { method, headers }: IncomingMessage, more: IncomingHttpHeaders = {}) {
  const address = new URL(target.href.replace(/^ws/, 'http'))
  const send = address.protocol === 'https:' ? httpsRequest : httpRequest
  return send(address, { method, headers: { ...passedOn(headers), ...relayMark, ...more } })
}

/**
 * Tells a service that others ask through this host. A service on this machine would else take every phone for one of
 * the machine's own windows, which may do more.
 */
export const relayMark = { via: '1.1 device-host' }

/**
 * Headers that no service gets, because they concern the window and its host only. The device's credential is in them.
 */
const ownHeaders = /^(host|cookie|origin|referer|connection|keep-alive|upgrade|te|trailer|proxy-.*|sec-fetch-.*)$/

function passedOn(headers: IncomingHttpHeaders): IncomingHttpHeaders {
  const passed = without(ownHeaders, headers)
  delete passed[keyHeader]
  if (keyAsProtocol(headers)) delete passed['sec-websocket-protocol']
  return passed
}

const keyAsProtocol = ({ 'sec-websocket-protocol': protocol }: IncomingHttpHeaders) =>
  protocol?.startsWith(keyProtocol) ? { 'sec-websocket-protocol': protocol } : null

const serviceHeaders = /^(connection|keep-alive|set-cookie|clear-site-data|service-worker-allowed|access-control-.*)$/

/** A page or script of a service must never run as part of the app. */
function returned({ location, ...headers }: IncomingHttpHeaders, target: URL): IncomingHttpHeaders {
  // A browser that is sent on takes the device's key along, so it is only sent to where the host relays it. An address
  // that can't be read here is left out: the browser might still follow it.
  const next = location && URL.canParse(location, target.href) && servicePathOf(new URL(location, target))
  return {
    ...without(serviceHeaders, headers),
    ...(next && { location: next }),
    'content-security-policy': 'sandbox',
    'x-content-type-options': 'nosniff',
  }
}

export const without = (names: RegExp, headers: IncomingHttpHeaders) =>
  Object.fromEntries(Object.entries(headers).filter(([name]) => !names.test(name)))
