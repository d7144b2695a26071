import { storedSession } from '../store'

interface WithIdleTime {
  readonly settings?: { readonly global?: { readonly lock_screen_idle?: number | null } | null } | null
}

/**
 * The lock settings are kept in the stored session too, so that a device locks before its first sync after a start.
 * Without a session there is nothing to keep.
 */

export function updateLockScreenLocalStorage(isEnabled: boolean | null | undefined): Promise<void> {
  return isEnabled == null ? Promise.resolve() : store({ lock_screen: isEnabled ? 1 : 0 })
}

export function updateIdleTimeLocalStorage(restaurant: WithIdleTime | null): Promise<void> {
  const lock_screen_idle = restaurant?.settings?.global?.lock_screen_idle
  return lock_screen_idle == null ? Promise.resolve() : store({ lock_screen_idle })
}

async function store(settings: { lock_screen: number } | { lock_screen_idle: number }): Promise<void> {
  const text = await storedSession.read()
  if (text === null) return
  const session = JSON.parse(text)
  const details = (session.loggedInUser_Details ??= {})
  const stored = (details.restaurant_settings ??= {})
  stored.global = { ...stored.global, ...settings }
  await storedSession.write(JSON.stringify(session))
}
