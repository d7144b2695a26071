import { docketPatience } from '../common/hostCalls'
import type { Debt, OwedPrint } from '../database'
import type { Order } from '../database/schema'
import { secondsOf } from '../database/schema/objectId'
import type { AppStore } from '../store'
import { startPrinting } from './startPrinting'

/**
 * Prints what a write owes, and ends when the host has its dockets or staff have told the kitchen themselves. Until then
 * the database keeps the debt, and hands it over again at the next start.
 */
export async function printOwed(store: AppStore, debt: Debt): Promise<void> {
  const { id, record, what } = debt
  const ask = { ...(what as OwedPrint), order: record as Order }
  const isTold = () => debt.isLeftToStaff === true
  await startPrinting(store, ask, { name: id, until: secondsOf(id) * 1000 + docketPatience, isTold })
}
