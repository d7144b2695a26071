import { paymentRefusal, refusalText } from '../../common/orderEnding'
import { fetchOrderDetailObj } from '../../common/orderLookups'
import { string } from '../../i18n'
import { showTerminalPayment } from '../../orders/terminal/terminalPayment'
import { after } from '../../platform/timers'
import { showToast } from '../../platform/toast'
import {
  getPaymentInfoObject,
  initiatePineLabPaymentInfoAPI,
  removePaymentObjFromLocalStorage,
  requestTerminalCancel,
} from '../../shared/cardTerminalPayments'
import { ActionTypes, type AppDispatch, type AppStore, type PineLabPaymentInfo } from '../../store'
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
  const { payments, realmReducer } = getState()
  if (payments.isTerminalStarting) return true
  const known = [orders.order_id, ...orders.merged_order_ids].flatMap(
    (id) => fetchOrderDetailObj(id, realmReducer.orderList) ?? [],
  )
  const [refusal] = known.flatMap((order) => refusalText(order, paymentRefusal) ?? [])
  if (refusal) {
    showToast(refusal)
    return false
  }
  dispatch({ type: ActionTypes.SET_TERMINAL_STARTING, payload: true })
  const country_code = realmReducer.restaurantDetail?.country_code
  const payment = await initiatePineLabPaymentInfoAPI({ ...orders, country_code })
  dispatch({ type: ActionTypes.SET_TERMINAL_STARTING, payload: false })
  if (payment) showTerminalPayment(dispatch, payment, 'running')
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

/** Takes a payment off the terminal. Tells whether the service agreed; otherwise staff have heard why not. */
export async function callOff(dispatch: AppDispatch, payment: PineLabPaymentInfo): Promise<boolean> {
  if (!(await requestTerminalCancel(payment))) return false
  // The answer may take so long that staff have started another payment.
  const current = await getPaymentInfoObject(payment.orderId)
  if (isSame(payment, current)) void removePaymentObjFromLocalStorage(payment.orderId)
  dispatch({ type: ActionTypes.SET_CANCEL_PAYMENT_PINE_LAB_INITIATE, payload: true })
  return true
}

const isSame = (payment: PineLabPaymentInfo, other?: PineLabPaymentInfo | null) =>
  other?.transactionId === payment.transactionId
