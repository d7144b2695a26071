// The app itself doesn't use this component: its screens call `startPrinting`.

import { useEffect, useEffectEvent } from 'react'
import type { CashDrawer, CashEntry, Order } from '../database/schema'
import { useAppStore, type PrintEvent } from '../store'
import type { ClosedShift, PrintAsk } from './printAsk'
import { startPrinting } from './startPrinting'

export type PrintReceiptType = Exclude<PrintAsk['kind'], 'cashEntry' | 'tableQr' | 'unvoidItem'>

interface PrintInputs {
  /** None for the slip of a cash entry. */
  printReceiptType?: PrintReceiptType | '' | null
  selectedOrderId?: string | null
  /** Printed in place of the selected order. */
  orderDetailObjToPrint?: readonly Order[] | null
  itr?: number | null
  counter_id?: string | null
  voidItemPrintPayload?: { oid: string; qty: number } | null
  isAutoPrintTrigger?: boolean
  cash_mgt_data?: readonly CashDrawer[] | null
  cash_mgt_entries_data?: readonly CashEntry[] | null
  cashierReportObjToPrint?: ClosedShift | null
  delayPrintEvents?: readonly PrintEvent[] | null
}

interface Props extends PrintInputs {
  isReadyForPrint: boolean
  setIsReadyForPrint(isReady: boolean): void
}

/** `startPrinting` for a screen that holds its print as state: one rise of the flag is one print. Shows nothing. */
export function PrintOfflineComponent({ isReadyForPrint, setIsReadyForPrint, ...inputs }: Props) {
  const store = useAppStore()
  const print = useEffectEvent(() => {
    const ask = askOf(inputs, store.getState().payments.guestId)
    if (ask) void startPrinting(store, ask)
    setIsReadyForPrint(false)
  })
  useEffect(() => {
    if (isReadyForPrint) print()
  }, [isReadyForPrint])
  return null
}

/** Null when the kind lacks an input that it needs. */
function askOf(inputs: PrintInputs, guestId: string | null): PrintAsk | null {
  const { printReceiptType: kind, orderDetailObjToPrint: orders, itr, counter_id: counterId } = inputs
  const { cashierReportObjToPrint: shift, voidItemPrintPayload: voided } = inputs
  const order = orders?.[0] ?? inputs.selectedOrderId ?? ''
  const drawer = inputs.cash_mgt_data?.[0]
  const entries = inputs.cash_mgt_entries_data ?? []
  const [entry] = entries
  if (kind === 'cashier-report') return shift ? { kind, shift, drawer, entries } : null
  if (drawer && entry) return { kind: 'cashEntry', drawer, entry }
  switch (kind) {
    case 'finalBill':
      return { kind, order: orders ?? order, guestId }
    case 'acceptOrderPrint':
    case 'declineOrderPrint':
      return itr ? { kind, order, itr, isAutomatic: inputs.isAutoPrintTrigger } : null
    case 'counterReceipt':
      return itr && counterId ? { kind, order, itr, counterId } : null
    case 'voidItem':
      return voided ? { kind, order, orderItemId: voided.oid, quantity: voided.qty } : null
    case 'delayEventPrintManually':
      return { kind, events: inputs.delayPrintEvents ?? [] }
    default:
      return kind ? { kind, order } : null
  }
}
