import type { IncomingMessage, ServerResponse } from 'node:http'

const yearInSeconds = 365 * 24 * 3600
/** Scripts can't read it, no other site can make the browser send it, and from a full jar it goes last. */
const attributes = 'Path=/; HttpOnly; SameSite=Strict; Priority=High'

/**
 * The cookie that holds a device's credential. Browsers let no script set one of the guarded name, but not all of them
 * take it from http://localhost: so a browser has one of a plain name too, until it has shown the other.
 */
export function deviceCookie(origin: string) {
  const { protocol, port } = new URL(origin)
  // Cookies are shared by all ports of a machine, so the name tells this host's from another's.
  const name = `corvana-device-${port}`
  const guarded = `__Host-Http-${name}`
  const plain = protocol === 'https:' ? `__Host-${name}` : name
  const guardedIn = (request: IncomingMessage) => valuesOf(guarded, request)
  const plainIn = (request: IncomingMessage) => valuesOf(plain, request)

  return {
    guardedIn,
    plainIn,
    holds: (request: IncomingMessage, credential: string) =>
      [...guardedIn(request), ...plainIn(request)].includes(credential),
    give(request: IncomingMessage, response: ServerResponse, credential: string): void {
      const takesGuarded = guardedIn(request).includes(credential)
      response.setHeader('set-cookie', [
        cookieLine(guarded, credential, yearInSeconds),
        cookieLine(plain, credential, takesGuarded ? 0 : yearInSeconds),
      ])
    },
  }
}

const cookieLine = (name: string, value: string, seconds: number) =>
  `${name}=${value}; Max-Age=${seconds}; ${attributes}${name.startsWith('__Host-') ? '; Secure' : ''}`

/** There may be several: a script can lay a cookie of the plain name in front of the real one. */
const valuesOf = (name: string, { headers: { cookie = '' } }: IncomingMessage) =>
  cookie.split('; ').flatMap((text) => (text.startsWith(`${name}=`) ? text.slice(name.length + 1) : []))
