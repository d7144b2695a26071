import { measureOf } from '../billing/measures'
import { getLocaleNumber, roundUptoN } from '../common/money'

/** What follows the price of a dish that is sold by weight or volume: " / 100.00 gm". */
export function perMeasure(
  dish: { unit: string | null; base_qty: string | number | null },
  country: string | null | undefined,
): string {
  const measure = measureOf(dish)
  return measure ? ` / ${getLocaleNumber(country, roundUptoN(dish.base_qty))} ${measure}` : ''
}
