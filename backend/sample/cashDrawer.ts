/*
 * Turns the bills of one shift into cash entries, tied together by the time the drawer was opened.
 * The expected amount is summed in the loop that writes the entries, so both cover the same
 * payments.
 */
import { roundUptoN } from '../../src/common/money'
import { newUuid } from '../../src/common/randomText'
import { cash_mgt_entry, type InputOf } from '../../src/database/schema'
import type { House } from './house'
import type { TakenOrder } from './orders'
import type { Records } from './records'

/** The journal of an open drawer: the float, then every cash payment. Returns what should lie in it now. */
export function addJournal(records: Records, house: House, orders: TakenOrder[], openedAt: number): number {
  // A house must have a cashier, or this throws.
  const staff_name = house.staff.find(({ role }) => role === 'cashier')!.name
  const place = { restaurant_id: house.id, counter_name: '', device_id: '' }
  const common = { staff_name, open_cashier_epoch: openedAt, ...place }
  const enter = (created_at: number, entry: InputOf<typeof cash_mgt_entry>) =>
    records.add(cash_mgt_entry, created_at, { ...common, created_at, ...entry })
  enter(openedAt, { type: 'open-cashier', amount: house.float, reason: '', txn_id: newUuid() })

  let inDrawer = house.float
  for (const { order, bill } of orders) {
    for (const { payment_channel, amount, payment_id, epoch } of bill.payments) {
      // With a float of 500,000, a cash payment of 40,000 and another of 60,000 by card, 540,000
      // is left to be rounded.
      if (payment_channel !== 'cash') continue
      enter(epoch!, { type: 'cash-in', amount, reason: `Invoice complete #${order.order_no}`, txn_id: payment_id })
      inDrawer += amount!
    }
  }
  return roundUptoN(inDrawer)
}
