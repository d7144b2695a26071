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
  const change = 'change' in ask ? ask.change : undefined
  const since = change?.changed_at ?? secondsOf(id)
  const isTold = () => debt.isLeftToStaff === true
  const docketsOfServer = mayWaitAtServer(ask) ? handOverEventsOf(store, ask.order) : null
  // What staff print by hand must come after it. A void goes at once: the host holds it back until its docket is there.
  if (ask.kind === 'counterReceipt') await docketsOfServer
  await startPrinting(store, ask, { name: change?.id ?? id, until: since * 1000 + docketPatience, isTold })
  await docketsOfServer
}

/** Whether the server has accepted a dish that it is about, and no till: then it may have the docket still. */
function mayWaitAtServer(ask: OwedPrint & { order: Order }): boolean {
  const { items, void_items, acceptances } = ask.order
  const isMeant = ({ order_item_id, itr }: Dish) =>
    'orderItemId' in ask ? order_item_id === ask.orderItemId : ask.kind === 'counterReceipt' && (itr || 1) === ask.itr
  const isFromServer = (dish: Dish) => {
    const isByStaff = dish.order_by === AppConstants.kOrderByMM || dish.order_by === AppConstants.kOrderBymPOS
    return !isUnanswered(dish) && !isByStaff && !acceptances.some(({ dishes }) => dishes.includes(dish.order_item_id!))
  }
  return [...items, ...void_items].some((dish) => isMeant(dish) && isFromServer(dish))
}

type Dish = Order['items'][number] | Order['void_items'][number]
