import { order_detail_coupon_termsSchema, type Bill, type Discount, type Order } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { sum } from './amounts'
import { isPreset } from './discounts'
import type { Coupon } from './inputs'

/** The bill discount that a preset stands for. */
export const presetFields = ({ coupon_id, code, discount_type, value }: Discount) => ({
  coupon_id,
  coupon_name: code,
  dtype: discount_type === 'fixed' ? 'fixed' : 'per',
  dvalue: value,
  reason: '',
})

/** The same for an order, which keeps these terms until it is given the preset anew, whatever the office changes. */
export const givenPreset = (preset: Discount) => ({
  ...presetFields(preset),
  coupon_terms: newRecord(order_detail_coupon_termsSchema, preset),
})

export const noDiscount = { coupon_id: '', coupon_name: '', dtype: '', dvalue: 0, reason: '' }

/**
 * Older apps and other servers give a preset without its terms. It then counts as it is now, unless the order names
 * another value, because the office has edited it since.
 */
export function termsOf(order: Order, bill: Bill, preset: Discount | null): Coupon | null {
  const { coupon_id, coupon_terms, dvalue } = order
  const isGiven = (terms: Coupon | null) => terms?.coupon_id === coupon_id && (!dvalue || terms.value === dvalue)
  return [coupon_terms, preset].find(isGiven) ?? lostTerms(order, bill)
}

/**
 * Stands in for terms that are lost. Of them the order knows only the value: if that explains what the bill has, it goes
 * on, and otherwise the guest keeps the amount.
 */
function lostTerms(order: Order, { fees, item_total }: Bill): Coupon | null {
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
