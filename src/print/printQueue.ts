import { BridgeActions } from '../common/bridgeActions'
import { every } from '../platform/timers'
import type { PrintUserDetails } from './markupTags'
import { PrintConfig, type AnyRecord, type KickRequest, type PrintOutcome } from './printConfig'
import type { PrintRequest } from './printRequest'

const drainEvery = 5000

export type PrintQueueEntry =
  | ({ type: typeof BridgeActions.k_dkick; onDone?(isOpen: boolean): void } & KickRequest)
  | {
      type: 'post_api_resp' | 'post_api_resp_with_status'
      requestData: PrintRequest
      printdataArray: readonly AnyRecord[]
      user_details: PrintUserDetails | null
      /** Told how the print ended. */
      onDone?(outcome: PrintOutcome): void
    }

export interface StatusCheck {
  action: 'printer_status'
  ip: string
}

/**
 * The one queue in front of the printers, switched on by the back-office page. It starts everything that waits, in
 * the order of arrival; that slips for one printer don't mix is the device host's business.
 */
export class PrintQueue {
  private static instance: PrintQueue | null = null

  static getInstance(): PrintQueue {
    return (PrintQueue.instance ??= new PrintQueue())
  }

  isEnabled = false
  printQueue: PrintQueueEntry[] = []
  statusCheckQueue: StatusCheck[] = []
  isBusy = false
  maxWaitForOngoingPrint = 2000
  lastPrintAttemptTime = Date.now()
  lastCheckAttemptTime = Date.now()
  private stopDraining: (() => void) | null = null

  initialize(): void {
    if (this.isEnabled) return
    this.isEnabled = true
    this.stopDraining = every(drainEvery, () => this.triggerPrintOrStatus())
  }

  reset(): void {
    this.stopDraining?.()
    this.stopDraining = null
    this.isEnabled = false
    this.printQueue = []
    this.statusCheckQueue = []
    this.isBusy = false
  }

  addPrintToQueue(entry: PrintQueueEntry, connectionType?: string): void {
    this.printQueue.push(entry)
    this.triggerPrintOrStatus(connectionType)
  }

  addStatusCheckToQueue(entry: StatusCheck, connectionType?: string): void {
    this.statusCheckQueue.push(entry)
    this.triggerPrintOrStatus(connectionType)
  }

  triggerPrintOrStatus(connectionType?: string): void {
    // If an earlier run broke off, it must not block the printers for good.
    const lastAttempt = Math.min(this.lastPrintAttemptTime, this.lastCheckAttemptTime)
    if (this.isBusy && Date.now() - lastAttempt < this.maxWaitForOngoingPrint) return
    this.isBusy = true
    for (let entry = this.printQueue.shift(); entry; entry = this.printQueue.shift()) {
      this.lastPrintAttemptTime = Date.now()
      void startPrint(entry, connectionType)
    }
    for (let check = this.statusCheckQueue.shift(); check; check = this.statusCheckQueue.shift()) {
      this.lastCheckAttemptTime = Date.now()
      PrintConfig.PrinterStatus(check)
    }
    this.isBusy = false
  }
}

/** Entries also come from the back-office page: one of an unknown type is dropped. */
async function startPrint(entry: PrintQueueEntry, connectionType?: string): Promise<void> {
  if (entry.type === BridgeActions.k_dkick) {
    const isOpen = await PrintConfig.OpenCashDrawer(entry, true)
    entry.onDone?.(isOpen)
  } else if (entry.type === 'post_api_resp' || entry.type === 'post_api_resp_with_status') {
    const { printdataArray: records, requestData, user_details: user } = entry
    const outcome = await PrintConfig.NewReceiptPrintFormat(records, requestData, connectionType, user, '', true)
    entry.onDone?.(outcome)
  }
}
