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

/** The back office's cookies come to the app's port too: as many as a browser keeps must not shut it. */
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
  const isPaired = (request: IncomingMessage) => devices.isPaired(credentialOf(request))

  return {
    /** False for a foreign name that somebody has pointed at this machine. */
    isMeant: ({ headers }: IncomingMessage) => headers.host === host,
    isPaired,
    /** A device that is removed at the counter is out at once, not when it next asks. */
    endOnRemoval(request: IncomingMessage, line: Writable): void {
      const check = setInterval(() => isPaired(request) || line.destroy(), removalsCheckedEvery)
      line.once('close', () => clearInterval(check))
    },
    /** False when the page of another origin asks, or leads the browser here. */
    isFromOwnPage: ({ headers }: IncomingMessage) =>
      (headers.origin ?? door.origin) === door.origin &&
      ['same-origin', 'none', undefined].includes(headers['sec-fetch-site'] as string | undefined),
    credentialOf,
    giveCookie: cookie.give,
    /** A device that has got in by its key alone has lost its cookie, which frames and pictures need. */
    restoreCookie(request: IncomingMessage, response: ServerResponse): void {
      const credential = credentialOf(request)
      if (!cookie.holds(request, credential)) cookie.give(request, response, credential)
    },
  }
}

/** The app keeps a copy of its credential, since any page of the back office can crowd a cookie out. */
function keysIn({ headers }: IncomingMessage): string[] {
  const { [keyHeader]: key, 'sec-websocket-protocol': protocol } = headers
  if (protocol?.startsWith(keyProtocol)) return [protocol.slice(keyProtocol.length)]
  return typeof key === 'string' ? [key] : []
}

export type Watch = ReturnType<typeof createWatch>
