// Part of the older calculator, which the app itself doesn't use: see index.ts.

import { extractCouponInfo, merchantDescriptor } from '../discounts/descriptors'
import type { Cart, Coupon, LineDiscount, Maybe, Order, Sale } from '../inputs'
import { getOrderCouponDiscountInterface } from './coupons'
import type { OrderItemInfo } from './lines'
import type { DiscountInterface } from './spreading'

export function getDiscountFromCart(
  cart: Cart,
  lines: readonly OrderItemInfo[],
  coupon: Maybe<Coupon>,
): DiscountInterface[] {
  const discounts = new Map(cart.cart_items?.map((line) => [line.cart_item_id, line.item_discount]))
  return descriptorsOf(cart, coupon, lines, discounts)
}

export function getDiscountOnOrder(
  order: Order,
  coupon: Maybe<Coupon>,
  lines: readonly OrderItemInfo[],
): DiscountInterface[] {
  const discounts = new Map(order.items?.map((line) => [line.order_item_id, line.item_discount]))
  return descriptorsOf(order, coupon, lines, discounts)
}

function descriptorsOf(
  sale: Sale,
  coupon: Maybe<Coupon>,
  lines: readonly OrderItemInfo[],
  lineDiscounts: ReadonlyMap<Maybe<string>, Maybe<LineDiscount>>,
): DiscountInterface[] {
  const isChosen = sale.coupon_id && sale.coupon_id === coupon?.coupon_id
  const info = isChosen ? extractCouponInfo(coupon, sale.order_type) : null
  return [
    ...(info ? getOrderCouponDiscountInterface(info, lines) : []),
    ...getMerchantDiscountInterface(sale),
    ...lines.flatMap((line) => getItemLevelDiscountInterface(line, lineDiscounts.get(line.orderItemId))),
  ]
}

/** Staff's discount on the whole bill, or a top-up: either stands in the place of a coupon. */
function getMerchantDiscountInterface(sale: Sale): DiscountInterface[] {
  const merchant = merchantDescriptor(sale, sale.dtype === 'per' ? 'percentage' : null)
  const common = { ...merchant, name: 'Merchant', discountApplicableType: 'overAll', applicableOn: [] } as const
  switch (sale.coupon_id) {
    case 'mm_discount':
      return [{ ...common, id: 'mm_discount', discountAction: 'normal', discountCategory: 'merchant' }]
    case 'mm_topup':
      return [{ ...common, id: 'mm_topup', discountAction: 'topUp', discountCategory: 'topUp' }]
    default:
      return []
  }
}

/** Staff's discount on one line, as the amount it comes to for the units it covers. */
function getItemLevelDiscountInterface(line: OrderItemInfo, discount: Maybe<LineDiscount>): DiscountInterface[] {
  if (!discount?.value || (discount.type !== 'percent' && discount.type !== 'fixed')) return []
  const units = Math.min(discount.qty ?? 0, line.quantity)
  const value = discount.type === 'percent' ? (line.price * units * discount.value) / 100 : discount.value * units
  const id = line.orderItemId
  return [
    {
      id: `IL_${id}`,
      name: 'Item Level',
      discountType: 'fixed',
      value,
      discountApplicableType: 'orderItemId',
      applicableOn: [id],
      discountAction: 'normal',
      discountCategory: 'itemLevel',
      reason: discount.reason ?? undefined,
    },
  ]
}
