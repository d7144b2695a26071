import { shareOut, sum } from '../../billing/amounts'
import { calculateItemTotal, guestLines, shareOfDishes } from '../../billing/guestShares'
import { isDeclined, isPaid } from '../../common/orderStatus'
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
    return item ? [{ ...item, item_quantity, item_discount: ownDiscount(item, order, guestId) }] : []
  })
  return {
    order: { ...order, items, guest_name: guest?.guest_name },
    bill: billShare(bill, guestId, items),
  }
}

/** The guest's part of what staff took off a dish that several guests share. */
function ownDiscount(dish: Dish, { guests }: SlipOrder, guestId: string): Dish['item_discount'] {
  if (!dish.item_discount?.amount) return dish.item_discount
  const units = (guests ?? []).map(({ guest_id, items }) => ({
    guest_id,
    count: items?.find(({ order_item_id }) => order_item_id === dish.order_item_id)?.item_quantity ?? 0,
  }))
  const shared = sum(units, ({ count }) => count)
  const left = Math.max((dish.item_quantity ?? 0) - shared, 0)
  const parts = shareOut(dish.item_discount.amount, [...units.map(({ count }) => count), left])
  return { ...dish.item_discount, amount: parts[units.findIndex(({ guest_id }) => guest_id === guestId)] }
}

type Dish = NonNullable<SlipOrder['items']>[number]

function billShare(bill: SlipBill, guestId: string, dishes: readonly Dish[]): SlipBill {
  const paidFor = bill.guests?.find(({ guest_id }) => guest_id === guestId)
  const billed = dishes.filter((dish) => !isDeclined(dish))
  const share = paidFor && shareOfDishes(paidFor, calculateItemTotal(billed))
  const { order_id, bill_id, user_id, restaurant_id } = bill
  const payments = (share?.payment_ids ?? []).flatMap((id) => {
    const payment = bill.payments?.find(({ payment_id }) => payment_id === id)
    if (!payment) return []
    const own = payment.guest_amounts?.find(({ guest_id }) => guest_id === guestId)
    return [{ ...payment, amount: own?.amount ?? payment.amount }]
  })
  const fees = share && guestLines(share)
  const printed = { ...share, fees, order_id, bill_id, user_id, restaurant_id, payments }
  // A part payment of the whole bill is entered with every guest. It has paid nobody's share.
  const isOwn = payments.some(({ guest_amounts }) => guest_amounts?.length)
  return isPaid(bill) || !payments.length || isOwn ? printed : { ...printed, payments: [], paid: 0, balance: undefined }
}
