/*
 * Takes the entries, bills, orders and settings a cashier report could be drawn from and answers
 * with an empty array in every case.
 */
import type { CashDrawer, CashEntry, CashReport } from '../database/schema'
import type { OldReceiptObject } from './oldRecord'
import type { PrintDataRecord } from './printRecord'
import type { SlipRestaurant } from './printSettings'
import type { SlipBill } from './slipInputs'

/**
 * Defaults replace undefined alone, so a null `_staffDetails` stays null. The restaurant has no
 * default and must be passed, even if as null.
 */
export function generateCashierReportData(
  _restaurant: SlipRestaurant | null,
  _newFormat = 1,
  _orders: readonly object[] = [],
  _bills: readonly SlipBill[] = [],
  _openEntries: readonly CashEntry[] = [],
  _closeEntries: readonly CashEntry[] = [],
  _drawers: readonly CashDrawer[] = [],
  _entries: readonly CashEntry[] = [],
  _receiptType: string | null = null,
  _country = 'MY',
  _language = 'en-US',
  _convert = true,
  _storedReports: readonly CashReport[] = [],
  _staffDetails: { readonly user_name?: string | null } | null = {},
  _deviceIdentifier: string | null = null,
): PrintDataRecord[] | OldReceiptObject {
  return []
}
