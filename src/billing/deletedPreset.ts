import type { Bill, Order } from '../database/schema'
import { sum } from './amounts'
import { isPreset } from './discounts'
import type { Coupon } from './inputs'

/**
 * Stands in for a promotion that was deleted after an order had got it. Of its terms the order knows only the value: if
 * that explains what the bill has, it goes on, and otherwise the guest keeps the amount.
 */
export function deletedPreset(order: Order, { fees, item_total }: Bill): Coupon | null {
  const { coupon_id, coupon_name, dtype, dvalue, order_type, item_info } = order
  if (!isPreset(coupon_id)) return null
  const onDishes = sum(item_info, ({ itemLevelDiscount: each }) => (each?.value ?? 0) * (each?.qty ?? 0))
  const given = -(fees.find(({ id }) => id === 'coupon_discount')?.fee ?? 0) - onDishes
  // The bill rounds each dish's part. An amount that was taken from it again and again would drift.
  const isGiven = (amount: number) => Math.abs(amount - given) <= item_info.length / 100
  const unrounded = sum(item_info, ({ discount }) => discount ?? 0) - onDishes
  const price = (item_total ?? 0) - onDishes
  const value = dvalue ?? 0
  const terms = isGiven(dtype === 'fixed' ? Math.min(value, price) : (price * value) / 100)
    ? { discount_type: dtype === 'fixed' ? 'fixed' : 'percentage', value }
    : { discount_type: 'fixed', value: Math.max(0, isGiven(unrounded) ? unrounded : given) }
  return { code: coupon_name, order_type: [order_type ?? 0], applicable_type: 0, ...terms }
}
