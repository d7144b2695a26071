/*
 * Merges the payments of one bill copy into the stored bill, changing that bill in place. Each
 * changed payment moves the paid sum and then either updates its stored twin or is added along
 * with its payer. Only after the loop are the split, the balance and the order's status worked out
 * again, so they rest on all the payments at once. Without a changed payment nothing is touched.
 */
import { stillPutOff } from '../../billing/refunds'
import { coinOf } from '../../billing/roundOff'
import { paidWith, payerOf } from '../../billing/splits'
import { openBalance } from '../../billing/storedBill'
import { roundUptoN } from '../../common/money'
import { isReceived, PaymentStatus } from '../../common/orderStatus'
import type { Editor } from '../engine/editor'
import { mendSplit, reopenIfUnpaid } from '../mendOrders'
import { order_detail, rd, type Bill, type Order, type Payment } from '../schema'

/**
 * Takes over from a screen's copy of a bill the payments that are new or deleted, and returns them. The copy may be
 * old, so all else follows from the stored bill. `shown` is the order as that screen had it.
 */
export function takeOverPayments(edit: Editor, bill: Bill, copy: Bill, shown: Order | null): Payment[] {
  const changed = copy.payments.filter((payment) => isNews(payment, find(bill, payment)))
  if (!changed.length) return []
  for (const payment of changed) {
    const stored = find(bill, payment)
    // Has to come before the status is overwritten, as the stored payment's old status decides
    // what is taken off. A received payment of 15 that is new lifts 20 to 35; if it later no
    // longer counts as received, 35 + 0 - 15 gives 20 again.
    bill.paid = roundUptoN((bill.paid ?? 0) + received(payment) - received(stored))
    if (stored) stored.status = payment.status
    else add(bill, payment, copy, shown)
  }
  const [order] = edit.objects(order_detail, { order_id: bill.order_id })
  if (order) mendSplit(edit, order, bill)
  bill.balance = openBalance(bill, coinOf(edit.objects(rd)[0], order?.order_type))
  bill.put_off = stillPutOff(bill)
  if (order) reopenIfUnpaid(order, bill)
  return changed
}

const find = ({ payments }: Bill, { payment_id }: Payment) => payments.find((each) => each.payment_id === payment_id)

/**
 * For a payment that is already stored, only a deletion counts. A stale copy that still shows it
 * as undeleted therefore can't bring it back.
 */
const isNews = ({ status }: Payment, stored: Payment | undefined) =>
  !stored || (status === PaymentStatus.Deleted && stored.status !== status)

const received = (payment: Payment | undefined) => (payment && isReceived(payment) ? (payment.amount ?? 0) : 0)

function add(bill: Bill, payment: Payment, copy: Bill, shown: Order | null): void {
  bill.payments.push(payment)
  const payer = payerOf(payment)
  // A payment without a payer is passed to every share of the bill. One with a payer leaves the
  // shares alone here and is noted under that guest instead, with null for whatever the screen
  // didn't know of them.
  if (!payer) {
    bill.guests = bill.guests.map((share) => paidWith(share, payment))
    return
  }
  const isPayer = ({ guest_id }: { guest_id: string | null }) => guest_id === payer
  const [guest, share] = [shown?.guests.find(isPayer) ?? null, copy.guests.find(isPayer) ?? null]
  bill.paid_guests.push({ payment_id: payment.payment_id, guest, share })
}
