import { createSelector } from '@reduxjs/toolkit'
import { calculateOfflineCartBill2, type BillResult } from '../../billing'
import { linePrice, menuPrice, type Channel } from '../../billing/dishes'
import type { Cart, CartItem, Discount, MenuItem, Restaurant } from '../../database/schema'
import type { RootState } from '../rootReducer'

/** The order type that is chosen for the cart. */
export const selectOrderType = ({ dashboard }: RootState): number | null =>
  dashboard.selectOrderTypeObject?.order_type ?? null

/** The restaurant's own order types name their platform; a delivery platform's entry is known by its id. */
export function selectPlatform({ dashboard: { selectOrderTypeObject: entry } }: RootState): string | undefined {
  return entry ? entry.platform || String(entry.id ?? '') : undefined
}

const channelOf = (state: RootState): Channel => ({
  platform: selectPlatform(state),
  order_type: selectOrderType(state),
})

/** One portion of a dish of the menu, for the chosen order type; not rounded. */
export const selectDishPrice = (state: RootState, dish: MenuItem): number => menuPrice(dish, channelOf(state))

/** One unit of a line's `quantity`, as the bill will count it; not rounded. */
export const selectLinePrice = (state: RootState, line: CartItem): number => linePrice(line, channelOf(state))

/** The restaurant's discount with this id. What staff have typed has an id too, but no such record. */
export const selectDiscount = ({ realmReducer }: RootState, couponId: string | null | undefined): Discount | null =>
  (couponId && realmReducer.discountList.find(({ coupon_id }) => coupon_id === couponId)) || null

/**
 * The bill of the open cart, worked out again only when something in it has changed. The arguments after the state
 * are 1 where staff have waived the service charge and the packaging charge.
 */
export const selectCartBill = createSelector(
  [
    ({ cartReducer }: RootState) => cartReducer.currentCart,
    ({ realmReducer }: RootState) => realmReducer.restaurantDetail,
    (state: RootState) => selectDiscount(state, state.cartReducer.currentCart?.coupon_id),
    selectPlatform,
    (_: RootState, skipServiceCharge: number) => skipServiceCharge,
    (_: RootState, __: number, skipPackagingCharge: number) => skipPackagingCharge,
  ],
  (cart, restaurant, coupon, platform, service, packaging) =>
    cart && restaurant && priceCart(cart, restaurant, coupon, platform, service, packaging),
)

/** The bill of the cart that is becoming an order, with the charges that were waived for it. */
export function calculateCurrentCartBill(cart: Cart, state: RootState): BillResult {
  const { orderSkipServiceCharge: service, orderSkipPackagingCharge: packaging } = state.cartReducer
  const coupon = selectDiscount(state, cart.coupon_id)
  return priceCart(cart, state.realmReducer.restaurantDetail!, coupon, selectPlatform(state), service, packaging)
}

function priceCart(
  cart: Cart,
  restaurant: Restaurant,
  coupon: Discount | null,
  platform: string | undefined,
  skip_service_charge_operation: number,
  skip_packaging_charge_operation: number,
): BillResult {
  const sale = { ...cart, skip_service_charge_operation, skip_packaging_charge_operation }
  return calculateOfflineCartBill2(sale, restaurant, coupon, platform)
}
