// Part of the older calculator, which the app itself doesn't use: see index.ts.

import { sum } from '../amounts'
import { calculateUseValue } from '../discounts/applying'
import type { CouponDescriptor } from '../discounts/descriptors'
import { tierValue } from '../discounts/reduction'
import type { Maybe } from '../inputs'
import { getCartItemTotal, type OrderItemInfo } from './lines'
import type { DiscountInterface } from './spreading'

/** What a coupon is worth on these lines; nothing when one of its conditions fails. */
export function getOrderCouponDiscountInterface(
  coupon: CouponDescriptor,
  lines: readonly OrderItemInfo[],
): DiscountInterface[] {
  const total = getCartItemTotal(lines)
  if (total <= coupon.minAmount) return []
  const common = {
    id: 'coupon_discount',
    name: coupon.code,
    applicableOn: coupon.applicableOn,
    discountApplicableType: reaches[coupon.applicableType ?? 0] ?? 'overAll',
    discountAction: 'normal',
    discountCategory: 'coupon',
    maxValue: coupon.maxValue,
  } as const

  switch (coupon.discountType) {
    case 'fixed':
    case 'percentage':
    case 'sxgdo': {
      const { applicableType, applicableOn } = coupon
      if (applicableType !== 0 && !matches(lines, applicableType, applicableOn).length) return []
      const value = tierValue(coupon, total)
      if (coupon.discountType === 'percentage') {
        return [{ ...common, discountType: 'percentage', value: Math.min(value, 100) }]
      }
      const discountAction = coupon.discountType === 'sxgdo' ? 'freeDelivery' : 'normal'
      return [{ ...common, discountAction, discountType: 'fixed', value }]
    }
    case 'bxgy':
    case 'bxgyoz':
      return [{ ...common, discountType: 'fixed', value: calculateAppliedOnBxGyItems(coupon, lines) }]
    default:
      return []
  }
}

const reaches = ['overAll', 'category', 'subCategory', 'item'] as const
const keys = [null, 'categoryId', 'subcategoryId', 'itemId'] as const

/** The lines that carry one of the ids, once for each that matches. */
function matches(lines: readonly OrderItemInfo[], type: Maybe<number>, ids: readonly string[]): OrderItemInfo[] {
  const key = keys[type ?? 0]
  return key ? lines.flatMap((line) => ids.filter((id) => id === line[key]).map(() => line)) : []
}

/** The cheapest applicable units are given, all of them or none; they count towards what must be bought. */
function calculateAppliedOnBxGyItems(coupon: CouponDescriptor, lines: readonly OrderItemInfo[]): number {
  const cheapestFirst = matches(lines, coupon.applicableType, coupon.applicableOn).sort(
    (one, other) => one.price - other.price,
  )
  let missing = coupon.applicableQuantity
  let worth = 0
  for (const { price, quantity } of cheapestFirst) {
    for (let unit = 0; unit < quantity && missing > 0; unit++, missing--) worth += price
  }
  const isBought = coupon.requiredList.every(
    ({ type, on, qty }) => sum(matches(lines, type, on ?? []), (line) => line.quantity) >= (qty ?? 0),
  )
  if (missing > 0 || !isBought) return 0
  if (coupon.discountType === 'bxgy') return worth
  return calculateUseValue(worth, coupon.applicableDValue, coupon.maxValue, coupon.applicableDType)
}
