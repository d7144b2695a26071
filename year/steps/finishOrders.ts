/*
 * Settles and serves the orders that are running or scheduled when it is called. Each is paid by
 * card if something is due, then moved on status by status until it moves no more.
 */
import { nextStep } from '../../src/database'
import { updateOrderStatus } from '../../src/orders/actions/orderActions'
import { selectSettlement } from '../../src/payments/settlement'
import { takePayment } from '../../src/payments/takePayment'
import { showPaymentScreen } from '../../src/shared/openPaymentScreen'
import type { Till } from '../page/app'
import { card } from './pay'

/** The last guests pay, and all that stands on the desk is served. */
export async function finishOrders(till: Till): Promise<void> {
  for (const { order_id } of onDesk(till)) {
    const isOpen = showPaymentScreen(till.store, { orderIds: [order_id!] })
    const { due } = selectSettlement(till.state)
    if (isOpen && due > 0) await takePayment(till.store, { method: card, amount: due })
    till.backToDesk()
    for (let hasMoved = true; hasMoved;) {
      // Looked up again in each round, because `nextStep` has to see the status that the last move
      // left. An order that has gone from both tabs gives undefined, which ends the loop.
      const order = onDesk(till).find((each) => each.order_id === order_id)
      const step = order && nextStep(order)
      hasMoved = Boolean(step) && (await till.ask(() => updateOrderStatus(till.store, till.realm, order!, step!)))
      till.backToDesk()
    }
  }
}

function onDesk(till: Till) {
  const { running, scheduled } = till.tabs()
  return [...running, ...scheduled].map(({ orderDetailObj }) => orderDetailObj)
}
