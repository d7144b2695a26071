import { isReceived } from '../../common/orderStatus'
import type { Bill } from '../../database/schema'
import { ActionTypes, type AppDispatch, type PineLabPaymentInfo } from '../../store'
import { setPopupVisible } from '../../store/popup'

export type TerminalPhase = 'running' | 'paid' | 'timedOut'

/** How a payment that was started on the card terminal stands. Money that has come in counts, however late. */
export function phaseOf({ transactionId, deadlineTime }: PineLabPaymentInfo, bill: Bill, now: number): TerminalPhase {
  const isOnBill = bill.payments.some((payment) =>
    isReceived(payment) && payment.transaction_id === transactionId && payment.payment_channel?.includes('pine-labs'))
  if (isOnBill) return 'paid'
  return deadlineTime < now ? 'timedOut' : 'running'
}

const popups = {
  running: 'openPineLabTerminalVisible',
  paid: 'openPineLabSuccessVisible',
  timedOut: 'openPineLabTimeoutVisible',
} as const

/** Opens the popup that tells how the payment stands, in place of its countdown. */
export function showTerminalPayment(dispatch: AppDispatch, payload: PineLabPaymentInfo, phase: TerminalPhase): void {
  dispatch({ type: ActionTypes.SET_SELECTED_PINE_LAB_PAYMENT_OBJECT, payload })
  dispatch(setPopupVisible(popups.running, false))
  dispatch(setPopupVisible(popups[phase], true))
}
