import { createSelector } from '@reduxjs/toolkit'
import { shallowEqual } from 'react-redux'
import { refundOf } from '../billing/refunds'
import { AppConstants } from '../common/appConstants'
import { isDeletedOrder, isReceived } from '../common/orderStatus'
import type { Bill, Order } from '../database/schema'
import { isPaidInApp } from '../slips/bills/paymentMethods'
import type { RootState } from '../store'

export interface RefundToTell {
  order: Order
  bill: Bill
  amount: number
}

/** What guests are to get back, and of which nobody has said yet what becomes of it. */
export const selectRefundsToTell = createSelector(
  [
    ({ realmReducer }: RootState) => realmReducer.orderList,
    ({ realmReducer }: RootState) => realmReducer.orderBillingList,
  ],
  (orders, bills): RefundToTell[] => {
    const orderOf = new Map(orders.map((order) => [order.order_id, order]))
    return bills.flatMap((bill) => {
      const order = bill.paid ? orderOf.get(bill.order_id) : undefined
      return (order && refundToTell(order, bill)) ?? []
    })
  },
  { memoizeOptions: { resultEqualityCheck: shallowEqual } },
)

const answers = new WeakMap<Bill, { order: Order; refund: RefundToTell | null }>()

/** At each change all of the day's orders are asked, and all but one are as they were: each is worked out once. */
function refundToTell(order: Order, bill: Bill): RefundToTell | null {
  const known = answers.get(bill)
  if (known?.order === order) return known.refund
  const found = refundOf(order, bill)
  const isOpen = found && !found.isGiven && (found.amount !== bill.put_off || !canWait(order))
  const refund = isOpen && goesBackByHand(order, bill) ? { order, bill, amount: found.amount } : null
  answers.set(bill, { order, refund })
  return refund
}

/** A deleted order has no panel from which staff could come back to it. */
export const canWait = (order: Order): boolean => !isDeletedOrder(order)

/**
 * What came through a platform or a guest's own app goes back the same way, and a bill that the server has settled with
 * the restaurant stays as it is.
 */
export function goesBackByHand({ order_by }: Order, { payments, settlements }: Bill): boolean {
  const received = payments.filter(isReceived)
  const isByApp = order_by === AppConstants.kOrderByUser && received.length > 0 && received.every(isPaidInApp)
  return order_by !== 'auto' && !isByApp && !settlements.length
}
