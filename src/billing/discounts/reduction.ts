import { effectiveTotal, type DeliveryInfoImpl, type ItemInfoDtoImpl } from '../items'
import { itemsMatching, updateItemDiscount } from './applying'
import type { CouponDescriptor } from './descriptors'

/** Coupons that take an amount or a percentage off, or that pay the delivery. */
export function applyFPOFdDiscount(coupon: CouponDescriptor, info: ItemInfoDtoImpl): string {
  const items =
    coupon.applicableType === 0
      ? info.itemInfo
      : itemsMatching(info.itemInfo, coupon.applicableType, coupon.applicableOn)
  const total = effectiveTotal(items)
  if (total === 0) return 'Applicable items for this coupon are not present'
  if (total < coupon.minAmount) return `Minimum item total required is ${coupon.minAmount}`

  const value = tierValue(coupon, total)
  if (coupon.discountType === 'sxgdo') {
    if (info.deliveryInfo) payDelivery(info.deliveryInfo, coupon, value)
    return ''
  }
  const amount = Math.min(
    coupon.discountType === 'fixed' ? Math.min(value, total) : (value * total) / 100,
    coupon.maxValue,
  )
  for (const item of items) updateItemDiscount(item, (item.effectivePrice / total) * amount)
  return ''
}

/** A coupon can be worth more for a larger total: the first bound that the total does not exceed decides. */
export function tierValue(
  { value, values, valueRanges }: Pick<CouponDescriptor, 'value' | 'values' | 'valueRanges'>,
  total: number,
): number {
  return values[valueRanges.findIndex((bound) => total <= bound)] ?? value
}

function payDelivery(delivery: DeliveryInfoImpl, coupon: CouponDescriptor, value: number): void {
  if (delivery.distance > coupon.freeDelLimit) return
  delivery.discount = Math.min(value, coupon.maxValue, delivery.fee)
}
