import { nextStep } from '../../src/database'
import { updateOrderStatus } from '../../src/orders/actions/orderActions'
import { pickOrder } from './pick'
import type { Step } from './step'

/** Accepts an order, moves it on in the kitchen or completes it: whatever its button says. */
export const moveOn: Step = (till, chance) => {
  const { running, scheduled } = till.tabs()
  const movable = [...running, ...scheduled].map(({ orderDetailObj }) => orderDetailObj).filter(nextStep)
  const order = pickOrder(movable, chance)
  if (order) updateOrderStatus(till.store, till.realm, order, nextStep(order)!)
  till.backToDesk()
}
