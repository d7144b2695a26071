import { roundUptoN } from '../../common/money'
import { getLocalizedData } from '../../common/numberTexts'
import type { cash_mgt, cash_mgt_entry, InputOf } from '../../database/schema'
import type { SlipRestaurant } from '../printSettings'
import { localize } from '../texts/localize'

export type DrawerRecord = InputOf<typeof cash_mgt>
export type CashEntryRecord = InputOf<typeof cash_mgt_entry>

const amounts = ['cash-in-drawer', 'total-cash-in', 'total-cash-out', 'total-open-cashier'] as const

/** What went through a drawer, by kind of entry; each of the four amounts also stands there as text. */
export type CashInfo = Record<(typeof amounts)[number], number> &
  Record<`${(typeof amounts)[number]}_text`, string> & { 'active-epoch': number | null }

/** The totals of a shift: of all its entries from `start` on, or since the drawer was opened. */
export function getCashInfo(
  restaurant: SlipRestaurant | null | undefined,
  start: number | null | undefined,
  drawers: readonly DrawerRecord[],
  entries: readonly CashEntryRecord[],
  country = 'MY',
  language = 'en-US',
): CashInfo {
  if (!restaurant) throw new Error(localize('restaurantNotFoundError', language))
  const active = drawers[0]?.active_epoch ?? null
  const since = start || active
  const shift = entries.filter(
    ({ restaurant_id, created_at }) => since && restaurant_id === restaurant.id && (created_at ?? 0) >= since,
  )
  const totals: Record<string, number> = { 'total-cash-in': 0, 'total-cash-out': 0, 'total-open-cashier': 0 }
  for (const { type, amount } of shift) {
    const kind = `total-${type}`
    totals[kind] = (totals[kind] ?? 0) + (amount ?? 0)
  }
  for (const kind of Object.keys(totals)) totals[kind] = roundUptoN(totals[kind])
  const inDrawer = totals['total-cash-in'] - totals['total-cash-out'] + totals['total-open-cashier']
  const info = { ...totals, 'cash-in-drawer': roundUptoN(inDrawer), 'active-epoch': active }
  return getLocalizedData(info, '', country, amounts) as CashInfo
}
