/*
 * Shares out the dishes of a running order between two guests and saves that, or starts printing
 * final bills. Both steps draw their order by chance and end without effect when none fits. Saving
 * is awaited, printing is not.
 */
import { hasSplitEnded } from '../../src/billing/splits'
import { isPaid } from '../../src/common/orderStatus'
import { initializeCardsAndGuestsInfo, moveItem, withSplit, type Card } from '../../src/payments/split/cards'
import { startPrinting } from '../../src/print'
import { saveSplit } from '../../src/store/commands'
import { pickOrder } from './pick'
import type { Step } from './step'

/** Two guests want to pay for what each of them had. */
export const split: Step = async (till, chance) => {
  const orders = till.tabs().running.map(({ orderDetailObj }) => orderDetailObj)
  const order = pickOrder(
    orders.filter(({ items, guests }) => items.length > 1 && !guests.length),
    chance,
  )
  const bill = order && till.billOf(order)
  if (!bill || isPaid(bill) || hasSplitEnded(bill)) return
  const before: readonly Card[] = initializeCardsAndGuestsInfo(order)
  // Dishes at odd places go to the second card: of five, those at places 1 and 3 move, and 0, 2
  // and 4 stay. Each move builds on the cards that the one before it returned.
  const passed = before[0].items.filter((_dish, place) => place % 2)
  const cards = passed.reduce((held, dish) => moveItem(held, bill, 0, dish, 1), before)
  if (passed.length) await saveSplit(till.store.dispatch, { order: withSplit(order, cards), bill })
}

/** The bill of a table, of each of its guests, or one for two tables. */
export const print: Step = (till, chance) => {
  const { running, past } = till.tabs()
  const orders = [...running, ...past].map(({ orderDetailObj }) => orderDetailObj)
  const order = pickOrder(orders, chance)
  if (!order) return
  const other = pickOrder(
    orders.filter((each) => each !== order),
    chance,
  )
  if (other && chance.happens(0.3)) return void startPrinting(till.store, { kind: 'finalBill', order: [order, other] })
  // The null stands for the whole table, so an order with two guests starts three prints.
  for (const guestId of [null, ...order.guests.map(({ guest_id }) => guest_id)]) {
    void startPrinting(till.store, { kind: 'finalBill', order, guestId })
  }
}
