import { Config } from './config'

/** How long one attempt of a request may take, in milliseconds. */
export const requestTimeout = 30_000

const main = (path: string) => Config.baseUrlNest + path
const older = (path: string) => Config.baseUrlPHP + path
const payment = (path: string) => Config.paymentBaseUrl + path
const image = (path: string) => Config.cloudFront + path

const paymentLogos = 'user-app/payment-options/'

/** A cash count's rows; whoever counts works on a copy. */
const denominations = (rows: Record<string, string>): readonly { key: string; value: string; count: number }[] =>
  Object.entries(rows).map(([key, value]) => ({ key, value, count: 0 }))

/** The names, keys and fixed texts that the whole app shares, with its servers, its peers and its stored data. */
export const AppConstants = {
  // Addresses of the back end. Those that end in "/" or "=" want an identifier after them.
  get loginApis() { return main('api/auth/login') },
  get admin_verify() { return main('api/auth/admin/verify') },
  get partnerFEVersion() { return main('api/repo-version/partner') },
  get partnerIosVersion() { return main('api/repo-version/' + Config.iosVersionRecord) },
  get partnerAndroidVersion() { return main('api/repo-version/' + Config.androidVersionRecord) },
  get restaurentDetails() { return main('api/restaurant/details') },
  get deviceInfo() { return main('api/restaurant/device') },
  get active_printers_list() { return main('api/restaurant/active-printers/') },
  get upload_realm_s3() { return main('api/restaurant/upload-offline/') },
  get orderSeqApi() { return main('api/orders/seq-no/') },
  get orderNoApi() { return main('api/orders/order-no/') },
  get orderUpdate() { return main('api/admin/order/update') },
  get emailInvoiceApi() { return main('api/orders/email-invoice') },
  get giveRefundVisible() { return main('api/orders/give_refund_visible/') },
  get getRefundOptions() { return main('api/refunds/refund_option/') },
  get addRefund() { return main('api/refunds/add') },
  get revertOrder() { return main('api/orders/revert') },
  get getPrintPendingEvents() { return main('api/print/fetch') },
  get acknowledgePrint() { return main('api/print') },
  get getDelayPrintPendingEvents() { return main('api/print/pending-events?restaurant_id=') },
  get n_bill_receipts() { return main('api/receipt/receipt-data') },
  get n_test_print_receipts_on_ipchange() { return main('api/receipt/test-print') },
  get dynamicQrUrl() { return main('api/receipt/generate-dynamic-qr') },
  get cashInOut() { return main('api/receipt/cash-mgt') },
  get eodReportPrint() { return main('api/report/eod-report') },
  get salesReport() { return main('api/report/sales-report') },
  get eodReport() { return main('api/report/eod-report') },
  get orderReport() { return main('api/report/order-report') },
  get dishReport() { return main('api/report/dish-report') },
  get addonsReport() { return main('api/report/dish-report/addons') },
  get cashReport() { return main('api/cash-mgt/download') },
  get inventoryReport() { return main('api/inventory/product/download/category') },
  get reportPromotionReport() { return main('api/report/promotion-report') },
  get getInvoicePDF() { return main('api/report/daily-sales-mtd') },
  get getAllCampaigns() { return main('api/campaigns/active-campaign?restaurant_id=') },
  get createCampaignInterest() { return main('api/campaign-interest') },
  get foodPandaUrl() { return main('api/offline-platforms/fp/order/create') },
  get grabUrl() { return main('api/offline-platforms/gf/order/create') },
  get voucherAvailable() { return main('api/discount-coupons/hqs/') },
  get applyVoucherURL() { return main('api/discount-coupons/vouchers') },
  get presetDiscountApi() { return older('order/apply_mm_discount.php') },
  get presetDiscountApiFromCart() { return older('api/orders/cart/update_discount.php') },
  get billDetails() { return older('api/orders/billing/get_receipt_data.php') },
  get qrisPaymentInitiateApi() { return payment('api/v1/payment/initiate') },
  get duitPaymentInitiateApi() { return payment('api/v1/payment/initiate') },
  get pineLabPaymentInitate() { return payment('api/v1/payment/initiate') },
  get pineLabCancelPayment() { return payment('api/v1/pinelab/cancel') },
  get kPaymentLogoUrl() { return image(paymentLogos) },

  // Image folders
  krestaurantImage: 'restaurant_image/',
  kPaymentLogoImage: paymentLogos,
  korderTypeImage: 'partner-app/order_type/',

  // Keys of stored values
  kBluetoothPrint: 'bluetooth',
  LAST_SHOWN_DATE_CAMPAIGN_ADVERTISEMENT_KEY: 'lastShownDateForCampaignAdvertisement',
  CLOSE_COUNT_CAMPAIGN_ADVERTISEMENT_KEY: 'closeCountOfCampaignAdvertisement',

  // Messages of the back-office page
  k_logout: 'logout',
  k_table_notification: 'table_notification',
  k_cash_collect: 'cash_collect',
  k_order_created: 'order_created',
  k_order_updated: 'order_updated',
  k_order_accepted: 'order_accepted',
  k_order_declined: 'order_declined',
  k_dial_call: 'dial_call',
  k_printer_status: 'printer_status',
  k_get_uniqueDeviceID: 'get_uniqueDeviceID',
  k_new_print_format: 'new_print_format',
  k_init_print_queue: 'init_print_queue',
  k_pos_app_language_change: 'pos_app_language_change',
  k_rn_redirection: 'rnRedirection',
  k_app_setting: 'app_setting',
  k_staff_auth_token_update: 'staffAuthTokenUpdate',

  // Print jobs
  kFinalBill: 'finalBill',
  kAcceptOrderPrint: 'acceptOrderPrint',
  kDeclineOrderPrint: 'declineOrderPrint',
  kTableChangePrint: 'tableChangePrint',
  kMasterOrderPrint: 'masterOrderList',
  kDelayEventPrintManually: 'delayEventPrintManually',
  kVoidItem: 'voidItem',
  kcounterReceipt: 'counterReceipt',
  kopenDrawerOnly: 'openDrawerOnly',
  kCashierReport: 'cashier-report',
  kEodPrinter: 'eod_printer',
  kMaster: 'master',
  kOLD: 'OLD',
  kNEW: 'NEW',
  kimg: '_img_',

  // Cash entries
  kCashIn: 'cash-in',
  kCashOut: 'cash-out',
  kOpenCashier: 'open-cashier',
  kCloseCashier: 'close-cashier',
  kDrawerKick: 'drawer-kick',

  // What happens to a dish in the cart, and to one on a placed order
  kAddItem: 'add_item',
  kRemoveItem: 'remove_item',
  kUpdateItemIncrementQuantity: 'update_item_increment_quantity',
  kUpdateItemDecrementQuantity: 'update_item_decrement_quantity',
  kUpdateItemQuantity: 'update_item_quantity',
  kVOID: 'VOID',
  kUNVOID: 'UNVOID',

  // Orders
  kOrderStatusProp: 'order_status',
  kOrderByMM: 'MM',
  kOrderBymPOS: 'mPOS',
  kOrderByUser: 'user',
  kTakeaway: 'takeaway',
  kPickup: 'pickup',
  dlf: 'dlf',
  kDiscountFixed: 'fixed',
  cash: 'cash',
  offline: 'offline',
  online: 'online',
  hours: 'hours',
  kfoodPanda: 'Foodpanda',
  kgrabFood: 'Grab',
  kboost: 'boost',

  // Payments
  kPaymentChannelCash: 'cash',
  kQris: 'qris',
  kPineLabs: 'pine-labs',
  kOfflineVoucher: 'offline_voucher',
  kOfflinePOS: 'OFFLINE-POS',
  kCreditCard: 'credit_card',
  kDebitCard: 'debit_card',
  kPaymentTypeOnline: 'online',
  duit_channel_id: 'RPP_DUITNOWQR',
  duit_channel_id_new: 'BB_DNQR',
  boostDuitnowChannelId: 'boost_duitnow',
  boostDuitNowPaymentMethod: 'Boost DuitNow',
  duitNow: 'DuitNow',
  kVoucher: 'Voucher',
  kRoundOff: 'round_off',
  kNotFound: 'Not Found',
  kBadRequest: 'Bad Request',
  PAYMENT_STATUS: { FAILED: 'failed', PARTIALLY_PAID: 'partiallyPaid', PAID: 'paid', UNPAID: 'unpaid' },

  // Screens and tabs
  DASHBOARD: 'Dashboard',
  LOCK_SCREEN: 'Lock Screen',
  LOGOUT_SCREEN: 'Logout',
  TIMEOUT_SCREEN: 'Timeout Screen',
  APP_SETTINGS: 'App Settings',
  AI_INSIGHTS_SCREEN: 'AI-Powered Insights',
  sectionsPrinters: 'Sections & Printers',
  HOME_SCREEN: 'HOME_SCREEN',
  PAYMENT_SCREEN: 'PAYMENT_SCREEN',
  SYNC_PROGRESS_SCREEN: 'SYNC_PROGRESS_SCREEN',
  RUNNING_TAB: 'running',
  SCHEDULED_TAB: 'scheduled',
  PAST_TAB: 'past',
  UNPAID_RUNNING_TAB: 'unpaidRunning',
  PAID_RUNNING_TAB: 'paidRunning',

  // Idle time and count-down of the time-out screen, both in milliseconds
  DEFAULT_LOCK_SCREEN_IDLE_TIMEOUT: 10000,
  DEFAULT_LOCK_SCREEN_TIMEOUT: 10000,

  // Campaigns
  kHomeBanner: 'HOME_BANNER',
  kAITabCampaign: 'AI_TAB',
  DefaultCampaignVLimit: 5,

  // Cash counts
  MY_DENOM: denominations({
    zero_point_zero_five: '0.05',
    zero_point_ten: '0.10',
    zero_point_twenty: '0.20',
    zero_point_fifty: '0.50',
    one: '1.00',
    five: '5.00',
    ten: '10.00',
    twenty: '20.00',
    fifty: '50.00',
    hundred: '100.00',
  }),
  ID_DENOM: denominations({
    hundred: '100.00',
    two_hundred: '200.00',
    five_hundred: '500.00',
    thousand: '1000.00',
    two_thousand: '2000.00',
    five_thousand: '5000.00',
    ten_thousand: '10000.00',
    twenty_thousand: '20000.00',
    fifty_thousand: '50000.00',
    one_lakh: '100000.00',
  }),

  // Devices, network and analytics
  IMIN: 'iMin',
  CLEAR_SCREEN: 4,
  bluetoothRegex: /([0-9A-F]{2}:){5}[0-9A-F]{2}/,
  kNetworkConnection: 'Please check your internet connection & try again',
  kNetworkFailureEvent: 'NETWORK_CONNECTION_ERROR',
  kRestaurantDeviceEvent: 'RESTAURANT_DEVICE',
  kNetworkError: 'Network Error',
  k_network_error: 'Network Error',
  k_timeout: `timeout of ${requestTimeout}ms exceeded`,
  get kRNR() { return Config.kRNR },
  get kRNRA() { return Config.kRNRA },
  k_default_sound: 'sound3.wav',
  get ENCRYPTION_SECRET() { return Config.ENCRYPTION_SECRET },
} as const
