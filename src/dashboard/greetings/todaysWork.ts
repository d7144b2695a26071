/*
 * Reckons the day's figures from orders and bills, tells whether the day's first order is still to
 * come, and picks the greeting for an hour. The figures join bills to orders by order_id, keep the
 * served orders that were completed today and compare the average of guests' own orders with that
 * of the rest.
 */
import { sum } from '../../billing/amounts'
import { AppConstants } from '../../common/appConstants'
import { roundUptoN } from '../../common/money'
import { OrderStatus } from '../../common/orderStatus'
import { isToday } from '../../common/time'
import type { Bill, Order } from '../../database/schema'
import type { TextKey } from '../../i18n'
import type { OrderLists } from '../orderLists'

export interface TodaysWork {
  completedOrders: number
  /** Those that guests placed themselves, by the code on their table. */
  qrOrders: number
  earned: number
  /** What the guests' own orders brought beyond as many average orders at the counter. */
  extraFromQr: number
}

export function todaysWork(orders: readonly Order[], bills: readonly Bill[]): TodaysWork {
  // Should two bills carry the same order_id, the later one in the list counts.
  const index = new Map(bills.map((bill) => [bill.order_id, bill]))
  const total = (some: Order[], amount: 'paid' | 'bill_total') =>
    sum(some, ({ order_id }) => {
      const bill = index.get(order_id)
      // An order without a bill or without payments adds 0 to the sum, yet still counts in the
      // divisor of an average.
      return bill?.payments.length ? (bill[amount] ?? 0) : 0
    })
  const completed = orders.filter((order) => order.order_status === OrderStatus.Served && isToday(order.completed_at))
  const earned = roundUptoN(total(completed, 'paid'))
  // Without earnings the guests' orders are reported as 0 too, even if there were some.
  if (!earned) return { completedOrders: completed.length, qrOrders: 0, earned, extraFromQr: 0 }

  const byQr = completed.filter(({ order_by }) => order_by === AppConstants.kOrderByUser)
  const atCounter = completed.filter(({ order_by }) => order_by !== AppConstants.kOrderByUser)
  const average = (some: Order[]) => total(some, 'bill_total') / some.length
  // Both groups must have orders, as average divides by their number. A lower guest average counts
  // as no lead, not as a negative one.
  const lead = byQr.length && atCounter.length ? Math.max(0, average(byQr) - average(atCounter)) : 0
  const extraFromQr = roundUptoN(lead * byQr.length)
  return { completedOrders: completed.length, qrOrders: byQr.length, earned, extraFromQr }
}

/** Nothing is running, and nothing that was ordered today is over yet. */
export const isBeforeFirstOrder = ({ running, past }: OrderLists): boolean =>
  running.length === 0 && !past.some(({ orderDetailObj }) => isToday(orderDetailObj.created_at))

export function greetingKey(hour: number, hasName: boolean): TextKey {
  const greeting = hour < 12 ? 'goodMorning' : hour < 18 ? 'goodAfternoon' : 'goodEvening'
  return hasName ? `${greeting}Msg` : greeting
}
