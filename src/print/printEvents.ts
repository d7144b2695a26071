import { AppConstants } from '../common/appConstants'
import { BridgeActions } from '../common/bridgeActions'
import { now } from '../common/clock'
import { docketPatience } from '../common/hostCalls'
import { log } from '../common/log'
import { isPrintV2Enabled } from '../common/restaurantSettings'
import type { Order } from '../database/schema'
import { string } from '../i18n'
import { apisRequest, apisRequestPut } from '../net'
import { device } from '../platform/device'
import { nativePrinting } from '../platform/nativePrinting'
import { dockets } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { every, wait } from '../platform/timers'
import { showToast } from '../platform/toast'
import type { PrintDataRecord } from '../slips/printRecord'
import { ActionTypes, type ActivePrinter, type AppStore, type PrintEvent } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { handOver } from './handOver'
import { asDockets, storedOrder } from './orderSlips'
import type { PrintOutcome } from './printConfig'
import { markPrinter } from './printerList'
import { PrintQueue } from './printQueue'
import { acknowledgementOf } from './printRecords'
import { printingIdOf, type PrintRequest } from './printRequest'

const pollEvery = 5000

interface EventHere {
  isPrinted: Promise<boolean>
  /** It is on paper or with the host, and the server has been told. */
  isOver: boolean
}

/** The server's events that have come to this device, by their ids. One that has to be tried again is removed. */
const events = new Map<string, EventHere>()

/**
 * Prints an event once, however often it is handed out: whoever asks for it meanwhile gets the same answer. `print`
 * also tells the server, and gets the event again if that didn't hear: the host knows then that it is on paper.
 */
export function seeToEvent({ printing_id }: PrintEvent['event_data'], print: () => Promise<PrintOutcome>) {
  const known = events.get(printing_id)
  if (known?.isOver) void acknowledgmentAPI({ printing_id }, true)
  if (known) return known.isPrinted
  const event: EventHere = {
    isOver: false,
    isPrinted: print().then(({ printed, isTold }) => {
      event.isOver = printed && isTold
      if (!event.isOver) events.delete(printing_id)
      return printed
    }),
  }
  events.set(printing_id, event)
  return event.isPrinted
}

/**
 * The dockets of an order that this device accepts are composed here (`startPrinting`), and no other device prints
 * them. Those of an order that is accepted elsewhere, by the server itself or on the back office's page, are composed
 * by the server and wait there as events (`backend/services/serverPrints.ts`). Every device asks for the events of the
 * printers that it can reach, and the server lends each to one of them until the host has it.
 *
 * One poll runs at a time, however many ask for it. Returns what ends it.
 */
export function startPrintEventPoll(store: AppStore): () => void {
  if (store.getState().dashboard.isFetchListenerSetForV2) return () => {}
  store.dispatch({ type: ActionTypes.SET_FETCH_LISTENER_FOR_V2, payload: true })
  const stop = every(pollEvery, () => {
    if (isPrintV2Enabled(store.getState().realmReducer.restaurantDetail)) void fetchAllPrintEventUsingPOST(store)
  })
  return () => {
    stop()
    store.dispatch({ type: ActionTypes.SET_FETCH_LISTENER_FOR_V2, payload: false })
  }
}

/** Asks for the slips that the server has composed for these printers. */
export interface PrintEventFetchRequest {
  restaurant_id: string | number
  printer_ids: readonly string[]
  exclude_printing_ids: readonly string[]
  device_uid: string
  is_print_v2_from_rn: true
  app_version: string
  /** For the slips of one order, at whichever printers. */
  order_id?: string
}

async function fetchAllPrintEventUsingPOST(store: AppStore): Promise<void> {
  const printers = store.getState().dashboard.printerIdsListForV2.filter(({ isConnected }) => isConnected)
  if (printers.length > 0) processV2EventsAutoAndManually(store, (await fetchEvents(store, printers)) ?? [])
}

let lastHandedOver = Promise.resolve()
/** A line that was cut is often back by then. The kitchen must not wait longer to read that a dish is off. */
const patienceWithServer = 10_000
const askAgainAfter = 1000

/**
 * Gives the host what the server has yet to have printed of an order. There it waits for its printer as a till's own
 * dockets do, ahead of whatever is handed over after this: what was ordered, then what is off. Never fails, and ends in
 * the order in which it was called.
 */
export function handOverEventsOf(store: AppStore, order: Order): Promise<void> {
  const failed = (error: unknown) => reportFailure('What the server had to print of an order', error)
  const until = now() + patienceWithServer
  return (lastHandedOver = lastHandedOver.then(() => handOverEvents(store, order, until)).catch(failed))
}

async function handOverEvents(store: AppStore, order: Order, until: number): Promise<void> {
  const fetch = () => fetchEvents(store, [], order.order_id!)
  let events = await fetch()
  while (!events && now() < until) events = await wait(askAgainAfter).then(fetch)
  await Promise.all(
    (events ?? []).map((event) =>
      seeToEvent(event.event_data, () => printEvent(store, event, { manual: false, order })),
    ),
  )
}

/** Null without an answer. */
async function fetchEvents(store: AppStore, printers: readonly ActivePrinter[], order_id?: string) {
  const { user, realmReducer } = store.getState()
  const restaurantId = realmReducer.restaurantDetail?.id
  if (!restaurantId || !user.keyChainUniqueId) return []
  const request: PrintEventFetchRequest = {
    restaurant_id: restaurantId,
    printer_ids: printers.map(({ id }) => id),
    exclude_printing_ids: heldPrintingIds(),
    is_print_v2_from_rn: true,
    app_version: device.appVersion,
    device_uid: user.keyChainUniqueId,
    order_id,
  }
  const address = AppConstants.getPrintPendingEvents
  const reply = await apisRequest<{ success: boolean; data: SentEvents }>(address, request, false)
  if (reply.data.success) return knownEvents(reply.data.data)
  log(`No response : ${reply.data.message ?? ''}`)
  return reply.status ? [] : null
}

/** Print events as a reply brings them. */
export type SentEvents = readonly (Partial<PrintEvent> | null)[] | null

/** An event that doesn't say which one it is can be neither printed nor acknowledged. */
export const knownEvents = (events: SentEvents = []): PrintEvent[] =>
  (events ?? []).flatMap((event) => {
    const printing_id = printingIdOf(event?.event_data?.printing_id)
    return printing_id ? [{ ...event, event_data: { ...event!.event_data, printing_id } }] : []
  })

/**
 * Ids of the events that wait here or at a printer, perhaps a jammed one. The server must not give them to another
 * device meanwhile.
 */
export function heldPrintingIds(): string[] {
  const waiting = PrintQueue.getInstance().printQueue.flatMap((entry) =>
    entry.type === BridgeActions.k_dkick ? [] : (entry.requestData.printing_id ?? []),
  )
  const here = [...events].flatMap(([id, { isOver }]) => (isOver ? [] : id))
  return [...new Set([...waiting, ...here])]
}

/** Tells of each event whether it is on paper, or its dockets with the host. */
function processV2EventsAutoAndManually(store: AppStore, events: readonly PrintEvent[], manual = false) {
  return events.map(async (event) => {
    const order = storedOrder(store.getState(), event.event_data.order_id ?? '')
    const isPrinted = await seeToEvent(event.event_data, () => printEvent(store, event, { manual, order }))
    if (isPrinted && manual && !nativePrinting) noteManualSuccess(store, event.event_data.printing_id)
    return isPrinted
  })
}

interface Known {
  manual: boolean
  /** Undefined while this device hasn't heard of it: until its dockets are on paper, they are the server's. */
  order: Order | undefined
}

async function printEvent(store: AppStore, event: PrintEvent, { manual, order }: Known): Promise<PrintOutcome> {
  const { event_data, print_data, reprint_data } = event
  const { reprint_enabled } = selectGlobalSettings(store.getState()) ?? {}
  const isRepeat = reprint_enabled && (event_data.attempt_count ?? 0) >= 1 && reprint_data?.length
  const records = isRepeat ? reprint_data : print_data
  if (!records) return { printed: false, failedPrinters: [], isTold: true }
  const { itr } = event_data
  const ask = order && ({ kind: 'acceptOrderPrint', order, itr: itr ?? 1 } as const)
  const slips = ask ? asDockets(store, ask, records) : records
  const outcome = await handOver(store, slips, requestFor(event_data, records, manual), { send_resp: true })
  // The next poll asks for the events of these printers only when they answer again.
  for (const address of outcome.failedPrinters) markPrinter(store, address, { isConnected: false })
  return outcome
}

function requestFor(event: PrintEvent['event_data'], records: PrintDataRecord[], manual: boolean): PrintRequest {
  return {
    action: AppConstants.k_new_print_format,
    print_data: records,
    order_id: event.order_id,
    type: 0,
    printing_id: event.printing_id,
    print_status: 0,
    is_printed_manually: manual,
    isOwed: true,
    print_not_needed: event.print_not_needed ?? 0,
    itr: event.itr ?? null,
    until: now() + docketPatience,
    isTold: () => event.may_be_printed === true,
  }
}

/** Late prints that staff send off by hand, or strike off as not needed. Tells whether all of them are done with. */
export async function printDelayedEvents(store: AppStore, events: readonly PrintEvent[]): Promise<boolean> {
  const isNotNeeded = ({ event_data }: PrintEvent) => event_data.print_not_needed === 1
  const done = await Promise.all([
    ...events.filter(isNotNeeded).map(strikeOff),
    ...processV2EventsAutoAndManually(
      store,
      events.filter((event) => !isNotNeeded(event)),
      true,
    ),
  ])
  return done.every(Boolean)
}

/** The host may have had its dockets, and lost them. */
function strikeOff({ event_data, print_data }: PrintEvent): Promise<boolean> {
  for (const place of print_data?.keys() ?? []) void dockets.strikeOff(`${event_data.printing_id}/${place}`)
  return acknowledgmentAPI(event_data, true)
}

async function acknowledgmentAPI(request: PrintRequest, printed: boolean): Promise<boolean> {
  const body = acknowledgementOf(request, printed)
  const { data } = await apisRequestPut<{ success: boolean }>(AppConstants.acknowledgePrint, body, false)
  return data.success === true
}

/** The iOS module prints by itself and tells the outcome afterwards. */
export function acknowledgePrintToBackend(store: AppStore, event: PrintRequest): void {
  if (!event.printing_id) return
  const printed = event.printer_status !== 0
  if (!printed) events.delete(event.printing_id)
  void acknowledgmentAPI(event, printed)
  if (!event.is_printed_manually) return
  if (printed) noteManualSuccess(store, event.printing_id)
  else showToast(string('somethingWentWrong'))
}

function noteManualSuccess({ getState, dispatch }: AppStore, printingId: string): void {
  const ids = getState().dashboard.successManualPrintingIds
  if (ids.includes(printingId)) return
  dispatch({ type: ActionTypes.SET_SUCCESS_MANUAL_PRINTING_ID, payload: [...ids, printingId] })
}
