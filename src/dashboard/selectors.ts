import { getBitWiseBoolean, getPrepaidOrderSettingsFromRestaurant } from '../common/restaurantSettings'
import { bitMappings } from '../common/restaurantTables'
import { isOpen, type RootState } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import type { BellRules } from './bell'
import { OrderBook, type OrderLists, type Tab } from './orderLists'

export const selectTab = ({ dashboard }: RootState) => dashboard.orderTab as Tab

const book = new OrderBook()

/** The book as of this state; asking again costs nothing. */
export function selectOrderBook({ realmReducer }: RootState): OrderBook {
  const { orderList, orderBillingList, restaurantDetail } = realmReducer
  book.sortOrderList(orderList, orderBillingList, getPrepaidOrderSettingsFromRestaurant(restaurantDetail))
  return book
}

export const selectOrderLists = (state: RootState): OrderLists => selectOrderBook(state).lists

/** A single order has just come in, and its bill has followed it. */
export function selectHasNewOrder(state: RootState): boolean {
  const { isNewOrderPlaced, newCreatedOrderId } = state.realmReducer
  return isNewOrderPlaced && selectOrderBook(state).bills.get(newCreatedOrderId) !== null
}

export function selectBellRules(state: RootState): BellRules {
  const settings = selectGlobalSettings(state)
  return {
    acceptsDineIn: getBitWiseBoolean(settings?.auto_accept, bitMappings.auto_accept.dine_in),
    progresses: Boolean(settings?.mark_order_prepared_user || settings?.paid_order_complete),
  }
}

/** Also under the lock screen. The stack is no part of the store, but its every move changes `currentScreen`. */
export const selectIsPaying = ({ dashboard }: RootState): boolean =>
  dashboard.isOrderUnderPaymentProcess || isOpen('PaymentScreen')
