/**
 * What devices hold although it is older than their window: what hasn't ended, and what belongs to it. The server finds
 * it among the orders of years, so these questions ask only for what it has an index of.
 */

import { openStay } from '../common/attendance'
import { isSameCounter, shiftTimeOf } from '../common/cashShift'
import { isForStaff } from '../common/forStaff'
import { isDrawerOpen, OrderStatus, runningStatuses, scheduledStatuses } from '../common/orderStatus'
import { getPrepaidOrderSettingsFromRestaurant } from '../common/restaurantSettings'
import { awaitedRefund } from './awaitedRefund'
import type { Source } from './engine/editor'
import type { Where } from './engine/query'
import type { Lasting } from './engine/subscription'
import {
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  order_billing,
  order_detail,
  rd,
  staff_attendance,
  type Attendance,
  type Bill,
  type CashDrawer,
  type CashEntry,
  type CashReport,
  type Order,
  type Restaurant,
} from './schema'
import { objectIdAt, secondsOf } from './schema/objectId'

/** Orders that staff still have to do with, and those that have ended since the window began. */
export const lastingOrders: Lasting = (records, since) => {
  const isOlder = { _id: { below: since } }
  // Without an end to the range the server's database wouldn't use its index.
  const inWindow = { atLeast: String(secondsOf(since)), below: '9999999999' }
  const ended = records.findAll(order_detail, { ...isOlder, finished_at: inWindow })
  const open = records.findAll(order_detail, {
    ...isOlder,
    order_status: [...runningStatuses, ...scheduledStatuses],
  }) as Order[]
  const bills = new Map(billsOf(records, open).map((bill) => [bill.order_id, bill]))
  const [restaurant] = records.findAll(rd, {}) as Restaurant[]
  const prepayment = getPrepaidOrderSettingsFromRestaurant(restaurant)
  const isTheirs = (order: Order) => {
    const bill = bills.get(order.order_id)
    return bill && isForStaff(order, bill, prepayment)
  }
  const lasting = [...(ended as Order[]), ...open.filter(isTheirs), ...withRefund(records, since)]
  return [...new Map(lasting.map((order) => [order.order_id, order])).values()]
}

/** A guest who hasn't come back for their money by then won't do so any more. */
const month = 30 * 86_400

/** Orders whose guests still get money back. Only its notice tells of a deleted one. */
function withRefund(records: Source, since: string): Order[] {
  const recent = { _id: { atLeast: objectIdAt((secondsOf(since) - month) * 1000), below: since } }
  const overpaid = records.findAll(order_billing, { ...recent, balance: { below: 0 } }) as Bill[]
  const orders = [
    ...records.findAll(order_detail, { order_id: overpaid.map(({ order_id }) => order_id) }),
    ...records.findAll(order_detail, { ...recent, order_status: OrderStatus.Deleted }),
  ] as Order[]
  const bills = new Map(billsOf(records, orders).map((bill) => [bill.order_id, bill]))
  return orders.filter((order) => {
    const bill = bills.get(order.order_id)
    return bill && awaitedRefund(order, bill) > 0
  })
}

export const lastingBills: Lasting = (records, since) => billsOf(records, lastingOrders(records, since) as Order[])

/** The journal of shifts that still run, and of those that have ended since the window began: their reports need all. */
export const lastingCash: Lasting = (records, since) => {
  const drawers = (records.findAll(cash_mgt, {}) as CashDrawer[]).filter(isDrawerOpen)
  const reports = records.findAll(cash_report, {}) as CashReport[]
  const shifts = [
    ...drawers.map(({ counter_name, active_epoch: start }) => ({ counter_name, start: start! })),
    ...reports
      .filter(({ close_cashier_epoch }) => close_cashier_epoch! >= secondsOf(since))
      .map(({ counter_name, open_cashier_epoch: start }) => ({ counter_name, start: start! })),
  ]
  if (!shifts.length) return []
  const journal = journalSince(Math.min(...shifts.map(({ start }) => start)), (where) =>
    records.findAll(cash_mgt_entry, where),
  ) as CashEntry[]
  const isNeeded = (entry: CashEntry) =>
    shifts.some((shift) => isSameCounter(shift, entry) && shiftTimeOf(entry) >= shift.start)
  return journal.filter((entry) => entry._id < since && isNeeded(entry))
}

/** Somebody has forgotten to clock out, and hasn't begun another stay since. */
export const lastingStays: Lasting = (records, since) => {
  const open = records.findAll(staff_attendance, { clock_out: 0, _id: { below: since } }) as Attendance[]
  if (!open.length) return []
  const stays = records.findAll(staff_attendance, { user_id: open.map(({ user_id }) => user_id) }) as Attendance[]
  return open.filter((stay) => openStay(stays, stay)?._id === stay._id)
}

/**
 * The cash of a shift, and of all that began later. An entry is found by its id, which tells when it was made, or by the
 * shift that it names: earlier versions may have set the id early.
 */
export const journalSince = <Entry>(shift: number, find: (where: Where<typeof cash_mgt_entry>) => Entry[]): Entry[] => [
  ...new Set([
    ...find({ _id: { atLeast: objectIdAt(shift * 1000) } }),
    ...find({ open_cashier_epoch: { atLeast: String(shift), below: '9999999999' } }),
  ]),
]

const billsOf = (records: Source, orders: readonly Order[]) =>
  records.findAll(order_billing, { order_id: orders.map(({ order_id }) => order_id) }) as Bill[]
