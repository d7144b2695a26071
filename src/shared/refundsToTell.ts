import { createSelector } from '@reduxjs/toolkit'
import { shallowEqual } from 'react-redux'
import { refundDue } from '../billing/refunds'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../common/orderLookups'
import { isDeletedOrder } from '../common/orderStatus'
import { awaitedRefund } from '../database'
import type { Bill, Order } from '../database/schema'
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
      const amount = awaitedRefund(order, bill)
      return amount > 0 && (amount !== bill.put_off || !canWait(order)) ? { order, bill, amount } : []
    })
  },
  { memoizeOptions: { resultEqualityCheck: isSame } },
)

/** A deleted order has no panel from which staff could come back to it. */
export const canWait = (order: Order): boolean => !isDeletedOrder(order)

function isSame(some: readonly RefundToTell[], others: readonly RefundToTell[]): boolean {
  return some.length === others.length && some.every((refund, place) => shallowEqual(refund, others[place]))
}
