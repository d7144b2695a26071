import type { Restaurant } from '../../src/database/schema'
import { wallClock } from '../../src/slips/texts/wallClock'

/** Tells the moments of the restaurant's present day, wherever the server stands. */
export function todayAt(restaurant: Pick<Restaurant, 'time_zone'>): (seconds: number) => boolean {
  const dayOf = (seconds: number) => {
    const { year, month, day } = wallClock(seconds, restaurant)
    return `${year}-${month}-${day}`
  }
  const today = dayOf(Date.now() / 1000)
  return (seconds) => dayOf(seconds) === today
}
