/*
 * Lays a finished bill out as a record for the printer. The amounts arrive worked out; here they
 * only become texts, columns and fonts. The rows are built from top to bottom: head, dishes, sums,
 * foot and, on request, the code for paying. The font size is set last, on the whole record.
 * Restaurants on the old format leave at the very start and take none of these steps.
 */
import { isPaid } from '../../common/orderStatus'
import { PrintConstants } from '../../common/printConstants'
import { amountText } from '../amounts'
import {
  AddonVariantNameEnum,
  AddonVariantReceiptEnum,
  FontAlign,
  FontType,
  KeyName,
  type AddonVariantName,
  type PrintLanguage,
} from '../constants'
import { DefaultConfigurablePrintSettings, type FieldTable } from '../layout/fieldTables'
import { splitAddonVariantByLine } from '../layout/itemRows'
import { convertToOldReceiptObj } from '../layout/oldFormat'
import { changeFontSize, recordOf } from '../layout/recordStyle'
import {
  boost_partnership,
  centred,
  convertEnglishToUppercase,
  formatv2,
  insertHeaders,
  insertOrderSequence,
  line_break,
  plain,
  powered_by,
} from '../layout/rows'
import type { SlipRecord } from '../oldRecord'
import type { PrintLine } from '../printRecord'
import { getPrintLanguage, getSettingVal, usesOldFormat, type SlipRestaurant } from '../printSettings'
import { receiptPrinterOf } from '../receiptPrinter'
import { quantityText } from '../texts/itemTexts'
import { localiseFeeNames, localize } from '../texts/localize'
import { amountToBePaid } from './billRows'
import type { BillItem, BillRow, BillSlip } from './billSlip'
import { payQrRows } from './payQr'

export function convertReceiptObj(
  slip: BillSlip,
  restaurant: SlipRestaurant,
  billSettings?: FieldTable | null,
  deviceIdentifier = '',
  userAppBaseUrl = '',
  showPayQr = false,
): SlipRecord {
  // The old format gets only the slip and the country, so field settings, device and pay code have
  // no effect on it.
  if (usesOldFormat(restaurant)) return convertToOldReceiptObj(slip, restaurant.country)
  const language = getPrintLanguage(restaurant)
  const terms = { restaurant, language, currency: slip.order.currency }
  const printerName = receiptPrinterOf(deviceIdentifier, restaurant, slip.printerName)
  const [nameTitle, amountTitle] = [KeyName.ITEM_NAME, KeyName.AMOUNT].map((key) =>
    localize(key, language).toUpperCase(),
  )
  const record = recordOf({ ...slip, printerName }, restaurant, [
    ...headRows(slip, billSettings, language),
    columns('QTY', nameTitle, amountTitle),
    line_break(),
    ...slip.order.items.flatMap((item) => itemRows(item, terms)),
    line_break(),
    ...slip.order.bill.flatMap((row) => sumRows(row, terms)),
    ...footRows(slip, restaurant),
    ...(showPayQr ? payQrRows(slip, restaurant, userAppBaseUrl, language) : []),
  ])
  // This works on the finished record, so rows added after it would miss the restaurant's font
  // size for bills.
  return changeFontSize(record, { slip_font: getSettingVal(restaurant, 'slip_font').bill })
}

/**
 * What dish rows and sum rows both need, gathered once for each bill so that they agree on
 * language and currency.
 */
interface Terms {
  readonly restaurant: SlipRestaurant
  readonly language: PrintLanguage
  readonly currency: string
}

function headRows(slip: BillSlip, billSettings: FieldTable | null | undefined, language: PrintLanguage): PrintLine[] {
  const { body, logo, order } = slip
  // A bill that is paid in part lists its payments and has no row that says "unpaid".
  const isUnpaid =
    order.bill.some(({ name, value }) => name === KeyName.PAYMENT_MODE && value === KeyName.UNPAID) ||
    !isPaid({ balance: amountToBePaid(slip, language) })
  const mark = localize(isUnpaid ? KeyName.UNPAID : KeyName.PAID, language).toUpperCase()
  // An empty settings object is truthy, so its keys are counted too: `{}` takes the default fields
  // just as null does.
  const hasOwnFields = billSettings && Object.keys(billSettings).length > 0
  const fields = hasOwnFields ? billSettings : DefaultConfigurablePrintSettings.bill_receipt
  // The logo and the order sequence come only when they have a value, and the sequence brings its
  // own line break, so no gap stays behind without it.
  return [
    ...(logo ? [formatv2(PrintConstants.kimg, logo)] : []),
    ...slip.header.map((text) => centred(text.toUpperCase())),
    line_break(),
    centred(`* ${mark} *`),
    line_break(),
    ...(body.order_seq ? [insertOrderSequence(body.order_seq, fields.order_seq, language), line_break()] : []),
    ...insertHeaders(slip, [
      KeyName.INVOICE,
      KeyName.NO_OF_ITEMS,
      KeyName.DATE,
      KeyName.TIME,
      KeyName.TABLE,
      KeyName.PAYMENT_TYPE,
      KeyName.STAFF_NAME,
    ]),
    line_break(),
    centred(String(body.order_type).toUpperCase()),
    line_break(),
    ...insertHeaders(slip, [KeyName.CUSTOMER_NAME, KeyName.CUSTOMER_PHONE], language),
    line_break(),
  ]
}

function itemRows(item: BillItem, { restaurant, language, currency }: Terms): PrintLine[] {
  const splitBits = getSettingVal(restaurant, 'split_addon_variant')
  // A text of spaces alone gives no rows, so a dish without a variant or addon takes no extra
  // paper.
  const modifiers = (text: string, kind: AddonVariantName) =>
    text.trim()
      ? splitAddonVariantByLine(text, kind, 0, AddonVariantReceiptEnum.RECEIPT, splitBits, null, language)
      : []
  const discount = `ITEM DISCOUNT: ${currency} ${item.item_discount.toFixed(2)}`
  // The dish comes first and whatever belongs to it follows. Combo and discount leave the outer
  // columns empty, which puts their text under the name.
  return [
    columns(quantityText(item), convertEnglishToUppercase(item.name), amountText(item.amount, restaurant.country)),
    ...(item.combo_name.trim() ? [columns('', item.combo_name.toUpperCase(), '')] : []),
    ...modifiers(item.variant, AddonVariantNameEnum.VARIANT),
    ...modifiers(item.addon, AddonVariantNameEnum.ADDON),
    ...(item.item_discount ? [columns('', discount, '')] : []),
  ]
}

/** The three columns of a bill's dishes; a very large amount takes its room from the name. */
function columns(quantity: string, text: string, amount: string): PrintLine {
  // The name has no width of its own. The quantity gets one character more than its text, but at
  // least 6: one of 7 characters gets 8. The amount gets at least 10, and one of 12 characters
  // gets 12.
  return formatv2('', [
    { name: quantity, fw: Math.max(quantity.length + 1, 6), fa: FontAlign.LEFT },
    { name: text, fa: FontAlign.LEFT },
    { name: amount, fw: Math.max(amount.length, 10), fa: FontAlign.RIGHT },
  ])
}

function sumRows({ name, value }: BillRow, { restaurant, language, currency }: Terms): PrintLine[] {
  // The unpaid mark already stands in the head, so its row is dropped here.
  if (value === KeyName.UNPAID) return []
  const bold = { ft: FontType.BOLD }
  const right = { ...bold, fa: FontAlign.RIGHT }
  // This has to come before the test for amounts: an ID of digits alone, such as 12345, would
  // otherwise print with a currency.
  if (name === 'Transaction ID') {
    const label = `${localize(KeyName.TRANSACTION_ID, language).toUpperCase()}: `
    return [
      formatv2('', [
        { name: label, ...bold, fw: 9, fa: FontAlign.LEFT },
        { name: String(value), ...right },
      ]),
    ]
  }
  const label = `${localiseFeeNames(name, language).toUpperCase()}: `
  // The way to pay is text even if it looks like a number, so it too leaves before that test. The
  // label gets one character more than its length.
  if (name === KeyName.FINAL_BILL_PAYMENT_MODE) {
    const cell = { name: label, fw: label.length + 1, fa: FontAlign.LEFT }
    return [formatv2('', [cell, { name: String(value).trim(), fa: FontAlign.RIGHT }])]
  }
  // `Number('')` is 0, so an empty text has to be ruled out by itself. "12.50" counts as an
  // amount, while "PAID" gives NaN and prints as it stands.
  const isAmount = value !== '' && !Number.isNaN(Number(value))
  const text = isAmount ? `${currency} ${amountText(value, restaurant.country)}` : String(value)
  // Amounts share a width of at least 11 so that they line up: 8 characters get 11, 13 get 13.
  // Other texts get just their own length.
  const cell = { name: text, ...right, fw: isAmount ? Math.max(text.length, 11) : text.length }
  return name === KeyName.TOTAL
    ? [line_break(), formatv2('', [{ name: label, ...bold }, cell]), line_break()]
    : [formatv2('', [{ name: label }, cell])]
}

function footRows({ footer }: BillSlip, restaurant: SlipRestaurant): PrintLine[] {
  // Splits at Windows and Unix line ends alike; empty lines are left out.
  const lines = (footer[0] ?? '').split(/\r?\n/).filter(Boolean)
  const isPartner = restaurant.settings?.global?.partnership === 'boost'
  return [
    ...(footer.length ? [line_break()] : []),
    ...lines.map((line) => centred(line, plain)),
    ...(isPartner ? [boost_partnership()] : [line_break(), powered_by()]),
  ]
}
