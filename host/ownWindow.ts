import type { IncomingMessage } from 'node:http'
import type { Writable } from 'node:stream'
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

const yearInSeconds = 365 * 24 * 3600
const removalsCheckedEvery = 1000

/** Tells a paired device's own window from everybody else who can reach the port. */
export function createWatch(door: Door, devices: Devices) {
  const { host, protocol, port } = new URL(door.origin)
  const isSecure = protocol === 'https:'
  // Cookies are shared by all ports of a machine, so the name tells this host's from another's.
  const cookie = `${isSecure ? '__Host-' : ''}corvana-device-${port}`
  // A script of the back office can't change the cookie, but it can lay another of the same name in front of it.
  const credentialOf = ({ headers }: IncomingMessage) => {
    const cookies = headers.cookie?.split('; ').filter((text) => text.startsWith(`${cookie}=`)) ?? []
    const credentials = cookies.map((text) => text.slice(cookie.length + 1))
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
    /** Scripts can't read it, no other site can make the browser send it, and from a full jar it goes last. */
    cookieFor: (credential: string) =>
      `${cookie}=${credential}; Path=/; Max-Age=${yearInSeconds}; HttpOnly; SameSite=Strict; Priority=High` +
      (isSecure ? '; Secure' : ''),
  }
}

export type Watch = ReturnType<typeof createWatch>
