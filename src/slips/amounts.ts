import { roundUptoN } from '../common/money'
import { getInternationalizedNumber } from '../common/numberTexts'

/** An amount as slips print it, without a currency; the country decides on separators. */
export function amountText(amount: number | string | null | undefined, country?: string | null): string {
  // The rest of a sum of cents may lie just below zero, and would print as -0.00.
  return String(getInternationalizedNumber(roundUptoN(amount) || 0, country))
}

interface PaidBill {
  readonly balance?: number | string | null
  readonly paid?: number | string | null
}

/** How far a bill is paid: 1 not at all, 2 in part, 3 in full, 4 too much, 0 without a bill. */
export function getIsPaid(bill?: PaidBill | null): 0 | 1 | 2 | 3 | 4 {
  if (!bill) return 0
  const balance = Number(bill.balance ?? NaN)
  if (balance < 0) return 4
  if (balance === 0) return 3
  return balance > 0 && Number(bill.paid) > 0 ? 2 : 1
}

/**
 * The app itself doesn't call this, as slips show what was charged: the nearest multiple of `unit`, the upper one at a
 * tie; below zero always the one nearer zero.
 */
export function getRoundOffValue(value: number, unit: number, roundUp = false): number {
  const step = unit > 0 ? unit : 1
  const steps = value / step
  // Sums of cents miss their multiple by a hair: -1.10 and -1.20 are 45.99999999999999 times 0.05.
  if (Math.abs(steps - Math.round(steps)) <= Math.abs(steps) * 1e-12) return value

  const lower = Math.trunc(steps) * step
  const upper = lower + step
  return value - lower >= upper - value || (roundUp && value > lower) ? upper : lower
}
