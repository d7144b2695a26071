import { discountFor, guestLines } from '../../billing/guestShares'
import { overpaidBy } from '../../billing/splits'
import { isPaid } from '../../common/orderStatus'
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
  const payments = (share?.payment_ids ?? []).flatMap((id) => {
    const payment = bill.payments?.find(({ payment_id }) => payment_id === id)
    if (!payment) return []
    const own = payment.guest_amounts?.find(({ guest_id }) => guest_id === guestId)
    return [{ ...payment, amount: own?.amount ?? payment.amount }]
  })
  const fees = share && guestLines(share)
  const balance = -overpaidBy(guestId, bill) || share?.balance
  const printed = { ...share, fees, balance, order_id, bill_id, user_id, restaurant_id, payments }
  // A part payment of the whole bill is entered with every guest. It has paid nobody's share.
  const isOwn = payments.some(({ guest_amounts }) => guest_amounts?.length)
  return isPaid(bill) || !payments.length || isOwn ? printed : { ...printed, payments: [], paid: 0, balance: undefined }
}
