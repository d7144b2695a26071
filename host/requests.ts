import { createHash, timingSafeEqual } from 'node:crypto'
import type { IncomingMessage, RequestListener, Server, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import type { Settings } from '../src/common/config'
import type { HostCalls } from '../src/common/hostCalls'
import { sendAppFile } from './appFiles'
import type { Capabilities } from './capabilities'
import type { Devices } from './devices'
import { createWatch, type Door } from './ownWindow'
import { comeBackPage, devicesPage, pairingPage } from './pages'
import type { PairingCodes } from './pairingCodes'
import { relay, relaySocket, serviceBehind } from './relay'

export interface Inside {
  settings: Settings
  capabilities: Capabilities
  devices: Devices
  codes: PairingCodes
  appDir: string
  /** Lets the browsers of this machine in: it stands in the address that the start prints. */
  launchKey: string
}

type Answer = (request: IncomingMessage, response: ServerResponse, url: URL) => unknown

/** Lets a server answer at one of the host's doors. */
export const serveApp = (server: Server, door: Door, inside: Inside): Server =>
  server.on('request', answerRequests(door, inside)).on('upgrade', answerUpgrades(door, inside))

function answerRequests(door: Door, inside: Inside): RequestListener {
  const { settings, capabilities, devices, codes, appDir, launchKey } = inside
  const watch = createWatch(door, devices)

  const letIn = (request: IncomingMessage, response: ServerResponse) => {
    const credential = devices.pair(nameOf(request))
    response.writeHead(303, { 'set-cookie': watch.cookieFor(credential), location: '/' }).end()
  }

  const openApp: Answer = (request, response, url) => {
    const key = url.searchParams.get('key')
    if (watch.isPaired(request)) {
      if (key) return redirect(response, '/')
      response.setHeader('set-cookie', watch.cookieFor(watch.credentialOf(request)))
      return sendAppFile(appDir, '/', response)
    }
    if (door.isCounter && key && isSame(key, launchKey)) return letIn(request, response)
    redirect(response, '/pair')
  }

  const pair: Answer = async (request, response) => {
    if (request.method !== 'POST') return sendPage(response, pairingPage(door.isCounter))
    const code = new URLSearchParams(await readText(request)).get('code') ?? ''
    const outcome = codes.redeem(code)
    if (outcome === 'accepted') return letIn(request, response)
    const trouble = outcome === 'wrong' ? 'This code is wrong or no longer valid.' : 'Too many tries. Wait a minute.'
    sendPage(response, pairingPage(door.isCounter, trouble), outcome === 'wrong' ? 403 : 429)
  }

  const showDevices: Answer = async (_request, response) => {
    const offer = door.invitation ? { address: door.invitation, code: codes.issue() } : null
    sendPage(response, await devicesPage(offer, devices.list()))
  }

  const removeDevice: Answer = async (request, response) => {
    devices.remove(new URLSearchParams(await readText(request)).get('id') ?? '')
    redirect(response, '/devices')
  }

  const call: Answer = async (request, response, { pathname }) => {
    const name = pathname.slice('/host/call/'.length)
    if (!Object.hasOwn(capabilities, name)) return sendJson(response, 404, { code: 'unknown-call', message: name })
    try {
      const args = JSON.parse(await readText(request))
      const answer = capabilities[name as keyof HostCalls] as (args: unknown) => Promise<unknown>
      sendJson(response, 200, { reply: await answer(args) })
    } catch (cause) {
      const { code = 'failed', message } = cause as NodeJS.ErrnoException
      sendJson(response, 500, { code, message })
    }
  }

  const passOn: Answer = (request, response, { pathname, search }) => {
    const service = serviceBehind(pathname + search, settings)
    if (service) relay(service, request, response)
    else sendJson(response, 403, { code: 'unknown-service', message: 'The settings name no such service' })
  }

  const forPairedOnly: Answer = (request, response, url) => {
    const { pathname } = url
    if (!watch.isPaired(request)) return sendJson(response, 401, { code: 'not-paired', message: 'Pair this device first' })
    if (pathname === '/host/settings') return sendJson(response, 200, settings)
    if (pathname.startsWith('/host/call/') && request.method === 'POST') return call(request, response, url)
    if (pathname.startsWith('/service/')) return passOn(request, response, url)
    if (door.isCounter && pathname === '/devices') return showDevices(request, response, url)
    if (door.isCounter && pathname === '/devices/remove' && request.method === 'POST') return removeDevice(request, response, url)
    sendJson(response, 404, { code: 'unknown-call', message: pathname })
  }

  const answer = (request: IncomingMessage, response: ServerResponse) => {
    const url = new URL(request.url ?? '/', door.origin)
    const { pathname } = url
    if (!watch.isMeant(request)) return sendElsewhere(door, request, response)
    if (pathname === '/hello') return response.writeHead(204).end()
    const isPublicFile = !/^\/($|pair$|host\/|service\/|devices)/.test(pathname)
    if (isPublicFile) return sendAppFile(appDir, pathname, response)
    if (!watch.isFromOwnPage(request)) {
      const isVisit = request.method === 'GET' && request.headers['sec-fetch-mode'] === 'navigate'
      return isVisit ? sendPage(response, comeBackPage(pathname + url.search)) : refuse(response)
    }
    if (pathname === '/') return openApp(request, response, url)
    if (pathname === '/pair') return pair(request, response, url)
    return forPairedOnly(request, response, url)
  }

  return async (request, response) => {
    response.setHeader('x-frame-options', 'DENY')
    response.setHeader('x-content-type-options', 'nosniff')
    try {
      await answer(request, response)
    } catch (cause) {
      const isMalformed = cause instanceof URIError || (cause as NodeJS.ErrnoException).code === 'ERR_INVALID_URL'
      if (!isMalformed) console.error(`${request.method} ${request.url?.split('?')[0]} failed`, cause)
      if (response.headersSent) response.destroy()
      else sendJson(response, 400, { code: 'failed', message: 'The request could not be answered' })
    }
  }
}

// WebSockets go to services only.
function answerUpgrades(door: Door, { settings, devices }: Inside) {
  const watch = createWatch(door, devices)
  return (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    socket.on('error', () => socket.destroy())
    const service = serviceBehind(request.url ?? '', settings)
    const isAllowed = watch.isMeant(request) && watch.isFromOwnPage(request) && watch.isPaired(request)
    if (service && isAllowed) relaySocket(service, request, socket, head)
    else socket.end('HTTP/1.1 403 Forbidden\r\n\r\n')
  }
}

// "127.0.0.1" in place of "localhost" would be another address, and so another database.
function sendElsewhere({ origin, isCounter }: Door, { headers, method, url }: IncomingMessage, response: ServerResponse) {
  const isOtherSpelling = isCounter && /^(127\.0\.0\.1|\[::1\])(:\d+)?$/.test(headers.host ?? '')
  if (isOtherSpelling && method === 'GET') redirect(response, origin + url)
  else refuse(response, 421)
}

const refuse = (response: ServerResponse, status = 403) =>
  sendJson(response, status, { code: 'foreign-window', message: "Only the app's own window may ask" })

function isSame(key: string, launchKey: string): boolean {
  const [one, other] = [key, launchKey].map((text) => createHash('sha256').update(text).digest())
  return timingSafeEqual(one, other)
}

function nameOf({ headers }: IncomingMessage): string {
  const agent = headers['user-agent'] ?? ''
  const kinds = { iPad: /iPad/, iPhone: /iPhone/, 'Android phone': /Android.*Mobile/, 'Android tablet': /Android/ }
  return Object.entries(kinds).find(([, pattern]) => pattern.test(agent))?.[0] ?? 'Computer'
}

async function readText(request: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk)
  return Buffer.concat(chunks).toString()
}

const redirect = (response: ServerResponse, location: string) => response.writeHead(302, { location }).end()

function sendPage(response: ServerResponse, html: string, status = 200): void {
  response.writeHead(status, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' }).end(html)
}

function sendJson(response: ServerResponse, status: number, value: unknown): void {
  response.writeHead(status, { 'content-type': 'application/json', 'cache-control': 'no-store' })
  response.end(JSON.stringify(value))
}
