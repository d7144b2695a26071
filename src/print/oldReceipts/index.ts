/*
 * Chooses the layout for an old-format record and returns its markup with the logo path and action
 * that go with it. The kind is checked first and the request's action after it, with the counter
 * docket as the fallback. A second way skips these layouts: it hands the records to the native
 * module, with the restaurant's print settings or their defaults.
 */
import { PrintConstants } from '../../common/printConstants'
import { nativePrinting } from '../../platform/nativePrinting'
import type { PaperWidth } from '../markupTags'
import type { PrintRequest } from '../printRequest'
import { finalBillPrintReceipt } from './bill'
import { cashierReceiptPrint } from './cashSlip'
import { counterReceiptPrint } from './docket'
import { EODReceiptPrint } from './eodReport'
import { pageFor } from './lines'
import type { OldRecord, OldUserDetails } from './records'

export { isTableTransfer } from './docket'
export type { OldRecord } from './records'

export interface OldBodyOfJob {
  printDesign: string
  path: string
  title: string
  actionType: string
}

/** Lays one old-format record out; the kind is the record's own type, or "cash_Printing" for slips of the drawer. */
export function ReceiptFormat(
  record: OldRecord,
  kind: string,
  request: PrintRequest,
  user: OldUserDetails | null,
  logoPath: string,
  width: PaperWidth,
): OldBodyOfJob {
  const page = pageFor(user, width)
  const plain = { path: '', title: '', actionType: '' }
  if (kind === 'receipt') {
    const path = record.logo ? logoPath : ''
    return { ...finalBillPrintReceipt(record, page), path, actionType: request.action ?? '' }
  }
  if (kind === PrintConstants.kCashPrinting) {
    // Exactly 0 leaves the design empty, while an absent printReceipt still prints the slip. The
    // action type goes along in both cases.
    const printDesign = request.printReceipt === 0 ? '' : cashierReceiptPrint(record, page)
    return { ...plain, printDesign, actionType: 'dkick_type1' }
  }
  if (request.action === PrintConstants.kPrintEODReport) return { ...plain, printDesign: EODReceiptPrint(record, page) }
  return { ...plain, printDesign: counterReceiptPrint(record, request, user, page) }
}

/** Hands old-format records to the iOS module, which lays them out itself. */
export function PrintSettings(
  lastArgument: string,
  request: PrintRequest,
  user: OldUserDetails | null,
  records: readonly object[],
): void {
  const { print, reports, logo } = user?.restaurant_settings ?? {}
  // The arguments go by position, so their order must stay. An empty font, alignment or table
  // position falls back to its default, but a p_width of 0 is kept. A print_delay of 1500 is
  // passed as 1.5. Without the native module the call does nothing.
  nativePrinting?.callPrintingMethod(
    user?.restaurant_id,
    print?.font_size || PrintConstants.k_large_font,
    (print?.item_align || PrintConstants.k_item_left_align).toUpperCase(),
    request,
    records,
    print?.print_method,
    (print?.print_delay ?? 0) / 1000,
    print?.table_no_position || 't',
    print?.inst_font || PrintConstants.k_small_font,
    print?.p_width ?? PrintConstants.k_p_width_72MM,
    reports ?? {},
    logo ?? { width: 300, height: 300, delay: 3 },
    lastArgument,
  )
}
