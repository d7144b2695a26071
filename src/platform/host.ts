import type { Settings } from '../common/config'
import type { HostCalls } from '../common/hostCalls'
import { log } from '../common/log'
import { servicePathOf } from '../common/servicePath'
import { deviceKey } from './deviceKey'
import { protectedStore } from './protectedStore'

/**
 * A call that the host refused or could not carry out, with the code of the cause ("ECONNREFUSED", "not-paired", ...).
 */
export class HostError extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message)
    this.name = 'HostError'
  }
}

/** A line can hang without breaking. The host itself answers every call sooner. */
const callLimit = 10_000

/** By how many milliseconds the host's clock is ahead of this device's, as learned from its quick answers. */
let hostIsAhead = 0
const quick = 1000
export const hostTime = (): number => Date.now() + hostIsAhead

export async function callHost<N extends keyof HostCalls>(
  name: N,
  args: HostCalls[N]['args'],
  limit = callLimit,
): Promise<HostCalls[N]['reply']> {
  const askedAt = Date.now()
  const ask = async () => {
    const response = await fetchHost(`/host/call/${name}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(args),
      signal: AbortSignal.timeout(limit),
    })
    return { response, answer: await response.json() }
  }
  const { response, answer } = await ask().catch((cause: unknown) => {
    throw new HostError('host-away', `The device host does not answer: ${String(cause)}`)
  })
  const date = Date.parse(response.headers.get('date') ?? '')
  if (date && Date.now() - askedAt < quick) hostIsAhead = date - Date.now()
  if (response.status === 401) void leave(answer.code)
  if (!response.ok) throw new HostError(answer.code, answer.message)
  return answer.reply
}

/** A browser keeps no more than six requests open at a time: were they to hang for good, the app would, too. */
const requestLimit = 60_000

/** Asks the host as a paired device, with or without the cookie. */
export function fetchHost(address: string, options: RequestInit = {}): Promise<Response> {
  const headers = [...new Headers(options.headers), ...Object.entries(deviceKey.asHeader())]
  return fetch(address, { signal: AbortSignal.timeout(requestLimit), ...options, headers })
}

/**
 * Services don't know this window's address, and a page over HTTPS may not call one over HTTP:
 * so every service is reached through the host, which relays to the configured ones only.
 */
export function throughHost(url: string): string {
  const path = servicePathOf(new URL(url))
  if (!path) throw new TypeError('Services have web addresses only')
  return (url.startsWith('ws') ? location.origin.replace(/^http/, 'ws') : location.origin) + path
}

/** How many milliseconds the latest answer took by which somebody learned that a service is there. */
let lag = 0
/** Whoever asks over a slow line waits longer. */
export const patienceOf = (ms: number): number => ms + lag

/**
 * Waits while the line to the host is silent, and tells whether it has ended. What is sent on a line that was cut hangs
 * there, also once it is back, and much of it may not be sent twice. Browsers send it where they have just had an answer.
 */
export async function lineIsOpen(within: number): Promise<boolean> {
  const end = Date.now() + within
  for (let patience = 500; Date.now() < end; patience += 500) {
    try {
      await fetch('/hello', { cache: 'no-store', signal: AbortSignal.timeout(patienceOf(patience)) })
      return true
    } catch (cause) {
      // Without a network or a host the request itself fails at once.
      if ((cause as Error).name !== 'TimeoutError') return true
    }
  }
  return false
}

/** Asks a service, through the host; one that talks over a WebSocket is asked over HTTP too. */
export async function fetchService(url: string, options?: RequestInit): Promise<Response> {
  const response = await fetchHost(throughHost(url).replace(/^ws/, 'http'), options)
  // A 401 may come from the host or from the service. If it is the host's, asking it for the settings starts the
  // pairing.
  if (response.status === 401) void askForSettings()
  return response
}

/** Whether a service is there, whatever it answers. Null if nothing has come back by the time that `signal` ends it. */
export async function serviceAnswers(url: string, signal: AbortSignal): Promise<boolean | null> {
  const askedAt = performance.now()
  const reply = await fetchService(url, { method: 'HEAD', cache: 'no-store', signal }).catch(() => null)
  if (reply) lag = performance.now() - askedAt
  return reply && !reply.headers.has('x-service-unreachable')
}

const settingsKey = 'settings'
const patience = 3000

/** The deployment settings, as the host has them now or, while it is away, as it had them last. */
export async function loadSettings(): Promise<Partial<Settings>> {
  await deviceKey.recall()
  const response = await askForSettings()
  if (response?.ok) {
    await deviceKey.learnFrom(response)
    const text = await response.text()
    await protectedStore.set(settingsKey, text).catch((cause) => log('The settings are not kept offline', cause))
    return JSON.parse(text)
  }
  return JSON.parse((await protectedStore.get(settingsKey)) ?? '{}')
}

/** Gets the device's cookie anew, for requests that can't carry its key in a header, above all those of a frame. */
export const renewCookie = async (): Promise<void> => void (await askForSettings())

async function askForSettings(): Promise<Response | null> {
  const response = await fetchHost('/host/settings', { signal: AbortSignal.timeout(patience) }).catch(() => null)
  if (response?.status === 401) await leave((await response.json()).code)
  return response
}

let forget = async () => {}
let leaving: Promise<void> | null = null

/** Names what a device does when it finds itself taken off the host's list, before it asks to be paired again. */
export function onUnpaired(cleanUp: () => Promise<void>): void {
  forget = cleanUp
}

/** A device that the host merely doesn't know, for example after a backup was restored, keeps its data. */
const leave = (refusal: string): Promise<void> =>
  (leaving ??= (refusal === 'removed' ? forget() : Promise.resolve())
    .catch((cause) => log('The data of this device were not deleted', cause))
    .then(() => location.replace('/pair')))
