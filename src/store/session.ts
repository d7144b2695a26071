import { log } from '../common/log'
import { protectedStore } from '../platform/protectedStore'
import { storage } from '../platform/storage'
import type { Session, StackRoot } from './user'

/** What the device keeps of a log-in: the `LOGIN` action as it was dispatched, without its type. */
export type StoredSession = Session & StackRoot

/** The restaurant's country and the display language; it outlives a log-out. */
export interface CountryLng {
  country: 'MY' | 'ID'
  language: 'en' | 'id'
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

/** A pair that is missing or can't be read becomes the first start's, and is written back. */
export async function readCountryLng(): Promise<CountryLng> {
  const stored = parseCountryLng(await storage.get(countryLngKey).catch(() => null))
  if (stored) return stored
  const first: CountryLng = { country: 'MY', language: 'en' }
  saveCountryLng(first).catch((error: unknown) => log('countryLng was not written', error))
  return first
}

export function saveCountryLng(countryLng: CountryLng): Promise<void> {
  return storage.set(countryLngKey, JSON.stringify(countryLng))
}

/** Only the number 1 means that the device works on its own database; else it shows the back office's pages. */
export function isDatabaseMode(session: Partial<StoredSession>): boolean {
  return session.loggedInUser_Details?.restaurant_settings?.global?.is_realm_enabled === 1
}

function parseCountryLng(text: string | null): CountryLng | null {
  try {
    const { country, language } = JSON.parse(text ?? '{}')
    const isKnown = ['MY', 'ID'].includes(country) && ['en', 'id'].includes(language)
    return isKnown ? { country, language } : null
  } catch {
    return null
  }
}
