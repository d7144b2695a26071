/*
 * Answers the requests that pair a browser, and those with which paired devices are listed and
 * removed. The launch key and a typed code are two ways to the same end: `letIn` enters the device
 * in the list, gives it the cookie and sends it to the app. The answers share the door, which
 * decides what is offered, and the watch, which finds the credential in a request.
 */
import { createHash, timingSafeEqual } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { appleDeviceOf } from '../src/common/appleDevice'
import type { Inside } from './inside'
import type { Door, Watch } from './ownWindow'
import { devicesPage, languageOf, pairingPage } from './pages'
import { readForm, redirect, sendPage, type Answer } from './replies'

/** How a new device gets in: this machine's browsers by the address that the start prints, all others by a code. */
export function createPairing(door: Door, watch: Watch, { devices, codes, app, launchKey, isAfresh }: Inside) {
  const letIn = (request: IncomingMessage, response: ServerResponse, touchPoints = 0) => {
    // Any credential, even one that is no longer paired, shows that this browser was here before.
    // On a fresh start it is told to drop what it stored then.
    if (isAfresh && watch.credentialOf(request)) response.setHeader('clear-site-data', '"storage"')
    // The cookie is a header, so it has to be set before `writeHead`.
    watch.giveCookie(request, response, devices.pair(kindOf(request, touchPoints)))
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
    // The redirect takes the key out of the address.
    if (isPaired) return redirect(response, '/')
    if (door.isCounter && isSame(key, launchKey)) return letIn(request, response)
    redirect(response, '/pair')
  }

  const askForCode: Answer = (request, response) =>
    watch.isPaired(request)
      ? redirect(response, '/')
      : sendPage(response, pairingPage(languageOf(request), door.isCounter))

  const takeCode: Answer = async (request, response) => {
    const form = await readForm(request)
    const outcome = codes.redeem(form.get('code') ?? '', request.socket.remoteAddress ?? '')
    // A missing or empty field becomes 0 here.
    if (outcome === 'accepted') return letIn(request, response, Number(form.get('touchPoints')))
    const [status, trouble] = outcome === 'wrong' ? ([403, 'wrongCode'] as const) : ([429, 'tooManyTries'] as const)
    sendPage(response, pairingPage(languageOf(request), door.isCounter, trouble), status)
  }

  const showDevices: Answer = async (request, response) => {
    // Each visit issues another code; earlier ones stay valid until they are used or run out.
    const offer = door.invitation ? { address: door.invitation, code: codes.issue() } : null
    const own = devices.find(watch.credentialOf(request))
    sendPage(response, await devicesPage(languageOf(request), offer, devices.list(), own))
  }

  const removeDevice: Answer = async (request, response) => {
    devices.remove((await readForm(request)).get('id') ?? '')
    redirect(response, '/devices')
  }

  return { openApp, askForCode, takeCode, showDevices, removeDevice }
}

function isSame(key: string, launchKey: string): boolean {
  // `timingSafeEqual` throws if the lengths differ. The hashes are 32 bytes each, whatever key was
  // sent.
  const [one, other] = [key, launchKey].map((text) => createHash('sha256').update(text).digest())
  return timingSafeEqual(one, other)
}

function kindOf({ headers }: IncomingMessage, touchPoints: number): string {
  const agent = headers['user-agent'] ?? ''
  // The order counts: an Android phone fits the second pattern too. The last one fits every text,
  // even an empty one, so `find` always has a result.
  const others = { 'Android phone': /Android.*Mobile/, 'Android tablet': /Android/, Computer: /^/ }
  return appleDeviceOf(agent, touchPoints) ?? Object.entries(others).find(([, pattern]) => pattern.test(agent))![0]
}
