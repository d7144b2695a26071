/*
 * Derives a whole slice from one table that pairs each flag with its action name: the flags' type,
 * the closed starting state and an entry per action that puts the payload into the flag. The
 * entries written out after the spread replace generated ones of the same name, to add a creator
 * or another type, so they have to stay below it. setPopupVisible goes from flag to name and then
 * through popup.types, because the dispatched type can differ from the name, as it does for
 * deletePaymentVisible.
 */
import { defineSlice, type ActionsOf } from './defineSlice'

/** One flag per popup with the action that raises and lowers it. */
const flags = {
  filterOptionsVisible: 'SET_FILTER_OPTIONS_VISIBLE',
  emailPopupVisible: 'SET_EMAIL_POPUP_VISIBLE',
  revertVisible: 'REVERT_VISIBLE',
  selectOrderTypeVisible: 'SET_SELECT_ORDER_TYPE_VISIBLE',
  addInstructionsVisible: 'SET_ADD_INSTRUCTIONS_VISIBLE',
  discountOnBillVisible: 'SET_DISCOUNT_ON_BILL_VISIBLE',
  topupOnBillVisible: 'SET_TOPUP_ON_BILL_VISIBLE',
  discountOnItemVisible: 'SET_DISCOUNT_ON_ITEM_VISIBLE',
  orderDetailsPopupVisible: 'SET_SIDE_ORDER_DETAILS_VISIBLE',
  declineVisible: 'SET_DECLINE_VISIBLE',
  paymentCardPopupVisible: 'SET_PAYMENT_CARD_VISIBlE',
  openWebviewPopupVisible: 'SET_OPEN_WEBVIEW_POPUP_VISIBLE',
  paymentSuccessVisible: 'SET_PAYMENT_SUCCESS_VISIBLE',
  deletePaymentVisible: 'SET_DELETE_PAYMENT_VISIBlE',
  viewStepsScreenVisible: 'SET_VIEW_STEPS_SCREEN_VISIBLE',
  noDelayPrintVisible: 'SET_NO_PRINT_DELAY_VISIBLE',
  balanceAmountVisible: 'SET_BALANCE_AMOUNT_VISIBLE',
  cashDrawerVisible: 'SET_CASH_DRAWER_VISIBLE',
  campaignInterestSuccessVisible: 'SET_CAMPAIGN_INTEREST_SUCCESS_VISIBLE',
  authenticationVisible: 'SET_AUTH_POPUP_VISIBLE',
  openCashierVisible: 'SET_OPEN_CASHIER_VISIBLE',
  openCashierMainVisible: 'SET_OPEN_CASHIER_MAIN_VISIBLE',
  cashInVisible: 'SET_CASH_IN_VISIBLE',
  cashOutVisible: 'SET_CASH_OUT_VISIBLE',
  drawerKickVisible: 'SET_DRAWER_KICK_VISIBLE',
  closeCashierMainVisible: 'SET_CLOSE_CASHIER_MAIN_VISIBLE',
  closeCashierVisible: 'SET_CLOSE_CASHIER_VISIBLE',
  closeCashierManagerVisible: 'SET_CLOSE_CASHIER_MANAGER_VISIBLE',
  closeCashierPrintVisible: 'SET_CLOSE_CASHIER_PRINT_VISIBLE',
  closeCashierTallyVisible: 'SET_CLOSE_CASHIER_TALLY_VISIBLE',
  printersConnectedVisible: 'SET_PRINTERS_CONNECTED_VISIBLE',
  printStatusListVisible: 'SET_PRINT_STATUS_LIST_VISIBLE',
  voidItemVisible: 'SET_VOID_ITEM_VISIBLE',
  unvoidItemVisible: 'SET_UNVOID_ITEM_VISIBLE',
  orderPrintingStatusVisible: 'SET_ORDER_PRINTING_STATUS_VISIBLE',
  delayPrintEventListVisible: 'SET_DELAY_PRINT_EVENT_LIST_VISIBLE',
  foodPandaSyncVisible: 'FOOD_PANDA_SYNC_VISIBLE',
  grabSyncVisible: 'GRAB_SYNC_VISIBLE',
  foodPandaLoading: 'FOOD_PANDA_LOADING',
  fpOrderSelectionVisible: 'FP_SELECTION_VISIBLE',
  tableSelectionModalVisible: 'SET_TABLE_POPUP_VISIBLE',
  editPaxVisible: 'SET_EDIT_PAX_VISIBLE',
  duitNowVisible: 'DUIT_VISIBLE',
  openPineLabTerminalVisible: 'SET_OPEN_PINE_LAB_TERMINAL_VISIBLE',
  openPineLabTimeoutVisible: 'SET_OPEN_PINE_LAB_TIMEOUT_VISIBLE',
  openPineLabSuccessVisible: 'SET_OPEN_PINE_LAB_SUCCESS_VISIBLE',
  openPineLabInfoDetailVisible: 'SET_OPEN_PINE_LAB_INFO_DETAIL_VISIBLE',
  infoBannerViewDetailVisible: 'SET_INFO_BANNER_VIEW_DETAIL_VISIBLE',
  campaignVisible: 'SET_CAMPAIGN_ADVERTISEMENT_POPUP',
  refundVisible: 'SET_REFUND_POPUP',
  billCounterAlertVisible: 'SET_BILL_COUNTER_ALERT_VISIBLE',
  dynamicQRVisible: 'SET_DYNAMIC_QR_VISIBLE',
  voucherVisible: 'SET_VOUCHER_POPUP',
  paymentStatusDetailPopupVisible: 'SET_PAYMENT_STATUS_POPUP',
} as const

/**
 * A new row in the table is enough to extend this union, the starting state and the setters
 * together.
 */
export type PopupFlag = keyof typeof flags

/**
 * Serves both as the starting state and as what CLOSE_ALL_POPUPS writes back, so a new flag is
 * covered by both without further edits. Sharing one object is harmless here, since the reducer
 * spreads it into a new state and doesn't change it.
 */
const allClosed = Object.fromEntries(Object.keys(flags).map((flag) => [flag, false])) as Record<PopupFlag, boolean>
/**
 * Turns the table around: voidItemVisible: 'SET_VOID_ITEM_VISIBLE' becomes SET_VOID_ITEM_VISIBLE:
 * { payload: 'voidItemVisible' }. Each action name may therefore stand in the table only once; of
 * two flags sharing one, the later would win and the earlier would lose its setter.
 * Object.fromEntries forgets the literal names, so the cast spells the same inversion out for the
 * compiler, and it relies on the table being declared as const.
 */
const setters = Object.fromEntries(Object.entries(flags).map(([flag, name]) => [name, { payload: flag }])) as {
  [F in PopupFlag as (typeof flags)[F]]: { payload: F }
}

/** A popup is drawn while its flag is true; anybody opens it by dispatching the flag's action. */
export const popup = defineSlice(() => allClosed, {
  ...setters,
  SET_DELETE_PAYMENT_VISIBlE: { payload: 'deletePaymentVisible', type: 'SET_DELETE_PAYMENT_VISIBLE' },
  SET_EMAIL_POPUP_VISIBLE: { payload: 'emailPopupVisible', creator: 'setEmailPopupVisible' },
  SET_SELECT_ORDER_TYPE_VISIBLE: { payload: 'selectOrderTypeVisible', creator: 'setSelectOrderTypeVisible' },
  /** Choosing a filter closes the list of filters; the dashboard keeps the choice. */
  SET_FILTER: { set: { filterOptionsVisible: false } },
  CLOSE_ALL_POPUPS: { set: allClosed },
})

/** The action that raises or lowers a popup's flag. */
export const setPopupVisible = (flag: PopupFlag, payload: boolean) =>
  ({ type: popup.types[flags[flag]], payload }) as ActionsOf<typeof popup>
