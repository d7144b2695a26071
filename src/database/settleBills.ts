import { paidAmount, repriceOrder } from '../billing/storedBill'
import { nowInSeconds } from '../common/clock'
import type { Editor } from './engine/editor'
import type { Settle } from './engine/settle'
import type { Touched } from './engine/sync/protocol'
import { mendSplit, mendStatus, reopenIfUnpaid } from './mendOrders'
import { discount, order_billing, order_detail, rd, type Bill, type Order, type Restaurant } from './schema'

/**
 * Computes a bill anew from its order and its payments, where two devices have changed them without knowing of each
 * other.
 */
export const settleBills: Settle = (edit, mine, theirs) => {
  const idsOf = (touched: Touched, type: { name: string }) => touched.get(type.name) ?? new Set<string>()
  const bills = [...idsOf(mine, order_billing)].flatMap((id) => edit.objectForPrimaryKey(order_billing, id) ?? [])
  const orders = [...idsOf(mine, order_detail)].flatMap((id) => edit.objectForPrimaryKey(order_detail, id) ?? [])
  const orderIds = new Set([...bills, ...orders].flatMap(({ order_id }) => order_id ?? []))

  for (const order_id of orderIds) {
    const [order] = edit.objects(order_detail, { order_id })
    const [bill] = edit.objects(order_billing, { order_id })
    if (!order || !bill) continue
    if (!idsOf(theirs, order_detail).has(order._id) && !idsOf(theirs, order_billing).has(bill._id)) continue
    const [restaurant] = edit.objects(rd)
    if (restaurant) settleBill(edit, order, bill, restaurant)
  }
}

function settleBill(edit: Editor, order: Order, bill: Bill, restaurant: Restaurant): void {
  mendStatus(order, nowInSeconds())
  mendSplit(edit, order, bill)
  bill.paid = paidAmount(bill)
  const priced = repriceOrder(order, bill, restaurant, presetOf(edit, order))
  Object.assign(bill, priced.bill)
  Object.assign(order, priced.order)
  reopenIfUnpaid(order, bill)
}

/** The preset discount of an order. It is found even if it was switched off since, because the order keeps it. */
export const presetOf = (edit: Editor, { coupon_id }: Pick<Order, 'coupon_id'>) =>
  (coupon_id && edit.objects(discount, { coupon_id })[0]) || null
