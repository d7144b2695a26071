import { now } from '../common/clock'
import type { Debt, KeepProgress, OwedPrint } from '../database'
import type { Order } from '../database/schema'
import { objectIdAt } from '../database/schema/objectId'
import type { AppStore } from '../store'
import type { Progress } from './printOrder'
import { startPrinting } from './startPrinting'

/**
 * After so many milliseconds the kitchen may have heard of the order in person, so staff are asked before an old docket
 * prints.
 */
const patience = 600_000

/**
 * Prints what a write owes, and ends when the kitchen has it or staff have struck it off. Until then the database keeps
 * the debt, and hands it over again at the next start.
 */
export async function printOwed(store: AppStore, { id, record, what, progress }: Debt, keep: KeepProgress) {
  const ask = { ...(what as OwedPrint), order: record as Order }
  const isLate = id < objectIdAt(now() - patience)
  let handedOver = (progress ?? {}) as Progress['handedOver']
  const note: Progress['note'] = (counter, slipIds) => {
    handedOver = { ...handedOver, [counter]: [...new Set([...(handedOver[counter] ?? []), ...slipIds])] }
    keep(handedOver)
  }
  await startPrinting(store, ask, { name: id, isLate, handedOver, note })
}
