/*
 * Decides what a cash print consists of and returns it in the form that was asked for. An entry
 * becomes a slip through `cashSlipOf`; a report gets its figures from `cashierReport` or, when a
 * stored one is given, from `viewCashierReport`. For the new format the result then passes through
 * one of the layouts, while the old format returns the plain record.
 */
import { nowInSeconds } from '../../common/clock'
import { attempt } from '../attempt'
import type { PrintDataRecord } from '../printRecord'
import { getSettingVal, type SlipRestaurant } from '../printSettings'
import type { SlipBill, SlipStaff } from '../slipInputs'
import { slipDateTime } from '../texts/orderDateTime'
import {
  cashierReport,
  cashPrinter,
  viewCashierReport,
  type CashierReportFigures,
  type StoredReport,
} from './cashierReport'
import type { CashEntryRecord, DrawerRecord } from './cashInfo'
import { generateReceiptV2, generateReportV2, type CashSlip, type ReportSlip } from './cashLayouts'

/**
 * The slip of the first of `entries` or, with the receipt type "report", the report of a closed shift. Without
 * `convert` the report comes as bare figures. Nothing but an empty record when something is missing.
 */
export function generateCashierReportData<Convert extends boolean = true>(
  restaurant: SlipRestaurant | null | undefined,
  newFormat = 1,
  orders: readonly object[] = [],
  bills: readonly SlipBill[] = [],
  openEntries: readonly CashEntryRecord[] = [],
  closeEntries: readonly CashEntryRecord[] = [],
  drawers: readonly DrawerRecord[] = [],
  entries: readonly CashEntryRecord[] = [],
  receiptType: string | null = null,
  country = 'MY',
  language = 'en-US',
  convert = true as Convert,
  storedReports: readonly StoredReport[] = [],
  staffDetails: SlipStaff | null = {},
  deviceIdentifier: string | null = null,
  now = nowInSeconds(),
): Composed<Convert> {
  // Both report functions throw when they can't go on, for example while the drawer is still open;
  // that ends as the `{}` given at the bottom.
  return attempt(() => {
    const isOldFormat = newFormat !== 1 || getSettingVal(restaurant, 'cash_mgt_format_override') === 1
    if (receiptType !== 'report') {
      if (!restaurant || !entries.length) return []
      const slip = cashSlipOf(entries[0], restaurant)
      return isOldFormat ? slip : [generateReceiptV2(slip, restaurant, deviceIdentifier)]
    }
    const shift = { openEntries, closeEntries, orders, bills, drawers, entries }
    // A stored report takes precedence, and just the first one; the entries and bills of the shift
    // then go unused.
    const figures = storedReports.length
      ? viewCashierReport(restaurant, storedReports[0], country, language)
      : cashierReport(restaurant, shift, staffDetails, { country, language, deviceIdentifier, now })
    if (!convert) return figures
    // The slip calls the staff member `name`, so `staff_name` is kept out of `rest`.
    const { staff_name: name, ...rest } = figures
    const slip: ReportSlip = {
      ...rest,
      counterName: 'Cashier Report',
      cashCounting: 'Cash Counting',
      name,
      type: 'cash-in',
    }
    // A missing restaurant has already thrown above, so `{}` merely satisfies the type.
    return isOldFormat ? slip : [generateReportV2(slip, restaurant ?? {}, deviceIdentifier)]
  }, {}) as Composed<Convert>
}

type Composed<Convert> = Convert extends false
  ? Partial<CashierReportFigures>
  : PrintDataRecord[] | CashSlip | ReportSlip | Record<string, never>

/**
 * An amount of 0 becomes "0.00", while a missing one stays missing. The country's form comes
 * later, in `generateReceiptV2`; the old format keeps the plain decimals, such as 12.50.
 */
function cashSlipOf(entry: CashEntryRecord, restaurant: SlipRestaurant): CashSlip {
  const { date, time } = slipDateTime(entry.created_at ?? 0, restaurant)
  return {
    counterName: entry.type ?? '',
    printerName: cashPrinter(restaurant),
    name: entry.staff_name,
    type: 'cash-in',
    amount: entry.amount == null ? undefined : entry.amount.toFixed(2),
    date,
    time,
    reason: entry.reason,
  }
}
