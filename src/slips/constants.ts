/** The names and codes that slips, print settings and receipt texts share. */

type ValueOf<T> = T[keyof T]

export const ReceiptType = { STICKER_PRINTER: 'sticker_printer' } as const

/** Bits by which settings name slips: what an event prints, and where a platform's own order number shows. */
export const SlipBit = { BILL: 1, DOCKETS: 2, MASTER_LIST: 4, MASTER_DOCKET: 8 } as const
export type SlipBit = ValueOf<typeof SlipBit>

/** Bits of the menu setting `item_code`: where dishes show their codes. */
export const ItemCodeBit = { BILL: 8, KITCHEN: 16 } as const
export type ItemCodeBit = ValueOf<typeof ItemCodeBit>

/** Keys of the print setting `slip_font`. */
export const SlipType = {
  BILL: 'bill',
  COUNTER: 'counter',
  MASTER_ORDER_LIST: 'master_order_list',
  MASTER_DOCKET: 'master_docket',
  TABLE_CHANGE: 'table_change',
  CASH_IN_OUT: 'cash_in_out',
  CASH_MGT_REPORT: 'cash_mgt_report',
} as const
export type SlipType = ValueOf<typeof SlipType>

/** The app itself doesn't use these. The two texts name the sections of the print setting `configurable_settings`. */
export const FormatType = {
  RECEIPT: 'bill_receipt',
  COUNTER: 'counter_receipt',
  VOID_CANCEL_COUNTER: 3,
  TABLE_TRANSFER: 4,
  MASTER: 5,
  VOID_MASTER: 6,
  DECLINE_MASTER: 7,
} as const

export const AddonVariantNameEnum = { ADDON: 'ADDON', VARIANT: 'VARIANT' } as const
export type AddonVariantName = ValueOf<typeof AddonVariantNameEnum>

/** Bits of the print setting `split_addon_variant`. */
export const AddonVariantBitEnum = { ADDON: 1, VARIANT: 2 } as const

export const AddonVariantReceiptEnum = { RECEIPT: 'bill', OTHER: 'other' } as const
export type AddonVariantReceipt = ValueOf<typeof AddonVariantReceiptEnum>

export const PrintSection = { HEADER: 'h', FOOTER: 'f' } as const
export type PrintSection = ValueOf<typeof PrintSection>

export const ToShow = { SHOW: 1, HIDE: 0 } as const

/** Order types as bits, so that one field setting can name several. */
export const ForOrderType = { DINEIN: 1, DELIVERY: 2, TAKEAWAY: 4, ALL: 7 } as const

export const PrintLanguage = { DEFAULT: 'en-US', INDONESIA: 'id-ID' } as const
export type PrintLanguage = ValueOf<typeof PrintLanguage>

export const FontType = { BOLD: 'b', NORMAL: 'n', ITALIC: 'i' } as const
export type FontType = ValueOf<typeof FontType>

export const FontSize = { SMALL: 's', MEDIUM: 'm', LARGE: 'l' } as const
export type FontSize = ValueOf<typeof FontSize>

export const FontAlign = { LEFT: 'l', RIGHT: 'r', CENTER: 'c' } as const
export type FontAlign = ValueOf<typeof FontAlign>

/** What a print request asks for. */
export const PrintType = {
  COUNTER_DOCKET: 0,
  BILL: 1,
  BILL_AND_DOCKETS: 2,
  VOID: 3,
  ACCEPTED_BATCH: 4,
  DECLINE: 5,
  TABLE_CHANGE: 6,
  MASTER_LIST: 7,
  PREPAID_BILL: 8,
  PUT_BACK: 9,
} as const

export const KitchenCounterStatus = { ACTIVE: 1, DISABLED: 6, DELETED: 9 } as const

/** Each value names a field of slip records and, where a label is printed, its receipt text. */
export const KeyName = {
  // Slip bodies and field tables
  INVOICE: 'invoice_no',
  DATE: 'date',
  TIME: 'time',
  TABLE: 'table',
  NO_OF_ITEMS: 'no_of_items',
  ORDER_ID: 'order_id',
  ORDER_SEQ: 'order_seq',
  ORDERTYPE: 'order_type',
  CASHIER: 'cashier',
  PAX: 'pax',
  STAFF_NAME: 'staff_name',
  COUNTER_NAME: 'counter_name',
  CUSTOMER_NAME: 'customer_name',
  CUSTOMER_PHONE: 'customer_phone',
  PAYMENT_TYPE: 'payment_type',
  OLD_TABLE: 'old_table',
  DATETIME: 'date_time',
  NO_OF_ITEMS_VOIDED: 'noOfItemsVoid',
  TABLE_TRANSFER: 'tableTransfer',
  PLATFORM: 'platform',
  BILl_DATE: 'bill_date',
  ITEM_NAME: 'item_name',
  NOTES: 'notes',
  ALLERGIES: 'allergies',
  ADDON: 'addon',
  VARIANT: 'variant',
  // Bill lines
  PAYMENT_MODE: 'payment_mode',
  FINAL_BILL_PAYMENT_MODE: 'Payment Mode',
  TOTAL: 'total',
  SUB_TOTAL: 'sub-total',
  BALANCE: 'balance',
  AMOUNT_TO_BE_PAID: 'amount_to_be_paid',
  AMOUNT_TO_REFUND: 'amount_to_refund',
  REFUND_GIVEN: 'refund_given',
  UNPAID: 'unpaid',
  PAID: 'paid',
  DISCOUNT: 'discount',
  DELIVERY_FEE: 'delivery_fee',
  ROUND_OFF: 'round_off',
  TOTAL_AMOUNT: 'total_amount',
  AMOUNT_PAID: 'amount_paid',
  CASH_RECEIVED: 'cash_received',
  CASH_RETURNED: 'cash_returned',
  TRANSACTION_ID: 'txn_id',
  AMOUNT: 'amount',
  // Order types
  DINEIN: 'dine_in',
  DELIVERY: 'delivery',
  TAKEAWAY: 'takeaway',
  PICKUP: 'pickup',
  // Cashier report
  OPENING_CASH_FLOAT: 'opening_cash_float',
  TOTAL_CASH_IN: 'total_cash_in',
  CASH_IN_SALES: 'cash_in_sales',
  CASH_IN_OTHERS: 'cash_in_others',
  TOTAL_CASH_OUT: 'total_cash_out',
  NET_CASH_BALANCE: 'net_cash_balance',
  EXPECTED_CASH_IN_DRAWER: 'expected_cash_in_drawer',
  ACTUAL_CASH_IN_DRAWER: 'actual_cash_in_drawer',
  EXCESS_SHORT: 'excess_short_cash',
  CLOSE_CASHIER: 'close_cashier',
  // Cash slips
  DRAWER_KICK: 'drawer_kick',
  OPEN_CASHIER: 'open_cashier',
  CASH_IN: 'cash_in',
  CASH_OUT: 'cash_out',
  REASON: 'reason',
  SIGNED_BY: 'signed_by',
  // Titles and marks
  POWERED_BY: 'powered_by',
  OLD: 'old',
  NEW: 'new',
  SCHEDULED_FOR: 'scheduled_for',
  MASTER_DOCKET: 'master_docket',
  MASTER_ORDER_LIST: 'master_order_list',
  VOID_ITEM: 'void_item',
  CANCEL_ITEM: 'cancel_item',
  ITEM_VOIDED: 'item_voided',
  DECLINED_ORDER: 'declined_order',
  TABLE_CHANGED: 'table_changed',
  Scan_to_Order_Now: 'Scan_to_Order_Now',
  Scan_To_Pay_Now: 'Scan_To_Pay_Now',
  Expires_At: 'Expires_At',
  // Notes on dockets
  UNMAPPED_ITEM_TEXT: 'unmapped_item_text',
  INVALID_COUNTER_TEXT: 'invalid_counter_text',
  MASTER_COUNTER_TEXT: 'master_counter_text',
  CANCELED_ITEMS_TEXT: 'canceled_items_text',
  ITEM_NOT_AVAILABLE_TEXT: 'item_not_available_text',
  ITEMS_NOT_AVAILABLE_TEXT: 'items_not_available_text',
  SOME_ITEMS_NOT_AVAILABLE_TEXT: 'some_items_not_available_text',
  ORDER_DECLINED_TEXT: 'order_declined_text',
  ITEMS_DECLINED_TEXT: 'items_declined_text',
  COUNTER_DECLINE_TEXT: 'counter_decline_text',
  COUNTER_CANCEL_TEXT: 'counter_cancel_text',
  DISH_OUT_OF_STOCK_TEXT: 'dish_out_of_stock',
  VARIANT_OUT_OF_STOCK_TEXT: 'variant_out_of_stock',
  ADDON_OUT_OF_STOCK_TEXT: 'addon_out_of_stock',
} as const
export type SlipField = ValueOf<typeof KeyName>
