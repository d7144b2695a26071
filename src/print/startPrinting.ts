import { JITSU_EVENTS, jitsuFailure } from '../analytics'
import { BridgeActions } from '../common/bridgeActions'
import { OrderType } from '../common/orderStatus'
import { isBluetoothPrinter } from '../common/printerAddress'
import { getBitWiseBoolean, isMultipleCashierEnabled } from '../common/restaurantSettings'
import type { CashEntry, Order } from '../database/schema'
import { string } from '../i18n'
import { isBluetoothOn } from '../platform/printer'
import { reportFailure } from '../platform/reportFailure'
import { showToast } from '../platform/toast'
import { PrintType } from '../slips/constants'
import type { AppStore, RootState } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { composeCashSlips, composeTableQr, getPrintingInputData } from './composeSlips'
import { counterNamesOf, handOver, handOverKick } from './handOver'
import { giveUp, type Dockets } from './owedDockets'
import type { Ask, OrderAsk, PrintAsk, PrintResult } from './printAsk'
import { PrintConfig, type AnyRecord } from './printConfig'
import { nameOfPrinter } from './printerList'
import { printDelayedEvents } from './printEvents'
import type { PrintRequest } from './printRequest'
import { isDocket, renderJobs, slipsToPrint } from './renderJobs'
import { reportMissingFormat } from './reportMissingFormat'

/**
 * The one way from a screen to paper. The slips are composed before this returns, so the screen may change the store,
 * ask for the next print or close at once. The promise never rejects and ends when the printers have had their say,
 * which for a docket can take minutes: hold no screen up for it. Staff are told of a failure from here. Slips that a
 * write owes are named after its `debt`, so that they come out once however often they are asked for.
 */
export async function startPrinting(store: AppStore, ask: PrintAsk, debt?: string): Promise<PrintResult> {
  try {
    const print = prepare(store, ask, debt)
    return print ? await sendOff(store, print) : 'nothingDue'
  } catch (error) {
    reportFailure('Print', error)
    jitsuFailure(JITSU_EVENTS.PRINT_ERROR, error)
    showToast(string('somethingWentWrong'))
    return 'failed'
  }
}

/** What has been composed; null when nothing is due. */
type Prepared = {
  /** Tells whether all of it came out. */
  send(): Promise<boolean>
  /** Set if kitchen dockets are among the slips. Their loss needs a notice that stays, not a toast. */
  dockets?(): Dockets
} | null

async function sendOff(store: AppStore, print: NonNullable<Prepared>): Promise<PrintResult> {
  if (await checkBluetoothStatus(store.getState())) return (await print.send()) ? 'printed' : 'failed'
  const cause = string('turnOnBluetooth')
  showToast(cause)
  if (print.dockets) giveUp(print.dockets(), cause)
  return 'failed'
}

export function prepare(store: AppStore, ask: PrintAsk, debt?: string): Prepared {
  switch (ask.kind) {
    case 'cashEntry':
      return startCashDrawerOptionPrinting(store, ask)
    case 'cashier-report':
      return sending(
        store,
        composeCashSlips(store, ask),
        cashRequest(store, ask.entries[0], BridgeActions.k_cashier_report_print),
      )
    case 'openDrawerOnly':
      return openDrawerOnly(store)
    case 'tableQr': {
      const record = composeTableQr(store, ask)
      const name = nameOfPrinter(store.getState(), record?.ptr_name ?? '')
      return record && { send: () => PrintConfig.DynamicQRCode({}, record, name) }
    }
    case 'delayEventPrintManually':
      return ask.events.length > 0 ? { send: () => printDelayedEvents(store, ask.events) } : null
    default:
      return startReceiptPrinting(store, ask, debt)
  }
}

function sending(store: AppStore, records: readonly AnyRecord[], request: PrintRequest): Prepared {
  if (records.length === 0) return null
  reportMissingFormat(store.getState().realmReducer.restaurantDetail?.settings?.print)
  const ofKitchen = records.filter((record) => isDocket(record, request))
  const send = async () => (await handOver(store, records, request)).printed
  if (ofKitchen.length === 0) return { send }
  return {
    send,
    dockets() {
      const counter = Object.values(counterNamesOf(store.getState(), ofKitchen)).join(', ')
      // All slips are laid out, as for printing, because their places are part of their ids.
      const jobs = renderJobs(slipsToPrint(records, request), request, store.getState().user.loggedInUser_Details, '')
      return { order: request.ownOrderName ?? '', counter, jobs: jobs.filter(({ docket }) => docket) }
    },
  }
}

async function checkBluetoothStatus({ dashboard }: RootState): Promise<boolean> {
  if (!dashboard.printerIdsListForV2.some(({ ip }) => isBluetoothPrinter(ip))) return true
  // If the host doesn't answer, the print goes ahead and its own failure tells staff.
  return isBluetoothOn().catch(() => true)
}

function startReceiptPrinting(store: AppStore, ask: OrderAsk, debt?: string): Prepared {
  if ('isAutomatic' in ask && ask.isAutomatic && !isPrintingDefaultDevice(store.getState())) return null
  const orders = ordersOf(store.getState(), ask)
  if (orders.length === 0) return null
  const request = { order_id: orders[0].order_id, ownOrderName: nameOf(orders[0]), debt, ...requestFor(ask) }
  const records = getPrintingInputData(store, request, orders, 'guestId' in ask ? ask.guestId : null)
  const print = sending(store, records, request)
  if (!print) return null
  const send = () => {
    showToast(string('printingInProgress'))
    return print.send()
  }
  return { ...print, send }
}

function ordersOf({ realmReducer }: RootState, { order }: OrderAsk): Order[] {
  if (typeof order !== 'string') return [order].flat()
  return realmReducer.orderList.filter(({ order_id }) => order_id === order).slice(0, 1)
}

/** "#A-12 (T4)" */
const nameOf = ({ order_seq, order_no, order_type, table_no }: Order) =>
  `#${order_seq || order_no}${order_type === OrderType.DineIn && table_no ? ` (${table_no})` : ''}`

function requestFor(ask: OrderAsk): PrintRequest {
  switch (ask.kind) {
    case 'finalBill':
      return { type: PrintType.BILL }
    case 'tableChangePrint':
      return { type: PrintType.TABLE_CHANGE }
    case 'acceptOrderPrint':
      return { type: PrintType.ACCEPTED_BATCH, itr: ask.itr, staffName: ask.staffName }
    case 'declineOrderPrint':
      return { type: PrintType.DECLINE, itr: ask.itr, staffName: ask.staffName }
    case 'masterOrderList':
      return { type: PrintType.MASTER_LIST, new_format: 1 }
    case 'counterReceipt':
      return { type: PrintType.COUNTER_DOCKET, counter_id: ask.counterId, itr: ask.itr, new_format: 1 }
    case 'voidItem':
      return { type: PrintType.VOID, oid: ask.orderItemId, qty: ask.quantity, staffName: ask.staffName }
  }
}

function isPrintingDefaultDevice(state: RootState): boolean {
  const uid = selectGlobalSettings(state)?.default_device?.uid
  return Boolean(uid) && uid === state.user.keyChainUniqueId
}

function startCashDrawerOptionPrinting(store: AppStore, ask: Ask<'cashEntry'>): Prepared {
  const { type } = ask.entry
  if (!slipBits.has(type)) return null
  const request = cashRequest(store, ask.entry, type ?? '')
  if (request.printReceipt) return sending(store, composeCashSlips(store, ask), request)
  return type === 'close-cashier' ? null : openDrawerOnly(store)
}

function cashRequest(store: AppStore, entry: CashEntry | undefined, action: string): PrintRequest {
  const printReceipt = checkIsPrintEnable(store.getState(), entry?.type) ? 1 : 0
  return { restaurant_id: entry?.restaurant_id, txn_id: entry?.txn_id, action, printReceipt }
}

/** Bits of the print setting `cash_drawer`. */
export const slipBits: ReadonlyMap<string | null | undefined, number> = new Map([
  ['cash-in', 1],
  ['cash-out', 2],
  ['drawer-kick', 4],
  ['open-cashier', 8],
  ['close-cashier', 16],
])

/** Whether cash entries of this type leave a slip. */
export function checkIsPrintEnable({ realmReducer }: RootState, entryType: string | null | undefined): boolean {
  return getBitWiseBoolean(realmReducer.restaurantDetail?.settings?.print?.cash_drawer, slipBits.get(entryType))
}

function openDrawerOnly(store: AppStore): Prepared {
  const { realmReducer, dashboard } = store.getState()
  const restaurant = realmReducer.restaurantDetail
  if (!restaurant?.printer || restaurant.dkick_code.length === 0) return null
  const counter = isMultipleCashierEnabled(restaurant) ? dashboard.currentBillingCounter : null
  const kick = { dkick_code: restaurant.dkick_code.join(), printerName: counter?.printer_ip || restaurant.printer }
  return { send: () => handOverKick(store, kick) }
}
