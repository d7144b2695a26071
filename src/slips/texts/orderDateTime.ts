import { wallClock } from './wallClock'

/** When an order was made, and when each of its dishes was added, in seconds since the epoch. */
export interface OrderTimes {
  readonly created_at?: number | null
  readonly scheduled?: number | null
  readonly time_epoch?: number | null
  readonly items?: Dishes
  readonly void_items?: Dishes
}

type Dishes = readonly { readonly itr?: number | null; readonly created_at?: number | null }[] | null

/**
 * The date and time on an order's slips, in the restaurant's zone: when the batch that the slip is about was ordered, else
 * the latest one. The first batch of an order for later has the time for which guests want it.
 */
export function addDateTime(order: OrderTimes, restaurant: { readonly time_zone?: string | null }, batch?: number) {
  return slipDateTime(secondsOf(order, batch), restaurant)
}

export function slipDateTime(seconds: number, restaurant: { readonly time_zone?: string | null }) {
  const { year, month, day, hour, minute, dayPeriod } = wallClock(seconds, restaurant)
  const date = `${year}-${month}-${day}`
  const time = `${hour}:${minute} ${dayPeriod}`
  return { datetime: `${date} ${time}`, date, time }
}

function secondsOf({ scheduled, time_epoch, created_at, items, void_items }: OrderTimes, batch?: number): number {
  const shown = batch ?? Math.max(0, ...(items ?? []).map(({ itr }) => itr ?? 0))
  if (scheduled === 1 && time_epoch && shown <= 1) return time_epoch
  const dishes = [...(items ?? []), ...(void_items ?? [])]
  return dishes.find(({ itr }) => itr === shown)?.created_at || created_at || 0
}
