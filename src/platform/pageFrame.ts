import { bridgePaths, backOfficePortOf, isBelow } from '../common/backOffice'
import { Config } from '../common/config'
import { log } from '../common/log'
import { reportActivity, reportUseOf } from './activity'
import { renewCookie } from './host'
import { SignsOfLife } from './signsOfLife'
import { after, every } from './timers'

export interface PageEvents {
  onLoadStart?(url: string): void
  onLoadEnd?(url: string): void
  /** The page's server, or the host, could not be reached. */
  onNoConnection?(url: string): void
  /** The back office has sent a page that tells of a failure of its own. */
  onServerError?(url: string, status: number): void
  onNavigation?(url: string): void
  /** A text that a back-office page has posted; no other page is heard. */
  onMessage?(text: string): void
}

export type PageFrame = ReturnType<typeof createPageFrame>

/** A record that the app hands to a back-office page, as the data of a message event. */
export type BridgePost = object

/** Where the page stood before a step; only the bridge reads more of it than the address. */
type Place = { url: string }

/** What the bridge script, which the host adds to back-office pages, tells the app. */
type News =
  | { kind: 'activity' | 'back' | 'pulse' | 'line' }
  | { kind: 'loaded'; status: number }
  | { kind: 'message'; text: string }
  | { kind: 'address'; url: string }
  | { kind: 'leaving'; place: Place }

const longestTrail = 100
/** A page that has loaded and says nothing for so long has no bridge. */
const silence = 500
const longestForgetting = 2000
const pulseEvery = 15_000
/** In place of the status of a page that did not come. */
const unreached = 0

/** A web page inside the app. Back-office addresses come through the host, with a bridge; others as they are. */
export function createPageFrame(events: PageEvents) {
  let holder: HTMLElement | null = null
  let frame: HTMLIFrameElement | null = null
  let opened = ''
  let shown = ''
  let trail: Place[] = []
  /** Posts that wait for the page to load; null once it has. */
  let held: BridgePost[] | null = null
  let hasBridge = false
  let spokeAt = -Infinity
  let life = new SignsOfLife()

  const order = (details: object) => frame?.contentWindow?.postMessage(details, officeOrigin())

  /** A new frame each time: a change of address would add a step to the window's own history. */
  function load(): void {
    if (!holder || !shown) return
    const fresh = newFrame(shown, holder.ariaLabel ?? '')
    fresh.onload = () => {
      const loadedAt = performance.now()
      after(silence, () => frame === fresh && spokeAt < loadedAt - silence && void judgeSilentPage(fresh))
    }
    frame = fresh
    held ??= []
    hasBridge = false
    spokeAt = -Infinity
    life = new SignsOfLife()
    holder.replaceChildren()
    const show = () => frame === fresh && holder?.append(fresh)
    // The page before may have crowded out the cookie by which the host lets this one in.
    if (isOfficePage(shown)) void renewCookie().then(show)
    else show()
    events.onLoadStart?.(shown)
  }

  /** A frame reports the browser's own error page as loaded too, so the page's server is asked whether it is there. */
  async function judgeSilentPage(judged: HTMLIFrameElement): Promise<void> {
    hasBridge = false
    const answer = await fetch(new URL(shown).origin, { method: 'HEAD', mode: 'no-cors' }).catch(() => null)
    if (frame === judged && !hasBridge) endLoad(answer ? 200 : unreached)
  }

  /** What waits to be posted goes on waiting for a page that works. */
  function endLoad(status: number): void {
    if (status === unreached) return events.onNoConnection?.(shown)
    if (status >= 500) return events.onServerError?.(shown, status)
    for (const record of held ?? []) order({ kind: 'post', record })
    held = null
    events.onLoadEnd?.(shown)
  }

  function feelPulse(): void {
    if (hasBridge && !life.feelPulse(() => order({ kind: 'pulse' }))) load()
  }

  function hear({ source, origin, data: news, ports }: MessageEvent<News | null>): void {
    if (!news || !frame || origin !== officeOrigin()) return
    // Frames within the page tell of touches and questions too.
    if (news.kind === 'activity') return reportActivity()
    if (news.kind === 'line') return life.heedQuestions(ports[0])
    if (source !== frame.contentWindow) return
    life.heard()
    switch (news.kind) {
      case 'message':
        return events.onMessage?.(news.text)
      case 'back':
        return void goBack()
      case 'leaving':
        return void (trail = [...trail, news.place].slice(-longestTrail))
      case 'address':
        if (!isOfficePage(news.url)) return
        shown = news.url
        return events.onNavigation?.(shown)
      case 'loaded':
        hasBridge = true
        spokeAt = performance.now()
        return endLoad(news.status)
    }
  }

  /** False when the page stands where it was opened. */
  function goBack(): boolean {
    const place = trail.pop()
    if (!place || !isOfficePage(place.url)) return false
    shown = place.url
    // A page that has gone on to another site has no bridge to lead it back.
    if (hasBridge) order({ kind: 'return', place })
    else load()
    return true
  }

  return {
    /** Draws the page in an element until what it returns is called. */
    attach(element: HTMLElement): () => void {
      holder = element
      window.addEventListener('message', hear)
      const stops = [every(pulseEvery, feelPulse), reportUseOf(element)]
      load()
      return () => {
        stops.forEach((stop) => stop())
        window.removeEventListener('message', hear)
        frame?.remove()
        holder = frame = null
      }
    },
    /** The address that was opened last leaves the page where it is. */
    open(url: string): void {
      if (url === opened || !/^https?:/i.test(url) || !URL.canParse(url)) return
      opened = url
      shown = framedAddress(new URL(url))
      trail = []
      held = null
      load()
    },
    reload: load,
    goBack,
    /** The page gets the record as a message of its own window. */
    post(record: BridgePost): void {
      if (held) held.push(record)
      else order({ kind: 'post', record })
    },
    clearLocalStorage: () => order({ kind: 'forget' }),
  }
}

/** Empties the browser's cache of the back office and, if asked, all that its pages have stored. */
export async function clearPageCache(withStorage = false): Promise<void> {
  const address = officeOrigin() + (withStorage ? bridgePaths.forgetAll : bridgePaths.forgetCache)
  const signal = AbortSignal.timeout(longestForgetting)
  await fetch(address, { method: 'POST', mode: 'no-cors', credentials: 'include', signal }).catch((cause) =>
    log("The back office's cache was not cleared", cause),
  )
}

const officeOrigin = () => `${location.protocol}//${location.hostname}:${backOfficePortOf(Number(location.port))}`

const isOfficePage = (url: unknown): url is string => typeof url === 'string' && url.startsWith(`${officeOrigin()}/`)

/** Pages name their files by the address that they find themselves under, which only this device knows. */
export const addressBehindFrame = (url: string, base: string): string =>
  isOfficePage(url) ? new URL(base).origin + url.slice(officeOrigin().length) : url

function framedAddress(url: URL): string {
  const isBackOffice = [Config.baseUrlPartner, Config.baseUrlPartnerID].some((base) => isBelow(url, base))
  return isBackOffice ? officeOrigin() + url.pathname + url.search + url.hash : url.href
}

function newFrame(src: string, title: string): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  // Everything but leading the app's own window away.
  const allowed = ['scripts', 'same-origin', 'forms', 'modals', 'downloads', 'popups', 'popups-to-escape-sandbox']
  frame.sandbox.add(...allowed.map((name) => `allow-${name}`))
  frame.style.cssText = 'position: absolute; width: 100%; height: 100%; border: 0'
  return Object.assign(frame, { title, allow: 'autoplay; clipboard-write', referrerPolicy: 'no-referrer', src })
}
