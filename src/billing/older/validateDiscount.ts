// Part of the older calculator, which the app itself doesn't use: see index.ts.

import type { DiscountInterface } from './spreading'

const duplicates: Partial<Record<DiscountInterface['discountCategory'], string>> = {
  coupon: 'Duplicate coupon discount',
  merchant: 'Duplicate merchant discount',
  topUp: 'Duplicate topUp discount ',
}

/** A bill bears one coupon, one merchant discount or one top-up. Gives back what is wrong, if anything. */
export function validateDiscount(discounts: readonly DiscountInterface[]): string {
  const [first, second] = discounts.filter(({ discountCategory }) => duplicates[discountCategory])
  if (!second) return ''
  const isDuplicate = first.discountCategory === second.discountCategory
  return isDuplicate
    ? (duplicates[second.discountCategory] ?? '')
    : 'Cannot add coupon ,merchant and top up discounts on same order'
}
