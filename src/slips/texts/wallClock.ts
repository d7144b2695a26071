/** A moment on a restaurant's own clock: the four-digit year, all else in two digits, "AM" or "PM". */
export type WallClock = Readonly<Record<'year' | 'month' | 'day' | 'hour' | 'minute' | 'second' | 'dayPeriod', string>>

export function wallClock(seconds: number, { time_zone }: { readonly time_zone?: string | null }): WallClock {
  const parts = formatOf(time_zone?.trim() || defaultZone).formatToParts(seconds * 1000)
  return Object.fromEntries(parts.map(({ type, value }) => [type, value])) as WallClock
}

const defaultZone = 'Asia/Kuala_Lumpur'

/** Making a format costs more than a whole docket. */
const formats = new Map<string, Intl.DateTimeFormat>()

function formatOf(timeZone: string): Intl.DateTimeFormat {
  let format = formats.get(timeZone)
  if (!format) formats.set(timeZone, (format = newFormat(timeZone)))
  return format
}

/** A zone that nobody knows must not keep an order from the kitchen. */
function newFormat(timeZone: string): Intl.DateTimeFormat {
  const twoDigits = '2-digit'
  try {
    return new Intl.DateTimeFormat('en-US', {
      timeZone,
      year: 'numeric',
      month: twoDigits,
      day: twoDigits,
      hour: twoDigits,
      minute: twoDigits,
      second: twoDigits,
      hourCycle: 'h12',
    })
  } catch {
    return formatOf(defaultZone)
  }
}
