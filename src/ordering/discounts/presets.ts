import type { Discount } from '../../database/schema'
import type { TextKey } from '../../i18n'
import { wallClock } from '../../slips/texts/wallClock'

type TimeZone = string | null | undefined

/** The restaurant's discounts that can be given at the counter at this moment (`now` in milliseconds). */
export const presetsOnOffer = (discounts: readonly Discount[], timeZone: TimeZone, now: number): Discount[] =>
  discounts.filter(
    (preset) =>
      (preset.applied_for === 1 || preset.applied_for === 3) &&
      preset.status === 1 &&
      preset.visible === 1 &&
      isInPeriod(preset, now) &&
      isDiscountPresetActive(timeZone, preset.timing, now),
  )

export const matching = (presets: readonly Discount[], search: string): Discount[] =>
  presets.filter(({ code }) => (code ?? '').toLowerCase().includes(search.trim().toLowerCase()))

/** The server counts the orders that use a limited preset: without a server, or for a cart, it can't be given. */
export function refusalOf({ coupon_limit }: Discount, isForCart: boolean, isOnline: boolean): TextKey | null {
  if (coupon_limit?.enabled !== 1) return null
  if (isForCart) return 'promotionUsageLimitErrorMsg'
  return isOnline ? null : 'cantApplyCouponInDeviceOfflineErrorMsg'
}

/** A period that ends where it starts stands for that whole day, in UTC. */
function isInPeriod({ start_date, end_date }: Discount, now: number): boolean {
  const start = Date.parse(start_date ?? '')
  const end = Date.parse(end_date ?? '')
  return start === end ? utcDay(start) === utcDay(now) : start <= now && now <= end
}

const utcDay = (time: number) => Math.floor(time / 86_400_000)

const weekdays = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'] as const

/** Whether one of the week's slots runs on the restaurant's clock; a slot's last minute is the one before `end`. */
function isDiscountPresetActive(time_zone: TimeZone, timing: Discount['timing'], now: number): boolean {
  if (!time_zone || !timing) return true
  const { year, month, day, hour, minute, dayPeriod } = wallClock(now / 1000, { time_zone })
  const weekday = weekdays[new Date(`${year}-${month}-${day}`).getUTCDay()]
  const ofDay = ((Number(hour) % 12) + (dayPeriod === 'PM' ? 12 : 0)) * 60 + Number(minute)
  return timing[weekday]?.slots.some(({ start, end }) => (start ?? 0) <= ofDay && ofDay < (end ?? 0)) ?? false
}
