import { AppConstants } from '../../common/appConstants'
import { isPastOrder, ItemStatus } from '../../common/orderStatus'
import { getBitWiseBoolean } from '../../common/restaurantSettings'
import { bitMappings } from '../../common/restaurantTables'
import type { Order, OrderItem, Restaurant } from '../../database/schema'

export type Guest = Order['guests'][number]

export const sortItemsByCreatedAt = (dishes: readonly OrderItem[]): OrderItem[] =>
  dishes.toSorted((a, b) => (b.created_at ?? 0) - (a.created_at ?? 0))

/** A guest's dishes, each with the number that is theirs. */
export const dishesOfGuest = (order: Order, guest: Guest): OrderItem[] =>
  guest.items.flatMap(({ order_item_id, item_quantity }) => {
    const dish = order.items.find((each) => each.order_item_id === order_item_id)
    return dish ? { ...dish, item_quantity: item_quantity || dish.item_quantity } : []
  })

export const getCompleteOrderNotes = ({ special_notes }: Order): string =>
  special_notes.map(({ itr, note }) => `${itr ?? ''}.${note ?? ''}`).join('  |  ')

const noticedWithin = 60_000

/**
 * Until when, in epoch milliseconds, a guest's dish is marked as new: for as long as it waits for staff or, where
 * orders go through without them, for a minute.
 */
export function newItemUntil(dish: OrderItem, order: Order, restaurant: Restaurant | null): number {
  if (dish.order_by !== AppConstants.kOrderByUser) return 0
  const { auto_accept, mark_order_prepared_user, paid_order_complete } = restaurant?.settings?.global ?? {}
  const isNew = dish.item_status === ItemStatus.New
  if (!getBitWiseBoolean(auto_accept, bitMappings.auto_accept.dine_in)) return isNew ? Infinity : 0

  const batch = dish.itr ?? 0
  if (batch <= 1) return 0
  if (isNew || dish.item_status === ItemStatus.Accepted) return Infinity
  const isLatest = order.items.every(({ itr }) => (itr ?? 0) <= batch)
  const isUnattended = mark_order_prepared_user || paid_order_complete
  return isUnattended && isLatest && !isPastOrder(order) ? (dish.created_at ?? 0) * 1000 + noticedWithin : 0
}
