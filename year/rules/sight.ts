/*
 * Compares the orders in the books with what each device shows, and returns one line of text for
 * every order that a device lacks, so an empty list means that nothing is out of sight. The orders
 * that are due are worked out once, then held against the running and scheduled tabs of each till
 * in turn.
 */
import { isReceived, isRunningOrder, isScheduledOrder, OrderStatus } from '../../src/common/orderStatus'
import type { Order } from '../../src/database/schema'
import type { Books } from './books'

/** What guests have paid for, and what staff have taken or accepted, is on a tab of every device until it has ended. */
export function staysInSight({ order_detail: orders, order_billing: bills, tills }: Books): string[] {
  const isPaidFor = ({ order_id }: Order) =>
    bills.some((bill) => bill.order_id === order_id && bill.payments.some(isReceived))
  // Orders not placed by 'user' count as answered in whatever status they are.
  const isAnswered = ({ order_by, order_status }: Order) =>
    order_by !== 'user' || (order_status !== OrderStatus.JustPlaced && order_status !== OrderStatus.ScheduledNew)
  const due = orders
    .filter((order) => isRunningOrder(order) || isScheduledOrder(order))
    .filter((order) => isAnswered(order) || isPaidFor(order))
  return tills.flatMap((till, place) => {
    const { running, scheduled } = till.tabs()
    const shown = new Set([...running, ...scheduled].map(({ orderDetailObj }) => orderDetailObj.order_id))
    return due.filter(({ order_id }) => !shown.has(order_id)).map((order) => `${nameOf(order)} on device ${place + 1}`)
  })
}

/**
 * `created_at` is in seconds and Date takes milliseconds: 1700000000 becomes
 * 2023-11-14T22:13:20.000Z.
 */
const nameOf = ({ order_id, order_by, order_status, created_at }: Order) =>
  `order ${order_id} by ${order_by}, in status ${order_status}, of ${new Date(created_at! * 1000).toISOString()}`
