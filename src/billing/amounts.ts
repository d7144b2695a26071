import { roundUptoN } from '../common/money'

/**
 * To two decimals by the exact value of the double, a tie going away from zero, as the server does it. Adding 0 takes
 * the sign off a negative zero.
 */
export function rounded(amount: number): number {
  return Number(amount.toFixed(2)) + 0
}

export function sum<T>(entries: readonly T[], amountOf: (entry: T) => number): number {
  let total = 0
  for (const entry of entries) total += amountOf(entry)
  return total
}

/** In proportion and in whole cents. It is the running total that is rounded, so the shares add up to the amount. */
export function shareOut(amount: number, debts: readonly number[]): number[] {
  const owedBefore = (end: number) => sum(debts.slice(0, end), (debt) => debt)
  const givenBefore = (end: number) => roundUptoN((amount * owedBefore(end)) / owedBefore(debts.length))
  return debts.map((_, position) => roundUptoN(givenBefore(position + 1) - givenBefore(position)))
}
