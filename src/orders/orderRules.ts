import { AppConstants } from '../common/appConstants'
import { isPaid, isPastOrder, isRunningOrder, isScheduledOrder, OrderType } from '../common/orderStatus'
import { staticOrderType } from '../common/restaurantTables'
import { isToday } from '../common/time'
import type { Bill, Order, Restaurant } from '../database/schema'
import type { TextKey } from '../i18n'
import type { OrderTypeEntry } from '../store'

/** A delivery platform sent it, and keeps the say over it. */
export const isAutoSynced = ({ order_by }: Order): boolean => order_by === 'auto'

export const isMoneyDue = (bill: Bill): boolean => bill.balance !== null && !isPaid(bill)

/** The guest waits for somebody to come for the cash. */
export const isCashRequested = (order: Order, bill: Bill): boolean =>
  order.pay_with_cash === 1 && (isRunningOrder(order) || isScheduledOrder(order)) && isMoneyDue(bill)

export const takesMoreDishes = (order: Order): boolean =>
  (order.order_type === OrderType.DineIn || order.order_by === AppConstants.kOrderByMM) && !isAutoSynced(order)

/** What added dishes are priced for: the order's own type and platform, even one that is no longer listed. */
export function orderTypeOf(order: Order, restaurant: Restaurant | null): OrderTypeEntry {
  const order_type = order.order_type ?? OrderType.DineIn
  const platform = order.platform || staticOrderType[0].platform
  const listed =
    restaurant?.offline_platforms.find(({ id }) => id === platform) ??
    staticOrderType.find((entry) => entry.order_type === order_type)
  return { id: listed?.id ?? platform, name: listed?.name ?? '', img: listed?.img, platform, order_type }
}

/** The books of an earlier day are closed, and so are those that the server has settled with the restaurant. */
export const isStillOpenToChange = (order: Order, bill: Bill): boolean =>
  isToday(order.created_at) && bill.settlements.length === 0

export const offersRevert = (order: Order): boolean => isPastOrder(order) && order.scheduled !== 1

/** The text that says why not, or null. */
type Refusal = TextKey | null

export function revertRefusal(order: Order, bill: Bill): Refusal {
  if (order.is_refunded) return 'orderCantReverted'
  if (isAutoSynced(order)) return 'thirdPartyAutoSyncedCantRevert'
  return isStillOpenToChange(order, bill) ? null : 'sameDayOrderOnly'
}

/** The tab decides: the payment screen shows paid orders too, and a refund can't be given from there. */
export function refundRefusal(bill: Bill, orderTab: string): Refusal {
  if (orderTab !== AppConstants.PAST_TAB) return 'refundOnlyPastOrders'
  return bill.settlements.length > 0 ? 'refundIfSettlement' : null
}

export function deleteRefusal(order: Order, bill: Bill, isOnline: boolean): Refusal {
  if (order.is_refunded) return 'orderCantDeleted'
  if (!isOnline) return 'needToBeOnlineToDeleteOrder'
  return isStillOpenToChange(order, bill) ? null : 'orderCantBeDeleted'
}
