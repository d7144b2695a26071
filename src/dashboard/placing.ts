import { AppConstants } from '../common/appConstants'
import { isPastOrder, isScheduledOrder, OrderStatus, OrderType } from '../common/orderStatus'
import { getBitWiseBoolean, type getPrepaidOrderSettingsFromRestaurant } from '../common/restaurantSettings'
import { bitMappings } from '../common/restaurantTables'
import type { Bill, Order } from '../database/schema'
import { paymentStateOf, type PaymentState } from '../orders/paymentState'

export type Prepayment = ReturnType<typeof getPrepaidOrderSettingsFromRestaurant>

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
  if (isScheduledOrder(order)) return isPaid ? entry('scheduled', 0, order.finished_at) : null
  const urgency = urgencyOfStatus[order.order_status ?? 0]
  if (urgency === undefined || !isShowOrderOnDashboard(order, state, prepayment)) return null
  return entry('running', urgency * 3 + rankOfPayment[state], order.created_at)
}

/** By rank, then the latest first; where that is equal, as for all scheduled orders, the one placed earlier. */
export function compareEntries(one: OrderListEntry, other: OrderListEntry): number {
  return one.rank - other.rank || other.time - one.time || compareAge(one.orderDetailObj, other.orderDetailObj)
}

const compareAge = (one: Order, other: Order) =>
  (one.created_at ?? 0) - (other.created_at ?? 0) || (one._id < other._id ? 1 : -1)

/** Staff don't see an order until it is sure to be paid, or the kitchen would cook for nobody. */
function isShowOrderOnDashboard(order: Order, state: PaymentState, prepayment: Prepayment): boolean {
  const { order_by } = order
  if (state === 'paid' || order_by === AppConstants.kOrderByMM || order_by === AppConstants.kOrderBymPOS) return true
  if (order_by !== AppConstants.kOrderByUser || order.order_type === OrderType.Delivery) return false
  if (order.pay_with_cash) return true

  const place = order.table_no?.toLowerCase()
  if (place === AppConstants.kTakeaway || place === AppConstants.kPickup) return state === 'partiallyPaid'
  const { enable_prepaid_order, prepaid_order } = prepayment
  const paysFirst = enable_prepaid_order && getBitWiseBoolean(prepaid_order, bitMappings.o_type.dine_in)
  return !paysFirst || order.order_status !== OrderStatus.JustPlaced
}
