import type { Restaurant } from '../../src/database/schema'
import { wallClock } from '../../src/slips/texts/wallClock'

/** Tells the moments of the restaurant's present day, wherever the server stands. */
export function todayAt(restaurant: Pick<Restaurant, 'time_zone'>): (seconds: number) => boolean {
  const dayOf = (seconds: number) => {
    const { year, month, day } = wallClock(seconds, restaurant)
    return `${year}-${month}-${day}`
  }
  const now = Date.now() / 1000
  const today = dayOf(now)
  // A device may have stored a time that no calendar has.
  return (seconds) => Math.abs(seconds - now) < 2 * 86_400 && dayOf(seconds) === today
}
