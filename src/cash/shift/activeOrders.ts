import { fetchOrderBillObj } from '../../common/orderLookups'
import { isRunningOrder, OrderStatus } from '../../common/orderStatus'
import type { Bill, Order } from '../../database/schema'
import type { RootState } from '../../store'
import { selectGlobalSettings } from '../../store/selectors/restaurant'

/** Whether the restaurant wants orders finished before the cashier closes, and some aren't. */
export function isClosingBlocked(state: RootState): boolean {
  const { orderList, orderBillingList } = state.realmReducer
  const mustFinish = selectGlobalSettings(state)?.force_close_cash_mgt === 0
  return mustFinish && isActiveOrdersPresent(orderList, orderBillingList)
}

/** Orders that staff took count, a guest's own once it is paid, a delivery platform's never. */
export function isActiveOrdersPresent(orders: readonly Order[], bills: readonly Bill[]): boolean {
  return orders.some((order) => {
    if (!isRunningOrder(order) && order.order_status !== OrderStatus.ScheduledNew) return false
    if (order.order_by !== 'user') return order.order_by === 'MM' || order.order_by === 'mPOS'
    const bill = fetchOrderBillObj(order.order_id, bills)
    return Boolean(bill && (bill.balance ?? 0) <= 0)
  })
}
