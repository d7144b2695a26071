import { AppConstants } from '../common/appConstants'
import { isPastOrder, isScheduledOrder, OrderStatus, OrderType } from '../common/orderStatus'
import { getBitWiseBoolean, type getPrepaidOrderSettingsFromRestaurant } from '../common/restaurantSettings'
import { bitMappings } from '../common/restaurantTables'
import type { Bill, Order } from '../database/schema'
import { paymentStateOf } from '../orders/paymentState'

export interface OrderListEntry {
  orderDetailObj: Order
  orderBillObj: Bill
}

export type Tab = 'running' | 'unpaidRunning' | 'paidRunning' | 'scheduled' | 'past'
export type OrderLists = Readonly<Record<Tab, OrderListEntry[]>>
type BillIndex = ReadonlyMap<string | null, Bill>
type Prepayment = ReturnType<typeof getPrepaidOrderSettingsFromRestaurant>

/** Running orders stand by urgency: new ones, those that guests have added to, those in the kitchen. */
const urgencyOfStatus: Readonly<Record<number, number | undefined>> = {
  [OrderStatus.JustPlaced]: 0,
  [OrderStatus.ItemsAdded]: 1,
  [OrderStatus.Confirmed]: 2,
  [OrderStatus.Preparing]: 2,
}
/** Among equally urgent ones, the more is missing the higher. */
const rankOfPayment = { unpaid: 0, failed: 0, partiallyPaid: 1, paid: 2 }

/** Deals the orders out to the tabs. One without a bill is on none. */
export function sortOrderList(orders: readonly Order[], bills: BillIndex, prepayment: Prepayment): OrderLists {
  const running: Placed[] = []
  const scheduled: Placed[] = []
  const past: Placed[] = []
  for (const order of orders) {
    const bill = bills.get(order.order_id)
    if (!bill) continue
    const entry = { orderDetailObj: order, orderBillObj: bill }
    const urgency = urgencyOfStatus[order.order_status ?? 0]
    if (isPastOrder(order)) past.push({ entry, rank: 0, time: order.finished_at ?? 0 })
    else if (isScheduledOrder(order)) {
      if (isPaid(entry)) scheduled.push({ entry, rank: 0, time: order.finished_at ?? 0 })
    } else if (urgency !== undefined && isShowOrderOnDashboard(entry, prepayment)) {
      running.push({ entry, rank: urgency * 3 + rankOfPayment[paymentStateOf(bill)], time: order.created_at ?? 0 })
    }
  }
  const all = inOrder(running)
  return {
    running: all,
    unpaidRunning: all.filter((entry) => !isPaid(entry)),
    paidRunning: all.filter(isPaid),
    scheduled: inOrder(scheduled),
    past: inOrder(past),
  }
}

export function indexBills(bills: readonly Bill[]): BillIndex {
  const index = new Map<string, Bill>()
  for (const bill of bills) if (bill.order_id && !index.has(bill.order_id)) index.set(bill.order_id, bill)
  return index
}

interface Placed {
  entry: OrderListEntry
  rank: number
  time: number
}

/** By rank, then the latest first; of two that are equal in both, the one that came later in the list. */
const inOrder = (placed: Placed[]) =>
  placed.sort((one, other) => other.rank - one.rank || one.time - other.time).map(({ entry }) => entry).reverse()

const isPaid = ({ orderBillObj }: OrderListEntry) => paymentStateOf(orderBillObj) === 'paid'

/** Staff don't see an order until it is sure to be paid, or the kitchen would cook for nobody. */
function isShowOrderOnDashboard({ orderDetailObj: order, orderBillObj }: OrderListEntry, prepayment: Prepayment) {
  const state = paymentStateOf(orderBillObj)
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
