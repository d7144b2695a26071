import { JITSU_EVENTS, jitsuFailure } from '../analytics'
import { BridgeActions } from '../common/bridgeActions'
import { now } from '../common/clock'
import { docketPatience } from '../common/hostCalls'
import { newUuid } from '../common/randomText'
import { getBitWiseBoolean, isMultipleCashierEnabled } from '../common/restaurantSettings'
import type { CashEntry } from '../database/schema'
import { string } from '../i18n'
import { reportFailure } from '../platform/reportFailure'
import { showToast } from '../platform/toast'
import type { AppStore, RootState } from '../store'
import { isBluetoothReady } from './bluetooth'
import { composeCashSlips, composeTableQr } from './composeSlips'
import { handOver, handOverKick } from './handOver'
import type { Ask, OrderAsk, PrintAsk, PrintResult } from './printAsk'
import { PrintConfig, type AnyRecord } from './printConfig'
import { nameOfPrinter } from './printerList'
import { printDelayedEvents } from './printEvents'
import { printOrder, type Errand } from './printOrder'
import type { PrintRequest } from './printRequest'
import { reportMissingFormat } from './reportMissingFormat'

/**
 * The one way from a screen to paper. The slips are composed before this returns, so the screen may change the store,
 * ask for the next print or close at once. The promise never rejects. It ends when the printers have had their say, and
 * for a docket once the host has it: hold no screen up for it. What a write owes brings its `errand` along.
 */
export async function startPrinting(store: AppStore, ask: PrintAsk, errand = afresh()): Promise<PrintResult> {
  try {
    if ('order' in ask) return await printOrder(store, ask, errand)
    const send = prepare(store, ask)
    if (!send) return 'nothingDue'
    return (await isBluetoothReady(store)) && (await send()) ? 'printed' : 'failed'
  } catch (error) {
    reportFailure('Print', error)
    jitsuFailure(JITSU_EVENTS.PRINT_ERROR, error)
    showToast(string('somethingWentWrong'))
    return 'failed'
  }
}

const afresh = (): Errand => ({ name: newUuid(), until: now() + docketPatience })

/** Sends what has been composed, and tells whether all of it came out. Null when nothing is due. */
type Send = (() => Promise<boolean>) | null

function prepare(store: AppStore, ask: Exclude<PrintAsk, OrderAsk>): Send {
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
      return record && (() => PrintConfig.DynamicQRCode({}, record, name))
    }
    case 'delayEventPrintManually':
      return ask.events.length > 0 ? () => printDelayedEvents(store, ask.events) : null
  }
}

function sending(store: AppStore, records: readonly AnyRecord[], request: PrintRequest): Send {
  if (records.length === 0) return null
  reportMissingFormat(store.getState().realmReducer.restaurantDetail?.settings?.print)
  return async () => (await handOver(store, records, request)).printed
}

function startCashDrawerOptionPrinting(store: AppStore, ask: Ask<'cashEntry'>): Send {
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

function openDrawerOnly(store: AppStore): Send {
  const { realmReducer, dashboard } = store.getState()
  const restaurant = realmReducer.restaurantDetail
  if (!restaurant?.printer || restaurant.dkick_code.length === 0) return null
  const counter = isMultipleCashierEnabled(restaurant) ? dashboard.currentBillingCounter : null
  const kick = { dkick_code: restaurant.dkick_code.join(), printerName: counter?.printer_ip || restaurant.printer }
  return () => handOverKick(store, kick)
}
