import { getBitWiseBoolean, isMultipleCashierEnabled } from '../common/restaurantSettings'
import type { CashDrawer, CashEntry, Order, Bill } from '../database/schema'
import { generateCashierReportData } from '../slips'
import type { AppStore } from '../store'
import { getPrintingInputData } from './composeSlips'
import { handOver } from './handOver'
import { PrintConfig, type AnyRecord } from './printConfig'
import { printDelayedEvents, type PrintEvent, type TakenIds } from './printEvents'
import { PrintQueue } from './printQueue'
import type { PrintRequest } from './printRequest'

export type PrintReceiptType =
  | 'finalBill'
  | 'tableChangePrint'
  | 'acceptOrderPrint'
  | 'declineOrderPrint'
  | 'masterOrderList'
  | 'counterReceipt'
  | 'voidItem'
  | 'cashier-report'
  | 'openDrawerOnly'
  | 'delayEventPrintManually'

/** What a screen wants on paper. */
export interface PrintInputs {
  /** None for the slip of a cash entry. */
  printReceiptType?: PrintReceiptType
  selectedOrderId?: string
  /** Printed in place of the selected order. */
  orderDetailObjToPrint?: readonly Order[]
  itr?: number
  counter_id?: string
  voidItemPrintPayload?: { oid: string; qty: number }
  /** Nobody pressed a button: then only the restaurant's default printing device prints. */
  isAutoPrintTrigger?: boolean
  /** The drawer of the entry or shift, first. */
  cash_mgt_data?: readonly CashDrawer[]
  /** The first entry decides. */
  cash_mgt_entries_data?: readonly CashEntry[]
  cashierReportObjToPrint?: {
    order_details_list?: readonly Order[]
    order_billing_list?: readonly Bill[]
    open_cashier_data: CashEntry
    close_cashier_data: CashEntry
  }
  receipt_type?: string
  new_format?: number
  country_code?: string
  printLanguage?: string
  delayPrintEvents?: readonly PrintEvent[]
}

/** Bits of the print setting `cash_drawer`: which cash entries leave a slip. */
const slipBits: ReadonlyMap<string | null, number> = new Map([
  ['cash-in', 1],
  ['cash-out', 2],
  ['drawer-kick', 4],
  ['open-cashier', 8],
  ['close-cashier', 16],
])

/** Hands over what is asked for and waits for no printer: the screen may ask for the next print at once. */
export function startPrinting(store: AppStore, inputs: PrintInputs, taken: TakenIds): void {
  const { printReceiptType: kind, cash_mgt_entries_data: entries, delayPrintEvents } = inputs
  if (kind !== 'cashier-report' && entries && slipBits.has(entries[0]?.type) && inputs.cash_mgt_data) {
    return startCashDrawerOptionPrinting(store, inputs, entries[0])
  }
  if (kind === 'delayEventPrintManually') return printDelayedEvents(store, taken, delayPrintEvents ?? [])
  if (kind === 'openDrawerOnly') return openDrawerOnly(store)
  if (kind === 'cashier-report') return startCloseCashierReportPrinting(store, inputs)
  const isBatch = kind === 'acceptOrderPrint' || kind === 'declineOrderPrint'
  if (isBatch && inputs.isAutoPrintTrigger && !isPrintingDefaultDevice(store)) return
  const request = requestFor(inputs)
  if (request) startReceiptPrinting(store, request, inputs.orderDetailObjToPrint)
}

/** Null when the kind lacks an input that it needs. */
function requestFor(inputs: PrintInputs): PrintRequest | null {
  const { printReceiptType: kind, selectedOrderId: order_id, itr, counter_id, voidItemPrintPayload } = inputs
  switch (kind) {
    case 'finalBill':
      return { order_id, type: 1 }
    case 'tableChangePrint':
      return { order_id, type: 6 }
    case 'acceptOrderPrint':
      return itr ? { order_id, type: 4, itr } : null
    case 'declineOrderPrint':
      return itr ? { order_id, type: 5, itr } : null
    case 'masterOrderList':
      return { order_id, type: 7, new_format: 1 }
    case 'counterReceipt':
      return counter_id && itr ? { order_id, type: 0, counter_id, itr, new_format: 1 } : null
    case 'voidItem':
      return voidItemPrintPayload ? { order_id, ...voidItemPrintPayload, type: 3 } : null
    default:
      return null
  }
}

function isPrintingDefaultDevice(store: AppStore): boolean {
  const { user, realmReducer } = store.getState()
  const uid = realmReducer.restaurantDetail?.settings?.global?.default_device?.uid
  return Boolean(uid) && uid === user.keyChainUniqueId
}

function startReceiptPrinting(store: AppStore, request: PrintRequest, orders?: readonly Order[]): void {
  const records = getPrintingInputData(store, request, orders)
  if (records.length > 0) void handOver(store, records, request)
}

function startCashDrawerOptionPrinting(store: AppStore, inputs: PrintInputs, entry: CashEntry): void {
  const printReceipt = checkIsPrintEnable(store, entry.type)
  if (!printReceipt) return entry.type === 'close-cashier' ? undefined : openDrawerOnly(store)
  const request = cashRequest(entry, entry.type ?? '', printReceipt)
  void handOver(store, composeCashSlips(store, inputs, inputs.receipt_type), request)
}

function startCloseCashierReportPrinting(store: AppStore, inputs: PrintInputs): void {
  if (!inputs.cashierReportObjToPrint) return
  const entry = inputs.cash_mgt_entries_data?.[0]
  const request = cashRequest(entry, 'cashier_report_print', checkIsPrintEnable(store, entry?.type))
  void handOver(store, composeCashSlips(store, inputs, 'report'), request)
}

function cashRequest(entry: CashEntry | undefined, action: string, printReceipt: boolean): PrintRequest {
  return { restaurant_id: entry?.restaurant_id, txn_id: entry?.txn_id, action, printReceipt: printReceipt ? 1 : 0 }
}

function composeCashSlips(store: AppStore, inputs: PrintInputs, receiptType: string | undefined): AnyRecord[] {
  const { realmReducer, dashboard } = store.getState()
  const shift = receiptType === 'report' ? inputs.cashierReportObjToPrint : undefined
  const slips = generateCashierReportData(
    realmReducer.restaurantDetail,
    inputs.new_format ?? 1,
    shift?.order_details_list ?? [],
    shift?.order_billing_list ?? [],
    shift ? [shift.open_cashier_data] : [],
    shift ? [shift.close_cashier_data] : [],
    inputs.cash_mgt_data,
    inputs.cash_mgt_entries_data,
    receiptType,
    inputs.country_code ?? 'MY',
    inputs.printLanguage ?? 'en-US',
    true,
    [],
    {},
    dashboard.deviceIdentifier ?? '',
  )
  // The old format is a single slip, an empty one when something is missing.
  return [slips].flat().filter((slip) => Object.keys(slip).length > 0)
}

function checkIsPrintEnable(store: AppStore, entryType: string | null | undefined): boolean {
  const setting = store.getState().realmReducer.restaurantDetail?.settings?.print?.cash_drawer
  return getBitWiseBoolean(setting, slipBits.get(entryType ?? null))
}

function openDrawerOnly(store: AppStore): void {
  const { realmReducer, dashboard, user } = store.getState()
  const restaurant = realmReducer.restaurantDetail
  if (!restaurant?.printer || restaurant.dkick_code.length === 0) return
  const counter = isMultipleCashierEnabled(restaurant) ? dashboard.currentBillingCounter : null
  const kick = { dkick_code: restaurant.dkick_code.join(), printerName: counter?.printer_ip || restaurant.printer }
  const queue = PrintQueue.getInstance()
  if (queue.isEnabled) queue.addPrintToQueue({ type: 'dkick', ...kick }, user.printConnectionType)
  else void PrintConfig.OpenCashDrawer(kick, false)
}
