import { now } from '../common/clock'
import { OrderStatus } from '../common/orderStatus'
import type { Debt, OwedPrint } from '../database'
import type { Order } from '../database/schema'
import { objectIdAt } from '../database/schema/objectId'
import { string } from '../i18n'
import type { AppStore } from '../store'
import { docketsKept, giveUp, isTakenUp, resumeOwedDockets } from './owedDockets'
import type { PrintAsk } from './printAsk'
import { prepare, startPrinting } from './startPrinting'

/**
 * After so many milliseconds the kitchen may have heard of the order in person, so staff are asked before an old docket
 * prints.
 */
const patience = 600_000

/**
 * Prints what a write owes. After a restart it is called again for all that isn't on paper yet, and staff decide on
 * dockets that may no longer be wanted.
 */
export async function printOwed(store: AppStore, { id, record, what }: Debt): Promise<void> {
  await resumeOwedDockets()
  const order = record as Order
  const print = what as OwedPrint
  const ask = { ...print, order }
  const isLate = id < objectIdAt(now() - patience)
  if (isLate || (print.kind === 'acceptOrderPrint' && isCalledOff(store, order))) tellOfLost(store, ask, id)
  else await startPrinting(store, ask, id)
  // Only now does the database forget the debt: from here on `owedDockets` keeps what isn't on paper.
  await docketsKept()
}

/** Another device may have ended the order while this one was away. */
function isCalledOff({ getState }: AppStore, { _id }: Order): boolean {
  const order = getState().realmReducer.orderList.find((each) => each._id === _id)
  return !order || order.order_status === OrderStatus.Cancelled || order.order_status === OrderStatus.Deleted
}

function tellOfLost(store: AppStore, ask: PrintAsk, debt: string): void {
  const dockets = prepare(store, ask, debt)?.dockets?.()
  const jobs = dockets?.jobs.filter((job) => !isTakenUp(job.id))
  if (dockets && jobs?.length) giveUp({ ...dockets, jobs }, string('appClosedBeforePrint'))
}
