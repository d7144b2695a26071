import { paymentRefusal, refusalText } from '../common/orderEnding'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../common/orderLookups'
import type { Bill, Order } from '../database/schema'
import { showToast } from '../platform/toast'
import { ActionTypes, isOpen, openScreen, type AppDispatch, type AppStore } from '../store'
import { withPermission } from './withPermission'

interface Opening {
  /** One order, or several that are paid as a merged bill, in the order of their ticks. */
  orderIds: readonly string[]
  /** Runs after the grant, just before the screen opens. */
  onOpen?(): void
}

/** The one way to the payment screen: whoever may settle gets it with these orders and no earlier guest or merge. */
export function openPaymentScreen(store: AppStore, opening: Opening): void {
  withPermission(store, 'CAN_SETTLE_OR_MERGE_BILL', () => showPaymentScreen(store, opening))
}

/** For whoever has asked for the right to settle beforehand. Tells whether the screen opened. */
export function showPaymentScreen(store: AppStore, { orderIds, onOpen }: Opening): boolean {
  const { orderList, orderBillingList } = store.getState().realmReducer
  const payable = orderIds.flatMap((id) => {
    const orderDetail = fetchOrderDetailObj(id, orderList)
    const orderBill = fetchOrderBillObj(id, orderBillingList)
    // Another till may have ended it while a manager's PIN was awaited.
    const refusal = orderDetail && refusalText(orderDetail, paymentRefusal)
    if (refusal) showToast(refusal)
    return orderDetail && orderBill && !refusal ? [{ id, orderDetail, orderBill }] : []
  })
  const [first] = payable
  if (!first || isOpen('PaymentScreen') || isOpen('LockScreen')) return false

  store.dispatch({ type: ActionTypes.SET_GUEST_ID, payload: null })
  mergeBills(
    store.dispatch,
    payable.map(({ orderDetail }) => orderDetail),
    payable.map(({ orderBill }) => orderBill),
  )
  onOpen?.()
  openScreen('PaymentScreen', { selectedOrderIdLocal: first.id })
  store.dispatch({ type: ActionTypes.SET_SELECTED_ORDER_ID, payload: first.id })
  store.dispatch({ type: ActionTypes.SET_SELECTED_ORDER, payload: first })
  return true
}

/** Has these orders paid together, in place of an earlier merge. A single one is paid by itself. */
export function mergeBills(dispatch: AppDispatch, detailRecords: Order[], billRecords: Bill[]): void {
  dispatch({ type: ActionTypes.DELETE_MERGE_BILL_RECORDS })
  if (detailRecords.length < 2) return
  for (const { order_id } of detailRecords) dispatch({ type: ActionTypes.ADD_MERGE_BILL_IDS, payload: order_id! })
  dispatch({ type: ActionTypes.SET_MERGE_BILL_RECORDS, payload: { billRecords, detailRecords } })
}
