import { AppConstants } from './appConstants'
import { isDrawerOpen } from './orderStatus'
import { isMultipleCashierEnabled, type RestaurantSwitches } from './restaurantSettings'

interface Entry {
  readonly type?: string | null
  readonly amount?: number | null
  readonly created_at?: number | null
  readonly open_cashier_epoch?: number | null
}

type AtCounter = { readonly counter_name?: string | null }

/** With a single cashier, records name no billing counter. */
export const isSameCounter = (one: AtCounter, other: AtCounter): boolean =>
  (one.counter_name ?? '') === (other.counter_name ?? '')

/**
 * A shift is known by the time of its opening, which each of its entries names. Those from before entries did so belong
 * to the shift that ran at their time.
 */
export const isOfShift = (shift: number, { open_cashier_epoch, created_at }: Entry): boolean =>
  open_cashier_epoch == null ? (created_at ?? 0) >= shift : open_cashier_epoch === shift

/** Milliseconds. An entry is found by its time, which must not be before its shift when a clock has lost the date. */
export const timeInShift = (now: number, shift: number | null | undefined): number => Math.max(now, (shift ?? 0) * 1000)

const signs = new Map<unknown, number>([
  [AppConstants.kOpenCashier, 1],
  [AppConstants.kCashIn, 1],
  [AppConstants.kCashOut, -1],
])

/** What an entry puts into the drawer. Counting it at the end puts in nothing. */
export const intoDrawer = ({ type, amount }: Entry): number => (signs.get(type) ?? 0) * (amount ?? 0)

/** No cash moves while the cashier is closed, but where there is one and nobody has ever opened it, none is missed. */
export const isCashierClosed = (
  restaurant: RestaurantSwitches | null | undefined,
  drawers: readonly unknown[],
  own: Parameters<typeof isDrawerOpen>[0],
): boolean => !isDrawerOpen(own) && (drawers.length > 0 || isMultipleCashierEnabled(restaurant))
