// Part of the older calculator, which the app itself doesn't use: see index.ts.

import { billAmount, sum } from '../amounts'
import { localize, type FeeLine } from '../feeLines'
import type { AppliedDiscount, DiscountInterface } from './spreading'

/** A discount that was booked, on its way to the bill. */
export interface DiscountLine extends FeeLine {
  readonly discountCategory: DiscountInterface['discountCategory']
}

export type Pass = 'topUp' | 'loyalty' | 'itemLevel' | 'other'

/**
 * Books the discounts against the item total, kind by kind. Cash-back, coupons and the restaurant's discount are cut
 * to what is left to pay; once nothing is left, the rest go unused.
 */
export function bookDiscounts(
  itemTotal: number,
  discounts: readonly AppliedDiscount[],
  passes: readonly Pass[],
  onBooked: (discount: AppliedDiscount, pass: Pass) => void = () => {},
): DiscountLine[] {
  const lines: DiscountLine[] = []
  let left = itemTotal
  for (const pass of passes) {
    for (const discount of discounts) {
      if (passOf(discount, passes) !== pass || (pass !== 'topUp' && left <= 0)) continue
      if (pass === 'loyalty' || pass === 'other') {
        discount.discountValue = Math.max(discount.discountValue, -left)
      }
      onBooked(discount, pass)
      left += discount.discountValue
      if (pass !== 'topUp' || left > 0) lines.push(lineOf(discount))
    }
  }
  return lines
}

/** Free deliveries have no pass: they wait for the delivery charge. */
function passOf({ discountCategory, discountAction }: AppliedDiscount, passes: readonly Pass[]): Pass | null {
  if (discountAction === 'freeDelivery') return null
  return passes.find((pass) => pass === discountCategory) ?? 'other'
}

/** A coupon for free delivery pays the delivery charge, up to its own amount. */
export function bookFreeDelivery(discounts: readonly AppliedDiscount[], deliveryCharge: number): DiscountLine[] {
  const discount = discounts.find(
    ({ discountCategory, discountAction }) => discountCategory === 'coupon' && discountAction === 'freeDelivery',
  )
  if (!discount || !deliveryCharge) return []
  discount.discountValue = Math.max(discount.discountValue, -deliveryCharge)
  return [{ ...lineOf(discount), reason: 'delivery' }]
}

function lineOf({ id, name, discountValue, discountCategory, reason }: AppliedDiscount): DiscountLine {
  return { id, name, value: billAmount(discountValue), discountCategory, reason }
}

/** What staff gave becomes one line that lists the reasons; coupons and cash-back stand alone. */
export function mergeItemAndMerchantDiscount(lines: readonly DiscountLine[], language: string): FeeLine[] {
  const itemLevel = lines.filter((line) => line.discountCategory === 'itemLevel')
  const byStaff = lines.filter((line) => line.discountCategory === 'merchant' || line.discountCategory === 'topUp')
  const reasons = byStaff.map((line) => line.reason || localize('byRestaurant', language))
  if (itemLevel.length) {
    const only = itemLevel.length === 1 ? itemLevel[0].reason : ''
    reasons.unshift(only || localize('itemLevel', language))
  }
  const kind = byStaff.some((line) => line.discountCategory === 'topUp') ? 'TopUp' : 'Discount'
  const merged = {
    name: `${kind}(${reasons.map((reason) => `"${reason}"`).join(',')})`,
    value: sum([...itemLevel, ...byStaff], (line) => line.value),
    id: 'coupon_discount',
    reason: reasons.reverse().join(','),
  }
  const others = lines
    .filter((line) => !itemLevel.includes(line) && !byStaff.includes(line))
    .map(({ id, name, value, reason }) => ({ id, name: `Discount(${name})`, value, ...(reason && { reason }) }))
  const given = [...others, merged].filter((line) => line.value !== 0)
  return given.length ? given : [{ name: 'Discount', value: 0, id: 'coupon_discount', reason: '' }]
}
