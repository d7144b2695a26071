import { wallClock } from './wallClock'

/** When an order was made, and when each of its dishes was added, in seconds since the epoch. */
export interface OrderTimes {
  readonly created_at?: number | null
  readonly scheduled?: number | null
  readonly time_epoch?: number | null
  readonly items?: readonly { readonly itr?: number | null; readonly created_at?: number | null }[] | null
}

/**
 * The date and time on an order's slips, in the restaurant's zone: those of its latest batch,
 * so that a docket for a second round shows when that round was ordered.
 */
export function addDateTime(order: OrderTimes, restaurant: { readonly time_zone?: string | null }) {
  return slipDateTime(secondsOf(order), restaurant)
}

export function slipDateTime(seconds: number, restaurant: { readonly time_zone?: string | null }) {
  const { year, month, day, hour, minute, dayPeriod } = wallClock(seconds, restaurant)
  const date = `${year}-${month}-${day}`
  const time = `${hour}:${minute} ${dayPeriod}`
  return { datetime: `${date} ${time}`, date, time }
}

function secondsOf(order: OrderTimes): number {
  let seconds = (order.scheduled === 1 && order.time_epoch) || order.created_at || 0
  let latestBatch = 0
  for (const { itr, created_at } of order.items ?? []) {
    if (!itr || itr <= latestBatch) continue
    latestBatch = itr
    seconds = created_at ?? seconds
  }
  return seconds
}
