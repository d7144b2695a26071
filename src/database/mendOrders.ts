/** Repairs the draft of an order after several devices have changed it without knowing of each other. */
import { soundSplit } from '../billing/splits'
import { guestShares } from '../billing/storedBill'
import { AppConstants } from '../common/appConstants'
import {
  awaitsAcceptance,
  isDeclined,
  isPaid,
  isRunningOrder,
  ItemStatus,
  OrderStatus,
  OrderType,
  staffCancelCode,
} from '../common/orderStatus'
import type { Editor } from './engine/editor'
import { rd, type Bill, type Order, type OrderItem } from './schema'
import { isEqual } from './schema/changes'

/**
 * An order that has ended stays so, whatever steps another till took with it meanwhile. One that the void of its last
 * dish has cancelled, or that was served, runs again for dishes that came meanwhile, and one that is left without any
 * is cancelled. `now` is in seconds.
 */
export function mendStatus(order: Order, now: number): void {
  keepEnding(order)
  const living = order.items.filter((dish) => !isDeclined(dish))
  if (hasEndedEarly(order, living)) {
    Object.assign(order, { order_status: statusOf(living) }, notEnded)
  } else if (!order.items.length && (isRunningOrder(order) || order.order_status === OrderStatus.Served)) {
    const ended = { cancel_code: staffCancelCode, finished_at: now, completed_at: now }
    Object.assign(order, { order_status: OrderStatus.Cancelled }, ended)
  } else if (isRunningOrder(order)) {
    if (order.finished_at && !order.canceled_at) Object.assign(order, notEnded)
    if (!awaitsAcceptance(order) && living.some(isUnanswered)) order.order_status = OrderStatus.ItemsAdded
  }
}

/**
 * A served order whose bill is open again goes back to the desk: among the past orders nobody would look for the
 * missing money.
 */
export function reopenIfUnpaid(order: Order, bill: Bill): void {
  if (order.order_status !== OrderStatus.Served || isPaid(bill) || isPaidElsewhere(order)) return
  Object.assign(order, { order_status: OrderStatus.Preparing }, notEnded)
}

const isPaidElsewhere = ({ order_by, order_type }: Order) =>
  order_by === 'auto' || (order_by === AppConstants.kOrderByUser && order_type === OrderType.Delivery)

/** A step overwrites the statuses of order and dishes, but not the times that an ending has left on them. */
function keepEnding(order: Order): void {
  const { items, deleted_at, canceled_at, completed_at, cancel_code } = order
  if (order.order_status === OrderStatus.Deleted) return
  const served = items.filter((dish) => isServed(dish) || dish.prepared_at === completed_at)
  const isVoided = cancel_code && !canceled_at
  const isEaten = served.length > 0 && items.every((dish) => served.includes(dish) || isDeclined(dish))

  if (deleted_at && items.every(({ created_at }) => (created_at ?? 0) <= deleted_at)) {
    order.order_status = OrderStatus.Deleted
  } else if (completed_at && !isVoided && isEaten) {
    // Also against a decline: what was eaten and paid for stays on the bill.
    Object.assign(order, { order_status: OrderStatus.Served, canceled_at: 0, cancel_code: 0 })
    for (const dish of served) dish.item_status = ItemStatus.Served
  } else if (canceled_at && items.every((dish) => isDeclined(dish) || dish.declined_at)) {
    order.order_status = OrderStatus.Cancelled
    for (const dish of items) if (!isDeclined(dish)) dish.item_status = ItemStatus.Declined
  }
}

function hasEndedEarly({ order_status, canceled_at }: Order, dishes: Order['items']): boolean {
  if (order_status === OrderStatus.Cancelled) return !canceled_at && dishes.length > 0
  return order_status === OrderStatus.Served && dishes.some(isServed) && !dishes.every(isServed)
}

const isServed = ({ item_status }: OrderItem) => item_status === ItemStatus.Served

/**
 * What guests have ordered themselves must still be accepted, or it never reaches the kitchen. The dishes of an order for
 * later are accepted, and on paper, while their status still says that they are new.
 */
export const isUnanswered = ({ item_status, confirmed_at }: Pick<OrderItem, 'item_status' | 'confirmed_at'>): boolean =>
  item_status === ItemStatus.New && !confirmed_at

const notEnded = { cancel_code: 0, finished_at: 0, completed_at: 0 }

function statusOf(dishes: Order['items']): number {
  if (dishes.some(isUnanswered)) return OrderStatus.ItemsAdded
  const isPrepared = dishes.every(({ item_status }) => (item_status ?? 0) >= ItemStatus.Prepared)
  return isPrepared ? OrderStatus.Preparing : OrderStatus.Confirmed
}

/** Brings the guests of order and bill in line with the payments and the dishes. */
export function mendSplit(edit: Editor, order: Order, bill: Bill): void {
  if (!order.guests.length && !bill.paid_guests.length && !bill.guests.length) return
  const { guests } = soundSplit(order, bill)
  // Device and server may both make this correction. Sent as differences, it would count twice.
  if (!isEqual(guests, order.guests)) edit.set(order, 'guests', guests)
  bill.guests = guestShares(bill, order, edit.objects(rd)[0])
}
