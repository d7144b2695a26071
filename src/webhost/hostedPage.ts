import type { PageFrame } from '../platform/pageFrame'
import type { AppStore, OpenRecord, RootState } from '../store'
import type { OrderAlerts } from './sound/orderAlerts'

/** What the page posts to the app: `action` names the request, and the other fields depend on it. */
export type BridgeMessage = OpenRecord & { readonly action?: string }

export type Handlers = Readonly<Record<string, (page: HostedPage, message: BridgeMessage) => unknown>>

/** The back-office page in one of its two hosts: all that a handler of its messages works with. */
export interface HostedPage {
  store: AppStore
  frame: PageFrame
  alerts: OrderAlerts
  host: Host
  show(change: Partial<Covers>): void
}

/** What may lie over the page. */
export interface Covers {
  isBusy: boolean
  isPrinting: boolean
  hasLoadError: boolean
  isLoggingOut: boolean
}

/** How the embedded and the stand-alone host differ. */
export interface Host {
  /** For analytics. */
  name: 'WebViewScreen' | 'WebViewScreenOnline'
  /** Where its sound and end-of-day settings come from. */
  settings(state: RootState): RestaurantSettings
  /** Its own messages, which go before the shared ones. */
  messages: Handlers
  /** The same for requests, which need the network and fresh settings. */
  requests: Handlers
  /** Sets the page and its services going, once the session is in the store. Returns what ends them. */
  start(page: HostedPage): () => void
}

export interface RestaurantSettings {
  readonly global?: OpenRecord | null
  readonly print?: OpenRecord | null
  readonly sounds?: OpenRecord | null
}

/** As they were at the log-in, or at the last refresh. */
export const sessionSettings = ({ user }: Pick<RootState, 'user'>): RestaurantSettings =>
  user.loggedInUser_Details?.restaurant_settings ?? {}

/** A field of a message as a text: pages send numbers too, and leave fields out. */
export const textOf = (value: unknown): string =>
  typeof value === 'string' || typeof value === 'number' ? `${value}` : ''
