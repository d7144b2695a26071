import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Writable } from 'node:stream'
import { keyHeader, keyProtocol } from '../src/common/deviceKey'
import { deviceCookie } from './deviceCookie'
import type { Devices } from './devices'

/** The one address under which a kind of device reaches the host. */
export interface Door {
  origin: string
  isCounter: boolean
  /** Where tablets and phones begin, when they may. */
  invitation: string | null
}

/**
 * Browsers send the back office's cookies to the app's port too. A page that sets as many as a browser keeps must not
 * make the app's requests too long to be answered.
 */
export const roomForCookies = { maxHeaderSize: 800_000 }

const removalsCheckedEvery = 1000

/** Tells a paired device's own window from everybody else who can reach the port. */
export function createWatch(door: Door, devices: Devices) {
  const { host } = new URL(door.origin)
  const cookie = deviceCookie(door.origin)
  const credentialOf = (request: IncomingMessage) => {
    const credentials = [...cookie.guardedIn(request), ...keysIn(request), ...cookie.plainIn(request)]
    return credentials.find(devices.isPaired) ?? credentials.find(devices.isRemoved) ?? credentials[0] ?? ''
  }
  const isPaired = (request: IncomingMessage) => devices.receive(credentialOf(request))

  return {
    /**
     * False if the browser asked for another host name. Somebody's web site could point its own name at this machine,
     * and its pages would count as the host's own.
     */
    isMeant: ({ headers }: IncomingMessage) => headers.host === host,
    isPaired,
    /**
     * Cuts a connection within a second after its device was removed at the counter. A WebSocket would else last all
     * evening.
     */
    endOnRemoval(request: IncomingMessage, line: Writable): void {
      const check = setInterval(() => isPaired(request) || line.destroy(), removalsCheckedEvery)
      line.once('close', () => clearInterval(check))
    },
    /** False for requests from pages of another origin, and for visits to which another site has led the browser. */
    isFromOwnPage: ({ headers }: IncomingMessage) =>
      (headers.origin ?? door.origin) === door.origin &&
      ['same-origin', 'none', undefined].includes(headers['sec-fetch-site'] as string | undefined),
    credentialOf,
    giveCookie: cookie.give,
    /** Gives a device its cookie back when it got in by its key alone: frames and pictures can't send the key. */
    restoreCookie(request: IncomingMessage, response: ServerResponse): void {
      const credential = credentialOf(request)
      if (!cookie.holds(request, credential)) cookie.give(request, response, credential)
    },
  }
}

/**
 * The credential that the app itself sends along. The app keeps a copy, since any page of the back office can make the
 * browser drop the cookie.
 */
function keysIn({ headers }: IncomingMessage): string[] {
  const { [keyHeader]: key, 'sec-websocket-protocol': protocol } = headers
  if (protocol?.startsWith(keyProtocol)) return [protocol.slice(keyProtocol.length)]
  return typeof key === 'string' ? [key] : []
}

export type Watch = ReturnType<typeof createWatch>
