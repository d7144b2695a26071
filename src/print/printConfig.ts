/*
 * Puts one face on the ways to reach a printer. The two format functions only rearrange their
 * arguments for `printRecords` and hand back its outcome. Kicking a drawer, testing an address and
 * printing a QR code end in `tellingTrouble`, which turns an outcome or an exception into a
 * boolean and a notice for staff. Where `nativePrinting` exists, drawer and test go straight to
 * that module and bypass the notice.
 */
import type { SlipOutcome } from '../common/hostCalls'
import { log } from '../common/log'
import { nativePrinting } from '../platform/nativePrinting'
import type { PrintDataRecord } from '../slips/printRecord'
import type { PrintUserDetails } from './markupTags'
import { kickCashDrawer, manuallyPrinted, printRecords, type PrintOutcome } from './printRecords'
import type { PrintRequest } from './printRequest'
import type { AnyRecord } from './renderJobs'
import { printQRCode } from './tableCode'
import { getDefaultText, printerConnectionStatus } from './testPrint'
import { tellTrouble } from './troubles'

export type { AnyRecord, PrintOutcome }

export interface KickRequest {
  dkick_code?: string
  printerName: string
  /** What staff call that printer. */
  counterName?: string
}

/** Everything that reaches a printer goes through one of these. */
export const PrintConfig = {
  OldReceiptFormat,
  NewReceiptPrintFormat,
  OpenCashDrawer,
  DynamicQRCode,
  PrinterStatus,
  IPTesting,
  getSuccessManualPrintingIds: () => manuallyPrinted,
  printerConnectionStatus,
}

function NewReceiptPrintFormat(
  records: readonly AnyRecord[],
  request: PrintRequest,
  _connectionType: string | undefined,
  user: PrintUserDetails | null,
  _logo = '',
  send_resp = false,
): Promise<PrintOutcome> {
  return printRecords(records, request, user, { send_resp })
}

function OldReceiptFormat(
  records: readonly AnyRecord[],
  request: PrintRequest,
  logoPath: string,
  _connectionType: string | undefined,
  user: PrintUserDetails | null,
): Promise<PrintOutcome> {
  return printRecords(records, request, user, { logoPath })
}

/** Opens a drawer and tells whether it did. Only a test (`fromQueue` false) also prints a text. */
async function OpenCashDrawer(kick: KickRequest, fromQueue: boolean): Promise<boolean> {
  const { dkick_code, printerName, counterName = printerName } = kick
  // Without a kick code nothing is sent and staff get no notice; an empty string still counts as a
  // code.
  if (typeof dkick_code !== 'string') return false
  if (nativePrinting) {
    nativePrinting.openCashDrawer(dkick_code, printerName, fromQueue)
    // True here means that the module took the request, since its result isn't awaited.
    return true
  }
  return tellingTrouble(counterName, async () => {
    const kicked = await kickCashDrawer(printerName)
    // A failed kick ends it, so staff read the trouble of the kick and no text follows.
    if (!kicked.printed) return kicked
    const printDesign = fromQueue ? '' : getDefaultText(printerName, '', true)
    return printerConnectionStatus({ ip: printerName, printDesign, actionType: 'dkick_type1' })
  })
}

async function IPTesting(address: string, text: string): Promise<void> {
  if (nativePrinting) return nativePrinting.IPTestingIOS(address, text)
  await tellingTrouble(address, () =>
    printerConnectionStatus({ ip: address, printDesign: getDefaultText(address, text, false), actionType: '' }),
  )
}

async function DynamicQRCode(pageMessage: object, record: PrintDataRecord, counterName?: string): Promise<boolean> {
  const address = record.ptr_name ?? ''
  return tellingTrouble(counterName ?? address, async () => {
    if (!nativePrinting) return printQRCode(record)
    // The call counts as printed once it returns; if it throws, `tellingTrouble` answers false.
    nativePrinting.dynamicQRIosPrint(pageMessage, [record])
    return { printed: true }
  })
}

/** Only the iOS module checks a printer by itself; elsewhere the home screen's rounds do. */
function PrinterStatus(entry: { action: 'printer_status'; ip: string }): void {
  nativePrinting?.printerStatus(entry)
}

/**
 * Takes a function rather than a promise, so that what `print` throws before its first await is
 * caught too.
 */
async function tellingTrouble(name: string, print: () => Promise<SlipOutcome>): Promise<boolean> {
  try {
    const outcome = await print()
    if (!outcome.printed) tellTrouble(name, outcome.trouble)
    return outcome.printed
  } catch (error) {
    log(`Printer ${name}`, error)
    // An exception has no trouble of its own to show, so it goes to the log and staff hear of a
    // 'fault'.
    tellTrouble(name, 'fault')
    return false
  }
}
