/*
 * Tests a host that really runs: `beforeAll` starts it on free ports with a temporary data folder,
 * and the tests talk to it over HTTP, HTTPS and WebSockets. Behind it stands `service`, one small
 * server that plays the services, the back office and a store of files, and notes in `received`
 * the headers that reach it. So a test can look at both ends: what the device gets, and what the
 * host has passed on. The host, its list of devices and `cookie` are shared, so later tests see
 * what earlier ones have paired.
 */
import { once } from 'node:events'
import { mkdirSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { createServer, request as httpRequest, type IncomingHttpHeaders } from 'node:http'
import { request as httpsRequest } from 'node:https'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import { VirtualPrinter } from '../backend/printers/virtualPrinter'
import { freePorts } from '../e2e/system'
import { backOfficePortOf } from '../src/common/backOffice'
import { keyHeader, keyProtocol } from '../src/common/deviceKey'
import { ownAddresses } from './address'
import { builtApp } from './appFiles'
import { isPublicAddress } from './downloads'
import { startHost } from './main'

/** Without a network, another of the loopback addresses stands for it. */
const networkAddress = ownAddresses()[0] ?? '127.0.0.2'

const folder = mkdtempSync(join(tmpdir(), 'corvana-host-'))
/**
 * The newest entry is last. HTTP requests and WebSockets both land here, so a test looks at the
 * end of the list right after its own request.
 */
const received: IncomingHttpHeaders[] = []
/**
 * The inline script shows whether the bridge comes before the page's own code, and the é whether
 * the text survives the insertion.
 */
const officePage = '<!doctype html><html lang="ms"><head><script>start()</script></head>Kafé'
/**
 * Passed on unchanged, these headers would keep the app from framing the page, and have the
 * browser delete the device's cookie. The second cookie has a name that begins like the one of a
 * device.
 */
const officeHeaders = {
  'content-type': 'text/html; charset=utf-8',
  'x-frame-options': 'DENY',
  'content-security-policy': "script-src 'nonce-abc'; frame-ancestors 'none'",
  'clear-site-data': '"cookies"',
  'set-cookie': ['theme=dark; Domain=office.example', 'corvana-device-1=taken; Path=/'],
}
const packedHeaders = { 'content-type': 'text/html', 'content-encoding': 'gzip' }
/** What the HTTP server of a test would not send by itself. */
const brokenReplies: Record<string, string> = {
  'a status that is none': '099 Odd\r\nContent-Length: 2\r\n\r\nok',
  'trailers that can have no place': '200 OK\r\nTrailer: x\r\nContent-Length: 2\r\n\r\nok',
  'another protocol': '101 Switching Protocols\r\nConnection: upgrade\r\nUpgrade: other\r\n\r\n',
  'a switch to no protocol': '101 Switching Protocols\r\n\r\n',
  'no end of its headers': '200 OK\r\nContent-Length: 2\r\n',
}
/**
 * Written to the socket as a string, so the é goes out as its two UTF-8 bytes.
 */
const namedFile =
  'HTTP/1.1 200 OK\r\nContent-Length: 1\r\nContent-Disposition: attachment; filename="café.csv"\r\n\r\na'
const service = createServer((request, response) => {
  received.push(request.headers)
  // The last part of the path picks the broken reply, so the same names work through the relay and
  // below `/office/`.
  const broken = brokenReplies[decodeURIComponent(request.url!.split('/').at(-1)!)]
  if (broken) return void request.socket.end(`HTTP/1.1 ${broken}`)
  if (request.url === '/office/named.csv') return void request.socket.end(namedFile)
  const location = new URL(request.url!, 'http://service').searchParams.get('to')
  if (location) response.writeHead(302, { location }).end()
  else if (request.url === '/moved') response.writeHead(302, { location: '/there?a=1' }).end()
  else if (request.url === '/to-router') response.writeHead(302, { location: 'http://127.0.0.1:1/' }).end()
  else if (request.url === '/gone') response.writeHead(404).end('No such file')
  else if (request.url === '/office/down') response.writeHead(503).end('upstream error')
  else if (request.url === '/office/packed') response.writeHead(200, packedHeaders).end(gzipSync(officePage))
  else if (request.url?.startsWith('/office/')) response.writeHead(200, officeHeaders).end(officePage)
  else if (request.url === '/endless') response.write('a')
  else request.pipe(response.writeHead(200, { 'content-type': 'text/html', 'set-cookie': 'service=1' }))
})
const sockets = new WebSocketServer({ server: service })
sockets.on('connection', (socket, request) => {
  received.push(request.headers)
  socket.on('message', (text) => socket.send(`echo ${text}`))
})

let port: number
let servicePort: number
let host: Awaited<ReturnType<typeof startHost>>
let cookie: string

beforeAll(async () => {
  await new Promise<void>((listening) => service.listen(0, '127.0.0.1', listening))
  servicePort = (service.address() as AddressInfo).port
  // The printer's port below is `port + 4`, so five are needed.
  port = await freePorts(5)
  const appDir = join(folder, 'app')
  mkdirSync(appDir)
  writeFileSync(join(appDir, 'index.html'), 'the app')
  writeFileSync(join(appDir, 'app.js'), 'start()')
  writeFileSync(join(appDir, 'app.js.gz'), gzipSync('start()'))
  writeFileSync(join(folder, 'settings.json'), JSON.stringify({ network: networkAddress }))
  host = await startHost({
    port,
    backendPort: servicePort,
    dataDir: folder,
    app: builtApp(appDir),
    printerPort: port + 4,
  })
  // Without its origin, the printed address is a path with a key. Asking for it pairs this test as
  // Computer 1, and the first cookie of the reply is the one with the guarded name.
  cookie = cookieIn(await ask(host.address.replace(`http://localhost:${port}`, '')))
})

afterAll(async () => {
  await host.close()
  sockets.close()
  service.close()
  // `close` lets running replies go on, and the one to `/endless` never finishes, so what is still
  // connected is cut off.
  service.closeAllConnections()
  rmSync(folder, { recursive: true })
})

interface Reply {
  status: number
  headers: IncomingHttpHeaders
  text: string
}
interface Question {
  method?: string
  headers?: Record<string, string>
  body?: string
  /** The network's side of the host, with the certificate authority that the device trusts. */
  ca?: Buffer | string
  hostname?: string
  port?: number
}

/**
 * Sends one request and collects the whole reply. Redirections aren't followed, so a test can read
 * `location`, and the path goes out just as written, with its dots and escapes. There is no shared
 * agent: each question has its own connection, which a broken reply can't spoil for the next.
 */
function ask(path: string, question: Question = {}): Promise<Reply> {
  const { method = 'GET', headers, body, ca, hostname = 'localhost', port: at = port } = question
  return new Promise((resolve, reject) => {
    const send = ca ? httpsRequest : httpRequest
    const request = send({ hostname, port: at, path, method, headers, ca, agent: false }, async (response) => {
      const chunks: Buffer[] = []
      for await (const chunk of response) chunks.push(chunk)
      resolve({ status: response.statusCode!, headers: response.headers, text: Buffer.concat(chunks).toString() })
    })
    request.on('error', reject).end(body)
  })
}

const cookieIn = ({ headers }: Reply) => headers['set-cookie']![0].split(';')[0]
/**
 * A credential is base64url without padding, so the pair's only `=` is the one after the name.
 */
const credentialIn = (pair: string) => pair.split('=')[1]
const ping = { method: 'POST', body: JSON.stringify({ host: '127.0.0.1', timeout: 500 }) }

describe('who gets in', () => {
  test('the printed address pairs this machine, again and again', async () => {
    expect((await ask('/', { headers: { cookie } })).text).toBe('the app')
    // What follows the port is the same key as before. It isn't used up, and gives this second
    // visit a credential of its own.
    expect(cookieIn(await ask(host.address.split(`${port}`)[1]))).not.toBe(cookie)
  })

  test('a script goes out packed to whoever can unpack it', async () => {
    const plain = await ask('/app.js', { headers: { cookie } })
    // `fetch` unpacks the reply itself, so the texts are equal and only the header shows the
    // difference. Of the two encodings offered, the app's folder has a packed file for gzip alone.
    const packed = await fetch(`http://localhost:${port}/app.js`, {
      headers: { cookie, 'accept-encoding': 'br, gzip' },
    })
    expect([plain.headers['content-encoding'], packed.headers.get('content-encoding')]).toEqual([undefined, 'gzip'])
    expect([plain.text, await packed.text()]).toEqual(['start()', 'start()'])
  })

  test('the list of devices tells them apart, and leads a new browser to the page that helps', async () => {
    const { text } = await ask('/devices', { headers: { cookie } })
    // Computer 2 was paired by the first test of this group, so this one needs that one to have
    // run.
    expect(text.match(/Computer \d( <b>[^<]*)?/g)).toEqual(['Computer 1 <b>(this one)', 'Computer 2'])
    expect((await ask('/devices', { headers: { 'sec-fetch-mode': 'navigate' } })).headers.location).toBe('/pair')
  })

  test('a paired window may call and read', async () => {
    const own = { cookie, origin: `http://localhost:${port}` }
    expect((await ask('/host/call/ping', { ...ping, headers: own })).text).toBe('{"reply":true}')
    // JSON that can be read, but holds a value that the call can't use, gives 500. A body that is
    // too long or too deeply nested gives 400, as the last test of this group shows.
    const body = JSON.stringify({ host: '127.0.0.1', timeout: null })
    expect((await ask('/host/call/ping', { ...ping, body, headers: own })).status).toBe(500)
    expect(JSON.parse((await ask('/host/settings', { headers: own })).text).jwtEncryptionKey).toHaveLength(32)
  })

  // 401 means that no paired device is recognised, 403 that a valid credential comes from the
  // wrong page, and 421 that the request names a foreign host. The headers are functions because
  // this table is built before `beforeAll` has set `cookie`.
  test.each<[string, () => Record<string, string>, number]>([
    ['without the credential', () => ({}), 401],
    ['with a made-up credential', () => ({ cookie: `${cookie}x` }), 401],
    ['with a made-up key', () => ({ [keyHeader]: 'made-up' }), 401],
    ['with the key, from another origin', () => ({ [keyHeader]: credentialIn(cookie), origin: 'http://x' }), 403],
    ['from the page of another origin', () => ({ cookie, origin: 'http://localhost:1' }), 403],
    ['from a frame that hides its origin', () => ({ cookie, origin: 'null' }), 403],
    ['from another site, without an origin', () => ({ cookie, 'sec-fetch-site': 'cross-site' }), 403],
    ['under a foreign host name', () => ({ cookie, host: `counter.example:${port}` }), 421],
  ])('nobody gets in %s', async (_, headers, status) => {
    for (const [path, question] of [
      ['/host/call/ping', ping],
      ['/host/settings', {}],
      ['/devices', {}],
      [`/service/http/127.0.0.1:${servicePort}/`, {}],
    ] as const) {
      // The path is part of the comparison so that a failure names it.
      expect([path, (await ask(path, { ...question, headers: headers() })).status]).toEqual([path, status])
    }
  })

  test('a browser keeps the cookie of the plain name until it has shown the guarded one', async () => {
    const plain = `corvana-device-${port}=${credentialIn(cookie)}`
    const given = async (shown: string) => (await ask('/', { headers: { cookie: shown } })).headers['set-cookie']
    // The pair goes into the pattern unescaped, which works because a credential has only letters,
    // digits, `-` and `_`. A `Max-Age` that begins with 1 to 9 keeps the cookie; 0 deletes it.
    const kept = (pair: string) => expect.stringMatching(`^${pair}; Max-Age=[1-9]`)
    expect(await given(plain)).toEqual([kept(`__Host-Http-${plain}`), kept(`${plain}(?!.*Secure)`)])
    expect(await given(`${plain}; ${cookie}`)).toEqual([kept(cookie), expect.stringContaining('Max-Age=0')])
    // A cookie with an unknown credential is not renewed.
    expect(await given(`${plain}x`)).toBeUndefined()
  })

  test('files outside the app stay closed', async () => {
    // The URL parser resolves the first two to `/secrets.json` within the app. It leaves `%2f`
    // alone, so the third keeps its dots until somebody decodes it, and `%zz` can't be decoded at
    // all.
    for (const path of ['/../secrets.json', '/%2e%2e/secrets.json', '/..%2fsecrets.json', '/%zz']) {
      expect((await ask(path, { headers: { cookie } })).status).toBeGreaterThanOrEqual(400)
    }
  })

  test.skipIf(process.platform === 'win32')('secrets are readable by their owner only, by the modes of Unix', () => {
    for (const file of ['secrets.json', 'network.json', 'devices.json', 'launch-key']) {
      // The mask keeps the bits for the group and for others: a mode of 0o600 leaves 0, while
      // 0o644 would leave 0o044.
      expect([file, statSync(join(folder, file)).mode & 0o077]).toEqual([file, 0])
    }
  })

  test('a stranger can fill no memory, and hold nobody up with an endless address', async () => {
    // The address has 200,001 characters, more than the 100,000 of `longestAddress`, so it is
    // refused before it is parsed.
    expect((await ask(`/${'a/'.repeat(100_000)}`)).status).toBe(400)
    expect((await ask('/pair', { method: 'POST', body: 'code='.padEnd(20_000, 'A') })).status).toBe(400)
  })

  test('a call has room for a slip of pictures, not for what would take seconds to read', async () => {
    const call = (body: string) => ask('/host/call/ping', { method: 'POST', body, headers: { cookie } })
    // The spaces added at the end keep the JSON valid, so length alone decides between the first
    // two. The third has only 40,000 characters, and is refused for its depth.
    const bodies = [ping.body.padEnd(3_900_000), ping.body.padEnd(4_100_000), '['.repeat(20_000) + ']'.repeat(20_000)]
    expect((await Promise.all(bodies.map(call))).map(({ status }) => status)).toEqual([200, 400, 400])
  })
})

describe('the way to the services', () => {
  const own = () => ({ cookie, origin: `http://localhost:${port}`, authorization: 'Bearer 1' })

  test('passes requests on without the credential, and keeps foreign pages harmless', async () => {
    const path = `/service/http/127.0.0.1:${servicePort}/api?x=1`
    const reply = await ask(path, { method: 'POST', body: 'order', headers: own() })
    // A bare `sandbox` lets a page from a service run no scripts, although it arrives from the
    // app's own origin.
    expect(reply).toMatchObject({ status: 200, text: 'order', headers: { 'content-security-policy': 'sandbox' } })
    expect(reply.headers['set-cookie']).toBeUndefined()
    expect(received.at(-1)).toMatchObject({
      authorization: 'Bearer 1',
      host: `127.0.0.1:${servicePort}`,
      via: '1.1 device-host',
    })
    expect(received.at(-1)).not.toHaveProperty('cookie')
    const moved = await ask(`/service/http/127.0.0.1:${servicePort}/moved`, { headers: own() })
    // The service has answered with `/there?a=1`. Left like that, it would lead to a path of the
    // host itself.
    expect(moved.headers.location).toBe(`/service/http/127.0.0.1:${servicePort}/there?a=1`)
  })

  test("the device's key stands for a lost cookie, brings it back, and reaches no service", async () => {
    const key = String((await ask('/host/settings', { headers: { cookie } })).headers[keyHeader])
    const reply = await ask(`/service/http/127.0.0.1:${servicePort}/`, { headers: { [keyHeader]: key } })
    expect([reply.status, cookieIn(reply)]).toEqual([200, cookie])
    // A browser's WebSocket can't be given headers, so the key travels as the name of a protocol.
    const socket = new WebSocket(`ws://localhost:${port}/service/ws/127.0.0.1:${servicePort}/sync`, keyProtocol + key)
    await once(socket, 'open')
    socket.close()
    // The last two entries are the request and the WebSocket from above. Their whole headers are
    // searched, since the key could also slip through in the list of protocols.
    expect(JSON.stringify(received.slice(-2))).not.toContain(key)
  })

  test.each(['https://elsewhere.example/', 'http://xn--a.example/', 'http://a%20b.example/', 'x:../../host/settings'])(
    'a service that sends the app on to %s leads the key nowhere but to the relay',
    async (to) => {
      const path = `/service/http/127.0.0.1:${servicePort}/?${new URLSearchParams({ to })}`
      const { status, headers } = await ask(path, { headers: own() })
      // A browser that follows a redirection sends its custom headers along, the key too. So the
      // reply must either have no `location`, for which "nowhere" stands here, or one that leads
      // through the relay again.
      expect([status, headers.location ?? 'nowhere']).toEqual([302, expect.stringMatching(/^nowhere|^\/service\/http/)])
    },
  )

  test('leads to configured services only', async () => {
    // The first is the host itself. The last begins like the configured service, but what stands
    // before the `@` is a user's name, and the server would be example.com.
    for (const target of [`127.0.0.1:${port}/`, '169.254.169.254/latest', `127.0.0.1:${servicePort}@example.com/`]) {
      expect([target, (await ask(`/service/http/${target}`, { headers: own() })).status]).toEqual([target, 403])
    }
  })

  test('carries WebSockets for paired windows', async () => {
    const address = `ws://localhost:${port}/service/ws/127.0.0.1:${servicePort}/sync`
    const socket = new WebSocket(address, { headers: own() })
    socket.on('open', () => socket.send('hello'))
    expect(String(await new Promise((resolve) => socket.once('message', resolve)))).toBe('echo hello')
    socket.close()
    const stranger = new WebSocket(address, { headers: { ...own(), origin: 'http://elsewhere.example' } })
    expect(await new Promise((resolve) => stranger.once('error', ({ message }) => resolve(message)))).toMatch('403')
  })
})

describe('what would end the host ends one connection', () => {
  test.each(Object.keys(brokenReplies))('a service answers with %s', async (reply) => {
    const path = encodeURIComponent(reply)
    const headers = { cookie, accept: 'text/html' }
    const relayed = await ask(`/service/http/127.0.0.1:${servicePort}/${path}`, { headers })
    // The extra header tells the app that the host has given this answer, and not the service,
    // which could send a 502 of its own.
    expect([relayed.status, relayed.headers]).toMatchObject([502, { 'x-service-unreachable': '1' }])
    const page = await ask(`/office/${path}`, { headers, port: backOfficePortOf(port) })
    // A status of 0 says that no usable reply has come. When the back office itself answers with a
    // failure, its own status stands there.
    expect([page.status, page.text]).toEqual([502, expect.stringContaining('data-status="0"')])
  })

  // `above` is added to the app's port: 0 is the app, 3 the back office. SERVICE stands for a port
  // that isn't known yet when this table is built.
  test.each([
    ['/service/ws/%@127.0.0.1:SERVICE/sync', 0, 400],
    ['http://[', 0, 400],
    ['http://[', 3, 400],
    ['/elsewhere', 3, 403],
  ])('a WebSocket is asked for at %s', async (path, above, status) => {
    const upgrade = { cookie, connection: 'Upgrade', upgrade: 'websocket', host: `localhost:${port + above}` }
    const address = path.replace('SERVICE', `${servicePort}`)
    // The host refuses with an ordinary reply instead of switching protocols, so `ask` can read
    // its status.
    expect((await ask(address, { port: port + above, headers: upgrade })).status).toBe(status)
  })
})

test('a slip whose values are no texts holds up neither the other slips nor the end of the host', async () => {
  // `Buffer.from` takes an object with a `length` for a list, and would fill 300 million bytes
  // from this one.
  const body = JSON.stringify({ id: 7, address: 5, bytes: { length: 300_000_000 } })
  const reply = await ask('/host/call/printSlip', { method: 'POST', body, headers: { cookie } })
  expect(JSON.parse(reply.text)).toEqual({ reply: { printed: false, trouble: 'address' } })
})

test('a docket in which nothing is as it should be prints, and the host goes on', async () => {
  const kitchen = new VirtualPrinter('Kitchen', port + 4)
  await kitchen.start()
  const call = async (name: string, args: unknown) => {
    const reply = await ask(`/host/call/${name}`, { method: 'POST', body: JSON.stringify(args), headers: { cookie } })
    return JSON.parse(reply.text).reply
  }
  const slip = { address: `127.0.0.1:${kitchen.port}`, bytes: Buffer.from('Laksa\n').toString('base64'), until: 'x' }
  // Each docket is wrong in another way: values of the wrong type, unknown ones, a text, a list.
  // They are printed all the same, since the bytes to print come separately in `slip`.
  const dockets = [{ dishes: null, isByHand: 1 }, { dishes: 7, isAskedFor: true, source: 'x', changes: {} }, 'x', []]
  await call('printDockets', { dockets: dockets.map((docket, id) => ({ ...slip, id, docket })) })
  // A call waits only 300 milliseconds for its slip, so the outcome is asked for until it is
  // there. The first id is the number 0, which must not pass for a missing one.
  for (const id of dockets.keys()) await expect.poll(() => call('slipOutcome', { id })).toEqual({ printed: true })
  const calls = ['slipOutcome', 'printAgain', 'strikeOff', 'callOff', 'moveCounter', 'isPrinterReachable']
  // Three kinds of arguments for eight calls. Their replies don't matter here, only that each one
  // comes and is JSON.
  for (const args of [null, {}, { id: null, counterId: [], address: {} }])
    for (const name of ['printSlip', 'printDockets', ...calls]) await call(name, args)
  // Still one print for each docket: none of the wrong calls has printed anything, or printed a
  // slip again.
  expect(kitchen.prints).toHaveLength(dockets.length)
  await kitchen.close()
})

describe("the back office's port", () => {
  // What a browser says of a frame that the app opens: another port of the same machine is the
  // same site, but not the same origin. `fetched` is what it says of a request by the page's own
  // scripts.
  const framed = { accept: 'text/html', 'sec-fetch-site': 'same-site', 'sec-fetch-dest': 'iframe' }
  const fetched = { 'sec-fetch-site': 'same-origin', 'sec-fetch-dest': 'empty' }
  // The headers of a test come last, so they replace these, the cookie included.
  const askOffice = (path: string, headers = {}) =>
    ask(path, { port: backOfficePortOf(port), headers: { ...framed, cookie: `theme=light; ${cookie}`, ...headers } })

  test('adds the bridge, lets only the app frame the page, and keeps the credential from it', async () => {
    const { text, headers } = await askOffice('/office/reports?rn=true&country=MY')
    // The nonce is the one in the page's own policy; without it or an allowed address, the browser
    // would not run the bridge.
    const attributes = `data-app="http://localhost:${port}" data-status="200" nonce="abc"`
    const bridge = `<script src="/.corvana/bridge.js" ${attributes}></script>`
    expect(text).toBe(officePage.replace('<head>', `<head>${bridge}`))
    // The comma separates two policies, and a browser applies both. The page's own
    // `frame-ancestors 'none'` has to be gone, because the stricter one would win.
    expect(headers['content-security-policy']).toMatch(
      /^script-src 'nonce-abc' \S+bridge\.js, frame-ancestors 'self' \S+$/,
    )
    expect([headers['x-frame-options'], headers['clear-site-data']]).toEqual([undefined, undefined])
    // `theme` loses its domain, which a browser would not accept from this host, and the cookie
    // named like a device's is dropped.
    expect(headers['set-cookie']).toEqual(['theme=dark', expect.stringContaining('corvana-office')])
    // Of the two cookies sent, the service sees only the page's own.
    expect(received.at(-1)).toMatchObject({ cookie: 'theme=light', via: expect.any(String) })
  })

  test('a page that comes compressed gets the bridge, and so does a failure that is no page', async () => {
    // The bridge can only be inserted into unpacked text, so the reply must no longer claim to be
    // gzip.
    const { text, headers } = await askOffice('/office/packed')
    expect([text, headers['content-encoding']]).toEqual([expect.stringMatching(/bridge\.js.*Kafé/), undefined])
    expect((await askOffice('/office/down')).text).toContain('data-status="503"')
  })

  test('a file keeps the letters of its name', async () => {
    const { headers } = await askOffice('/office/named.csv')
    expect(headers['content-disposition']).toBe("attachment; filename*=UTF-8''caf%C3%A9.csv")
  })

  // Each case changes the headers of a permitted frame, or only the path. In the ways out,
  // `%2e%2e` is resolved to `/trials` by the URL parser, while `..%2f` stays as it is and would be
  // left for the server behind to decode.
  test.each<[string, string, object, number]>([
    ['an unpaired device', '/office/', { cookie: '' }, 401],
    ["an unpaired device's script", '/office/api', { cookie: '', ...fetched }, 401],
    ['a foreign page', '/office/', { origin: 'http://localhost:1' }, 403],
    ["a foreign page's script tag", '/office/page.js', { 'sec-fetch-dest': 'script' }, 403],
    ['a service worker', '/office/worker.js', { 'service-worker': 'script' }, 403],
    ['a foreign host name', '/office/', { host: 'counter.example' }, 421],
    ['the page, when it would have the browser forget', '/.corvana/forget-all', {}, 403],
    ['other paths of the same server', '/trials', {}, 404],
    ['ways out of the base', '/office/%2e%2e/trials', {}, 404],
    ['encoded ways out', '/office/..%2ftrials', {}, 404],
    ["the app's own calls", '/host/settings', {}, 404],
  ])('refuses %s', async (_, path, headers, status) => {
    expect((await askOffice(path, headers)).status).toBe(status)
  })

  test('cookies that a page lays in front of the credential lock nobody out', async () => {
    // One made-up value comes before the real one, with 200,000 characters of other cookies
    // between them. The host looks at the first five values of a name, so it still finds the real
    // one.
    const headers = { cookie: `${cookie.split('=')[0]}=made-up; ${'filler=x; '.repeat(20_000)}${cookie}` }
    expect((await ask('/host/settings', { headers })).status).toBe(200)
    expect((await askOffice('/office/', { cookie: `${headers.cookie}; session=new` })).status).toBe(200)
    expect(received.at(-1)?.cookie).toMatch(/filler=x; session=new$/)
    // Five made-up values use up all that the host looks at, and the real one in sixth place is
    // not read.
    const crowd = `${cookie.split('=')[0]}=made-up; `.repeat(5)
    expect((await ask('/host/settings', { headers: { cookie: crowd + cookie } })).status).toBe(401)
  })

  test('a device whose cookie a page has replaced is not told that it was removed', async () => {
    const { text } = await ask('/host/settings', { headers: { cookie: `${cookie}x` } })
    // "removed" would be the wrong answer: it is what tells a device to delete its data.
    expect(JSON.parse(text).code).toBe('not-paired')
  })
})

test('downloads come from public addresses and configured services only', async () => {
  const download = (body: string) => ask('/host/download', { method: 'POST', body, headers: { cookie } })
  const own = `http://127.0.0.1:${servicePort}`
  // The service has a loopback address, and is allowed only because it is configured.
  expect(await download(`${own}/office/report.pdf`)).toMatchObject({ status: 200, text: officePage })
  expect((await download(`${own}/office/packed`)).text).toBe(officePage)
  // The mapped IPv6 address is one for this machine in another notation. `/to-router` starts at
  // the configured service, so its refusal shows that the target of a redirection is checked as
  // well. A switch of protocols that nobody listens for makes Node.js close the connection, hence
  // "hangs up".
  const refusals = {
    'file:///etc/passwd': 'http or https',
    [`http://localhost:${port}/hello`]: 'not a public',
    'http://[::ffff:127.0.0.1]:1/': 'not a public',
    [`${own}/to-router`]: 'not a public',
    [`${own}/gone`]: 'answers 404',
    [`${own}/another protocol`]: 'hangs up',
  }
  for (const [address, reason] of Object.entries(refusals)) {
    expect(await download(address)).toMatchObject({ status: 502, text: expect.stringContaining(reason) })
  }
  const addresses = ['10.1.2.3', '169.254.169.254', '192.168.1.1', 'fd00::1', 'fe80::1', '203.0.114.9', '2a00::1']
  // Both IPv6 addresses that begin with f lie outside 2000::/3, and the IPv4 ones that are missing
  // here are in the reserved ranges.
  expect(addresses.filter(isPublicAddress)).toEqual(['203.0.114.9', '2a00::1'])
})

test('an iPad gets the certificate, pairs with the code on the counter, and is refused once removed', async () => {
  const hostname = networkAddress
  // Without `ca` this goes over plain HTTP, as from a device that doesn't trust the certificate
  // yet.
  const certificate = await ask('/corvana-partner.crt', { hostname })
  expect(certificate.headers['content-type']).toBe('application/x-x509-ca-cert')
  expect((await ask('/', { hostname })).text).toContain(`https://${hostname}:${port}/pair`)

  const { certificate: ca } = JSON.parse(readFileSync(join(folder, 'network.json'), 'utf8'))
  const origin = `https://${hostname}:${port}`
  const key = new URL(host.address).search
  // The printed key pairs nobody over the network; there it leads to the page that asks for the
  // code.
  expect((await ask(`/${key}`, { hostname, ca })).headers.location).toBe('/pair')

  const page = await ask('/devices', { headers: { cookie } })
  const code = /class="code">([^<]+)/.exec(page.text)![1]
  // Safari on an iPad may call itself a Mac. The five touch points in the form give it away, so
  // the list says "iPad 1".
  const headers = { origin, 'user-agent': 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)' }
  const pair = { method: 'POST', body: `code=${code}&touchPoints=5`, headers, hostname, ca }
  const tablet = cookieIn(await ask('/pair', pair))
  const list = await ask('/devices', { headers: { cookie, 'accept-language': 'id-ID,id;q=0.9' } })
  expect(list.text).toMatch(/iPad 1\s*<small>Sedang terhubung/)
  // The code has been used, so the same form is refused the second time.
  expect((await ask('/pair', pair)).status).toBe(403)
  const settings = () => ask('/host/settings', { hostname, ca, headers: { cookie: tablet } })
  expect((await settings()).status).toBe(200)
  const address = `wss://${hostname}:${port}/service/ws/127.0.0.1:${servicePort}/sync`
  const socket = new WebSocket(address, { ca, headers: { cookie: tablet, origin } })
  await new Promise((opened) => socket.once('open', opened))

  // This reply never ends by itself, so together with the socket it shows whether a removal also
  // cuts what is already under way.
  const path = `/service/http/127.0.0.1:${servicePort}/endless`
  const download = httpsRequest({ hostname, port, path, ca, headers: { cookie: tablet } }).end()
  const [arriving] = await once(download, 'response')
  // Both are awaited from before the removal, since either event could come before the reply to
  // it. The download has to be read on, or its end would go unnoticed.
  const ends = [once(socket, 'close'), once(arriving.resume(), 'error')]

  // New devices are added at the end, so the last one is the iPad.
  const id = JSON.parse(readFileSync(join(folder, 'devices.json'), 'utf8')).at(-1).id
  await ask('/devices/remove', { method: 'POST', body: `id=${id}`, headers: { cookie } })
  expect(await settings()).toMatchObject({ status: 401, text: expect.stringContaining('removed') })
  const byKey = await ask('/host/settings', { hostname, ca, headers: { [keyHeader]: credentialIn(tablet) } })
  // The key is no way around the removal, and brings no cookie back.
  expect([JSON.parse(byKey.text).code, byKey.headers['set-cookie']]).toEqual(['removed', undefined])
  await Promise.all(ends)
})
