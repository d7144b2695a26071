/*
 * Defines a miniature schema and the rule that recomputes a bill once two sets of changes have
 * met. `settle` picks the bills that both sides touched, and `price` rewrites their total and
 * balance from the dishes and payments as they stand in the edit.
 */
import { collection, embeddedType, list, total } from '../../schema/kinds'
import type { Realm } from '../realm'
import type { Settle } from '../settle'
import type { Subscription } from '../subscription'

/** A restaurant in small, for tests: orders with their bills, and one drawer. */
const dish = embeddedType('dish', { id: 'string', price: 'double', quantity: total('int'), status: 'int' })
const payment = embeddedType('payment', { id: 'string', amount: 'double' })
export const order = collection('order', { table: 'string', dishes: list(dish, 'id'), notes: list('string') })
export const bill = collection('bill', {
  order: 'string',
  total: 'double',
  balance: 'double',
  payments: list(payment, 'id'),
})
export const drawer = collection('drawer', { cash: total('double') })

export const smallRestaurant = [order, bill, drawer]
export const everything: Subscription[] = smallRestaurant.map((type) => ({ name: type.name, type, where: {} }))

type Editor = Parameters<Parameters<Realm['write']>[0]>[0]

/**
 * Both sums start from 0, so pricing twice gives the same result: 2 dishes at 5 and 1 at 4, with 6
 * paid, make a total of 14 and a balance of 8. A missing order counts as no dishes.
 */
export function price(edit: Editor, billId: string): void {
  const draft = edit.objectForPrimaryKey(bill, billId)!
  const dishes = edit.objectForPrimaryKey(order, draft.order!)?.dishes ?? []
  draft.total = dishes.reduce((sum, each) => sum + each.price! * each.quantity!, 0)
  draft.balance = draft.total - draft.payments.reduce((sum, each) => sum + each.amount!, 0)
}

export const settle: Settle = (edit, mine, theirs) => {
  for (const { _id, order: orderId } of edit.objects(bill)) {
    // One side may have changed the order and the other the bill: the total depends on both, so
    // either counts as a touch.
    const isTouched = (touched: typeof mine) => touched.get('bill')?.has(_id) || touched.get('order')?.has(orderId!)
    // A device may have let go of the order already.
    if (isTouched(mine) && isTouched(theirs) && edit.objectForPrimaryKey(order, orderId!)) price(edit, _id)
  }
}
