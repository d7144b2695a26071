/** What came in and went back, told as the tills tell it. */
import { refundOf } from '../../src/billing/refunds'
import { AppConstants } from '../../src/common/appConstants'
import { isSameCounter, shiftsOf } from '../../src/common/cashShift'
import { isReceived } from '../../src/common/orderStatus'
import type { Bill, CashEntry, Order, Restaurant } from '../../src/database/schema'
import { wallClock } from '../../src/slips/texts/wallClock'

/** A payment, or with a minus what went back to guests. */
export interface Taking {
  name: string
  amount: number
  epoch: number
  counter_name: string | null
}

/** `moved` names the transactions of the drawers' journal. */
export function takingsOf(order: Order, bill: Bill, moved: ReadonlySet<string | null>): Taking[] {
  const taken = bill.payments.filter(isReceived).map((payment) => ({
    name: payment.payment_method ?? payment.payment_channel ?? '',
    amount: payment.amount ?? 0,
    epoch: payment.epoch ?? 0,
    counter_name: payment.counter_name,
  }))
  const back = ({ id = null, amount, kind, epoch }: GivenBack) => ({
    // Tills that were apart may have said two ways. If it left a drawer, that counts.
    name: kind === AppConstants.cash || (id && moved.has(id)) ? 'Refunds in cash' : 'Refunds',
    amount: -(amount ?? 0),
    epoch: epoch ?? taken.at(-1)?.epoch ?? 0,
    counter_name: taken.at(-1)?.counter_name ?? null,
  })
  const refund = refundOf(order, bill)
  // Some servers mark the order alone.
  const isOnlyMarked = refund?.isGiven && !bill.given_back.length
  return [...taken, ...(isOnlyMarked ? [back({ ...refund, kind: null })] : bill.given_back.map(back))]
}

type GivenBack = { id?: string | null; amount: number | null; kind: string | null; epoch?: number | null }

const wholeDay = 86_400

/**
 * Tells the restaurant's day of a moment. A night that goes on after midnight belongs to the day on which its cashier was
 * opened; but one that nobody closes doesn't make one day of a week.
 */
export function daysOf(restaurant: Restaurant, journal: readonly CashEntry[]) {
  const shifts = countersOf(journal).flatMap((counter) => shiftsOf(journal, counter))
  return (seconds: number, at: { counter_name: string | null } = { counter_name: null }): string => {
    const running = shifts.filter(
      ({ start, closings }) =>
        seconds >= start && seconds < start + wholeDay && seconds <= (closings.at(-1)?.created_at ?? Infinity),
    )
    const own = running.find(({ opening }) => isSameCounter(opening, at)) ?? running[0]
    const { year, month, day } = wallClock(own?.start ?? seconds, restaurant)
    return `${year}-${month}-${day}`
  }
}

/** What went through the drawers. Tills that didn't hear of each other may have entered the same thing twice. */
export function cashMoves(journal: readonly CashEntry[]): CashEntry[] {
  const kicks = journal.filter(({ type }) => type === AppConstants.kDrawerKick)
  const moves = countersOf(journal).flatMap((counter) => {
    // The first shift may have been opened before these books begin.
    const earlier = { ...counter, type: AppConstants.kOpenCashier, amount: 0, created_at: 0 }
    const shifts = shiftsOf([earlier, ...journal], counter)
    return shifts.flatMap(({ entries, closings }) => [
      ...entries.filter((entry) => entry !== earlier),
      ...closings.slice(0, 1),
    ])
  })
  return [...moves, ...kicks]
}

const countersOf = (journal: readonly CashEntry[]): CashEntry[] => [
  ...new Map(journal.map((entry) => [entry.counter_name ?? '', entry])).values(),
]
