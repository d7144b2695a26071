import { string, type TextKey } from '../i18n'
import { OrderStatus } from './orderStatus'

/** An order, or nothing once this device no longer holds it: it ended days ago, or is gone. */
type AnyOrder = { readonly order_status: number | null; readonly order_seq: string | null } | null | undefined

const endings: Readonly<Record<number, TextKey | undefined>> = {
  [OrderStatus.Served]: 'orderCompleted',
  [OrderStatus.Cancelled]: 'orderCancelled',
  [OrderStatus.Deleted]: 'orderDeleted',
}

/** Why an order's dishes, prices and seats can't be changed any more; null while they can. */
export const changeRefusal = (order: AnyOrder): TextKey | null =>
  order ? (endings[order.order_status ?? 0] ?? null) : 'orderNotFound'

/** Why no payment can be taken or deleted. On a completed order both are still possible. */
export const paymentRefusal = (order: AnyOrder): TextKey | null => unless('orderCompleted', changeRefusal(order))

/** Why an order gets no further round, refund, reversal or e-mail. All of these are possible until it is deleted. */
export const deletionRefusal = (order: AnyOrder): TextKey | null => unless('orderCancelled', paymentRefusal(order))

const unless = (allowed: TextKey, refusal: TextKey | null) => (refusal === allowed ? null : refusal)

type RefusalOf = typeof changeRefusal

/** "#1-36: Order Deleted", or null while nothing is refused. */
export function refusalText(order: AnyOrder, refusalOf: RefusalOf): string | null {
  const refusal = refusalOf(order)
  return refusal && (order ? `#${order.order_seq}: ${string(refusal)}` : string(refusal))
}

/** Thrown inside a write: nothing of the write is stored, and staff read the message. */
export class Refusal extends Error {}

/** Ends the open write if the stored order has ended: the screen may not have heard of that yet. */
export function refuseIfEnded<Order extends AnyOrder>(
  order: Order,
  refusalOf: RefusalOf,
): asserts order is NonNullable<Order> {
  const refusal = refusalText(order, refusalOf)
  if (refusal) throw new Refusal(refusal)
}
