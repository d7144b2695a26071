/**
 * What devices hold although it is older than their window: what hasn't ended, and what belongs to it. The server finds
 * it among the orders of years, so these questions ask only for what it has an index of.
 */

import { AppConstants } from '../common/appConstants'
import { isOfShift, isSameCounter } from '../common/cashShift'
import { isForStaff } from '../common/forStaff'
import { isDrawerOpen, runningStatuses, scheduledStatuses } from '../common/orderStatus'
import { getPrepaidOrderSettingsFromRestaurant } from '../common/restaurantSettings'
import type { Source } from './engine/editor'
import type { Lasting } from './engine/subscription'
import {
  cash_mgt,
  cash_mgt_entry,
  order_billing,
  order_detail,
  rd,
  type Bill,
  type CashDrawer,
  type CashEntry,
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
  return [...ended, ...open.filter(isTheirs)]
}

export const lastingBills: Lasting = (records, since) => billsOf(records, lastingOrders(records, since) as Order[])

/** The journal of shifts that still run, and of those that have ended since the window began: their reports need all. */
export const lastingCash: Lasting = (records, since) => {
  const drawers = (records.findAll(cash_mgt, {}) as CashDrawer[]).filter(isDrawerOpen)
  const endings = { _id: { atLeast: since }, type: AppConstants.kCloseCashier }
  const closings = (records.findAll(cash_mgt_entry, endings) as CashEntry[]).filter((entry) => entry.open_cashier_epoch)
  const shifts = [
    ...drawers.map(({ counter_name, active_epoch }) => ({ counter_name, start: active_epoch! })),
    ...closings.map(({ counter_name, open_cashier_epoch }) => ({ counter_name, start: open_cashier_epoch! })),
  ]
  if (!shifts.length) return []
  const isNeeded = (entry: CashEntry) =>
    entry._id < since && shifts.some((shift) => isSameCounter(shift, entry) && isOfShift(shift.start, entry))
  return entriesSince(Math.min(...shifts.map(({ start }) => start)))
    .flatMap((where) => records.findAll(cash_mgt_entry, where) as CashEntry[])
    .filter(isNeeded)
}

/**
 * Conditions that find the cash of a shift, and of all that began later. Cash that a till took while it was off the
 * network may belong to a later shift than its id tells. Only entries of earlier versions, which name no shift, are
 * found by their ids, and those a device may have set early.
 */
export const entriesSince = (shift: number) => [
  { open_cashier_epoch: { atLeast: String(shift), below: '9999999999' } },
  { open_cashier_epoch: null, _id: { atLeast: objectIdAt((shift - 86_400) * 1000) } },
]

const billsOf = (records: Source, orders: readonly Order[]) =>
  records.findAll(order_billing, { order_id: orders.map(({ order_id }) => order_id) }) as Bill[]
