import { AuthenticationPopup } from '../access/AuthenticationPopup'
import { OfflineLogoutConfirmationPopup } from '../access/OfflineLogoutConfirmationPopup'
import type { HostedPopup } from '../shared/PopupHost'
import { AppUpdate } from './AppUpdate'

/** What opens over the home screen. A new popup is a line here. */
export const popups: readonly HostedPopup[] = [
  // Starting an order

  // One order

  // Payments

  // The cash drawer

  // Printers

  // Notices

  // Staff
  [({ user }) => user.offlineLogoutConfirmationPopupVisible, OfflineLogoutConfirmationPopup, 'modal'],
  ['authenticationVisible', AuthenticationPopup, 'question'],
  [() => true, AppUpdate, 'question'],
]
