/*
 * Confirms that the terminal's payment was received, and clears up after it once staff close the
 * popup or five seconds have gone by.
 */
import { string } from '../../i18n'
import { removePaymentObjFromLocalStorage } from '../../shared/cardTerminalPayments'
import { useMoney } from '../../shared/useMoney'
import { useAppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Question, useDelay } from '../../ui'
import { finishOnlinePayment } from '../onlinePayments'
import type { TerminalPopupProps } from './terminalActions'

/** The terminal's payment stands on the bill. The payment screen goes on to its receipt when this has closed. */
export function PineLabPaymentSuccess({ payment, isFromPaymentScreen }: TerminalPopupProps) {
  const store = useAppStore()
  const money = useMoney()
  // The timer and staff both end up here. The removal from local storage isn't awaited, so the
  // popup closes without waiting for it, and only a payment begun on the payment screen is
  // finished there.
  const close = () => {
    void removePaymentObjFromLocalStorage(payment.orderId)
    store.dispatch(setPopupVisible('openPineLabSuccessVisible', false))
    if (isFromPaymentScreen) finishOnlinePayment(store)
  }
  useDelay(5000, close)

  return (
    <Question
      band
      icon="done"
      tone="green"
      heading={string('paymentReceivedSuccessfully')}
      text={string('amountReceivedInAccountSuccess', { amount: money(Number(payment.amount)) })}
      onClose={close}
    />
  )
}
