import { log } from '../common/log'
import { languageFor, type Language } from '../i18n'
import { protectedStore } from '../platform/protectedStore'
import { storage } from '../platform/storage'
import type { Session, StackRoot } from './user'

/** What the device keeps of a log-in: the `LOGIN` action as it was dispatched, without its type. */
export type StoredSession = Session & StackRoot

/** The restaurant's country and the display language; it outlives a log-out. */
export interface CountryLng {
  country: 'MY' | 'ID'
  language: Language
}

const sessionKey = 'storage_Key'
const countryLngKey = 'countryLng'

/** Changes land in the order in which they were asked for, whatever time the cipher takes over each. */
export const storedSession = {
  read: () => protectedStore.get(sessionKey),
  write: (text: string) => afterLastChange(() => protectedStore.set(sessionKey, text)),
  remove: () => afterLastChange(() => protectedStore.remove(sessionKey)),
  /** Changes the stored session in place. Where none is, or a log-out has just removed it, none comes into being. */
  edit: (change: (session: StoredSession) => void) =>
    afterLastChange(async () => {
      const text = await protectedStore.get(sessionKey)
      if (text === null) return
      const session = JSON.parse(text)
      change(session)
      await protectedStore.set(sessionKey, JSON.stringify(session))
    }),
}

let lastChange = Promise.resolve()

function afterLastChange(change: () => Promise<void>): Promise<void> {
  lastChange = lastChange.then(change, change)
  return lastChange
}

/**
 * Whichever of the two is missing or unknown becomes the first start's, and is written back. The other stays: a page of
 * the back office may name a language that the app doesn't have.
 */
export async function readCountryLng(): Promise<CountryLng> {
  const stored = parseCountryLng(await storage.get(countryLngKey).catch(() => null))
  const pair: CountryLng = {
    country: stored.country === 'ID' ? 'ID' : 'MY',
    language: languageFor(stored.language),
  }
  if (pair.country !== stored.country || pair.language !== stored.language) {
    saveCountryLng(pair).catch((error: unknown) => log('countryLng was not written', error))
  }
  return pair
}

export function saveCountryLng(countryLng: CountryLng): Promise<void> {
  return storage.set(countryLngKey, JSON.stringify(countryLng))
}

/** Only the number 1 means that the device works on its own database; else it shows the back office's pages. */
export function isDatabaseMode(session: Partial<StoredSession>): boolean {
  return session.loggedInUser_Details?.restaurant_settings?.global?.is_realm_enabled === 1
}

function parseCountryLng(text: string | null): { country?: unknown; language?: unknown } {
  try {
    return JSON.parse(text ?? '{}') ?? {}
  } catch {
    return {}
  }
}
