import { AppConstants } from '../common/appConstants'
import { BridgeActions } from '../common/bridgeActions'
import { escpos } from '../common/escpos'
import { isTold, type PrinterTrouble, type SlipOutcome } from '../common/hostCalls'
import { string } from '../i18n'
import { apisRequestPut } from '../net'
import { nativePrinting } from '../platform/nativePrinting'
import { printBytes } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { POSPrinterCommand, type PrintJob } from './driver'
import type { PrintUserDetails } from './markupTags'
import { PrintSettings } from './oldReceipts'
import type { PrintRequest } from './printRequest'
import { isVersion2, renderJobs, slipsToPrint, type AnyRecord } from './renderJobs'
import { tellingOnce, troubleText } from './troubles'

/** How a print ended. */
export interface PrintOutcome {
  /** All of it is on paper, and its dockets are with the host. */
  printed: boolean
  /** If not, why, as staff read it. */
  cause?: string
  /** Addresses of the printers that did not take their part. */
  failedPrinters: string[]
  /** False while the server waits to hear of its event: it will hand the event out again. */
  isTold: boolean
}

/** The events whose slips staff have printed again by hand. */
export const manuallyPrinted: string[] = []

const nothingPrinted: PrintOutcome = { printed: false, failedPrinters: [], isTold: true }

/** The iOS module reports the outcome by itself, later. */
const leftToModule: PrintOutcome = { printed: true, failedPrinters: [], isTold: true }

/** Prints slips at their printers and tells the server about an event of its own. Never fails. */
export async function printRecords(
  records: readonly AnyRecord[],
  request: PrintRequest,
  user: PrintUserDetails | null,
  { logoPath = '', send_resp = false } = {},
): Promise<PrintOutcome> {
  if (nativePrinting) {
    const old = records.filter((record) => !isVersion2(record))
    if (old.length > 0) PrintSettings('', request, user, old)
    if (old.length < records.length) {
      nativePrinting.callConfigPrintingMethod(request, records.filter(isVersion2), user, send_resp)
    }
    return leftToModule
  }
  try {
    if (!request.is_printed_manually && manuallyPrinted.includes(request.printing_id ?? '')) {
      return { ...nothingPrinted, printed: true, isTold: await acknowledgePrintToBackend(request, true) }
    }
    const slips = slipsToPrint(records, request)
    const jobs = renderJobs(slips, request, user, logoPath)
    const addresses = [...new Set(jobs.map(({ ip }) => ip))]
    const ends = await Promise.all(
      addresses.map((address) =>
        printAt(
          address,
          jobs.filter(({ ip }) => ip === address),
          request,
          user,
        ),
      ),
    )
    const failedPrinters = addresses.filter((_, index) => ends[index].cause)
    const isWhole = jobs.length > 0 && jobs.length === slips.length
    const cause = ends.find((end) => end.cause)?.cause ?? (isWhole ? undefined : string('slipNotComposed'))
    const isReached = ends.some((end) => end.isReached)
    const isTold = !isReached || (await acknowledgePrintToBackend(request, !cause))
    return { printed: !cause, cause, failedPrinters, isTold }
  } catch (error) {
    reportFailure('Print', error)
    return nothingPrinted
  }
}

/** Prints the slips of one printer in their order. Other printers don't wait for it. */
async function printAt(
  address: string,
  jobs: readonly PrintJob[],
  request: PrintRequest,
  user: PrintUserDetails | null,
): Promise<{ isReached: boolean; cause?: string }> {
  if (request.action !== BridgeActions.k_cashier_report_print) checkDrawerKickType(jobs)
  const name = request.counterNames?.[address] ?? address
  const tellStaff = tellingOnce(name)
  const tell = (trouble: PrinterTrouble) => {
    if (isTold(trouble)) request.onTrouble?.(address, trouble)
    tellStaff(trouble)
  }
  const outcomes = await Promise.all(POSPrinterCommand(jobs, request, user, tell))
  const troubles = outcomes.flatMap((outcome) => (outcome.printed ? [] : outcome.trouble))
  if (troubles.length === 0) return { isReached: true }
  tell(troubles[0])
  const isReached = troubles.some((trouble) => trouble !== 'away' && trouble !== 'host')
  return { isReached, cause: troubleText(name, troubles[0]) }
}

/** Drawers open before their slip prints, and even if it can't: the guest waits for change. */
function checkDrawerKickType(jobs: readonly PrintJob[]): void {
  const job = jobs.find(({ actionType }) => actionType === 'dkick_type1')
  if (job) void kickCashDrawer(job.ip)
}

export const kickCashDrawer = (address: string): Promise<SlipOutcome> => printBytes(address, escpos.kickDrawer)

/** Tells the server about one of its print events. True if it has heard, or needn't. */
async function acknowledgePrintToBackend(request: PrintRequest, printed: boolean): Promise<boolean> {
  const { action, printing_id, is_printed_manually } = request
  if (action !== AppConstants.k_new_print_format || !printing_id) return true
  const body = acknowledgementOf(request, printed)
  const { data } = await apisRequestPut<{ success: boolean }>(AppConstants.acknowledgePrint, body, false)
  if (is_printed_manually && printed) manuallyPrinted.push(printing_id)
  return data.success === true
}

/** What the server is told of one of its print events. */
export interface PrintAcknowledgement {
  printing_id?: string
  printed: boolean
  print_not_needed?: 1 | null
  manually_printed?: 1 | null
}

export function acknowledgementOf(request: PrintRequest, printed: boolean): PrintAcknowledgement {
  const { printing_id, print_not_needed, is_printed_manually } = request
  const isNotNeeded = print_not_needed === 1
  return {
    printing_id,
    printed: isNotNeeded || printed,
    print_not_needed: isNotNeeded ? 1 : null,
    manually_printed: is_printed_manually ? 1 : null,
  }
}
