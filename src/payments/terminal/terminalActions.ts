import { paymentRefusal, refusalText } from '../../common/orderEnding'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../../common/orderLookups'
import { isPaid } from '../../common/orderStatus'
import { string } from '../../i18n'
import { hideTerminalPayment, isOnBill, openPaymentProcessing } from '../../orders/terminal/terminalPayment'
import { after } from '../../platform/timers'
import { showToast } from '../../platform/toast'
import {
  getPaymentInfoObject,
  initiatePineLabPaymentInfoAPI,
  ordersOf,
  removePaymentObjFromLocalStorage,
  requestTerminalCancel,
} from '../../shared/cardTerminalPayments'
import { ActionTypes, type AppDispatch, type AppStore, type PineLabPaymentInfo, type RootState } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { ordersToPay, selectSettlement, type OrdersToPay } from '../settlement'

/** Each of the terminal's popups is about one payment, over the payment screen or over the desk. */
export interface TerminalPopupProps {
  payment: PineLabPaymentInfo
  isFromPaymentScreen: boolean
}

/** Puts what is being settled on the card terminal. */
export function openPineLabTerminal(store: AppStore): Promise<boolean> {
  return startOnTerminal(store, ordersToPay(selectSettlement(store.getState())))
}

/**
 * One start at a time, however often it is pressed. Once the service has accepted, the countdown opens; otherwise
 * staff have been told why not. Answers whether it opened.
 */
export async function startOnTerminal({ dispatch, getState }: AppStore, orders: OrdersToPay): Promise<boolean> {
  const asked = getState()
  if (asked.payments.isTerminalStarting) return true
  const ids = [orders.order_id, ...orders.merged_order_ids]
  // Another till may have been paid for some of the merged bills.
  const owing = ids.filter((id) => !isPaid(fetchOrderBillObj(id, asked.realmReducer.orderBillingList)))
  const refusal = whyNotOwed(asked, owing.length > 0 ? owing : ids)
  if (refusal) {
    showToast(refusal)
    return false
  }
  dispatch({ type: ActionTypes.SET_TERMINAL_STARTING, payload: true })
  const country_code = asked.realmReducer.restaurantDetail?.country_code
  const [order_id, ...merged_order_ids] = owing
  const payment = await initiatePineLabPaymentInfoAPI({ order_id, merged_order_ids, country_code })
  dispatch({ type: ActionTypes.SET_TERMINAL_STARTING, payload: false })
  if (payment) openPaymentProcessing(dispatch, payment)
  return payment !== undefined
}

/** Staff have called the payment off. Unless the service agrees, the guest can still pay, and all stays. */
export async function cancelPaymentActionAfterConfirmation(
  { dispatch, getState }: AppStore,
  { orderId }: PineLabPaymentInfo,
): Promise<boolean> {
  const payment = await getPaymentInfoObject(orderId)
  if (!payment) showToast(string('somethingWentWrong'))
  if (!payment || !(await callOff(dispatch, payment))) return false

  after(1000, () => {
    showToast(string('paymentCancelledSuccessfully'))
    if (!isSame(payment, getState().payments.selectedPineLabPaymentObj)) return
    dispatch(setPopupVisible('openPineLabTerminalVisible', false))
    dispatch(setPopupVisible('openPineLabTimeoutVisible', false))
  })
  return true
}

/** In words for staff, why guests owe nothing on one of these orders. */
function whyNotOwed({ realmReducer }: RootState, orderIds: readonly string[]): string | null {
  const { orderList, orderBillingList } = realmReducer
  const orders = orderIds.flatMap((id) => fetchOrderDetailObj(id, orderList) ?? [])
  const [refusal] = orders.flatMap((order) => refusalText(order, paymentRefusal) ?? [])
  const paid = orders.find(({ order_id }) => isPaid(fetchOrderBillObj(order_id, orderBillingList)))
  return refusal ?? (paid ? `#${paid.order_seq}: ${string('orderAlreadyBeenPaid')}` : null)
}

/** The service is asked once for each: it refuses while a card is in the terminal. */
const calledOff = new Set<string>()

/**
 * Takes a payment off the terminal when its amount is no longer owed: another till has been paid, or has ended an
 * order. Staff who see it counting down learn why it goes. Answers whether it was so.
 */
export function callOffUnlessOwed({ dispatch, getState }: AppStore, payment: PineLabPaymentInfo): boolean {
  const state = getState()
  const orderIds = ordersOf(payment)
  const bills = orderIds.flatMap((id) => fetchOrderBillObj(id, state.realmReducer.orderBillingList) ?? [])
  const reason = bills.some((bill) => isOnBill(payment, bill)) ? null : whyNotOwed(state, orderIds)
  if (!reason) return false

  if (state.popup.openPineLabTerminalVisible && isSame(payment, state.payments.selectedPineLabPaymentObj)) {
    hideTerminalPayment(dispatch)
    showToast(reason)
  }
  if (!calledOff.has(payment.transactionId)) void callOff(dispatch, payment)
  calledOff.add(payment.transactionId)
  return true
}

/** Takes a payment off the terminal. Tells whether the service agreed; otherwise staff have heard why not. */
async function callOff(dispatch: AppDispatch, payment: PineLabPaymentInfo): Promise<boolean> {
  // The order's panel looks again each time that this is raised.
  dispatch({ type: ActionTypes.SET_CANCEL_PAYMENT_PINE_LAB_INITIATE, payload: false })
  if (!(await requestTerminalCancel(payment))) return false
  // The answer may take so long that staff have started another payment.
  const current = await getPaymentInfoObject(payment.orderId)
  if (isSame(payment, current)) void removePaymentObjFromLocalStorage(payment.orderId)
  dispatch({ type: ActionTypes.SET_CANCEL_PAYMENT_PINE_LAB_INITIATE, payload: true })
  return true
}

const isSame = (payment: PineLabPaymentInfo, other?: PineLabPaymentInfo | null) =>
  other?.transactionId === payment.transactionId
