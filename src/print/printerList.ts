import { isBluetoothPrinter } from '../common/printerAddress'
import { isMultipleCashierEnabled } from '../common/restaurantSettings'
import { string } from '../i18n'
import { ActionTypes, type ActivePrinter, type AppStore, type PrinterListEntry, type RootState } from '../store'

/** Builds the list of printer roles anew; an address that was known keeps its state. Without any, the old one stays. */
export function createActivePrinterList(store: AppStore): void {
  const state = store.getState()
  const printers = [...fetchPrinterListFromRealm(state)].flatMap(([id, { ip, status }]) =>
    ip && (ip.includes(':') || isBluetoothPrinter(ip))
      ? { id, ip, status, ...getPreviousConnectionStatusIfFound(state, ip) }
      : [],
  )
  if (printers.length > 0) publish(store, printers)
  if (state.user.printerConnecting) store.dispatch({ type: ActionTypes.SET_PRINTER_CONNECTING, payload: false })
}

type Condition = Pick<ActivePrinter, 'isConnected' | 'trouble'>

/** Applies to every role that prints at the address. */
export function markPrinter(store: AppStore, ip: string, condition: Condition): void {
  const printers = store.getState().dashboard.printerIdsListForV2
  publish(
    store,
    printers.map((printer) => (printer.ip === ip ? { ...printer, ...condition } : printer)),
  )
}

interface Role {
  ip: string | null | undefined
  status: number | null
}

function fetchPrinterListFromRealm(state: RootState): Map<string, Role> {
  const { restaurantDetail, kitchenCounterList, addOnsFlattenedList } = state.realmReducer
  const counter = billingCounterOf(state)
  const roles = new Map<string, Role>()
  const add = (id: string | null | undefined, ip: Role['ip'], status: Role['status'] = null) => {
    if (id && !roles.has(id)) roles.set(id, { ip, status })
  }
  if (counter?.printer_ip) add('master', counter.printer_ip, counter.status)
  add('master', restaurantDetail?.printer)
  add('eod_printer', restaurantDetail?.settings?.reports?.eod_printer)
  for (const { kitchen_counter_id, printer_name, status } of kitchenCounterList) {
    if (status === 1 || status === 6) add(kitchen_counter_id, printer_name, status)
  }
  for (const { printer } of addOnsFlattenedList) add(printer?.trim(), printer?.trim())
  return roles
}

/** The counter that this device bills at, where the restaurant has several. */
export function billingCounterOf({ realmReducer, dashboard: { currentBillingCounter: counter } }: RootState) {
  return isMultipleCashierEnabled(realmReducer.restaurantDetail) && counter?.status === 1 ? counter : null
}

function getPreviousConnectionStatusIfFound({ dashboard }: RootState, address: string): Condition {
  const known = dashboard.printerIdsListForV2.findLast(({ ip }) => ip === address)
  return { isConnected: known?.isConnected ?? false, trouble: known?.trouble }
}

/** Stores the list only if it has changed, so that nothing is drawn again without need. */
function publish({ getState, dispatch }: AppStore, roles: readonly ActivePrinter[]): void {
  const printers = roles.map((role) => ({ ...role, counter_name: getCounterName(getState(), role.id) }))
  if (JSON.stringify(printers) === JSON.stringify(getState().dashboard.printerIdsListForV2)) return
  dispatch({ type: ActionTypes.SET_PRINTER_ID_LIST_FOR_V2, payload: printers })
  dispatch({ type: ActionTypes.SET_PRINTER_LIST, payload: addCounterList(printers) })
}

/** What prints at each address, for the popups that show printers. */
function addCounterList(
  printers: readonly (ActivePrinter & { counter_name: string })[],
): Record<string, PrinterListEntry> {
  const printerList: Record<string, PrinterListEntry> = {}
  for (const { ip, counter_name, status, isConnected, trouble } of printers) {
    const entry = (printerList[ip] ??= { counter_name: [], disabled_counter_name: [], isConnected, trouble })
    entry.counter_name.push(counter_name)
    if (status === 6) entry.disabled_counter_name.push(counter_name)
  }
  return printerList
}

export function getCounterName(state: RootState, id: string): string {
  if (id.toLowerCase() === 'master') {
    const counter = billingCounterOf(state)
    return counter ? string('billReceiptCounterName', { counter_name: counter.counter_name }) : string('billReceipt')
  }
  if (id === 'eod_printer') return string('eod')
  return state.realmReducer.kitchenCounterList.find((counter) => counter.kitchen_counter_id === id)?.counter_name ?? id
}

/** What staff call the printer at an address: the counters among `ids` that print there, else the first that does. */
export function nameOfPrinter(state: RootState, address: string, ids: readonly unknown[] = []): string {
  const there = [...fetchPrinterListFromRealm(state)].filter(([, { ip }]) => ip === address).map(([id]) => id)
  const meant = there.filter((id) => ids.includes(id))
  return (meant.length > 0 ? meant : there.slice(0, 1)).map((id) => getCounterName(state, id)).join(', ') || address
}
