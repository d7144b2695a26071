/*
 * Gets records onto paper in one of two ways, directly or as an entry in the print queue,
 * depending on whether that queue is enabled. A caller awaits the same kind of result either way,
 * because a queued entry settles the returned promise through its onDone. Counter names are looked
 * up in the store before anything is sent, and trouble with a printer goes back there through
 * markPrinter.
 */
import { BridgeActions } from '../common/bridgeActions'
import type { AppStore, RootState } from '../store'
import { PrintConfig, type KickRequest } from './printConfig'
import { markPrinter, nameOfPrinter } from './printerList'
import { PrintQueue } from './printQueue'
import { printRecords, type PrintOutcome } from './printRecords'
import type { PrintRequest } from './printRequest'
import { addressOf, type AnyRecord } from './renderJobs'

/** Sends records to their printers, through the queue when the back-office page has switched it on. */
export function handOver(
  store: AppStore,
  records: readonly AnyRecord[],
  asked: PrintRequest,
  { send_resp = false } = {},
): Promise<PrintOutcome> {
  const state = store.getState()
  const { loggedInUser_Details: user, printConnectionType } = state.user
  const onTrouble: PrintRequest['onTrouble'] = (ip, trouble) => markPrinter(store, ip, { isConnected: false, trouble })
  // The asked request is spread first, so counterNames or onTrouble in it give way to the ones set
  // here.
  const request = { ...asked, counterNames: counterNamesOf(state, records), onTrouble }
  const queue = PrintQueue.getInstance()
  if (!queue.isEnabled) return printRecords(records, request, user, { send_resp })
  // Stays pending until onDone is called, however long the entry waits its turn.
  return new Promise((onDone) => {
    const type = send_resp ? 'post_api_resp_with_status' : 'post_api_resp'
    const entry = { type, requestData: request, printdataArray: records, user_details: user, onDone } as const
    queue.addPrintToQueue(entry, printConnectionType)
  })
}

function counterNamesOf(state: RootState, records: readonly AnyRecord[]): Record<string, string> {
  // Records that share an address end as one entry, since a later pair replaces an earlier one
  // with the same key.
  const ids = records.map(({ ptr_id }) => ptr_id)
  return Object.fromEntries(records.map(addressOf).map((address) => [address, nameOfPrinter(state, address, ids)]))
}

/** Opens a drawer without printing anything, and tells whether it opened. */
export function handOverKick({ getState }: AppStore, asked: KickRequest): Promise<boolean> {
  const kick = { ...asked, counterName: nameOfPrinter(getState(), asked.printerName) }
  const queue = PrintQueue.getInstance()
  if (!queue.isEnabled) return PrintConfig.OpenCashDrawer(kick, true)
  return new Promise((onDone) =>
    queue.addPrintToQueue({ type: BridgeActions.k_dkick, ...kick, onDone }, getState().user.printConnectionType),
  )
}
