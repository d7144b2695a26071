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

export const isInCoins = (amount: number, coin: number): boolean =>
  Math.abs(amount - Math.round(amount / coin) * coin) < 0.005

/**
 * In proportion, in whole coins, and together the whole amount; one that isn't whole coins is shared in cents. Who gets
 * a coin that rounding leaves over is chosen so that no share changes when others have taken theirs and the rest is
 * shared out again (Webster's method).
 */
export function shareOut(amount: number, debts: readonly number[], coin = 0.01): number[] {
  const total = sum(debts, (debt) => debt)
  if (!(total > 0)) return debts.map(() => 0)
  const unit = isInCoins(amount, coin) ? coin : 0.01
  const units = Math.round(Math.abs(amount) / unit)
  // Nobody gets less than this.
  const shares = debts.map((debt) => Math.max(Math.floor((units * debt) / total - debts.length / 2), 0))
  for (let left = units - sum(shares, (share) => share); left > 0; left--) {
    const claims = debts.map((debt, place) => debt / (2 * shares[place] + 1))
    shares[claims.indexOf(Math.max(...claims))]++
  }
  return shares.map((share) => roundUptoN(share * unit * Math.sign(amount)))
}
