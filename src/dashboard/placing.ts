import { isForStaff, type Prepayment } from '../common/forStaff'
import { isPastOrder, isScheduledOrder, OrderStatus } from '../common/orderStatus'
import type { Bill, Order } from '../database/schema'
import { paymentStateOf } from '../orders/paymentState'

/** An order with its bill, and what decides where it stands. */
export interface OrderListEntry {
  orderDetailObj: Order
  orderBillObj: Bill
  list: 'running' | 'scheduled' | 'past'
  isPaid: boolean
  rank: number
  time: number
}

/** Running orders stand by urgency: new ones, those that guests have added to, those in the kitchen. */
const urgencyOfStatus: Readonly<Record<number, number | undefined>> = {
  [OrderStatus.JustPlaced]: 0,
  [OrderStatus.ItemsAdded]: 1,
  [OrderStatus.Confirmed]: 2,
  [OrderStatus.Preparing]: 2,
}
/** Among equally urgent ones, those of which nothing is paid come first. */
const rankOfPayment = { unpaid: 0, failed: 0, partiallyPaid: 1, paid: 2 }

/** Where an order belongs on the desk; null for one that staff aren't to see. */
export function placeOnDesk(order: Order, bill: Bill, prepayment: Prepayment): OrderListEntry | null {
  const state = paymentStateOf(bill)
  const isPaid = state === 'paid'
  const entry = (list: OrderListEntry['list'], rank: number, time: number | null) => ({
    orderDetailObj: order,
    orderBillObj: bill,
    list,
    isPaid,
    rank,
    time: time ?? 0,
  })

  if (isPastOrder(order)) return entry('past', 0, order.finished_at)
  if (!isForStaff(order, bill, prepayment)) return null
  if (isScheduledOrder(order)) return entry('scheduled', 0, order.finished_at)
  const urgency = urgencyOfStatus[order.order_status ?? 0]
  if (urgency === undefined) return null
  return entry('running', urgency * 3 + rankOfPayment[state], order.created_at)
}

/** By rank, then the latest first; where that is equal, as for all scheduled orders, the one placed earlier. */
export function compareEntries(one: OrderListEntry, other: OrderListEntry): number {
  return one.rank - other.rank || other.time - one.time || compareAge(one.orderDetailObj, other.orderDetailObj)
}

const compareAge = (one: Order, other: Order) =>
  (one.created_at ?? 0) - (other.created_at ?? 0) || (one._id < other._id ? 1 : -1)
