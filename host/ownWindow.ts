import type { IncomingMessage } from 'node:http'
import type { Devices } from './devices'

/** The one address under which a kind of device reaches the host. */
export interface Door {
  origin: string
  isCounter: boolean
  /** Where tablets and phones begin, when they may. */
  invitation: string | null
}

const yearInSeconds = 365 * 24 * 3600

/** Tells a paired device's own window from everybody else who can reach the port. */
export function createWatch(door: Door, devices: Devices) {
  const { host, protocol, port } = new URL(door.origin)
  const isSecure = protocol === 'https:'
  // Cookies are shared by all ports of a machine, so the name tells this host's from another's.
  const cookie = `${isSecure ? '__Host-' : ''}corvana-device-${port}`
  const credentialOf = ({ headers }: IncomingMessage) =>
    headers.cookie?.split('; ').find((text) => text.startsWith(`${cookie}=`))?.slice(cookie.length + 1) ?? ''

  return {
    /** False for a foreign name that somebody has pointed at this machine. */
    isMeant: ({ headers }: IncomingMessage) => headers.host === host,
    isPaired: (request: IncomingMessage) => devices.isPaired(credentialOf(request)),
    /** False when the page of another origin asks, or leads the browser here. */
    isFromOwnPage: ({ headers }: IncomingMessage) =>
      (headers.origin ?? door.origin) === door.origin &&
      ['same-origin', 'none', undefined].includes(headers['sec-fetch-site'] as string | undefined),
    credentialOf,
    /** Page scripts can't read it, and no other site's page can make the browser send it. */
    cookieFor: (credential: string) =>
      `${cookie}=${credential}; Path=/; Max-Age=${yearInSeconds}; HttpOnly; SameSite=Strict${isSecure ? '; Secure' : ''}`,
  }
}

export type Watch = ReturnType<typeof createWatch>
