import { getBitWiseBoolean, getPrepaidOrderSettingsFromRestaurant } from '../common/restaurantSettings'
import { bitMappings } from '../common/restaurantTables'
import { isOpen, type RootState } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import type { BellRules } from './bell'
import { OrderBook, type OrderLists, type Tab } from './orderLists'

export const selectTab = ({ dashboard }: RootState) => dashboard.orderTab as Tab

/** Only a cache: whoever asks gets it in line with their state, and only records that have changed are read for that. */
const book = new OrderBook()

/** All orders of the day, sorted into the desk's lists. */
export function selectOrderBook({ realmReducer }: RootState): OrderBook {
  const { orderList, orderBillingList, restaurantDetail } = realmReducer
  book.sortOrderList(orderList, orderBillingList, getPrepaidOrderSettingsFromRestaurant(restaurantDetail))
  return book
}

export const selectOrderLists = (state: RootState): OrderLists => selectOrderBook(state).lists

/** True when one new order has come in and its bill has followed. (Many at once are a device that catches up.) */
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

/**
 * Whether the payment screen is open, even if the lock screen covers it. The navigation stack isn't part of the store,
 * but each change of it also changes `currentScreen`, so this is asked again.
 */
export const selectIsPaying = ({ dashboard }: RootState): boolean =>
  dashboard.isOrderUnderPaymentProcess || isOpen('PaymentScreen')
