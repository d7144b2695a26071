import { AuthenticationPopup } from '../access/AuthenticationPopup'
import type { HostedPopup } from '../shared/PopupHost'
import type { RootState } from '../store'
import { BalanceAmountPopup } from './counter/BalanceAmountPopup'
import { BillCounterAlertPopup } from './counter/BillCounterAlertPopup'
import { PaymentCardPopup } from './counter/PaymentCardPopup'
import { DeletePayment } from './deletion/DeletePayment'
import { EmailPopup } from './success/EmailPopup'
import { PaymentSuccessPopup } from './success/PaymentSuccessPopup'

/** The card terminal's popup asks under the same flag whether to cancel. */
const isDeletingPayment = ({ popup }: RootState) => popup.deletePaymentVisible && !popup.openPineLabTerminalVisible

/** What opens over the payment screen. */
export const popups: readonly HostedPopup[] = [
  ['balanceAmountVisible', BalanceAmountPopup],
  ['paymentCardPopupVisible', PaymentCardPopup],
  ['billCounterAlertVisible', BillCounterAlertPopup],

  ['paymentSuccessVisible', PaymentSuccessPopup],
  ['emailPopupVisible', EmailPopup, 'modal'],
  [isDeletingPayment, DeletePayment, 'question'],
  ['authenticationVisible', AuthenticationPopup, 'question'],
]
