import type { Cart, Coupon, Maybe } from '../inputs'
import { getCartItemInfoNew, type Delivery, type ItemInfoDtoImpl } from '../items'
import { applyCouponDiscount } from './coupon'
import { getDiscountInfoFromCart, type DiscountCalculationDtoImpl } from './descriptors'
import { applyItemLevelDiscount } from './itemLevel'
import { applyMerchantDiscount } from './merchant'

export {
  getDiscountInfoFromCart,
  getDiscountInfoFromOrder,
  isPreset,
  type DiscountCalculationDtoImpl,
} from './descriptors'

/** Each discount works on the prices that the one before it has left. */
export function applyDiscount(info: ItemInfoDtoImpl, discounts: DiscountCalculationDtoImpl): void {
  applyItemLevelDiscount(info, discounts.itemLevel)
  if (discounts.coupon) applyCouponDiscount(info, discounts.coupon)
  if (discounts.merchant) applyMerchantDiscount(info, discounts.merchant)
}

/** The app itself doesn't call this: what a coupon would give on the cart, and if nothing, why. */
export function checkCouponApplicable(
  cart: Cart,
  coupon: Maybe<Coupon>,
  platform?: string | null,
  delivery?: Delivery | null,
) {
  const info = getCartItemInfoNew(cart.cart_items ?? [], cart.order_type, platform, delivery)
  applyDiscount(info, getDiscountInfoFromCart(cart, coupon))
  return {
    status: info.isCouponDiscountApplied ? 1 : 0,
    message: info.discountMessage,
    discountAmount: info.couponDiscount,
  }
}
