import type { Cart, Coupon, LineDiscount, Maybe, Order, Sale } from '../inputs'

/** The discounts that a cart or order asks for; what they give is found when they are applied. */
export interface DiscountCalculationDtoImpl {
  readonly itemLevel: readonly ItemLevelEntry[]
  readonly coupon: CouponDescriptor | null
  readonly merchant: MerchantDescriptor | null
}

export type DiscountKind = 'fixed' | 'percentage'

/** Staff's discount on one line. */
export interface ItemLevelEntry {
  readonly itemId: string
  readonly discountType: DiscountKind
  readonly value: number
  readonly quantity: number
}

/** Staff's discount on the whole bill. */
export interface MerchantDescriptor {
  readonly discountType: DiscountKind | null
  readonly value: number
  readonly reason: string
}

export interface CouponDescriptor {
  readonly code: string
  readonly discountType: Maybe<string>
  readonly value: number
  /** Totals up to each bound, with `values` in place of `value`. */
  readonly valueRanges: readonly number[]
  readonly values: readonly number[]
  readonly minAmount: number
  /** The most that the coupon gives. */
  readonly maxValue: number
  readonly applicableType: Maybe<number>
  readonly applicableOn: readonly string[]
  /** How many of the cheapest applicable units are free or reduced. */
  readonly applicableQuantity: number
  readonly applicableDType: DiscountKind | null
  readonly applicableDValue: number
  readonly requiredList: NonNullable<Coupon['required_list']>
  /** The longest distance that is delivered free. */
  readonly freeDelLimit: number
}

export function getDiscountInfoFromCart(cart: Cart, coupon: Maybe<Coupon>): DiscountCalculationDtoImpl {
  const kind = cart.dtype === 'per' ? 'percentage' : null
  return {
    itemLevel: (cart.cart_items ?? []).flatMap((line) => itemLevelEntry(line.cart_item_id, line.item_discount)),
    coupon: extractCouponInfo(coupon, cart.order_type),
    merchant: cart.coupon_id === 'mm_discount' ? merchantDescriptor(cart, kind) : null,
  }
}

/** Delivery platforms give discounts under ids of their own, and don't always say of what kind. */
const merchantIds = ['mm_discount', 'mm_topup', 'fp_discount', 'gf_discount']

export const isPreset = (coupon_id: Maybe<string>): boolean => Boolean(coupon_id && !merchantIds.includes(coupon_id))

export function getDiscountInfoFromOrder(order: Order, coupon: Maybe<Coupon>): DiscountCalculationDtoImpl {
  return {
    itemLevel: (order.items ?? []).flatMap((line) => itemLevelEntry(line.order_item_id, line.item_discount)),
    coupon: extractCouponInfo(coupon, order.order_type),
    merchant: merchantIds.includes(order.coupon_id ?? '') ? merchantDescriptor(order, 'percentage') : null,
  }
}

function itemLevelEntry(lineId: Maybe<string>, discount: Maybe<LineDiscount>): ItemLevelEntry[] {
  if (!lineId || !discount?.value) return []
  const discountType = discount.type === 'percent' ? 'percentage' : 'fixed'
  return [{ itemId: lineId, discountType, value: discount.value, quantity: discount.qty ?? 0 }]
}

export function merchantDescriptor(sale: Sale, kindUnlessFixed: DiscountKind | null): MerchantDescriptor {
  const discountType = sale.dtype === 'fixed' ? 'fixed' : kindUnlessFixed
  return { discountType, value: sale.dvalue ?? 0, reason: sale.reason ?? '' }
}

/** A coupon counts only for the order types it lists. */
export function extractCouponInfo(coupon: Maybe<Coupon>, orderType: Maybe<number>): CouponDescriptor | null {
  if (!coupon?.order_type?.some((type) => type === orderType)) return null
  return {
    code: coupon.code ?? '',
    discountType: coupon.discount_type,
    value: coupon.value ?? 0,
    valueRanges: coupon.value_ranges ?? [],
    values: coupon.values ?? [],
    minAmount: coupon.min_amount ?? 0,
    maxValue: coupon.max_amount || Infinity,
    applicableType: coupon.applicable_type,
    applicableOn: coupon.applicable_on ?? [],
    applicableQuantity: coupon.applicable_qty ?? 0,
    applicableDType: reductionKind(coupon.applicable_dtype),
    applicableDValue: coupon.applicable_dvalue ?? 0,
    requiredList: coupon.required_list ?? [],
    freeDelLimit: coupon.free_del_limit ?? 0,
  }
}

function reductionKind(type: Maybe<string>): DiscountKind | null {
  if (type === 'flat') return 'fixed'
  return type === 'percent' ? 'percentage' : null
}
