import { AppConstants } from '../../common/appConstants'
import { isOfShift, isSameCounter } from '../../common/cashShift'
import { OrderStatus } from '../../common/orderStatus'
import type { CashEntry } from '../../database/schema'
import type { OrderRecord } from '../slipInputs'

/** What went through the drawer in the shift that `closing` ended. */
export function entriesOfShift(closing: CashEntry, journal: readonly CashEntry[]) {
  const shift = closing.open_cashier_epoch ?? 0
  const entries = journal.filter(
    (entry) => isSameCounter(entry, closing) && entry.type !== AppConstants.kDrawerKick && isOfShift(shift, entry),
  )
  // A closing has its report even where the opening has been lost.
  const opening = entries.find(({ type }) => type === AppConstants.kOpenCashier) ?? { ...closing, created_at: shift }
  return { opening, entries }
}

/** The orders that were completed in the shift that `closing` ended. */
export const completedInShift = <Order extends OrderRecord>(closing: CashEntry, orders: readonly Order[]): Order[] =>
  orders.filter(
    ({ order_status, completed_at }) =>
      order_status === OrderStatus.Served &&
      (completed_at ?? 0) > (closing.open_cashier_epoch ?? 0) &&
      (completed_at ?? 0) < (closing.created_at ?? 0),
  )
