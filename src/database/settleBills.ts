import { paidAmount, repriceOrder } from '../billing/storedBill'
import { discount, order_billing, order_detail, rd } from './schema'
import type { Settle } from './settle'
import type { Touched } from './sync/protocol'

/** A bill follows from its order and its payments: where two devices changed them apart, it is worked out again. */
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
    if (!restaurant) return
    order.items = order.items.filter(isLeft)
    for (const guest of order.guests) guest.items = guest.items.filter(isLeft)
    const [coupon] = order.coupon_id ? edit.objects(discount, { coupon_id: order.coupon_id }) : []
    const paid = paidAmount(bill)
    const priced = repriceOrder(order, { ...bill, paid }, restaurant, coupon ?? null)
    Object.assign(bill, { paid }, priced.bill)
    Object.assign(order, priced.order)
  }
}

/** Two devices may have voided the same units of a dish; there are never less than none. */
const isLeft = ({ item_quantity }: { item_quantity: number | null }) => item_quantity === null || item_quantity > 0
