/** What puts the draft of an order right again after changes that were made without knowing of each other. */
import { soundSplit } from '../billing/splits'
import { guestShares } from '../billing/storedBill'
import { isDeclined, isRunningOrder, ItemStatus, OrderStatus, staffCancelCode } from '../common/orderStatus'
import type { Editor } from './engine/editor'
import type { Bill, Order } from './schema'
import { isEqual } from './schema/changes'

/** The void of its last dish cancels an order; that holds exactly as long as it has no dish. `now` is in seconds. */
export function mendStatus(order: Order, now: number): void {
  const living = order.items.filter((dish) => !isDeclined(dish))
  if (order.order_status === OrderStatus.Cancelled && !order.canceled_at && living.length) {
    Object.assign(order, { order_status: statusOf(living) }, notEnded)
  } else if (isRunningOrder(order) && !order.items.length) {
    const ended = { cancel_code: staffCancelCode, finished_at: now, completed_at: now }
    Object.assign(order, { order_status: OrderStatus.Cancelled }, ended)
  } else if (isRunningOrder(order) && order.cancel_code && !order.canceled_at) Object.assign(order, notEnded)
}

const notEnded = { cancel_code: 0, finished_at: 0, completed_at: 0 }

function statusOf(dishes: Order['items']): number {
  // What guests have added themselves must still be accepted, or it never reaches the kitchen.
  if (dishes.some(({ item_status }) => item_status === ItemStatus.New)) return OrderStatus.ItemsAdded
  const isPrepared = dishes.every(({ item_status }) => (item_status ?? 0) >= ItemStatus.Prepared)
  return isPrepared ? OrderStatus.Preparing : OrderStatus.Confirmed
}

/** Brings the guests of order and bill in line with the payments and the dishes. */
export function mendSplit(edit: Editor, order: Order, bill: Bill): void {
  if (!order.guests.length && !bill.paid_guests.length && !bill.guests.length) return
  const { guests, shares } = soundSplit(order, bill)
  // Device and server may both come to this: as differences, the same correction would count twice.
  if (!isEqual(guests, order.guests)) edit.set(order, 'guests', guests)
  bill.guests = guestShares({ ...bill, guests: shares }, order)
}
