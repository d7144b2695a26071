import { isTold, type ToldTrouble } from '../../common/hostCalls'
import { string } from '../../i18n'
import { nativePrinting } from '../../platform/nativePrinting'
import { troubleOfPrinter } from '../../platform/printer'
import { every } from '../../platform/timers'
import { showToast } from '../../platform/toast'
import { ActionTypes, type AppStore } from '../../store'
import { markPrinter, nameOfPrinter } from '../printerList'
import { PrintQueue } from '../printQueue'
import { tellTrouble } from '../troubles'

const tickEvery = 3000
const ticksOfSweep = 10

/** The outcome of one look at one printer. */
export interface PrinterStatusResult {
  ip: string
  printer_status: 0 | 1
  trouble?: ToldTrouble
}

/** Looks at every printer once in 30 s, however many there are, and spreads the looks out. Returns what ends it. */
export function checkForPrinterStatus(store: AppStore, addresses: readonly string[]): () => void {
  const check = (address: string) => void executePingCheck(store, address)
  // A new printer counts as not connected until its first answer, so it is checked at once.
  addresses.forEach(check)
  let tick = 0
  return every(tickEvery, () => {
    addresses.filter((_, position) => position % ticksOfSweep === tick).forEach(check)
    tick = (tick + 1) % ticksOfSweep
  })
}

async function executePingCheck(store: AppStore, address: string): Promise<void> {
  updatePrinterConnectionStatus(store, await checkPrinterConnectionViaPing(address))
}

/** Staff have pressed "Connect". The iOS module answers with a printer event. */
export async function checkForPrinterStatusRetry(store: AppStore, ip: string): Promise<void> {
  if (!nativePrinting) return endRetry(store, await checkPrinterConnectionViaPing(ip))
  const { printConnectionType } = store.getState().user
  PrintQueue.getInstance().addStatusCheckToQueue({ action: 'printer_status', ip }, printConnectionType)
}

export function endRetry(store: AppStore, result: PrinterStatusResult): void {
  const { ip, printer_status, trouble } = result
  if (trouble) tellTrouble(nameOfPrinter(store.getState(), ip), trouble)
  else showToast(printer_status === 1 ? string('printerConnectedMsg') : `${string('printerNotConnectedMsg')} : ${ip}`)
  updatePrinterConnectionStatus(store, result)
  store.dispatch({ type: ActionTypes.SET_PRINTER_CONNECTING, payload: false })
  store.dispatch({ type: ActionTypes.SET_PRINTER_IP_FOR_RETRY, payload: null })
}

/** A jammed printer answers a ping too, so the host asks the printer itself. Never fails. */
export async function checkPrinterConnectionViaPing(ip: string): Promise<PrinterStatusResult> {
  const trouble = await troubleOfPrinter(ip)
  return { ip, printer_status: trouble ? 0 : 1, trouble: isTold(trouble) ? trouble : undefined }
}

/** Tells staff nothing, because the header shows the printers' state. */
export function updatePrinterConnectionStatus(store: AppStore, result: PrinterStatusResult): void {
  const { ip, printer_status, trouble } = result
  markPrinter(store, ip, { isConnected: printer_status === 1, trouble })
}
