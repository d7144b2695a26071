import { AppConstants } from '../../common/appConstants'
import { log } from '../../common/log'
import { apisRequest, apisRequestPut } from '../../net'
import { device } from '../../platform/device'
import { nativePrinting, RTNEventManager1, type NativePrinterEvent } from '../../platform/nativePrinting'
import { after, every } from '../../platform/timers'
import { heldPrintingIds, knownEvents, type PrintEventFetchRequest, type SentEvents } from '../../print/printEvents'
import type { PrintAcknowledgement } from '../../print/printRecords'
import type { PrintEvent } from '../../store'
import { getDeviceUUID } from '../deviceSettings'
import type { HostedPage } from '../hostedPage'
import { isPrintV2RunFromRN } from '../pageAddress'
import { getNestApisResponse, getReceiptFormatType, loadData } from '../printRequests'
import type { ActivePrinters } from './activePrinters'

const pollEvery = 5000
const eventDistance = 3000

/** Fetches the server's print events for the printers that answer, and prints each once. Returns what ends it. */
export function watchPrintEvents({ store, frame }: HostedPage, printers: ActivePrinters): () => void {
  const handled = new Set<string>()
  /** On paper by the iOS module, and the server has not heard of it. */
  const untold = new Set<string>()

  async function fetchAllPrintEventUsingPOST(): Promise<void> {
    const printer_ids = printers.connectedIds()
    const { restaurant_id } = store.getState().user.loggedInUser_Details
    const device_uid = printer_ids.length > 0 && restaurant_id && (await getDeviceUUID())
    if (!device_uid) return
    const request: PrintEventFetchRequest = {
      restaurant_id,
      printer_ids,
      exclude_printing_ids: heldPrintingIds(),
      device_uid,
      is_print_v2_from_rn: true,
      app_version: device.appVersion,
    }
    const address = AppConstants.getPrintPendingEvents
    const { data: reply } = await apisRequest<{ success: boolean; data: SentEvents }>(address, request, false)
    if (reply.success !== true) return log(`No print events: ${reply.message ?? ''}`)
    knownEvents(reply.data).forEach((event, place) => {
      after(nativePrinting ? 0 : place * eventDistance, () => void preparePayloadAndPassToPrintQueue(event))
    })
  }

  async function preparePayloadAndPassToPrintQueue({ event_data, print_data }: PrintEvent): Promise<void> {
    if (!print_data) return
    const { printing_id, order_id } = event_data
    if (untold.has(printing_id)) return acknowledgePrintToBackend(printing_id, true)
    if (handled.has(printing_id)) return
    handled.add(printing_id)
    const action = AppConstants.k_new_print_format
    const request = { action, print_data, order_id, type: 0, printing_id, print_status: 0 }
    const { printed, isTold, failedPrinters } = await (getReceiptFormatType(store) === 0
      ? loadData(store, print_data, request)
      : getNestApisResponse(store, print_data, request, true))
    // The print step knows what is on paper already: handed over again, that is only acknowledged.
    if (!printed || !isTold) handled.delete(printing_id)
    for (const ip of failedPrinters) printers.mark(ip, false)
  }

  async function acknowledgePrintToBackend(printing_id: string, printed: boolean): Promise<void> {
    const outcome: PrintAcknowledgement = { printing_id, printed }
    const { data } = await apisRequestPut<{ success: boolean }>(AppConstants.acknowledgePrint, outcome, false)
    if (!printed) handled.delete(printing_id)
    else if (data.success) untold.delete(printing_id)
    else untold.add(printing_id)
  }

  function onPrinterConnected(event: NativePrinterEvent): void {
    const { action, printing_id, printer_status } = event
    if (action === AppConstants.k_new_print_format && isPrintV2RunFromRN(store.getState())) {
      if (printing_id) void acknowledgePrintToBackend(printing_id, Boolean(printer_status))
    } else if (printer_status !== undefined) {
      frame.post(event)
    }
  }

  const events = RTNEventManager1.addListener('onPrinterConnected', onPrinterConnected)
  const stopPoll = every(pollEvery, () => void fetchAllPrintEventUsingPOST())
  return () => {
    events.remove()
    stopPoll()
  }
}
