import { AppUpdate } from '../access/AppUpdate'
import { OfflineLogoutConfirmationPopup } from '../access/OfflineLogoutConfirmationPopup'
import { CashDrawerPopup } from '../cash/CashDrawerPopup'
import { CashInPopup, CashOutPopup, DrawerKickPopup } from '../cash/MovementPopups'
import { CloseCashierPrintPopup } from '../cash/report/CloseCashierPrintPopup'
import { CloseCashierManagerPopup } from '../cash/shift/CloseCashierManagerPopup'
import { CloseCashierTallyPopup } from '../cash/shift/CloseCashierTallyPopup'
import { OpenCashierMainPopup } from '../cash/shift/OpenCashierMainPopup'
import { CloseCashierPopUp, OpenCashierPopup } from '../cash/shift/ShiftPrompts'
import { FoodPandaLoading } from '../ordering/platformImport/FoodPandaLoading'
import { FoodPandaPopup } from '../ordering/platformImport/FoodPandaPopup'
import { FoodPandaSyncPopup } from '../ordering/platformImport/FoodPandaSyncPopup'
import { SelectOrderTypePopup } from '../ordering/popups/SelectOrderTypePopup'
import { PaymentStatusDetailPopup } from '../orders/PaymentStatusDetailPopup'
import { RefundPopup } from '../orders/refund/RefundPopup'
import { RevertOrderPopup } from '../orders/revert/RevertOrderPopup'
import { DynamicQrPopup } from '../orders/tableQr/DynamicQrPopup'
import { UnvoidDishPopup } from '../orders/void/UnvoidDishPopup'
import { VoidDishPopup } from '../orders/void/VoidDishPopup'
import { BillCounterAlertPopup } from '../payments/counter/BillCounterAlertPopup'
import { DeleteOrderPopup } from '../payments/deletion/DeleteOrderPopup'
import { isDeleting } from '../payments/deletion/DeletePaymentPopup'
import { EmailPopup } from '../payments/success/EmailPopup'
import { terminalOnHomeScreen } from '../payments/terminal/terminalPopups'
import { DelayPrintEventList, NoDelayPrintFound } from '../settings/late/DelayPrintEventList'
import { PrinterStatusOrderPopup } from '../settings/order/PrinterStatusOrderPopup'
import { PrinterConnectedPopup } from '../settings/printers/PrinterConnectedPopup'
import { PrintStatusListPopup } from '../settings/printers/PrintStatusListPopup'
import { ViewStepsMainScreen } from '../settings/printers/ViewStepsMainScreen'
import type { HostedPopup } from '../shared/PopupHost'
import type { RootState } from '../store'
import type { PopupFlag } from '../store/popup'
import { CampaignAdvertisementPopup, CampaignInterestSuccessPopup } from './campaigns/CampaignAdvertisementPopup'
import { InfoBannerDetailPopup } from './notices/InfoBannerDetailPopup'
import { OrderDiscount, OrderDishDiscount, OrderTopup } from './orderEdits/billPopups'
import { OrderGuestCount, OrderTable } from './orderEdits/seatingPopups'

/** The order-taking screen has these popups too, and while an order is being taken they are its own. */
const onDesk =
  (...flags: PopupFlag[]) =>
  ({ popup, dashboard }: RootState) =>
    !dashboard.selectOrderTypeObject && flags.some((flag) => popup[flag])

/** For the few that know by themselves when to show. */
const always = () => true

/** What opens over the home screen. A new popup is a line here; one that is always there opens by itself. */
export const popups: readonly HostedPopup[] = [
  // Starting an order
  ['selectOrderTypeVisible', SelectOrderTypePopup],
  [onDesk('foodPandaSyncVisible', 'grabSyncVisible'), FoodPandaSyncPopup, 'modal'],
  [onDesk('foodPandaLoading'), FoodPandaLoading, 'modal'],
  ['fpOrderSelectionVisible', FoodPandaPopup],

  // One order
  [onDesk('tableSelectionModalVisible'), OrderTable],
  ['editPaxVisible', OrderGuestCount, 'modal'],
  [onDesk('discountOnBillVisible'), OrderDiscount, 'modal'],
  [onDesk('topupOnBillVisible'), OrderTopup, 'modal'],
  [onDesk('discountOnItemVisible'), OrderDishDiscount, 'modal'],
  ['paymentStatusDetailPopupVisible', PaymentStatusDetailPopup],
  ['voidItemVisible', VoidDishPopup],
  ['unvoidItemVisible', UnvoidDishPopup],
  ['revertVisible', RevertOrderPopup, 'modal'],
  ['refundVisible', RefundPopup, 'modal'],
  [always, DynamicQrPopup],

  // Payments
  ['emailPopupVisible', EmailPopup],
  ['billCounterAlertVisible', BillCounterAlertPopup, 'modal'],
  [isDeleting, DeleteOrderPopup, 'modal'],
  ...terminalOnHomeScreen,

  // The cash drawer
  ['cashDrawerVisible', CashDrawerPopup],
  ['cashInVisible', CashInPopup],
  ['cashOutVisible', CashOutPopup],
  ['drawerKickVisible', DrawerKickPopup],
  ['openCashierVisible', OpenCashierPopup, 'modal'],
  ['closeCashierVisible', CloseCashierPopUp, 'modal'],
  [({ popup }) => popup.openCashierMainVisible || popup.closeCashierMainVisible, OpenCashierMainPopup],
  ['closeCashierTallyVisible', CloseCashierTallyPopup, 'modal'],
  ['closeCashierManagerVisible', CloseCashierManagerPopup, 'modal'],
  ['closeCashierPrintVisible', CloseCashierPrintPopup],

  // Printers
  ['orderPrintingStatusVisible', PrinterStatusOrderPopup],
  ['printStatusListVisible', PrintStatusListPopup],
  ['noDelayPrintVisible', NoDelayPrintFound],
  ['delayPrintEventListVisible', DelayPrintEventList],
  ['printersConnectedVisible', PrinterConnectedPopup],
  ['viewStepsScreenVisible', ViewStepsMainScreen],

  // Notices
  ['infoBannerViewDetailVisible', InfoBannerDetailPopup, 'modal'],
  ['campaignVisible', CampaignAdvertisementPopup, 'modal'],
  ['campaignInterestSuccessVisible', CampaignInterestSuccessPopup, 'modal'],

  // Staff
  [({ user }) => user.offlineLogoutConfirmationPopupVisible, OfflineLogoutConfirmationPopup, 'modal'],
  [always, AppUpdate, 'question'],
]
