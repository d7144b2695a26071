import { AuthenticationPopup } from '../access/AuthenticationPopup'
import { OfflineLogoutConfirmationPopup } from '../access/OfflineLogoutConfirmationPopup'
import { RefundPopup } from '../orders/refund/RefundPopup'
import { RevertOrderPopup } from '../orders/revert/RevertOrderPopup'
import { UnvoidDishPopup } from '../orders/void/UnvoidDishPopup'
import { VoidDishPopup } from '../orders/void/VoidDishPopup'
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

  // The cash drawer

  // Printers

  // Notices

  // Staff
  [({ user }) => user.offlineLogoutConfirmationPopupVisible, OfflineLogoutConfirmationPopup, 'modal'],
  ['authenticationVisible', AuthenticationPopup, 'question'],
  [() => true, AppUpdate, 'question'],
]
