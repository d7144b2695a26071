import { AppConstants } from '../common/appConstants'
import type { RootState } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'

/** How long nobody may touch a screen before it asks who is there, in milliseconds. */
export function idleTime(milliseconds: number | null | undefined): number {
  return milliseconds && milliseconds > 0 ? milliseconds : AppConstants.DEFAULT_LOCK_SCREEN_IDLE_TIMEOUT
}

/** The idle time that the restaurant sets, which counts in seconds: its record's, else that of the log-in. */
export function restaurantIdleTime(state: RootState): number {
  const seconds =
    selectGlobalSettings(state)?.lock_screen_idle ??
    state.user.loggedInUser_Details?.restaurant_settings?.global?.lock_screen_idle
  return idleTime(Number(seconds) * 1000)
}

/** Seconds from the question to the lock; a restaurant that sets 0 wants none. */
export function secondsToLock(lockScreenTimeout: number | null | undefined): number {
  return Math.max(0, lockScreenTimeout ?? AppConstants.DEFAULT_LOCK_SCREEN_TIMEOUT / 1000)
}

/** The count-down as it is shown: "00:09 Sec". */
export function countDownText(seconds: number): string {
  const [minutes, rest] = [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0'))
  return `${minutes}:${rest} Sec`
}
