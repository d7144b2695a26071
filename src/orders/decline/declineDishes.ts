import { ItemStatus, OrderStatus, staffCancelCode } from '../../common/orderStatus'
import { isNewDish, nextStep } from '../../database'
import type { Order, OrderItem } from '../../database/schema'
import { string, type TextKey } from '../../i18n'

export type DeclineReason =
  /** With the ids of the dishes that have run out. */
  { option: 'itemNotAvailable'; missing: readonly string[] } | { option: 'fakeOrder' | 'otherReason'; text: string }

/** Whatever waits to be accepted can be declined. */
export const declinableDishes = (order: Order): OrderItem[] =>
  nextStep(order) === 'accept' ? order.items.filter(isNewDish) : []

/** What staff still have to say, or null. */
export function missingAnswer(reason: DeclineReason | null): TextKey | null {
  if (!reason) return 'validDeclineReason'
  return reason.option === 'itemNotAvailable' && reason.missing.length === 0 ? 'validSelectItemNotAvailable' : null
}

/** What a decline changes: the new dishes, and the whole order unless earlier ones are being served. */
export function declineDishes(order: Order, reason: DeclineReason, now: number): Partial<Order> {
  const declined = new Set(declinableDishes(order))
  if (declined.size === 0) return {}
  const marks = { item_status: ItemStatus.Declined, declined_at: now }
  const items = order.items.map((dish) =>
    declined.has(dish) ? { ...dish, ...marks, decline_reason: getDeclineReasonAndCode(dish, reason) } : dish,
  )
  if (order.order_status === OrderStatus.ItemsAdded) return { items }
  const ended = { canceled_at: now, finished_at: now, cancel_code: staffCancelCode }
  return { items, order_status: OrderStatus.Cancelled, ...ended }
}

const codes = { itemNotAvailable: 1, availableButDeclined: 2, fakeOrder: 3, otherReason: 4 }

function getDeclineReasonAndCode({ order_item_id }: OrderItem, reason: DeclineReason): OrderItem['decline_reason'] {
  if (reason.option !== 'itemNotAvailable') {
    return { decline_item_code: codes[reason.option], decline_reason: reason.text.trim() || string(reason.option) }
  }
  const why = reason.missing.includes(order_item_id ?? '') ? 'itemNotAvailable' : 'availableButDeclined'
  return { decline_item_code: codes[why], decline_reason: string(why) }
}
