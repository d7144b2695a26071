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
  const { name, since } = sharedBy(ask) ?? { name: id, since: secondsOf(id) }
  const isTold = () => debt.isLeftToStaff === true
  await startPrinting(store, ask, { name, until: since * 1000 + docketPatience, isTold })
}

/** A void of which several tills may tell is the same print on each, and as old as the void. */
function sharedBy(ask: OwedPrint & { order: Order }) {
  if (ask.kind !== 'voidItem' || !ask.voidedAt) return null
  return { name: [ask.order.order_id, ask.orderItemId, ask.voidedAt].join('/'), since: ask.voidedAt }
}
