import { createSelector } from '@reduxjs/toolkit'
import { shallowEqual } from 'react-redux'
import { refundDue, refundOf } from '../billing/refunds'
import { AppConstants } from '../common/appConstants'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../common/orderLookups'
import { isDeletedOrder, isReceived } from '../common/orderStatus'
import type { Bill, Order } from '../database/schema'
import { isPaidInApp } from '../slips/bills/paymentMethods'
import type { RootState } from '../store'

export interface RefundToTell {
  order: Order
  bill: Bill
  amount: number
}

const orderList = ({ realmReducer }: RootState) => realmReducer.orderList
const billList = ({ realmReducer }: RootState) => realmReducer.orderBillingList

/** Apart from the rest, so that a change of one of the day's orders doesn't have all of their bills looked through. */
const selectOverpaid = createSelector([billList], (bills) =>
  bills.filter((bill) => bill.balance && refundDue(bill) > 0),
)

/** What guests are to get back, and of which nobody has said yet what becomes of it. */
export const selectRefundsToTell = createSelector(
  [orderList, billList, selectOverpaid],
  (orders, bills, overpaid): RefundToTell[] => {
    const deleted = orders.filter(isDeletedOrder).map(({ order_id }) => fetchOrderBillObj(order_id, bills))
    return [...new Set([...overpaid, ...deleted])].flatMap((bill) => {
      const order = bill?.paid ? fetchOrderDetailObj(bill.order_id, orders) : undefined
      if (!bill || !order) return []
      const refund = refundOf(order, bill)
      const isOpen = refund && !refund.isGiven && (refund.amount !== bill.put_off || !canWait(order))
      return isOpen && goesBackByHand(order, bill) ? { order, bill, amount: refund.amount } : []
    })
  },
  { memoizeOptions: { resultEqualityCheck: isSame } },
)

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

function isSame(some: readonly RefundToTell[], others: readonly RefundToTell[]): boolean {
  return some.length === others.length && some.every((refund, place) => shallowEqual(refund, others[place]))
}
