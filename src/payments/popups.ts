import { OrderDetailsPopup } from '../orders/OrderDetailsPopup'
import { PaymentStatusDetailPopup } from '../orders/PaymentStatusDetailPopup'
import type { HostedPopup } from '../shared/PopupHost'
import { BalanceAmountPopup } from './counter/BalanceAmountPopup'
import { BillCounterAlertPopup } from './counter/BillCounterAlertPopup'
import { PaymentCardPopup } from './counter/PaymentCardPopup'
import { DeletePayment } from './deletion/DeletePayment'
import { isDeleting } from './deletion/DeletePaymentPopup'
import { DuitNow } from './duitNow/DuitNow'
import { EndedPopup, hasNothingLeft } from './EndedPopup'
import { OpenWebViewPopUp } from './qris/OpenWebViewPopUp'
import { EmailPopup } from './success/EmailPopup'
import { PaymentSuccessPopup } from './success/PaymentSuccessPopup'
import { isTerminalShown, terminalOnPaymentScreen } from './terminal/terminalPopups'
import { VoucherPopup } from './vouchers/VoucherPopup'

/** What opens over the payment screen. */
export const popups: readonly HostedPopup[] = [
  ['orderDetailsPopupVisible', OrderDetailsPopup],
  ['paymentStatusDetailPopupVisible', PaymentStatusDetailPopup, 'modal'],

  ['balanceAmountVisible', BalanceAmountPopup],
  [() => true, PaymentCardPopup],
  ['billCounterAlertVisible', BillCounterAlertPopup],

  ['duitNowVisible', DuitNow],
  ['openWebviewPopupVisible', OpenWebViewPopUp],
  ['voucherVisible', VoucherPopup],
  ...terminalOnPaymentScreen,

  [(state) => state.popup.paymentSuccessVisible && !isTerminalShown(state), PaymentSuccessPopup],
  [(state) => hasNothingLeft(state) && !isTerminalShown(state), EndedPopup],
  ['emailPopupVisible', EmailPopup, 'modal'],
  [isDeleting, DeletePayment, 'question'],
]
