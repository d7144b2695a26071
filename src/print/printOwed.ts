import { AppConstants } from '../common/appConstants'
import { docketPatience } from '../common/hostCalls'
import { isUnanswered, type Debt, type OwedPrint } from '../database'
import type { Order } from '../database/schema'
import { secondsOf } from '../database/schema/objectId'
import type { AppStore } from '../store'
import { handOverEventsOf } from './printEvents'
import { startPrinting } from './startPrinting'

/**
 * Prints what a write owes, and ends when the host has its dockets or staff have told the kitchen themselves. Until then
 * the database keeps the debt, and hands it over again at the next start.
 */
export async function printOwed(store: AppStore, debt: Debt): Promise<void> {
  const { id, record, what } = debt
  const ask = { ...(what as OwedPrint), order: record as Order }
  // The same print on each till that tells of it, and as old as the change.
  const { name, since } = ('unheard' in ask && ask.unheard) || { name: id, since: secondsOf(id) }
  const isTold = () => debt.isLeftToStaff === true
  if ('orderItemId' in ask && isFromServer(ask)) await handOverEventsOf(store, ask.order)
  await startPrinting(store, ask, { name, until: since * 1000 + docketPatience, isTold })
}

/** Whether the server has accepted the dish and no till: then it may have the docket still. */
function isFromServer({ order, orderItemId }: { order: Order; orderItemId: string }): boolean {
  const isMeant = ({ order_item_id }: { order_item_id: string | null }) => order_item_id === orderItemId
  const dish = [...order.items, ...order.void_items].find(isMeant)
  const isByStaff = dish?.order_by === AppConstants.kOrderByMM || dish?.order_by === AppConstants.kOrderBymPOS
  const isAccepted = dish !== undefined && !isUnanswered(dish)
  return isAccepted && !isByStaff && !order.acceptances.some(({ dishes }) => dishes.includes(orderItemId))
}
