import type { IncomingMessage, ServerResponse } from 'node:http'

const yearInSeconds = 365 * 24 * 3600
const mostValues = 5
/**
 * Scripts can't read the cookie, and no other site can make the browser send it. When a site has too many cookies, the
 * browser drops this one last.
 */
const attributes = 'Path=/; HttpOnly; SameSite=Strict; Priority=High'

/**
 * The cookie that holds a device's credential. Its guarded name is one that browsers let no script set. Some of them
 * refuse that name from http://localhost, so a browser also gets a cookie with a plain name, until it has sent the
 * guarded one.
 */
export function deviceCookie(origin: string) {
  const { protocol, port } = new URL(origin)
  // All ports of a machine share their cookies, so the name tells those of two hosts apart.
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

/**
 * The first cookies of that name. A page's script can set one or two that come before the real one; whoever sends
 * thousands would have the host check each.
 */
function valuesOf(name: string, { headers: { cookie = '' } }: IncomingMessage): string[] {
  const values: string[] = []
  const sameName = new RegExp(`(?:^|; )${name}=([^;]*)`, 'g')
  for (let found; values.length < mostValues && (found = sameName.exec(cookie));) values.push(found[1])
  return values
}
