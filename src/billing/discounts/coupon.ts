import { sum } from '../amounts'
import type { ItemInfoDtoImpl } from '../items'
import { addDiscountName } from './applying'
import type { CouponDescriptor } from './descriptors'
import { applyBxGyDiscount } from './freeUnits'
import { applyFPOFdDiscount } from './reduction'

/** A coupon that fails one of its conditions leaves the prices alone and says why. */
export function applyCouponDiscount(info: ItemInfoDtoImpl, coupon: CouponDescriptor): void {
  const before = discountTotal(info)
  info.discountMessage = applyByKind(info, coupon)
  info.couponDiscount = discountTotal(info) + Math.max(info.deliveryInfo?.discount ?? 0, 0) - before
  if (info.couponDiscount > 0) {
    info.isCouponDiscountApplied = true
    info.discountMessage = 'Coupon applied'
    addDiscountName(info, coupon.code)
  }
}

/** Gives back why the coupon was refused, if it was. */
function applyByKind(info: ItemInfoDtoImpl, coupon: CouponDescriptor): string {
  switch (coupon.discountType) {
    case 'bxgy':
    case 'bxgyoz':
      return applyBxGyDiscount(coupon, info)
    case 'sxgdo':
    case 'percentage':
    case 'fixed':
      return applyFPOFdDiscount(coupon, info)
    default:
      return ''
  }
}

function discountTotal(info: ItemInfoDtoImpl): number {
  return sum(info.itemInfo, (item) => item.discount)
}
