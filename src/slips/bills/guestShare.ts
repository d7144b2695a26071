/*
 * Cuts one guest's part out of a split order and its bill, in the same shapes as the whole, so
 * that it can be printed like a whole bill. Dishes are looked up in the order by ID and take the
 * guest's quantity and discount. The bill takes the guest's fees, balance and payments, where a
 * payment for the whole table counts only in part.
 */
import { shareOut, sum } from '../../billing/amounts'
import { discountFor, guestLines } from '../../billing/guestShares'
import { refundsOfGuest } from '../../billing/refunds'
import { isPaid, isReceived } from '../../common/orderStatus'
import type { SlipBill, SlipOrder } from '../slipInputs'

/** One guest's part of a split order and bill; null when they aren't split. */
export function guestShare(
  order: SlipOrder,
  bill: SlipBill | undefined,
  guestId: string,
): { order: SlipOrder; bill: SlipBill } | null {
  if (!order.guests?.length || !bill?.guests?.length) return null
  const guest = order.guests.find(({ guest_id }) => guest_id === guestId)
  const items = (guest?.items ?? []).flatMap(({ order_item_id, item_quantity }) => {
    const item = order.items?.find((ordered) => ordered.order_item_id === order_item_id)
    // A dish that the order no longer holds is left out of the share.
    if (!item) return []
    const amount = discountFor(guestId, item, order.guests!)
    return [{ ...item, item_quantity, item_discount: item.item_discount && { ...item.item_discount, amount } }]
  })
  return {
    order: { ...order, items, guest_name: guest?.guest_name },
    bill: billShare(bill, guestId),
  }
}

function billShare(bill: SlipBill, guestId: string): SlipBill {
  const share = bill.guests?.find(({ guest_id }) => guest_id === guestId)
  const { order_id, bill_id, user_id, restaurant_id } = bill
  const { given, open } = refundsOfGuest(guestId, bill)
  const payments = share ? paymentsFor(share, bill, given) : []
  const fees = share && guestLines(share)
  // With 5 to refund the balance is -5. With 0 the result is -0, which is falsy, so the share's
  // own balance stands.
  const balance = -open || share?.balance
  const given_back = [{ amount: given }]
  // The IDs come after the spread, so those of the whole bill win over the share's.
  const printed = { ...share, fees, balance, given_back, order_id, bill_id, user_id, restaurant_id, payments }
  // A part payment of the whole bill is entered with every guest. It has paid nobody's share.
  const isOwn = payments.some(({ guest_amounts }) => guest_amounts?.length)
  return isPaid(bill) || !payments.length || isOwn ? printed : { ...printed, payments: [], paid: 0, balance: undefined }
}

/** With what each of them has paid for this guest: of a payment for the whole table, their part. */
function paymentsFor({ guest_id, bill_total, payment_ids }: Share, bill: SlipBill, given: number) {
  const made = (bill.payments ?? []).filter(
    (payment) => isReceived(payment) && payment_ids?.some((id) => id === payment.payment_id),
  )
  const own = made.flatMap((payment) => {
    const amount = payment.guest_amounts?.find((guest) => guest.guest_id === guest_id)?.amount
    // Null means that the payment names no amount for this guest; an amount of 0 is kept.
    return amount == null ? [] : [{ ...payment, amount }]
  })
  const ofTable = made.filter((payment) => !payment.guest_amounts?.length)
  // What payments made for this guest leave uncovered: a total of 40 with 15 paid leaves 25 for
  // the table's payments. It never falls below 0.
  const rest = Math.max((bill_total ?? 0) + given - sum(own, ({ amount }) => amount), 0)
  const parts = shareOut(
    rest,
    ofTable.map(({ amount }) => amount ?? 0),
  )
  const shared = ofTable.map((payment, place) => {
    const amount = parts[place]
    return { ...payment, amount, collected_amt: amount, returned_amt: 0 }
  })
  return [...own, ...shared.filter(({ amount }) => amount > 0)]
}

type Share = NonNullable<SlipBill['guests']>[number]
