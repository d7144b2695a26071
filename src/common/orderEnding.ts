import { string, type TextKey } from '../i18n'
import { OrderStatus } from './orderStatus'

/** Another till may have ended an order that is still open on a screen here. One that is gone was deleted. */
type AnyOrder = { readonly order_status: number | null; readonly order_seq: string | null } | null | undefined

const endings: Readonly<Record<number, TextKey | undefined>> = {
  [OrderStatus.Served]: 'orderCompleted',
  [OrderStatus.Cancelled]: 'orderCancelled',
  [OrderStatus.Deleted]: 'orderDeleted',
}

/** What has ended an order, whose dishes, prices and seats therefore stay as they are; null while it goes on. */
export const changeRefusal = (order: AnyOrder): TextKey | null =>
  order ? (endings[order.order_status ?? 0] ?? null) : 'orderDeleted'

/** Of a completed order a payment can still be deleted and taken anew. */
export const paymentRefusal = (order: AnyOrder): TextKey | null => unless('orderCompleted', changeRefusal(order))

/** Until it is deleted an order may get another round, be refunded or reverted, and have its invoice sent. */
export const deletionRefusal = (order: AnyOrder): TextKey | null => unless('orderCancelled', paymentRefusal(order))

const unless = (allowed: TextKey, refusal: TextKey | null) => (refusal === allowed ? null : refusal)

type RefusalOf = typeof changeRefusal

/** "#1-36: Order Deleted", or null while nothing is refused. */
export function refusalText(order: AnyOrder, refusalOf: RefusalOf): string | null {
  const refusal = refusalOf(order)
  return refusal && (order ? `#${order.order_seq}: ${string(refusal)}` : string(refusal))
}

/** Ends an open write, so that nothing of it is stored. Its message is for staff. */
export class Refusal extends Error {}

/** Asked of the stored order inside the write: a screen may not have heard yet. */
export function refuseIfEnded<Order extends AnyOrder>(
  order: Order,
  refusalOf: RefusalOf,
): asserts order is NonNullable<Order> {
  const refusal = refusalText(order, refusalOf)
  if (refusal) throw new Refusal(refusal)
}
