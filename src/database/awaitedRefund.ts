import { refundOf } from '../billing/refunds'
import { AppConstants } from '../common/appConstants'
import { isReceived } from '../common/orderStatus'
import { isPaidInApp } from '../slips/bills/paymentMethods'
import type { Bill, Order } from './schema'

/** What staff still have to hand back to an order's guests. */
export function awaitedRefund(order: Order, bill: Bill): number {
  const refund = refundOf(order, bill)
  return refund && !refund.isGiven && goesBackByHand(order, bill) ? refund.amount : 0
}

/**
 * What came through a platform or a guest's own app goes back the same way, and a bill that the server has settled with
 * the restaurant stays as it is.
 */
export function goesBackByHand({ order_by }: Order, { payments, settlements }: Bill): boolean {
  const received = payments.filter(isReceived)
  const isByApp = order_by === AppConstants.kOrderByUser && received.length > 0 && received.every(isPaidInApp)
  return order_by !== 'auto' && !isByApp && !settlements.length
}
