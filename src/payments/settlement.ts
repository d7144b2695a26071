import { createSelector, lruMemoize } from '@reduxjs/toolkit'
import { shallowEqual } from 'react-redux'
import { sum } from '../billing/amounts'
import { refundDue } from '../billing/refunds'
import { givenBack, hasSplitEnded } from '../billing/splits'
import { roundUptoN } from '../common/money'
import { paymentRefusal } from '../common/orderEnding'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../common/orderLookups'
import { isPaid } from '../common/orderStatus'
import type { Bill, Order } from '../database/schema'
import type { RootState } from '../store'

/** What is being settled, as it is stored: a payment that hasn't been written yet is no part of it. */
export interface Settlement {
  kind: 'order' | 'guest' | 'merged'
  /** Of merged bills in the order of their ticks; services are told the first as the order that is paid. */
  orderIds: readonly string[]
  /** Those that are on this device, in the same order. */
  bills: readonly Bill[]
  orders: readonly Order[]
  /** Orders that the screen was opened for and another till has deleted or cancelled since: they owe nothing more. */
  ended: readonly Order[]
  guestId: string | null
  /** What the order, the guest or all merged bills still owe. */
  due: number
  /** Nothing is left on any of the bills; one guest's payment doesn't make it so. */
  isPaid: boolean
}

/** Of all that the payment screen was opened for, also of orders that another till has ended since. */
export const selectOrderIds = createSelector(
  ({ dashboard }: RootState) => dashboard.mergeBillIds,
  ({ dashboard, payments }: RootState) => payments.settlingOrderId ?? dashboard.selectedOrderId,
  (merged, orderId) => (merged.length > 1 ? merged : orderId ? [orderId] : []),
  // Without this it would remember every order that was ever settled, until the app restarts.
  { memoize: lruMemoize },
)

/** Other people's orders change the lists all evening; the answer stays the same object until one of ours does. */
const sameRecords = { memoizeOptions: { resultEqualityCheck: shallowEqual } }

const selectBills = createSelector(
  [selectOrderIds, ({ realmReducer }: RootState) => realmReducer.orderBillingList],
  (ids, bills) => ids.flatMap((id) => fetchOrderBillObj(id, bills) ?? []),
  sameRecords,
)

const selectOrders = createSelector(
  [selectOrderIds, ({ realmReducer }: RootState) => realmReducer.orderList],
  (ids, orders) => ids.flatMap((id) => fetchOrderDetailObj(id, orders) ?? []),
  sameRecords,
)

export const selectSettlement = createSelector(
  [selectOrderIds, selectBills, selectOrders, ({ payments }: RootState) => payments.guestId],
  settlementOf,
)

export function settlementOf(
  openedIds: readonly string[],
  openedBills: readonly Bill[],
  openedOrders: readonly Order[],
  chosenGuest: string | null,
): Settlement {
  const ended = openedOrders.filter(paymentRefusal)
  const isGone = (id: string | null) => ended.some(({ order_id }) => order_id === id)
  const orderIds = openedIds.filter((id) => !isGone(id))
  const bills = openedBills.filter(({ order_id }) => !isGone(order_id))
  const orders = openedOrders.filter(({ order_id }) => !isGone(order_id))
  const kind = orderIds.length > 1 ? 'merged' : chosenGuest ? 'guest' : 'order'
  const guestId = kind === 'guest' ? chosenGuest : null
  const debtors = guestId ? (bills[0]?.guests.filter(({ guest_id }) => guest_id === guestId) ?? []) : bills
  const isSettled = bills.length > 0 && bills.every(isPaid)
  // After a void or a discount, what some guests have paid may cover the shares of the others.
  const due = isSettled ? 0 : roundUptoN(sum<Debtor>(debtors, owedOn))
  return { kind, orderIds, bills, orders, ended, guestId, due, isPaid: isSettled }
}

/** How the payment service is told what a guest is to pay. It works the amount out itself. */
export interface OrdersToPay {
  order_id: string
  merged_order_ids: string[]
}

export const ordersToPay = ({ orderIds: [order_id, ...merged_order_ids] }: Settlement): OrdersToPay => ({
  order_id,
  merged_order_ids,
})

type Debtor = Pick<Bill, 'balance'>

/** Less than a cent is paid; what was paid too much is a matter for a refund, and settles no other bill. */
export const owedOn = (debtor: Debtor): number => (isPaid(debtor) ? 0 : (debtor.balance ?? 0))

/** What has been paid of a bill, without what goes back or has gone back. */
export const paidOfDue = (bill: Bill): number => roundUptoN((bill.paid ?? 0) - givenBack(bill) - refundDue(bill))

/** A bill that is partly paid is split no more. */
export const isSettledAsWhole = (bill: Bill): boolean =>
  !isPaid(bill) && (bill.guests.length > 0 ? hasSplitEnded(bill) : Boolean(bill.paid))
