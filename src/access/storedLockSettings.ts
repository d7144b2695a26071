import { storedSession } from '../store'

interface WithIdleTime {
  readonly settings?: { readonly global?: { readonly lock_screen_idle?: number | null } | null } | null
}

// The lock settings are kept in the stored session too, so that a device can lock before its first sync after a start.

/** The app itself doesn't call this: until the first sync it takes the setting of the log-in. */
export function updateLockScreenLocalStorage(isEnabled: boolean | null | undefined): Promise<void> {
  return isEnabled == null ? Promise.resolve() : keep({ lock_screen: isEnabled ? 1 : 0 })
}

export function updateIdleTimeLocalStorage(restaurant: WithIdleTime | null): Promise<void> {
  const lock_screen_idle = restaurant?.settings?.global?.lock_screen_idle
  return lock_screen_idle == null ? Promise.resolve() : keep({ lock_screen_idle })
}

function keep(settings: { lock_screen: number } | { lock_screen_idle: number }): Promise<void> {
  return storedSession.edit((session) => {
    const details = (session.loggedInUser_Details ??= {})
    const stored = (details.restaurant_settings ??= {})
    stored.global = { ...stored.global, ...settings }
  })
}
