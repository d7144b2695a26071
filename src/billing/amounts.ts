/** To two decimals by the exact value of the double, a tie going away from zero, as the server does it. */
export function rounded(amount: number): number {
  return Number(amount.toFixed(2))
}

export function sum<T>(entries: readonly T[], amountOf: (entry: T) => number): number {
  let total = 0
  for (const entry of entries) total += amountOf(entry)
  return total
}
