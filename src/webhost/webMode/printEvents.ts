import { AppConstants } from '../../common/appConstants'
import { log } from '../../common/log'
import { apisRequest } from '../../net'
import { device } from '../../platform/device'
import { RTNEventManager1, type NativePrinterEvent } from '../../platform/nativePrinting'
import { every } from '../../platform/timers'
import type { PrintOutcome } from '../../print/printConfig'
import {
  acknowledgePrintToBackend,
  heldPrintingIds,
  knownEvents,
  seeToEvent,
  type PrintEventFetchRequest,
  type SentEvents,
} from '../../print/printEvents'
import type { PrintEvent } from '../../store'
import { getDeviceUUID } from '../deviceSettings'
import type { HostedPage } from '../hostedPage'
import { isPrintV2RunFromRN } from '../pageAddress'
import { getNestApisResponse, getReceiptFormatType, loadData } from '../printRequests'
import type { ActivePrinters } from './activePrinters'

const pollEvery = 5000

/** Fetches the server's print events for the printers that answer, and prints each once. Returns what ends it. */
export function watchPrintEvents({ store, frame }: HostedPage, printers: ActivePrinters): () => void {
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
    for (const event of knownEvents(reply.data)) {
      if (event.print_data) void seeToEvent(event.event_data, () => preparePayloadAndPassToPrintQueue(event))
    }
  }

  async function preparePayloadAndPassToPrintQueue({ event_data, print_data }: PrintEvent): Promise<PrintOutcome> {
    const { printing_id, order_id, may_be_printed } = event_data
    const action = AppConstants.k_new_print_format
    const isTold = () => may_be_printed === true
    const request = { action, print_data, order_id, type: 0, printing_id, print_status: 0, isTold }
    const outcome = await (getReceiptFormatType(store) === 0
      ? loadData(store, print_data!, request)
      : getNestApisResponse(store, print_data!, request, true))
    for (const ip of outcome.failedPrinters) printers.mark(ip, false)
    return outcome
  }

  function onPrinterConnected(event: NativePrinterEvent): void {
    const { action, printer_status } = event
    if (action === AppConstants.k_new_print_format && isPrintV2RunFromRN(store.getState())) {
      acknowledgePrintToBackend(store, { ...event, printer_status: printer_status ? 1 : 0 })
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
