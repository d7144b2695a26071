import { nowInSeconds } from '../common/clock'
import { fetchOrderBillObj, fetchOrderDetailObj } from '../common/orderLookups'
import { awaitsAcceptance } from '../common/orderStatus'
import { decideStep, isAdvance, writeStep, type Advance, type Outcome, type Realm, type Step } from '../database'
import { order_detail, type Order } from '../database/schema'
import { startPrinting } from '../print'
import { ActionCreators, type AppStore } from '../store'

/** Moves an order on in one write, and then tells the kitchen. A write that fails throws, and nobody is told. */
export function takeStep(store: AppStore, realm: Realm, { _id }: Order, step: Step): Outcome {
  const outcome = realm.write((edit) => writeStep(edit, _id, step, store.getState().realmReducer.restaurantDetail))
  if (isAdvance(outcome)) autoPrintReceipt(store, realm.objectForPrimaryKey(order_detail, _id)!, outcome)
  return outcome
}

/**
 * The write of a payment accepts an order that waited for it. Once that is in the store's lists, this tells the
 * kitchen and answers whether there was anything to tell. `unpaid` is the order as it stood before the payment.
 */
export function announcePaidAcceptance(store: AppStore, unpaid: Order): boolean {
  const { orderList, orderBillingList, restaurantDetail: restaurant } = store.getState().realmReducer
  const order = fetchOrderDetailObj(unpaid.order_id, orderList)
  const bill = fetchOrderBillObj(unpaid.order_id, orderBillingList)
  const outcome = decideStep('acceptPaid', { order: unpaid, bill, restaurant, now: nowInSeconds() })
  if (!order || awaitsAcceptance(order) || !isAdvance(outcome)) return false
  autoPrintReceipt(store, order, outcome)
  return true
}

function autoPrintReceipt(store: AppStore, order: Order, { acceptedBatches = [], endsAlerts }: Advance): void {
  for (const itr of acceptedBatches) {
    void startPrinting(store, { kind: 'acceptOrderPrint', order, itr })
    const notice = { order_id: order.order_id ?? '', itr, status: 'order_accepted' }
    if (endsAlerts) store.dispatch(ActionCreators.setOrderActionListenerInfo(notice))
  }
}
