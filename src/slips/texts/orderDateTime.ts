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

/** For when guests want a batch that they have ordered ahead. */
export function wantedFor(order: OrderTimes, restaurant: { readonly time_zone?: string | null }, batch: number) {
  const { scheduled, time_epoch } = order
  const isAhead = scheduled === 1 && time_epoch && time_epoch > orderedAt(order, batch)
  return isAhead ? slipDateTime(time_epoch, restaurant) : null
}

export function slipDateTime(seconds: number, restaurant: { readonly time_zone?: string | null }) {
  const { year, month, day, hour, minute, dayPeriod } = wallClock(seconds, restaurant)
  const date = `${year}-${month}-${day}`
  const time = `${hour}:${minute} ${dayPeriod}`
  return { datetime: `${date} ${time}`, date, time }
}

function secondsOf(order: OrderTimes, batch?: number): number {
  const { scheduled, time_epoch, items } = order
  const shown = batch ?? Math.max(0, ...(items ?? []).map(({ itr }) => itr ?? 0))
  return scheduled === 1 && time_epoch && shown <= 1 ? time_epoch : orderedAt(order, shown)
}

function orderedAt({ created_at, items, void_items }: OrderTimes, batch: number): number {
  const dishes = [...(items ?? []), ...(void_items ?? [])]
  return dishes.find(({ itr }) => itr === batch)?.created_at || created_at || 0
}
