import dayjs from 'dayjs'
import 'dayjs/locale/id.js'
import relativeTime from 'dayjs/plugin/relativeTime.js'
import { languageFor, string } from '../i18n'
import { now, nowInSeconds } from './clock'

dayjs.extend(relativeTime)

const minute = 60
const hour = 60 * minute
const day = 24 * hour

/** Stored times are whole seconds since the epoch. */
export const getCurrentTimeInSeconds = nowInSeconds

/** The device's day as records and requests name it: "2024-03-01". */
export const today = (): string => getDateTimeInFormat(now(), 'YYYY-MM-DD')

let bounds = { asOf: 0, from: 0, to: 0 }

/** Asked of thousands of orders in a row, so the day's bounds are worked out once a second at most. */
export function isToday(seconds: number | null | undefined): boolean {
  const asOf = nowInSeconds()
  if (asOf !== bounds.asOf) {
    const present = dayjs.unix(asOf)
    bounds = { asOf, from: present.startOf('day').unix(), to: present.endOf('day').unix() + 1 }
  }
  return !!seconds && seconds >= bounds.from && seconds < bounds.to
}

/** How long ago: "2 minutes ago" in the date library's words or, with `manual`, in the order list's shorter ones. */
export function getDuration(time: number | string, language?: string, manual = false): string {
  const age = manual
    ? shortAge(nowInSeconds() - Number(time) / 1000)
    : dayjs(time).locale(languageFor(language)).from(now(), true)
  return `${age} ${string('ago')}`
}

function shortAge(seconds: number): string {
  const count = (unit: number) => Math.floor(seconds / unit)
  if (seconds < minute) return string('A_MIN')
  if (seconds < hour) return `${count(minute)} ${string('MINS')}`
  if (seconds < day) return `${count(hour)} ${string(count(hour) === 1 ? 'HOUR' : 'HOURS')}`
  return `${count(day)} ${string(count(day) === 1 ? 'DAY' : 'DAYS')}`
}

/** A count-down's rest, as "04:00 min". */
export function formatTime(seconds: number): string {
  const twoDigits = (value: number) => String(value).padStart(2, '0')
  return `${twoDigits(Math.floor(seconds / minute))}:${twoDigits(seconds % minute)} ${string('min')}`
}

export function getDateTimeInFormat(time: number | null | undefined, pattern: string | null | undefined): string {
  return time && pattern ? dayjs(time).format(pattern) : ''
}
