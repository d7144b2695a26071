import { docketPatience } from '../common/hostCalls'
import type { Debt, OwedPrint } from '../database'
import type { Order } from '../database/schema'
import { secondsOf } from '../database/schema/objectId'
import type { AppStore } from '../store'
import { nameOf } from './orderSlips'
import { startPrinting } from './startPrinting'

const open = new Map<string, Order>()

/** The orders of which the kitchen doesn't know yet, nor the host that runs the printers: as staff call them. */
export const owedToPaper = (): string[] => [...new Set([...open.values()].map(nameOf))]

/**
 * Prints what a write owes, and ends when the host has its dockets or staff have told the kitchen themselves. Until then
 * the database keeps the debt, and hands it over again at the next start.
 */
export async function printOwed(store: AppStore, { id, record, what }: Debt): Promise<void> {
  const order = record as Order
  open.set(id, order)
  await startPrinting(
    store,
    { ...(what as OwedPrint), order },
    { name: id, until: secondsOf(id) * 1000 + docketPatience },
  )
  open.delete(id)
}
