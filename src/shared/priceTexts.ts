import { measureOf } from '../billing/measures'
import { AppConstants } from '../common/appConstants'
import { getLocaleNumber, roundUptoN } from '../common/money'
import type { ItemDiscount } from '../database/schema'
import type { Money } from './useMoney'

/** What follows the price of a dish that is sold by weight or volume: " / 100.00 gm". */
export function perMeasure(
  dish: { unit: string | null; base_qty: string | number | null },
  country: string | null | undefined,
): string {
  const measure = measureOf(dish)
  return measure ? ` / ${getLocaleNumber(country, roundUptoN(dish.base_qty))} ${measure}` : ''
}

/** What staff have given on a dish, as they typed it: "RM 5.00" or "10%". */
export function discountTerms(
  { type, value }: Pick<ItemDiscount, 'type' | 'value'>,
  units: number,
  money: Money,
  country: string | null | undefined,
): string {
  return type === AppConstants.kDiscountFixed ? money((value ?? 0) * units) : `${getLocaleNumber(country, value)}%`
}
