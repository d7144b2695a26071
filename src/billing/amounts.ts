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
