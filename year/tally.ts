/*
 * Sums up a played history in a few numbers: days and faults come from the events, the rest from
 * the restaurant's books.
 */
import { sum } from '../src/billing/amounts'
import { AppConstants } from '../src/common/appConstants'
import type { Event } from './history'
import type { Restaurant } from './restaurant'
import { bookOf } from './rules/books'

export type Tally = Record<'days' | 'orders' | 'payments' | 'closings' | 'slips' | 'faults injected', number>

/**
 * A kind of event missing from this set isn't counted as an injected fault.
 */
const faults = new Set<Event['what']>([
  'offline',
  'end',
  'deaf',
  'update',
  'serverForgets',
  'lostAnswer',
  'wrongClock',
  'powerCut',
  'serverDies',
  'databaseDies',
  'backUp',
])

/** How much has happened in a restaurant. */
export async function tallyOf(restaurant: Restaurant, history: readonly Event[]): Promise<Tally> {
  const books = await bookOf(restaurant)
  // Days run from the first event to the last, rounded up: 90,000 seconds make 2, and an empty
  // history makes 0.
  return {
    days: Math.ceil(((history.at(-1)?.at ?? 0) - (history[0]?.at ?? 0)) / 86_400),
    orders: books.order_detail.length,
    payments: sum(books.order_billing, ({ payments }) => payments.length),
    closings: books.cash_mgt_entry.filter(({ type }) => type === AppConstants.kCloseCashier).length,
    slips: books.paper.length,
    'faults injected': history.filter(({ what }) => faults.has(what)).length,
  }
}
