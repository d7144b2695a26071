import { AppConstants } from '../common/appConstants'
import { BridgeActions } from '../common/bridgeActions'
import { escpos } from '../common/escpos'
import type { SlipOutcome } from '../common/hostCalls'
import { isBluetoothPrinter } from '../common/printerAddress'
import { apisRequestPut } from '../net'
import { checkPrinterConnection } from '../platform/checkPrinterConnection'
import { printBytes } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { POSPrinterCommand, type PrintJob } from './driver'
import type { PrintUserDetails } from './markupTags'
import { isTakenUp, seeThrough, troubleIn } from './owedDockets'
import type { PrintRequest } from './printRequest'
import { renderJobs, slipsToPrint, type AnyRecord } from './renderJobs'
import { tellingOnce, tellTrouble } from './troubles'

/** How a print ended. */
export interface PrintOutcome {
  /** All of it is on paper. */
  printed: boolean
  /** Addresses of the printers that did not take their part. */
  failedPrinters: string[]
  /** False while the server waits to hear of its event: it will hand the event out again. */
  isTold: boolean
}

/** Printing ids of repeats by hand that came out. */
export const manuallyPrinted: string[] = []

const underWay = new Set<string>()
export const printingIdsUnderWay = (): string[] => [...underWay]

/** Events whose slips are on paper although the server has not heard of it: they only need to be acknowledged. */
const untold = new Set<string>()

const nothingPrinted: PrintOutcome = { printed: false, failedPrinters: [], isTold: true }

/** Prints slips at their printers and tells the server once about an event of its own. Never fails. */
export async function printRecords(
  records: readonly AnyRecord[],
  request: PrintRequest,
  user: PrintUserDetails | null,
  logoPath = '',
): Promise<PrintOutcome> {
  const printingId = request.printing_id?.trim() ?? ''
  if (underWay.has(printingId)) return nothingPrinted
  if (printingId) underWay.add(printingId)
  try {
    if (untold.has(printingId) && !request.is_printed_manually) {
      return { ...nothingPrinted, printed: true, isTold: await acknowledgePrintToBackend(request, true) }
    }
    const slips = slipsToPrint(records, request)
    const jobs = renderJobs(slips, request, user, logoPath).filter(({ id }) => !isTakenUp(id))
    const addresses = [...new Set(jobs.map(({ ip }) => ip))]
    const results = await Promise.all(
      addresses.map((address) =>
        printAt(
          address,
          jobs.filter(({ ip }) => ip === address),
          request,
          user,
        ),
      ),
    )
    const failedPrinters = addresses.filter((_, index) => results[index] !== 'printed')
    const printed = jobs.length > 0 && jobs.length === slips.length && failedPrinters.length === 0
    const isReached = results.some((result) => result !== 'unreachable')
    return { printed, failedPrinters, isTold: !isReached || (await acknowledgePrintToBackend(request, printed)) }
  } catch (error) {
    reportFailure('Print', error)
    return nothingPrinted
  } finally {
    underWay.delete(printingId)
  }
}

/** Prints the slips of one printer in their order. Other printers don't wait for it. */
async function printAt(
  address: string,
  jobs: readonly PrintJob[],
  request: PrintRequest,
  user: PrintUserDetails | null,
): Promise<'printed' | 'failed' | 'unreachable'> {
  const name = request.counterNames?.[address] ?? address
  const dockets = jobs.filter(({ docket }) => docket)
  // Dockets are given to the host even if the printer is away: they wait there.
  if (dockets.length === 0 && !(await checkPrinterConnection(address))) {
    tellTrouble(name, 'away')
    return 'unreachable'
  }
  if (request.action !== BridgeActions.k_cashier_report_print) checkDrawerKickType(jobs)

  const watchDockets = () => {
    if (dockets.length === 0) return
    const ofDockets = outcomes.filter((_, index) => jobs[index].docket)
    void seeThrough({ order: request.ownOrderName ?? '', counter: name, jobs: dockets }, ofDockets)
  }
  // A debt stands by itself until the host has its slips: an app that ends before that hands them over after its restart.
  const outcomes = POSPrinterCommand(jobs, user, tellingOnce(name), request.debt ? watchDockets : undefined)
  if (!request.debt) watchDockets()
  const troubles = await Promise.all(
    jobs.map(async ({ docket }, index) => {
      const trouble = troubleIn(await outcomes[index])
      if (trouble && !docket) tellTrouble(name, trouble)
      return trouble
    }),
  )
  return troubles.some(Boolean) ? 'failed' : 'printed'
}

/** Network drawers open before their slip prints; a Bluetooth printer opens its own after it. */
function checkDrawerKickType(jobs: readonly PrintJob[]): void {
  const job = jobs.find(({ actionType }) => actionType === 'dkick_type1')
  if (job && !isBluetoothPrinter(job.ip)) void kickCashDrawer(job.ip)
}

export const kickCashDrawer = (address: string): Promise<SlipOutcome> => printBytes(address, escpos.kickDrawer)

/** Tells the server about one of its print events. True if it has heard, or needn't. */
async function acknowledgePrintToBackend(request: PrintRequest, printed: boolean): Promise<boolean> {
  const { action, printing_id, is_printed_manually } = request
  if (action !== AppConstants.k_new_print_format || !printing_id) return true
  const body = acknowledgementOf(request, printed)
  const { data } = await apisRequestPut<{ success: boolean }>(AppConstants.acknowledgePrint, body, false)
  if (is_printed_manually && printed) manuallyPrinted.push(printing_id)
  if (printed && !data.success) untold.add(printing_id)
  else untold.delete(printing_id)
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
