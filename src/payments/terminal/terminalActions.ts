import { sum } from '../../billing/amounts'
import { roundUptoN } from '../../common/money'
import { paymentRefusal, refusalText } from '../../common/orderEnding'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../../common/orderLookups'
import { isPaid } from '../../common/orderStatus'
import { untilServerKnows } from '../../database'
import { string } from '../../i18n'
import { isRefused, openPaymentProcessing } from '../../orders/terminal/terminalPayment'
import { after } from '../../platform/timers'
import { showToast } from '../../platform/toast'
import {
  getPaymentInfoObject,
  initiatePineLabPaymentInfoAPI,
  ordersOf,
  removePaymentObjFromLocalStorage,
} from '../../shared/cardTerminalPayments'
import { requestTerminalCancel } from '../../shared/terminalCallOffs'
import { ActionTypes, type AppDispatch, type AppStore, type PineLabPaymentInfo, type RootState } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { ordersToPay, owedOn, selectSettlement, type OrdersToPay } from '../settlement'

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
 * One start at a time, however often it is pressed. Once the service has accepted, the countdown opens, unless staff
 * have put it away; otherwise they have been told why not. Answers whether the terminal asks.
 */
export async function startOnTerminal(store: AppStore, orders: OrdersToPay, isShown = true): Promise<boolean> {
  const { dispatch, getState } = store
  if (getState().payments.isTerminalStarting) return true
  dispatch({ type: ActionTypes.SET_TERMINAL_STARTING, payload: true })
  const mayAsk = await untilServerKnows(store)
  const asked = getState()
  const { owing, due, reason } = debtOf(asked, [orders.order_id, ...orders.merged_order_ids])
  const country_code = asked.realmReducer.restaurantDetail?.country_code
  const [order_id, ...merged_order_ids] = owing
  const request = { order_id, merged_order_ids, country_code }
  const payment = mayAsk && !reason ? await initiatePineLabPaymentInfoAPI(request, due) : null
  dispatch({ type: ActionTypes.SET_TERMINAL_STARTING, payload: false })
  if (reason) showToast(reason)
  if (payment && isShown) openPaymentProcessing(dispatch, payment)
  return Boolean(payment)
}

/** Staff have called the payment off. Unless the service agrees, the guest can still pay, and all stays. */
export async function cancelPaymentActionAfterConfirmation(
  { dispatch, getState }: AppStore,
  { orderId }: PineLabPaymentInfo,
): Promise<boolean> {
  const payment = await getPaymentInfoObject(orderId)
  if (!payment) showToast(string('somethingWentWrong'))
  if (!payment || !(await requestTerminalCancel(payment))) return false
  // The answer may take so long that staff have started another payment.
  const current = await getPaymentInfoObject(orderId)
  if (isSame(payment, current)) await removePaymentObjFromLocalStorage(orderId)
  setCalledOff(dispatch, true)

  after(1000, () => {
    showToast(string('paymentCancelledSuccessfully'))
    if (!isSame(payment, getState().payments.selectedPineLabPaymentObj)) return
    dispatch(setPopupVisible('openPineLabTerminalVisible', false))
    dispatch(setPopupVisible('openPineLabTimeoutVisible', false))
  })
  return true
}

interface Debt {
  /** Those of the orders that still owe something. */
  owing: readonly string[]
  due: number
  /** In words for staff, why none of them does. */
  reason: string | null
}

/** Another till may have been paid for some of merged orders, or have ended them. */
export function debtOf({ realmReducer }: RootState, orderIds: readonly string[]): Debt {
  const debts = orderIds.map((id) => {
    const order = fetchOrderDetailObj(id, realmReducer.orderList)
    const bill = fetchOrderBillObj(id, realmReducer.orderBillingList)
    const paid = order && isPaid(bill) ? `#${order.order_seq}: ${string('orderAlreadyBeenPaid')}` : null
    return { id, due: bill ? owedOn(bill) : 0, reason: (order && refusalText(order, paymentRefusal)) ?? paid }
  })
  const open = debts.filter(({ reason }) => !reason)
  return {
    owing: open.map(({ id }) => id),
    due: roundUptoN(sum(open, ({ due }) => due)),
    reason: open.length > 0 ? null : debts[0].reason!,
  }
}

/** A refusal stands on the bill of each order that the guest was to pay. */
export const selectIsRefused = ({ realmReducer }: RootState, payment: PineLabPaymentInfo): boolean =>
  realmReducer.orderBillingList.some(
    (bill) => ordersOf(payment).includes(bill.order_id ?? '') && isRefused(payment, bill),
  )

/** The order's panel reads again which payments are under way each time that this is raised. */
export const setCalledOff = (dispatch: AppDispatch, payload: boolean) =>
  dispatch({ type: ActionTypes.SET_CANCEL_PAYMENT_PINE_LAB_INITIATE, payload })

export const isSame = (payment: PineLabPaymentInfo, other?: PineLabPaymentInfo | null): boolean =>
  other?.transactionId === payment.transactionId
