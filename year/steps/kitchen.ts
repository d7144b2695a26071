import { nextStep } from '../../src/database'
import { updateOrderStatus } from '../../src/orders/actions/orderActions'
import type { Till } from '../page/app'
import { pickOrder } from './pick'
import type { Step } from './step'

/** Accepts an order, moves it on in the kitchen or completes it: whatever its button says. */
export const moveOn: Step = (till, chance) => {
  const order = pickOrder(movable(till), chance)
  if (order) updateOrderStatus(till.store, till.realm, order, nextStep(order)!)
  till.backToDesk()
}

/** Presses that button again and again, for as long as the order moves. */
export const serve: Step = async function* (till, chance) {
  const chosen = pickOrder(movable(till), chance)
  for (;;) {
    const order = movable(till).find(({ _id }) => _id === chosen?._id)
    const hasMoved = order && updateOrderStatus(till.store, till.realm, order, nextStep(order)!)
    till.backToDesk()
    if (!hasMoved) return
    yield
  }
}

const movable = (till: Till) => {
  const { running, scheduled } = till.tabs()
  return [...running, ...scheduled].map(({ orderDetailObj }) => orderDetailObj).filter(nextStep)
}
