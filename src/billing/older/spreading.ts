// Part of the older calculator, which the app itself doesn't use: see index.ts.

import { sum } from '../amounts'
import type { DiscountKind } from '../discounts/descriptors'
import type { CartItemInfo, OrderItemInfo } from './lines'

/** One discount or top-up, before it is spread over the lines. */
export interface DiscountInterface {
  readonly id: string
  readonly name: string
  readonly discountType: DiscountKind | null
  readonly value: number
  readonly discountApplicableType: 'overAll' | keyof typeof lineFields
  /** The ids of the kind that `discountApplicableType` names. */
  readonly applicableOn: readonly string[]
  readonly discountAction: 'normal' | 'topUp' | 'freeDelivery'
  readonly discountCategory: 'coupon' | 'merchant' | 'topUp' | 'itemLevel' | 'loyalty'
  /** Without one, or with 0, there is no maximum. */
  readonly maxValue?: number | null
  readonly reason?: string
}

/** A discount with its signed amount and each line's share of that. */
export interface AppliedDiscount extends Pick<
  DiscountInterface,
  'id' | 'name' | 'discountAction' | 'discountCategory' | 'reason'
> {
  discountValue: number
  readonly itemDiscountInfo: readonly { readonly lineId: string; readonly itemDiscountValue: number }[]
}

const lineFields = {
  category: 'categoryId',
  subCategory: 'subcategoryId',
  item: 'itemId',
  orderItemId: 'orderItemId',
  cartItemId: 'cartItemId',
} as const

export function applyDiscountOnOrder(
  lines: readonly OrderItemInfo[],
  discounts: readonly DiscountInterface[],
): AppliedDiscount[] {
  return spread(discounts, lines, (line) => [line.orderItemId, line.price * line.quantity])
}

export function applyDiscountOnCart(
  lines: readonly CartItemInfo[],
  discounts: readonly DiscountInterface[],
): AppliedDiscount[] {
  return spread(discounts, lines, (line) => [
    line.cartItemId,
    (line.price + calculateAddonVariantPrice(line)) * line.quantity,
  ])
}

/** Discounts that come to nothing are dropped. */
function spread<Line extends Partial<OrderItemInfo & CartItemInfo>>(
  discounts: readonly DiscountInterface[],
  lines: readonly Line[],
  idAndAmount: (line: Line) => [id: string, amount: number],
): AppliedDiscount[] {
  return discounts.flatMap((discount) => {
    const bases = lines.filter((line) => isApplicable(discount, line)).map(idAndAmount)
    const total = sum(bases, ([, base]) => base)
    const size = sizeOf(discount, total)
    if (!(size > 0)) return []
    const discountValue = discount.discountAction === 'topUp' ? size : -size
    const shared = discount.discountAction === 'freeDelivery' || total === 0 ? 0 : discountValue
    const itemDiscountInfo = bases.map(([lineId, base]) => ({
      lineId,
      itemDiscountValue: (base / total) * shared,
    }))
    const { id, name, discountAction, discountCategory, reason } = discount
    return [{ id, name, discountAction, discountCategory, reason, discountValue, itemDiscountInfo }]
  })
}

function isApplicable(discount: DiscountInterface, line: Partial<OrderItemInfo & CartItemInfo>): boolean {
  if (discount.discountApplicableType === 'overAll') return true
  const id = line[lineFields[discount.discountApplicableType]]
  return id !== undefined && discount.applicableOn.includes(id)
}

/** Only a discount is bound by what the lines cost, and only a discount can be a percentage. */
function sizeOf({ discountAction, discountType, value, maxValue }: DiscountInterface, total: number): number {
  const most = maxValue || Infinity
  if (discountAction !== 'normal') return discountType === 'fixed' ? Math.min(value, most) : 0
  if (!discountType) return 0
  return Math.min(discountType === 'fixed' ? value : (total * value) / 100, most, total)
}

/** What the options and add-ons of one unit cost. */
function calculateAddonVariantPrice({ addons = [], variants = [] }: CartItemInfo): number {
  const options = variants.flatMap((variant) => variant.options)
  return sum(addons, (addon) => addon.price * addon.quantity) + sum(options, (option) => option.price)
}
