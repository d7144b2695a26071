/*
 * Holds the actions behind an order's buttons. They take the store and the order, and most lead on
 * to a popup or screen that is told the order's id. Moving an order on is different: it takes the
 * step in the database, and turns to the payment screen when payment has to come first.
 */
import { fetchOrderDetailObj } from '../../common/orderLookups'
import { isAdvance, type Realm, type StaffStep } from '../../database'
import type { Bill, Order } from '../../database/schema'
import { string } from '../../i18n'
import { tellFailure } from '../../platform/tellFailure'
import { showToast } from '../../platform/toast'
import { startPrinting } from '../../print'
import { openPaymentScreen } from '../../shared/openPaymentScreen'
import { openPopup } from '../../shared/openPopup'
import { takeStep } from '../../shared/takeStep'
import { withPermission } from '../../shared/withPermission'
import { isOpen, openScreen, type AppStore } from '../../store'
import { chooseOrderType } from '../../store/commands'
import { orderTypeOf, revertRefusal } from '../orderRules'

/** Takes the step that was pressed, or leads to the payment that it waits for. Answers whether it has written. */
export function updateOrderStatus(store: AppStore, realm: Realm, order: Order, step: StaffStep): boolean {
  // A thrown error is told to staff and answered with false, so the calling button does not take
  // the step as written and stay busy.
  try {
    const outcome = takeStep(store, realm, order, step)
    if (outcome === 'payFirst') settleHandler(store, order)
    return isAdvance(outcome)
  } catch (error) {
    tellFailure('An order could not be moved on', error)
    return false
  }
}

export function settleHandler(store: AppStore, { order_id }: Order): void {
  const orderId = order_id ?? ''
  // Handed over as `onOpen` and not run here, so the print setting is read when it is called.
  // Printing is started without waiting for its end.
  const goForPrintOnSettleBill = () => {
    const isWanted = store.getState().realmReducer.restaurantDetail?.settings?.print?.on_settle
    if (isWanted) void startPrinting(store, { kind: 'finalBill', order: orderId })
  }
  openPaymentScreen(store, { orderIds: [orderId], onOpen: goForPrintOnSettleBill })
}

export function addItemHandler(store: AppStore, { order_id }: Order): void {
  withPermission(store, 'ADD_ITEM', () => navigateToMenuScreen(store, order_id))
}

/**
 * Looks the order up again by id, since it may have changed or gone by the time permission is
 * given. It gives up if the order is not found, or if the menu or lock screen is already open.
 */
function navigateToMenuScreen(store: AppStore, orderId: string | null): void {
  const { orderList, restaurantDetail } = store.getState().realmReducer
  const order = fetchOrderDetailObj(orderId, orderList)
  if (!order || isOpen('MenuScreen') || isOpen('LockScreen')) return
  chooseOrderType(store.dispatch, { entry: orderTypeOf(order, restaurantDetail) })
  openScreen('MenuScreen', { addItemOrderInfo: order })
}

export const declineOrder = (store: AppStore, { order_id: orderId }: Order): void =>
  openPopup(store, 'declineVisible', { orderId, permission: 'DECLINE_ORDER' })

export const goForPrint = (store: AppStore, { order_id: orderId }: Order): void =>
  openPopup(store, 'orderPrintingStatusVisible', { orderId })

export const emailButtonHandler = (store: AppStore, { order_id: orderId }: Order): void =>
  openPopup(store, 'emailPopupVisible', { orderId })

export function revertOrderHandler(store: AppStore, order: Order, bill: Bill): void {
  // A refusal is the key of the text that explains it; the popup opens only where there is none.
  const refusal = revertRefusal(order, bill)
  if (refusal) showToast(string(refusal))
  else openPopup(store, 'revertVisible', { orderId: order.order_id })
}
