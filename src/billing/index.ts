/** Prices carts and orders, offline, exactly as the server does. */
import { getLocalizedData } from '../common/numberTexts'
import { priceCart, priceOrder, type PricedBill } from './bill'
import type { FeeLine } from './feeLines'
import type { Cart, Coupon, Maybe, Order, Restaurant, StoredBill } from './inputs'
import type { ItemCalculationDtoImpl } from './items'

export { getCartBill, getOrderBill, type BillObjectDto } from './billObject'
export { checkCouponApplicable } from './discounts'
export type { ItemCalculationDtoImpl } from './items'

export interface BillResult {
  fees: BillFee[]
  bill_total: number
  bill_total_text: string
  message: string
  status: number
}

export interface BillFee extends FeeLine {
  value_text: string
}

/** The platform is the chosen order type's; without one the restaurant's own prices hold. */
export function calculateOfflineCartBill2(
  cart: Cart,
  restaurant: Restaurant,
  coupon: Maybe<Coupon> = null,
  platform?: string | null,
): BillResult {
  const { language, country_code: country } = restaurant
  return resultOf(priceCart(cart, restaurant, coupon, { platform, language, country }), restaurant)
}

/** `bill` is the order's stored bill: it holds delivery fee, cash-back, payments and a platform's own total. */
export function calculateOfflineOrderBill2(
  order: Order,
  restaurant: Restaurant,
  coupon: Maybe<Coupon> = null,
  bill: Maybe<StoredBill> = null,
): BillResult & { item_info: readonly ItemCalculationDtoImpl[] } {
  const { platform } = order
  const priced = priceOrder(order, restaurant, coupon, bill, bill?.subtotal, {
    platform,
    language: restaurant.language,
  })
  return { ...resultOf(priced, restaurant), item_info: priced.itemInfo }
}

function resultOf({ fees, bill_total }: PricedBill, restaurant: Restaurant): BillResult {
  const result = { fees, bill_total, message: 'Bill generated', status: 1 }
  return getLocalizedData(result, '', restaurant.country_code, [], ['value', 'bill_total']) as BillResult
}
