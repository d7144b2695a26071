import { createSelector, lruMemoize } from '@reduxjs/toolkit'
import { getBitWiseBoolean, getPrepaidOrderSettingsFromRestaurant } from '../common/restaurantSettings'
import { bitMappings } from '../common/restaurantTables'
import { isOpen, type RootState } from '../store'
import type { BellRules } from './bell'
import { indexBills, sortOrderList, type Tab } from './orderLists'

export const globalSettings = ({ realmReducer }: RootState) => realmReducer.restaurantDetail?.settings?.global

export const selectTab = ({ dashboard }: RootState) => dashboard.orderTab as Tab

const prepayment = ({ realmReducer }: RootState) => getPrepaidOrderSettingsFromRestaurant(realmReducer.restaurantDetail)
const lastOnly = { memoize: lruMemoize, argsMemoize: lruMemoize }

export const selectBillIndex = createSelector(
  [({ realmReducer }: RootState) => realmReducer.orderBillingList],
  indexBills,
  lastOnly,
)

/** The five lists: anew when an order, a bill or a rule of prepayment has changed, and for nothing else. */
export const selectOrderLists = createSelector(
  [
    ({ realmReducer }: RootState) => realmReducer.orderList,
    selectBillIndex,
    (state: RootState) => prepayment(state).enable_prepaid_order,
    (state: RootState) => prepayment(state).prepaid_order,
  ],
  (orders, bills, enable_prepaid_order, prepaid_order) =>
    sortOrderList(orders, bills, { enable_prepaid_order, prepaid_order }),
  lastOnly,
)

/** A single order has just come in, and its bill has followed it. */
export function selectHasNewOrder(state: RootState): boolean {
  const { isNewOrderPlaced, newCreatedOrderId } = state.realmReducer
  return isNewOrderPlaced && selectBillIndex(state).has(newCreatedOrderId)
}

export function selectBellRules(state: RootState): BellRules {
  const settings = globalSettings(state)
  return {
    acceptsDineIn: getBitWiseBoolean(settings?.auto_accept, bitMappings.auto_accept.dine_in),
    progresses: Boolean(settings?.mark_order_prepared_user || settings?.paid_order_complete),
  }
}

/** Also under the lock screen. The stack is no part of the store, but its every move changes `currentScreen`. */
export const selectIsPaying = ({ dashboard }: RootState): boolean =>
  dashboard.isOrderUnderPaymentProcess || isOpen('PaymentScreen')
