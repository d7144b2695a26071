import { roundUptoN } from '../common/money'

/**
 * What an amount on a bill comes to in whole cents: on the server, in the total, on paper and on screen. It goes by the
 * exact value of the double, a tie going away from zero: 2.925 is 2.92. Adding 0 takes the sign off a negative zero.
 */
export function billAmount(amount: number): number {
  return Number(amount.toFixed(2)) + 0
}

export function sum<T>(entries: readonly T[], amountOf: (entry: T) => number): number {
  let total = 0
  for (const entry of entries) total += amountOf(entry)
  return total
}

/**
 * The same for lines that come to `total`. Where weighed dishes cost fractions of a cent, those that rounding has moved
 * furthest make up for what is missing.
 */
export function billAmounts(amounts: readonly number[], total: number): number[] {
  const shown = amounts.map(billAmount)
  const missing = Math.round((billAmount(total) - sum(shown, (amount) => amount)) * 100)
  const lost = (place: number) => (amounts[place] - shown[place]) * missing
  const fractional = [...amounts.keys()].filter((place) => Math.abs(amounts[place] - shown[place]) > 1e-6)
  // More than rounding can miss: the total is somebody else's, such as a delivery platform's.
  if (Math.abs(missing) > fractional.length) return shown
  for (const place of fractional.sort((one, other) => lost(other) - lost(one)).slice(0, Math.abs(missing))) {
    shown[place] = billAmount(shown[place] + Math.sign(missing) / 100)
  }
  return shown
}

/** In proportion and in whole cents. It is the running total that is rounded, so the shares add up to the amount. */
export function shareOut(amount: number, debts: readonly number[]): number[] {
  const owedBefore = (end: number) => sum(debts.slice(0, end), (debt) => debt)
  const givenBefore = (end: number) => roundUptoN((amount * owedBefore(end)) / owedBefore(debts.length))
  return debts.map((_, position) => roundUptoN(givenBefore(position + 1) - givenBefore(position)))
}
