import { log } from '../common/log'
import { setLanguage } from '../i18n'
import { openSession, readCountryLng, screenRedirection, storedSession, type StoredSession } from '../store'

const waitsBeforeTries = [0, 100, 400]

/** Restores language and session, and shows the screen that they lead to: there always is one. */
export async function openFirstScreen(): Promise<void> {
  const loggedInData = await readSession()
  const countryLng = await readCountryLng()
  setLanguage(countryLng.language)
  const session = loggedInData === null ? null : parseSession(loggedInData)
  if (loggedInData !== null && session) return openSession(countryLng, session, loggedInData)
  if (loggedInData !== null) forgetSession()
  screenRedirection('LoginScreen', 'LoginScreen', countryLng)
}

async function readSession(): Promise<string | null> {
  for (const wait of waitsBeforeTries) {
    if (wait) await new Promise((resolve) => setTimeout(resolve, wait))
    try {
      return await storedSession.read()
    } catch (error) {
      log('catchError', error)
    }
  }
  // The entry stays: the next start may be able to read it.
  return null
}

function parseSession(text: string): Partial<StoredSession> | null {
  try {
    const session = JSON.parse(text)
    return session !== null && typeof session === 'object' ? session : null
  } catch {
    return null
  }
}

function forgetSession(): void {
  storedSession.remove().catch((error: unknown) => log('The unreadable session was not removed', error))
}
