import { isMultipleCashierEnabled } from '../common/restaurantSettings'
import { string } from '../i18n'
import { showToast } from '../platform/toast'
import { ActionTypes, type AppStore, type PrinterState, type ReachablePrinter } from '../store'

/** The outcome of one look at one printer. */
export interface PrinterStatusResult {
  ip: string
  action: 'printer_status'
  printer_status: number
}

/** What prints at each address, for the popups that show printers; rebuilt from the active list. */
export function addCounterList({ getState, dispatch }: AppStore, printers: readonly ReachablePrinter[]): void {
  if (printers.length === 0) return
  const printerList: Record<string, PrinterState> = {}
  for (const printer of printers) {
    const name = getCounterName(getState(), printer.id)
    const isDisabled = printer.status === 6
    const known = printerList[printer.ip] ?? { counter_name: [], disabled_counter_name: [] }
    printerList[printer.ip] = {
      counter_name: [...known.counter_name, name],
      disabled_counter_name: isDisabled ? [...known.disabled_counter_name, name] : known.disabled_counter_name,
      isConnected: printer.isConnected,
    }
  }
  dispatch({ type: ActionTypes.SET_PRINTER_LIST, payload: printerList })
}

export function getCounterName({ realmReducer, dashboard }: ReturnType<AppStore['getState']>, id: string): string {
  if (id.toLowerCase() === 'master') {
    const counter = dashboard.currentBillingCounter
    return isMultipleCashierEnabled(realmReducer.restaurantDetail) && counter?.status === 1
      ? string('billReceiptCounterName', { counter_name: counter.counter_name })
      : string('billReceipt')
  }
  if (id === 'eod_printer') return string('eod')
  return realmReducer.kitchenCounterList.find((counter) => counter.kitchen_counter_id === id)?.counter_name ?? id
}

export function updatePrinterConnectionStatus(store: AppStore, result: PrinterStatusResult): void {
  const { ip, action, printer_status } = result
  const { user, dashboard } = store.getState()
  const isConnected = printer_status === 1
  showToast(isConnected ? string('printerConnectedMsg') : `${string('printerNotConnectedMsg')} : ${ip}`)
  if (user.printerIPForRetry) {
    store.dispatch({ type: ActionTypes.SET_PRINTER_CONNECTING, payload: false })
    store.dispatch({ type: ActionTypes.SET_PRINTER_IP_FOR_RETRY, payload: null })
  }
  if (action === 'printer_status' && ip && dashboard.printerIdsListForV2.length > 0) markPrinter(store, ip, isConnected)
}

/** Applies to every role that prints at the address. */
export function markPrinter(store: AppStore, ip: string, isConnected: boolean): void {
  const printers = store
    .getState()
    .dashboard.printerIdsListForV2.map((printer) => (printer.ip === ip ? { ...printer, isConnected } : printer))
  store.dispatch({ type: ActionTypes.SET_PRINTER_ID_LIST_FOR_V2, payload: printers })
  addCounterList(store, printers)
}
