import { AppConstants } from '../../common/appConstants'
import { shiftsOf, type Shift } from '../../common/cashShift'
import { OrderStatus } from '../../common/orderStatus'
import type { CashEntry } from '../../database/schema'
import type { OrderRecord } from '../slipInputs'

/** The shift that `closing` has ended, or is about to end. It has one even where its opening has been lost. */
export function shiftEndedBy(closing: CashEntry, journal: readonly CashEntry[]): Shift<CashEntry> {
  const start = closing.open_cashier_epoch ?? 0
  const lost = { ...closing, type: AppConstants.kOpenCashier, amount: 0, created_at: start, previous_epoch: start }
  const isThere = journal.some(({ type, created_at }) => type === lost.type && created_at === start)
  const others = journal.filter(({ _id }) => _id !== closing._id)
  const shifts = shiftsOf([...others, ...(isThere ? [] : [lost]), closing], closing)
  return shifts.find(({ closings }) => closings.includes(closing))!
}

/** Orders belong to the shift in which they were completed, as cash to the one in which it was taken. */
export const completedIn = <Order extends OrderRecord>(
  { start, end }: Pick<Shift<CashEntry>, 'start' | 'end'>,
  orders: readonly Order[],
): Order[] =>
  orders.filter(
    ({ order_status, completed_at }) =>
      order_status === OrderStatus.Served && (completed_at ?? 0) >= start && (completed_at ?? 0) < end,
  )
