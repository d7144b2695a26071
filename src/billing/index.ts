/** Prices carts and orders, offline, exactly as the server does. */
import { priceCart, priceOrder } from './bill'
import type { Cart, Coupon, Maybe, Order, Restaurant, StoredBill } from './inputs'
import type { ItemCalculationDtoImpl } from './items'
import { billResult, type BillResult } from './result'

export type { ItemCalculationDtoImpl } from './items'
export type { BillFee, BillResult } from './result'

// The app itself calls none of these.
export { getCartBill, getOrderBill, type BillObjectDto } from './billObject'
export { checkCouponApplicable } from './discounts'
export { calculateBill, calculateOfflineCartBill, calculateOfflineOrderBill } from './older'

/** The platform is the chosen order type's; without one the restaurant's own prices hold. */
export function calculateOfflineCartBill2(
  cart: Cart,
  restaurant: Restaurant,
  coupon: Maybe<Coupon> = null,
  platform?: string | null,
): BillResult {
  const { language, country_code: country } = restaurant
  const { fees, bill_total } = priceCart(cart, restaurant, coupon, { platform, language, country })
  return billResult(fees, bill_total, country)
}

/** `bill` is the order's stored bill: it holds delivery fee, cash-back, payments and a platform's own total. */
export function calculateOfflineOrderBill2(
  order: Order,
  restaurant: Restaurant,
  coupon: Maybe<Coupon> = null,
  bill: Maybe<StoredBill> = null,
): BillResult & { item_info: ItemCalculationDtoImpl[] } {
  const terms = { platform: order.platform, language: restaurant.language }
  const { fees, bill_total, itemInfo } = priceOrder(order, restaurant, coupon, bill, bill?.subtotal, terms)
  return { ...billResult(fees, bill_total, restaurant.country_code), item_info: itemInfo }
}
