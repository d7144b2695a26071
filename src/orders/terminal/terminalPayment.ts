import { AppConstants } from '../../common/appConstants'
import { isReceived, PaymentStatus } from '../../common/orderStatus'
import type { Bill } from '../../database/schema'
import { ActionTypes, type AppDispatch, type PineLabPaymentInfo } from '../../store'
import { setPopupVisible } from '../../store/popup'

export type TerminalPhase = 'running' | 'paid' | 'over'

/** How a payment that was started on the card terminal stands. Money that has come in counts, however late. */
export function phaseOf(payment: PineLabPaymentInfo, bill: Bill, now: number): TerminalPhase {
  if (isOnBill(payment, bill)) return 'paid'
  return payment.deadlineTime < now || isRefused(payment, bill) ? 'over' : 'running'
}

export const isOnBill = (payment: PineLabPaymentInfo, bill: Bill): boolean => entriesOf(payment, bill).some(isReceived)

/** The card was declined, and the terminal asks for nothing more. */
export const isRefused = (payment: PineLabPaymentInfo, bill: Bill): boolean =>
  entriesOf(payment, bill).some(({ status }) => status === PaymentStatus.Failed)

const entriesOf = ({ transactionId }: PineLabPaymentInfo, { payments }: Bill) =>
  payments.filter(
    ({ transaction_id, payment_channel }) =>
      transaction_id === transactionId && payment_channel?.includes(AppConstants.kPineLabs),
  )

const popups = {
  running: 'openPineLabTerminalVisible',
  paid: 'openPineLabSuccessVisible',
  over: 'openPineLabTimeoutVisible',
} as const

/** Opens the popup that tells how the payment stands, in place of the one that told it before. */
export function showTerminalPayment(dispatch: AppDispatch, payload: PineLabPaymentInfo, phase: TerminalPhase): void {
  dispatch({ type: ActionTypes.SET_SELECTED_PINE_LAB_PAYMENT_OBJECT, payload })
  showPhase(dispatch, phase)
}

/** Opens the countdown of a payment that is under way, or opens it again. */
export const openPaymentProcessing = (dispatch: AppDispatch, payment: PineLabPaymentInfo): void =>
  showTerminalPayment(dispatch, payment, 'running')

/** Leaves the screen to whatever else there is to tell. */
export const hideTerminalPayment = (dispatch: AppDispatch): void => showPhase(dispatch, null)

function showPhase(dispatch: AppDispatch, phase: TerminalPhase | null): void {
  // The question whether to cancel shares its flag with those that delete: it must not outlive the countdown.
  dispatch(setPopupVisible('deletePaymentVisible', false))
  for (const [each, flag] of Object.entries(popups)) dispatch(setPopupVisible(flag, each === phase))
}
