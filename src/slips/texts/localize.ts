import { PrintLanguage } from '../constants'
import { ownEntry } from '../ownEntry'
import { enKeys, idKeys, type ReceiptTextKey } from './receiptTexts'

/** A text in the print language. A key without a text stays as it is; any language but "id-ID" is English. */
export function localize(key: string, language?: string | null): string {
  const texts = language === PrintLanguage.INDONESIA ? idKeys : enKeys
  return ownEntry<string>(texts, key) ?? key
}

/** The label that a restaurant gave a field of its slips; the standard labels follow the print language. */
export function localiseDbNames(label: string, language?: string | null): string {
  const key = ownEntry(standardLabels, label.toUpperCase())
  return key ? localize(key, language).toUpperCase() : label
}

/** The kind of a cash entry as the title of its slip. */
export function localiseDrawerNames(entryType: string, language?: string | null): string {
  const key = ownEntry(entryTypes, entryType)
  return key ? localize(key, language) : entryType
}

/**
 * A bill line's name with its known part translated, so that "Coupon Discount" reads "Coupon Diskon".
 * The first part found in any letter case decides, but only the exact spelling is replaced.
 */
export function localiseFeeNames(name: string, language?: string | null): string {
  const lowerCased = name.toLowerCase()
  const known = feeNameParts.find(([part]) => lowerCased.includes(part.toLowerCase()))
  return known ? name.replace(known[0], localize(known[1], language)) : name
}

const standardLabels: Readonly<Record<string, ReceiptTextKey>> = {
  'ORDER NO': 'order_seq',
  'INVOICE NO': 'invoice_no',
  PAX: 'pax',
  DATE: 'date',
  'BILL DATE': 'bill_date',
  TIME: 'time',
  'TABLE NO': 'table',
  'STAFF NAME': 'staff_name',
  'CUSTOMER NAME': 'customer_name',
  'CUSTOMER PHONE': 'customer_phone',
  'NUMBER OF ITEMS': 'no_of_items',
}

const entryTypes: Readonly<Record<string, ReceiptTextKey>> = {
  'drawer-kick': 'drawer_kick',
  'open-cashier': 'open_cashier',
  'close-cashier': 'close_cashier',
  'cash-in': 'cash_in',
  'cash-out': 'cash_out',
}

const feeNameParts: readonly (readonly [part: string, key: ReceiptTextKey])[] = [
  ['Discount', 'discount'],
  ['Delivery Fee', 'delivery_fee'],
  ['Round Off', 'round_off'],
  ['total', 'total'],
  ['payment_mode', 'payment_mode'],
  ['Amount Paid', 'amount_paid'],
  ['Cash Received', 'cash_received'],
  ['Cash Returned', 'cash_returned'],
  ['Transaction ID', 'txn_id'],
  ['balance', 'balance'],
  ['Payment Mode', 'payment_mode'],
]
