import { createHash, timingSafeEqual } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Inside } from './inside'
import type { Door, Watch } from './ownWindow'
import { devicesPage, pairingPage } from './pages'
import { readForm, redirect, sendPage, type Answer } from './replies'

/** How a new device gets in: this machine's browsers by the address that the start prints, all others by a code. */
export function createPairing(door: Door, watch: Watch, { devices, codes, app, launchKey, isAfresh }: Inside) {
  const letIn = (request: IncomingMessage, response: ServerResponse) => {
    if (isAfresh && watch.credentialOf(request)) response.setHeader('clear-site-data', '"storage"')
    watch.giveCookie(request, response, devices.pair(kindOf(request)))
    response.writeHead(303, { location: '/' }).end()
  }

  /**
   * The app opens without a cookie too. It then shows the key that it has kept, or asks to be paired if it has none.
   */
  const openApp: Answer = (request, response, url) => {
    const key = url.searchParams.get('key')
    const isPaired = watch.isPaired(request)
    if (!key) {
      if (isPaired) watch.giveCookie(request, response, watch.credentialOf(request))
      return app.send(request, response, url)
    }
    if (isPaired) return redirect(response, '/')
    if (door.isCounter && isSame(key, launchKey)) return letIn(request, response)
    redirect(response, '/pair')
  }

  const askForCode: Answer = (request, response) =>
    watch.isPaired(request) ? redirect(response, '/') : sendPage(response, pairingPage(door.isCounter))

  const takeCode: Answer = async (request, response) => {
    const code = (await readForm(request)).get('code') ?? ''
    const outcome = codes.redeem(code, request.socket.remoteAddress ?? '')
    if (outcome === 'accepted') return letIn(request, response)
    const trouble = outcome === 'wrong' ? 'This code is wrong or no longer valid.' : 'Too many tries. Wait a minute.'
    sendPage(response, pairingPage(door.isCounter, trouble), outcome === 'wrong' ? 403 : 429)
  }

  const showDevices: Answer = async (request, response) => {
    const offer = door.invitation ? { address: door.invitation, code: codes.issue() } : null
    sendPage(response, await devicesPage(offer, devices.list(), devices.find(watch.credentialOf(request))))
  }

  const removeDevice: Answer = async (request, response) => {
    devices.remove((await readForm(request)).get('id') ?? '')
    redirect(response, '/devices')
  }

  return { openApp, askForCode, takeCode, showDevices, removeDevice }
}

function isSame(key: string, launchKey: string): boolean {
  const [one, other] = [key, launchKey].map((text) => createHash('sha256').update(text).digest())
  return timingSafeEqual(one, other)
}

function kindOf({ headers }: IncomingMessage): string {
  const agent = headers['user-agent'] ?? ''
  const kinds = { iPad: /iPad/, iPhone: /iPhone/, 'Android phone': /Android.*Mobile/, 'Android tablet': /Android/ }
  return Object.entries(kinds).find(([, pattern]) => pattern.test(agent))?.[0] ?? 'Computer'
}
