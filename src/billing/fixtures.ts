/*
 * Builds small inputs for pricing and turns a priced bill back into short strings to compare. The
 * builders spread `more` last, so a caller can override any default, but a nested object such as
 * `data` is replaced as a whole, not merged.
 */
import type { BillResult } from './index'
import type { CartLine, Coupon, OrderLine, RestaurantFee } from './inputs'

/** A restaurant, its dishes and charges, for tests and benchmarks. */
export const restaurant = { language: 'en-US', country_code: 'MY', base_roundoff: 0.05, round_off_close: 7 }

export function cartLine(id: string, price: number, quantity = 1, more: CartLine = {}): CartLine {
  // Ids with the same first character share a subcategory: `a1` and `a2` are both in `a`.
  return { cart_item_id: `line ${id}`, item_id: id, subcategory_id: id[0], price, quantity, ...more }
}

export function orderLine(id: string, item_price: number, item_quantity = 1, more: OrderLine = {}): OrderLine {
  return { order_item_id: `line ${id}`, item_id: id, subcategory_id: id[0], item_price, item_quantity, ...more }
}

export function percentCharge(id: string, percentage_amount: number, more: RestaurantFee = {}): RestaurantFee {
  const everywhere = { applicable_on: ['order'], order_type: [0, 1, 2], status: 1 }
  return {
    id,
    class: id,
    sub_name: id,
    type: 'percentage',
    data: { percentage_amount },
    ...everywhere,
    ...more,
  }
}

export function fixedCharge(id: string, fixed_amount: number, more: RestaurantFee = {}): RestaurantFee {
  // The 0 per cent doesn't survive, because this `data` replaces the one that `percentCharge`
  // sets.
  return percentCharge(id, 0, { type: 'fixed', data: { fixed_amount }, ...more })
}

/**
 * No default says what the coupon is worth, so `more` is required here.
 */
export function couponOf(discount_type: string, more: Coupon): Coupon {
  return { coupon_id: 'c1', code: 'LUNCH', discount_type, order_type: [0, 1, 2], applicable_type: 0, ...more }
}

/** The lines that are worth something, as "name value". */
export function linesOf(bill: Pick<BillResult, 'fees'>): string[] {
  return bill.fees.filter((fee) => fee.value !== 0).map((fee) => `${fee.name} ${fee.value_text}`)
}
