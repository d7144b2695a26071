import { AppConstants } from '../common/appConstants'
import { log } from '../common/log'
import { determineConnectionType } from '../common/printerAddress'
import { apisRequestPut } from '../net'
import { checkPrinterConnection } from '../platform/checkPrinterConnection'
import { crashReporter } from '../platform/crashReporter'
import { nativePrinting } from '../platform/nativePrinting'
import { showToast } from '../platform/toast'
import type { PrintDataRecord } from '../slips/printRecord'
import { getDefaultText, kickCashDrawer, POSPrinterCommand, printerConnectionStatus, printQRCode, type PrintJob } from './driver'
import { getPrintWidthFromPrintDict, getPrinterWidth, type PrintUserDetails } from './markupTags'
import { PrintSettings, ReceiptFormat, type OldRecord } from './oldReceipts'
import { pictureOf } from './pictures'
import type { PrintRequest } from './printRequest'
import { GlobalPrintingConfig } from './renderRecord'

export type AnyRecord = PrintDataRecord | OldRecord

/** How a print ended: whether all of it is on paper, and which printers did not take their part. */
export interface PrintOutcome {
  printed: boolean
  failedPrinters: string[]
}

export interface KickRequest {
  dkick_code?: string
  printerName: string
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

/** Printing ids of repeats by hand that came out. */
const manuallyPrinted: string[] = []
const underWay = new Set<string>()
const nothingPrinted: PrintOutcome = { printed: false, failedPrinters: [] }

async function NewReceiptPrintFormat(
  records: readonly AnyRecord[],
  request: PrintRequest,
  _connectionType: string | undefined,
  user: PrintUserDetails | null,
  _logo = '',
  sendResult = false,
): Promise<PrintOutcome> {
  if (nativePrinting) {
    nativePrinting.callConfigPrintingMethod(request, records, user, sendResult)
    return { printed: true, failedPrinters: [] }
  }
  return printRecords(records, request, user)
}

async function OldReceiptFormat(
  records: readonly AnyRecord[],
  request: PrintRequest,
  logoPath: string,
  _connectionType: string | undefined,
  user: PrintUserDetails | null,
): Promise<PrintOutcome> {
  if (nativePrinting) {
    PrintSettings('', request, user, records)
    return { printed: true, failedPrinters: [] }
  }
  return printRecords(records, request, user, logoPath)
}

/** An event that is under way already is neither printed nor acknowledged a second time. */
async function printRecords(
  records: readonly AnyRecord[],
  request: PrintRequest,
  user: PrintUserDetails | null,
  logoPath = '',
): Promise<PrintOutcome> {
  const printingId = request.printing_id?.trim() ?? ''
  if (printingId && underWay.has(printingId)) return nothingPrinted
  if (printingId) underWay.add(printingId)
  try {
    const jobs = renderJobs(records, request, user, logoPath)
    const reachable = await Promise.all(jobs.map(({ ip }) => checkPrinterConnection(ip)))
    const chosen = jobs.filter((_, index) => reachable[index])
    if (request.action !== 'cashier_report_print') checkDrawerKickType(chosen)
    const results = await POSPrinterCommand(chosen, request, user, await bannerOf(records))
    const failedPrinters = [
      ...jobs.filter((_, index) => !reachable[index]),
      ...chosen.filter((_, index) => results[index].printer_status === 0),
    ].map(({ ip }) => ip)
    for (const address of new Set(failedPrinters)) showToast(`Please check your printer connection : ${address}`)

    const printed = jobs.length > 0 && jobs.length === expectedSlips(records, request).length && failedPrinters.length === 0
    if (results.length > 0) await acknowledgePrintToBackend({ ...results[0], printer_status: printed ? 1 : 0 })
    return { printed, failedPrinters }
  } finally {
    underWay.delete(printingId)
  }
}

const isVersion2 = (record: AnyRecord): record is PrintDataRecord => Array.isArray((record as PrintDataRecord).data)

/** Of the old slips for a table change only the first prints. */
function expectedSlips(records: readonly AnyRecord[], request: PrintRequest): AnyRecord[] {
  const firstOld = records.find((record) => !isVersion2(record))
  return records.filter((record) => isVersion2(record) || request.type !== 6 || record === firstOld)
}

/** A record that can't be laid out is reported and left out; the others print. */
function renderJobs(
  records: readonly AnyRecord[],
  request: PrintRequest,
  user: PrintUserDetails | null,
  logoPath: string,
): PrintJob[] {
  return expectedSlips(records, request).flatMap((record, index) => {
    try {
      const body = isVersion2(record)
        ? GlobalPrintingConfig(record, request, user, valueOfRow(record, '_img_'))
        : getFormatData(record, request, user, logoPath)
      return {
        ...body,
        id: slipId(request, index),
        printDesign: body.printDesign && `${body.printDesign}  \n  \n`,
        actionType: body.actionType === 'dkick_type1' ? body.actionType : '',
        printing_id: request.printing_id ?? '',
        p_width: isVersion2(record) ? getPrintWidthFromPrintDict(record, user) : getPrinterWidth(user),
      }
    } catch (error) {
      log('Slip left out', error)
      crashReporter.capture(error)
      return []
    }
  })
}

/** Server events keep their slips' ids through every attempt, on every device; a repeat by hand is a new slip. */
function slipId({ printing_id, is_printed_manually }: PrintRequest, index: number): string {
  return printing_id && !is_printed_manually ? `${printing_id}/${index}` : crypto.randomUUID()
}

function getFormatData(record: OldRecord, request: PrintRequest, user: PrintUserDetails | null, logoPath: string) {
  const isCashSlip = ['cash-in', 'cash-out', 'drawer-kick'].includes(record.type ?? '') || request.action === 'cashier_report_print'
  const kind = isCashSlip ? 'cash_Printing' : (record.type ?? '')
  const body = ReceiptFormat(record, kind, request, user, logoPath || (record.logo ?? ''), getPrinterWidth(user))
  return { ...body, ip: record.printerName ?? '', isThaiPrintEnabled: false, printPaymentQR: '' }
}

function valueOfRow(record: PrintDataRecord, key: string): string {
  const value = record.data?.find((row) => row.key === key)?.value
  return typeof value === 'string' ? value.trim() : ''
}

async function bannerOf(records: readonly AnyRecord[]): Promise<string> {
  const address = records.filter(isVersion2).map((record) => valueOfRow(record, '_boostimg_')).find(Boolean)
  return address && (await pictureOf(address)) ? address : ''
}

/** Network drawers open before their slip prints; a Bluetooth printer opens its own after it. */
function checkDrawerKickType(jobs: readonly PrintJob[]): void {
  const job = jobs.find(({ actionType }) => actionType === 'dkick_type1')
  if (!job || determineConnectionType(job.ip) === 'bluetooth') return
  kickCashDrawer(job.ip).catch((error: unknown) => log(`Drawer of ${job.ip}`, error))
}

async function acknowledgePrintToBackend(result: PrintRequest): Promise<void> {
  const { action, printing_id, printer_status, is_printed_manually } = result
  if (action !== AppConstants.k_new_print_format || !printing_id) return
  await apisRequestPut(AppConstants.acknowledgePrint, acknowledgementOf(result, printer_status !== 0), false)
  if (is_printed_manually && printer_status !== 0) manuallyPrinted.push(printing_id)
}

export function acknowledgementOf({ printing_id, print_not_needed, is_printed_manually }: PrintRequest, printed: boolean) {
  const isNotNeeded = print_not_needed === 1
  return {
    printing_id,
    printed: isNotNeeded || printed,
    print_not_needed: isNotNeeded ? 1 : null,
    manually_printed: is_printed_manually ? 1 : null,
  }
}

/** Opens a drawer; called directly and not from the queue, it also prints the test text. */
async function OpenCashDrawer({ dkick_code, printerName }: KickRequest, fromQueue: boolean): Promise<void> {
  if (typeof dkick_code !== 'string') return
  if (nativePrinting) return nativePrinting.openCashDrawer(dkick_code, printerName, fromQueue)
  await whenReachable(printerName, async () => {
    if (determineConnectionType(printerName) !== 'bluetooth') await kickCashDrawer(printerName)
    const printDesign = fromQueue ? '' : getDefaultText(printerName, '', true)
    await printerConnectionStatus({ ip: printerName, printDesign, actionType: 'dkick_type1' })
  })
}

async function IPTesting(address: string, text: string): Promise<void> {
  if (nativePrinting) return nativePrinting.IPTestingIOS(address, text)
  await whenReachable(address, () =>
    printerConnectionStatus({ ip: address, printDesign: getDefaultText(address, text, false), actionType: '' }),
  )
}

async function DynamicQRCode(pageMessage: object, record: PrintDataRecord): Promise<void> {
  await whenReachable(record.ptr_name ?? '', async () => {
    if (nativePrinting) nativePrinting.dynamicQRIosPrint(pageMessage, [record])
    else await printQRCode(record)
  })
}

/** Only the iOS module checks a printer by itself; elsewhere the home screen's rounds do. */
function PrinterStatus(entry: { action: 'printer_status'; ip: string }): void {
  nativePrinting?.printerStatus(entry)
}

async function whenReachable(address: string, work: () => Promise<void>): Promise<void> {
  if (!(await checkPrinterConnection(address))) {
    return showToast(`Please check your printer connection : ${address}`)
  }
  try {
    await work()
  } catch (error) {
    log(`Printer ${address}`, error)
    showToast(`Please check your printer connection : ${address}`)
  }
}
