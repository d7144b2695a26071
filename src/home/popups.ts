import { AuthenticationPopup } from '../access/AuthenticationPopup'
import { OfflineLogoutConfirmationPopup } from '../access/OfflineLogoutConfirmationPopup'
import { RefundPopup } from '../orders/refund/RefundPopup'
import { RevertOrderPopup } from '../orders/revert/RevertOrderPopup'
import { UnvoidDishPopup } from '../orders/void/UnvoidDishPopup'
import { VoidDishPopup } from '../orders/void/VoidDishPopup'
import { BillCounterAlertPopup } from '../payments/counter/BillCounterAlertPopup'
import { DeleteOrderPopup } from '../payments/deletion/DeleteOrderPopup'
import { isDeleting } from '../payments/deletion/DeletePaymentPopup'
import { EmailPopup } from '../payments/success/EmailPopup'
import type { HostedPopup } from '../shared/PopupHost'
import { AppUpdate } from './AppUpdate'

/** What opens over the home screen. A new popup is a line here. */
export const popups: readonly HostedPopup[] = [
  // Starting an order

  // One order
  ['voidItemVisible', VoidDishPopup],
  ['unvoidItemVisible', UnvoidDishPopup],
  ['revertVisible', RevertOrderPopup, 'modal'],
  ['refundVisible', RefundPopup],

  // Payments
  ['emailPopupVisible', EmailPopup],
  ['billCounterAlertVisible', BillCounterAlertPopup, 'modal'],
  [isDeleting, DeleteOrderPopup, 'modal'],

  // The cash drawer

  // Printers

  // Notices

  // Staff
  [({ user }) => user.offlineLogoutConfirmationPopupVisible, OfflineLogoutConfirmationPopup, 'modal'],
  ['authenticationVisible', AuthenticationPopup, 'question'],
  [() => true, AppUpdate, 'question'],
]
