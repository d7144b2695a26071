import { lookup } from 'node:dns/promises'
import { get as httpGet, type IncomingMessage, type RequestOptions, type ServerResponse } from 'node:http'
import { get as httpsGet } from 'node:https'
import { BlockList, isIP } from 'node:net'
import { networkInterfaces } from 'node:os'
import { pipeline } from 'node:stream'
import type { Settings } from '../src/common/config'
import { decoded } from './decoded'
import { relayMark, servicesOf } from './relay'
import { refuse } from './replies'

const mostRedirections = 5
const patience = 60_000
const largestFile = 200_000_000

/**
 * Fetches a file that a back-office page has named. The page chooses the address, so it leads to the internet or to a
 * configured service only: never to the router, a printer or this machine.
 */
export async function sendDownload(address: string, settings: Settings, response: ServerResponse): Promise<void> {
  const left = new AbortController()
  response.on('close', () => left.abort())
  try {
    const file = await fetchFile(new URL(address), sourcesOf(settings), left.signal)
    response.writeHead(200, { 'content-type': 'application/octet-stream', 'cache-control': 'no-store' })
    pipeline(decoded(file), limited, response, () => {})
  } catch (cause) {
    refuse(response, 502, 'download-failed', (cause as Error).message)
  }
}

function sourcesOf(settings: Settings): string[] {
  const backOffices = [settings.baseUrlPartner, settings.baseUrlPartnerID].filter((base) => URL.canParse(base))
  return [...servicesOf(settings), ...backOffices.map((base) => new URL(base).origin)]
}

/** A file without an end would fill the device, and leave no room for its orders. */
async function* limited(file: AsyncIterable<Buffer>) {
  let length = 0
  for await (const chunk of file) {
    length += chunk.length
    if (length > largestFile) throw new RangeError('The file is too large')
    yield chunk
  }
}

async function fetchFile(url: URL, services: string[], signal: AbortSignal, moves = 0): Promise<IncomingMessage> {
  if (!/^https?:$/.test(url.protocol)) throw new Error('Files come over http or https only')
  const way = services.includes(url.origin) ? { headers: relayMark } : await publicWayTo(url)
  const reply = await new Promise<IncomingMessage>((resolve, reject) => {
    const get = url.protocol === 'https:' ? httpsGet : httpGet
    const request = get(url, { ...way, signal, agent: false, timeout: patience }, resolve)
    request.on('error', reject).on('close', () => reject(new Error("The file's server hangs up")))
    request.on('timeout', () => request.destroy(new Error('The file does not arrive')))
  })
  const { statusCode = 0, headers } = reply
  if (statusCode >= 200 && statusCode < 300) return reply
  reply.destroy()
  const isMoved = statusCode >= 300 && statusCode < 400 && moves < mostRedirections
  if (isMoved && headers.location) return fetchFile(new URL(headers.location, url), services, signal, moves + 1)
  throw new Error(`The file's server answers ${statusCode}`)
}

/**
 * Finds a public address, and has the connection use just that. Looked up a second time, the name could lead to the
 * restaurant's own network.
 */
async function publicWayTo({ hostname }: URL): Promise<RequestOptions> {
  const found = await lookup(hostname.replace(/^\[|\]$/g, ''), { all: true })
  if (!found.every(({ address }) => isPublicAddress(address))) throw new Error('The address is not a public one')
  return { lookup: (_, { all }, give) => (all ? give(null, found) : give(null, found[0].address, found[0].family)) }
}

const ranges = (...subnets: string[]) => {
  const list = new BlockList()
  for (const [start, bits] of subnets.map((subnet) => subnet.split('/'))) {
    list.addSubnet(start, Number(bits), isIP(start) === 6 ? 'ipv6' : 'ipv4')
  }
  return list
}
const reserved = ranges(
  '0.0.0.0/8',
  '10.0.0.0/8',
  '100.64.0.0/10',
  '127.0.0.0/8',
  '169.254.0.0/16',
  '172.16.0.0/12',
  '192.0.0.0/24',
  '192.168.0.0/16',
  '198.18.0.0/15',
  '224.0.0.0/3',
  '2001::/32',
  '2002::/16',
)
const worldwideIpv6 = ranges('2000::/3')

/** With IPv6 the restaurant's own devices have public addresses too. */
const ownNetworks = () =>
  ranges(
    ...Object.values(networkInterfaces())
      .flat()
      .flatMap((own) => own?.cidr ?? []),
  )

export function isPublicAddress(address: string): boolean {
  const family = isIP(address) === 6 ? 'ipv6' : 'ipv4'
  if (family === 'ipv6' && !worldwideIpv6.check(address, family)) return false
  return !reserved.check(address, family) && !ownNetworks().check(address, family)
}
