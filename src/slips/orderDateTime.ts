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
  const parts = formatOf(restaurant.time_zone || 'Asia/Kuala_Lumpur').formatToParts(secondsOf(order) * 1000)
  const written = Object.fromEntries(parts.map(({ type, value }) => [type, value]))
  const { year, month, day, hour, minute, dayPeriod } = written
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

// Making a format costs more than a whole docket.
const formats = new Map<string, Intl.DateTimeFormat>()

function formatOf(timeZone: string): Intl.DateTimeFormat {
  let format = formats.get(timeZone)
  if (!format) {
    const twoDigits = { month: '2-digit', day: '2-digit', hour: '2-digit', minute: '2-digit' } as const
    format = new Intl.DateTimeFormat('en-US', { timeZone, year: 'numeric', ...twoDigits, hourCycle: 'h12' })
    formats.set(timeZone, format)
  }
  return format
}
