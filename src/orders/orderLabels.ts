import { AppConstants } from '../common/appConstants'
import { OrderStatus, OrderType } from '../common/orderStatus'
import { isNewDish } from '../database'
import type { Order } from '../database/schema'
import { string } from '../i18n'

/** "#1-36 Nurul's Order" */
export const orderTitle = (order: Order): string => `${shortTitle(order)}'s ${string('order')}`

/** "#1-36 Nurul" */
export const shortTitle = ({ order_seq, name }: Order): string =>
  `#${order_seq ?? ''} ${name?.split(' ')[0] || 'Corvana'}`

/** Where the food goes: a table's number, or the code of delivery, pickup or takeaway. */
export function placeCode({ order_type, table_no }: Order): string {
  if (order_type === OrderType.DineIn) return table_no ?? ''
  if (order_type === OrderType.Delivery) return 'DL'
  if (order_type === OrderType.Takeaway) return table_no?.toLowerCase() === AppConstants.kPickup ? 'PU' : 'TA'
  return ''
}

export const isActionRequired = (order: Order): boolean =>
  order.order_status === OrderStatus.JustPlaced ||
  order.order_status === OrderStatus.ScheduledNew ||
  isActionRequiredTagVisibleForOrderStatusFive(order)

/** Guests have ordered more, and nobody has answered yet. */
export const isActionRequiredTagVisibleForOrderStatusFive = ({ order_status, items }: Order): boolean =>
  order_status === OrderStatus.ItemsAdded && items.some(isNewDish)
