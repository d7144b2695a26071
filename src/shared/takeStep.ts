import { nowInSeconds } from '../common/clock'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../common/orderLookups'
import { awaitsAcceptance } from '../common/orderStatus'
import { decideStep, isAdvance, writeStep, type Advance, type Outcome, type Realm, type Step } from '../database'
import type { Order } from '../database/schema'
import { ActionCreators, type AppStore } from '../store'

/** Moves an order on in one write, which also owes the kitchen its dockets. A write that fails throws. */
export function takeStep(store: AppStore, realm: Realm, order: Order, step: Step): Outcome {
  const { realmReducer, dashboard } = store.getState()
  const outcome = realm.write((edit) =>
    writeStep(edit, order._id, step, realmReducer.restaurantDetail, dashboard.staffDetails?.user_name),
  )
  if (isAdvance(outcome)) endAlerts(store, order, outcome)
  return outcome
}

/**
 * The write of a payment accepts an order that waited for it. Once that is in the store's lists, this ends the order's
 * alerts. `unpaid` is the order as it stood before the payment.
 */
export function announcePaidAcceptance(store: AppStore, unpaid: Order): void {
  const { orderList, orderBillingList, restaurantDetail: restaurant } = store.getState().realmReducer
  const order = fetchOrderDetailObj(unpaid.order_id, orderList)
  const bill = fetchOrderBillObj(unpaid.order_id, orderBillingList)
  const outcome = decideStep('acceptPaid', { order: unpaid, bill, restaurant, now: nowInSeconds() })
  if (order && !awaitsAcceptance(order) && isAdvance(outcome)) endAlerts(store, order, outcome)
}

function endAlerts(store: AppStore, order: Order, { acceptedBatches = [], endsAlerts }: Advance): void {
  if (!endsAlerts) return
  for (const itr of acceptedBatches) {
    const notice = { order_id: order.order_id ?? '', itr, status: 'order_accepted' }
    store.dispatch(ActionCreators.setOrderActionListenerInfo(notice))
  }
}
