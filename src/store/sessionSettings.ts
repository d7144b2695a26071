import { storedSession } from './session'

type LockSettings = { readonly lock_screen?: unknown; readonly lock_screen_idle?: unknown }
type SoundSettings = { readonly repeat?: unknown; readonly selected?: unknown; readonly timeout?: unknown }

/** The settings read here, as they stand in the synced restaurant record and in the session of the last log-in. */
interface Settings {
  readonly global?: LockSettings | null
  readonly sounds?: SoundSettings | null
}
type Restaurant = { readonly settings?: Settings | null } | null | undefined

/** Whether staff log in with a PIN on this device. */
export async function lockEnabled(restaurant: Restaurant): Promise<boolean> {
  return Number(await lockSetting('lock_screen', restaurant)) === 1
}

/** The app itself doesn't call this but `restaurantIdleTime`: the stored idle time before the screen locks. */
export const getLockScreenIdleTime = (restaurant: Restaurant) => lockSetting('lock_screen_idle', restaurant)

async function lockSetting(name: keyof LockSettings, restaurant: Restaurant): Promise<unknown> {
  return restaurant?.settings?.global?.[name] ?? (await settingsAtLogin())?.global?.[name]
}

/**
 * The app itself doesn't call this, `webhost/sound` reads its settings by itself: which sound the order alert has, how
 * often and how long. Fails when neither source has any.
 */
export async function getSoundSettings(restaurant: Restaurant): Promise<SoundSettings> {
  const sounds = restaurant?.settings?.sounds ?? (await settingsAtLogin())?.sounds
  if (!sounds) throw new Error('No sound settings are stored')
  const { repeat, selected, timeout } = sounds
  return { repeat, selected, timeout }
}

async function settingsAtLogin(): Promise<Settings | undefined> {
  const session = await storedSession.read()
  return session === null ? undefined : JSON.parse(session).loggedInUser_Details?.restaurant_settings
}
