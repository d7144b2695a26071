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
import { ActionTypes, type AppStore, type PineLabPaymentInfo } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { ordersToPay, selectSettlement, type OrdersToPay } from '../settlement'

/** Each of the terminal's popups is about one payment, over the payment screen or over the desk. */
export interface TerminalPopupProps {
  payment: PineLabPaymentInfo
  isFromPaymentScreen: boolean
}

/** Puts what is being settled on the card terminal. */
export function openPineLabTerminal(store: AppStore): Promise<void> {
  return startOnTerminal(store, ordersToPay(selectSettlement(store.getState())))
}

/** One start at a time, however often it is pressed. Once the service has accepted, the countdown opens. */
export async function startOnTerminal({ dispatch, getState }: AppStore, orders: OrdersToPay): Promise<void> {
  const { payments, realmReducer } = getState()
  if (payments.isTerminalStarting) return
  dispatch({ type: ActionTypes.SET_TERMINAL_STARTING, payload: true })
  const country_code = realmReducer.restaurantDetail?.country_code
  const payment = await initiatePineLabPaymentInfoAPI({ ...orders, country_code })
  dispatch({ type: ActionTypes.SET_TERMINAL_STARTING, payload: false })
  if (payment) showTerminalPayment(dispatch, payment, 'running')
}

/** Tells whether the service has called the payment off. Unless it has, the guest can still pay, and all stays. */
export async function cancelPaymentActionAfterConfirmation(
  { dispatch, getState }: AppStore,
  { orderId }: PineLabPaymentInfo,
): Promise<boolean> {
  const payment = await getPaymentInfoObject(orderId)
  if (!payment) showToast(string('somethingWentWrong'))
  if (!payment || !(await requestTerminalCancel(payment))) return false

  // The answer may take so long that staff have started another payment.
  const isThis = (other?: PineLabPaymentInfo | null) => other?.transactionId === payment.transactionId
  if (isThis(await getPaymentInfoObject(orderId))) void removePaymentObjFromLocalStorage(payment.orderId)
  dispatch({ type: ActionTypes.SET_CANCEL_PAYMENT_PINE_LAB_INITIATE, payload: true })
  after(1000, () => {
    showToast(string('paymentCancelledSuccessfully'))
    if (!isThis(getState().payments.selectedPineLabPaymentObj)) return
    dispatch(setPopupVisible('openPineLabTerminalVisible', false))
    dispatch(setPopupVisible('openPineLabTimeoutVisible', false))
  })
  return true
}
