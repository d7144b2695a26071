import { AppConstants } from '../common/appConstants'
import { log } from '../common/log'
import { isPrintV2Enabled } from '../common/restaurantSettings'
import { string } from '../i18n'
import { apisRequest, apisRequestPut } from '../net'
import { device } from '../platform/device'
import { nativePrinting } from '../platform/nativePrinting'
import { after, every } from '../platform/timers'
import { showToast } from '../platform/toast'
import { ActionTypes, type AppStore } from '../store'
import { handOver } from './handOver'
import type { AnyRecord, PrintOutcome } from './printConfig'
import { markPrinter } from './printerList'
import { PrintQueue } from './printQueue'
import { acknowledgementOf, printingIdsUnderWay } from './printRecords'
import type { PrintRequest } from './printRequest'

const pollEvery = 5000
/** Server events follow each other at this distance, so that a rush does not flood a printer's memory. */
const eventDistance = 3000

/** A print that the server has composed and that is due for one of the restaurant's printers. */
export interface PrintEvent {
  event_data: {
    printing_id: string
    order_id?: string
    itr?: number | null
    attempt_count?: number
    print_not_needed?: number
    is_printed?: boolean
  }
  print_data: AnyRecord[]
  reprint_data?: AnyRecord[] | null
}

/** Printing ids that one orchestrator has handed over; given back when nothing came out. */
export type TakenIds = Set<string>

/** Asks the server for due prints, from the first moment that the restaurant has them; one poll runs per process. */
export function startPrintEventPoll(store: AppStore, taken: TakenIds): void {
  const isOn = () => isPrintV2Enabled(store.getState().realmReducer.restaurantDetail)
  if (!isOn() || store.getState().dashboard.isFetchListenerSetForV2) return
  store.dispatch({ type: ActionTypes.SET_FETCH_LISTENER_FOR_V2, payload: true })
  every(pollEvery, () => {
    if (isOn()) void fetchAllPrintEventUsingPOST(store, taken)
  })
}

async function fetchAllPrintEventUsingPOST(store: AppStore, taken: TakenIds): Promise<void> {
  const { user, realmReducer, dashboard } = store.getState()
  const printers = dashboard.printerIdsListForV2.filter(({ isConnected }) => isConnected)
  const restaurantId = realmReducer.restaurantDetail?.id
  if (printers.length === 0 || !restaurantId || !user.keyChainUniqueId) return
  const reply = await apisRequest<{ success: boolean; data: PrintEvent[] }>(
    AppConstants.getPrintPendingEvents,
    {
      restaurant_id: restaurantId,
      printer_ids: printers.map(({ id }) => id),
      exclude_printing_ids: heldPrintingIds(),
      is_print_v2_from_rn: true,
      app_version: device.appVersion,
      device_uid: user.keyChainUniqueId,
    },
    false,
  )
  if (reply.data.success && reply.data.data) processV2EventsAutoAndManually(store, taken, reply.data.data)
  else log(`No response : ${reply.data.message ?? ''}`)
}

/** What waits here or is at a printer, a jammed one maybe: the server must not hand it to another device meanwhile. */
function heldPrintingIds(): string[] {
  const waiting = PrintQueue.getInstance().printQueue.flatMap((entry) =>
    entry.type === 'dkick' ? [] : (entry.requestData.printing_id ?? []),
  )
  return [...new Set([...waiting, ...printingIdsUnderWay()])]
}

export function processV2EventsAutoAndManually(
  store: AppStore,
  taken: TakenIds,
  events: readonly PrintEvent[],
  manual = false,
): void {
  events.forEach((event, position) => {
    if (nativePrinting || position === 0) void printEvent(store, taken, event, manual)
    else after(eventDistance * position, () => void printEvent(store, taken, event, manual))
  })
}

async function printEvent(store: AppStore, taken: TakenIds, event: PrintEvent, manual: boolean): Promise<void> {
  const { event_data, print_data, reprint_data } = event
  const { printing_id } = event_data
  if (taken.has(printing_id)) return
  taken.add(printing_id)
  const { reprint_enabled } = store.getState().realmReducer.restaurantDetail?.settings?.global ?? {}
  const isRepeat = reprint_enabled && (event_data.attempt_count ?? 0) >= 1 && reprint_data?.length
  const records = isRepeat ? reprint_data : print_data
  if (!records) return
  const outcome = await handOver(store, records, requestFor(event_data, records, manual), { sendResult: true })
  if (!outcome.printed || !outcome.isTold) giveBack(store, taken, printing_id, outcome)
}

function requestFor(event: PrintEvent['event_data'], records: AnyRecord[], manual: boolean): PrintRequest {
  return {
    action: AppConstants.k_new_print_format,
    print_data: records as PrintRequest['print_data'],
    order_id: event.order_id,
    type: 0,
    printing_id: event.printing_id,
    print_status: 0,
    is_printed_manually: manual,
    print_not_needed: event.print_not_needed ?? 0,
    itr: event.itr ?? null,
  }
}

/** A later poll tries again, once the printer has been seen to answer; what is on paper is only told again. */
function giveBack(store: AppStore, taken: TakenIds, printingId: string, { failedPrinters }: PrintOutcome): void {
  taken.delete(printingId)
  for (const address of failedPrinters) markPrinter(store, address, false)
}

/** Late prints that staff send off by hand, or strike off as not needed. */
export function printDelayedEvents(store: AppStore, taken: TakenIds, events: readonly PrintEvent[]): void {
  const isNotNeeded = ({ event_data }: PrintEvent) => event_data.print_not_needed === 1
  for (const { event_data } of events.filter(isNotNeeded)) void acknowledgmentAPI(event_data, true)
  processV2EventsAutoAndManually(store, taken, events.filter((event) => !isNotNeeded(event)), true)
}

async function acknowledgmentAPI(request: PrintRequest, printed: boolean): Promise<void> {
  await apisRequestPut(AppConstants.acknowledgePrint, acknowledgementOf(request, printed), false)
}

/** The iOS module prints by itself and tells the outcome afterwards. */
export function acknowledgePrintToBackend(store: AppStore, event: PrintRequest): void {
  if (!event.printing_id) return
  const printed = event.printer_status !== 0
  void acknowledgmentAPI(event, printed)
  if (!event.is_printed_manually) return
  if (!printed) return showToast(string('somethingWentWrong'))
  const ids = store.getState().dashboard.successManualPrintingIds
  store.dispatch({ type: ActionTypes.SET_SUCCESS_MANUAL_PRINTING_ID, payload: [...ids, event.printing_id] })
}
