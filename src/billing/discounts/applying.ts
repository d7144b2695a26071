import type { Maybe } from '../inputs'
import type { ItemCalculationDtoImpl, ItemInfoDtoImpl } from '../items'
import type { DiscountKind } from './descriptors'

/** Takes `amount` off a line, but never more than the line still costs. */
export function updateItemDiscount(item: ItemCalculationDtoImpl, amount: number): void {
  if (item.effectivePrice <= 0) return
  if (item.effectivePrice - amount > 0) {
    item.effectivePrice -= amount
    item.discount += amount
  } else {
    item.discount += item.effectivePrice
    item.effectivePrice = 0
  }
}

/** What `value` (an amount or a percentage) takes off `base`, at most `cap`. */
export function calculateUseValue(base: number, value: number, cap: number, type: DiscountKind | null): number {
  if (type === null) return 0
  return Math.min(type === 'fixed' ? Math.min(value, base) : (base * Math.min(value, 100)) / 100, cap)
}

export function addDiscountName(info: ItemInfoDtoImpl, name: string): void {
  info.discountName = info.discountName ? `${info.discountName}, ${name}` : name
}

/** Coupons name categories, sub-categories or dishes. A line counts once for each id that it carries. */
export function itemsMatching(
  items: readonly ItemCalculationDtoImpl[],
  applicableType: Maybe<number>,
  ids: readonly string[],
): ItemCalculationDtoImpl[] {
  const key = getAppliedOnKey(applicableType)
  return key ? items.flatMap((item) => ids.filter((id) => id && id === item[key]).map(() => item)) : []
}

function getAppliedOnKey(applicableType: Maybe<number>): 'catId' | 'subCatId' | 'originalItemId' | null {
  if (applicableType === 1) return 'catId'
  if (applicableType === 2) return 'subCatId'
  return applicableType === 3 ? 'originalItemId' : null
}
