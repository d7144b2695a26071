/*
 * Turns cash figures that have already been worked out into printable records, one for a single
 * journal entry and one for a whole shift. Both layouts build their lines from top to bottom, with
 * most labels in the restaurant's print language, and hand them to `cashRecord`, which adds the
 * printer and the paper width. The font size is set last, on the finished record, from a setting
 * of its own for each of the two slips.
 */
import { amountText } from '../amounts'
import { FontType, KeyName, type SlipField } from '../constants'
import { changeFontSize, getPaperWidth } from '../layout/recordStyle'
import { centred, formatv2, insertSpaceInReceipt, line_break, plain } from '../layout/rows'
import type { PrintDataRecord, PrintLine } from '../printRecord'
import { getPrintLanguage, getSettingVal, type SlipRestaurant } from '../printSettings'
import { receiptPrinterOf } from '../receiptPrinter'
import { localiseDrawerNames, localize } from '../texts/localize'
import { reportAmounts, type CashierReportFigures } from './cashierReport'

/** The slip of one entry in the cash journal; in the old format it is printed as it is. */
export interface CashSlip {
  /** The kind of entry. */
  counterName: string
  printerName: string
  name?: string | null
  /**
   * The same for each kind of entry, a cash-out or a drawer kick too; `counterName` tells them
   * apart.
   */
  type: 'cash-in'
  amount?: string
  date: string
  time: string
  reason?: string | null
}

/** The figures of a shift as a slip, likewise. */
export interface ReportSlip extends Omit<CashierReportFigures, 'staff_name'> {
  /**
   * The heading of the slip, not the billing counter: that is the inherited `counter_name`.
   */
  counterName: string
  cashCounting: string
  name: string
  type: 'cash-in'
}

/**
 * A drawer kick moves no money, so it gets no amount row. The reason keeps its row even when it is
 * empty, and the blank lines under the signature heading leave room to sign.
 */
export function generateReceiptV2(
  slip: CashSlip,
  restaurant: SlipRestaurant,
  deviceIdentifier: string | null,
): PrintDataRecord {
  const language = getPrintLanguage(restaurant)
  const row = labelledRows(language)
  const amount = `${restaurant.curr_sym ?? ''} ${amountText(slip.amount, restaurant.country)}`
  const record = cashRecord(slip, restaurant, deviceIdentifier, [
    line_break(),
    centred(localiseDrawerNames(slip.counterName, language).toUpperCase()),
    line_break(),
    row(KeyName.DATE, slip.date),
    row(KeyName.TIME, slip.time),
    ...(slip.name ? [row(KeyName.STAFF_NAME, slip.name.toUpperCase())] : []),
    ...(slip.counterName === 'drawer-kick' ? [] : [row(KeyName.AMOUNT, amount, FontType.BOLD)]),
    row(KeyName.REASON, slip.reason?.toUpperCase() ?? ''),
    line_break(),
    centred(localize(KeyName.SIGNED_BY, language), plain),
    line_break(),
    ...insertSpaceInReceipt(3),
    line_break(),
  ])
  return changeFontSize(record, { slip_font: getSettingVal(restaurant, 'slip_font').cash_in_out })
}

export function generateReportV2(
  slip: ReportSlip,
  restaurant: SlipRestaurant,
  deviceIdentifier: string | null,
): PrintDataRecord {
  const row = labelledRows(getPrintLanguage(restaurant))
  const currency = restaurant.curr_sym ?? ''
  // With this setting at 1 the slip shows when the shift opened and closed, otherwise just the
  // date and time of the report.
  const isShift = restaurant.settings?.global?.force_close_cash_mgt === 1
  const times = isShift
    ? [text(`OPENING SHIFT: ${slip.open_cashier_date_time}`), text(`CLOSING SHIFT: ${slip.close_cashier_date_time}`)]
    : [row(KeyName.DATE, slip.date), row(KeyName.TIME, slip.time)]
  const counted = slip.denominations_arr ?? []
  // An amount that is missing or an empty text gets no row, while "0.00" is a text like any other
  // and is printed. The counting section depends on `cash_count_enabled`, not on the list: with 1
  // and nothing counted its heading still stands there.
  const record = cashRecord(slip, restaurant, deviceIdentifier, [
    line_break(),
    centred(slip.counterName.toUpperCase()),
    line_break(),
    ...times,
    ...(slip.name ? [row(KeyName.STAFF_NAME, slip.name.toUpperCase(), FontType.BOLD)] : []),
    ...(slip.counter_name ? [row(KeyName.COUNTER_NAME, slip.counter_name.toUpperCase(), FontType.BOLD)] : []),
    line_break(),
    ...reportAmounts.flatMap((key) => (slip[key] ? row(key, `${currency} ${slip[key]}`) : [])),
    row(KeyName.CLOSE_CASHIER, slip.close_cashier),
    line_break(),
    ...(slip.cash_count_enabled === 1
      ? [
          centred(slip.cashCounting.toUpperCase()),
          line_break(),
          ...counted.map(({ value, count }) => text(`${currency} ${value}: ${count}`)),
          line_break(),
        ]
      : []),
  ])
  return changeFontSize(record, { slip_font: getSettingVal(restaurant, 'slip_font').cash_mgt_report })
}

function labelledRows(language: string) {
  return (key: SlipField, value: string, ft?: FontType) => text(`${localize(key, language)}: ${value}`, ft)
}

function text(name: string, ft?: FontType): PrintLine {
  return formatv2('', [ft ? { name, ft } : { name }])
}

function cashRecord(
  { type, printerName }: CashSlip | ReportSlip,
  restaurant: SlipRestaurant,
  deviceIdentifier: string | null,
  data: PrintLine[],
): PrintDataRecord {
  // The slip's own printer goes in last; which one is used is up to `receiptPrinterOf`.
  const ptr_name = receiptPrinterOf(deviceIdentifier, restaurant, printerName)
  return { type, ptr_name, pr_width: getPaperWidth(restaurant), data }
}
