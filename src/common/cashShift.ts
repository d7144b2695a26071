import { AppConstants } from './appConstants'
import { isDrawerOpen } from './orderStatus'
import { isMultipleCashierEnabled, type RestaurantSwitches } from './restaurantSettings'

interface Entry {
  readonly _id?: string
  readonly type?: string | null
  readonly amount?: number | null
  readonly created_at?: number | null
  readonly open_cashier_epoch?: number | null
  readonly previous_epoch?: number | null
  readonly txn_id?: string | null
  readonly returned_txn?: string | null
  readonly counter_name?: string | null
}

type AtCounter = { readonly counter_name?: string | null }
type Drawer = Parameters<typeof isDrawerOpen>[0]

/** With a single cashier, records name no billing counter. */
export const isSameCounter = (one: AtCounter, other: AtCounter): boolean =>
  (one.counter_name ?? '') === (other.counter_name ?? '')

/** One run of a drawer from an opening to the next. */
export interface Shift<E extends Entry> {
  /** When it was opened, by which it is known. */
  readonly start: number
  readonly end: number
  readonly opening: E
  /** What went through the drawer, with the opening's float. */
  readonly entries: readonly E[]
  /** Tills that don't hear of each other may each close it. */
  readonly closings: readonly E[]
}

/**
 * The shifts of a counter's drawer, in order. They follow from its journal alone: its entries say what their tills knew,
 * and it doesn't matter in which order they arrived.
 */
export function shiftsOf<E extends Entry>(journal: readonly E[], counter: AtCounter): Shift<E>[] {
  const entries = journal.filter((entry) => isSameCounter(entry, counter)).sort(byTime)
  const closings = entries.filter(isClosing)
  const moves = withoutRepeated(entries.filter(isMove))
  const openings: E[] = []
  for (const opening of entries.filter(isOpening)) {
    if (isNext(opening, openings.at(-1), closings)) openings.push(opening)
  }
  return openings.map((opening, place) => {
    const [start, end] = [opening.created_at!, openings[place + 1]?.created_at ?? Infinity]
    const isOwn = (entry: E) => shiftTimeOf(entry) >= start && shiftTimeOf(entry) < end
    return {
      start,
      end,
      opening,
      entries: [opening, ...withoutReturned(moves.filter(isOwn))],
      closings: closings.filter(isOwn),
    }
  })
}

/**
 * The time that decides an entry's shift. Cash belongs to the last shift that had been opened by then, whichever its till
 * took for running; but a count closes the shift for which it was made. Entries of earlier versions name no shift.
 */
export const shiftTimeOf = ({ type, created_at, open_cashier_epoch: shift }: Entry): number =>
  type === AppConstants.kCloseCashier ? (shift ?? created_at ?? 0) : Math.max(created_at ?? 0, shift ?? 0)

/** Tills that open a drawer apart share the shift that came first, and its float. */
function isNext<E extends Entry>(opening: E, last: E | undefined, closings: readonly E[]): boolean {
  const [time, start] = [opening.created_at!, last?.created_at]
  // The closing that its till knew may have been lost.
  if (!start || (opening.previous_epoch ?? 0) >= start) return true
  return closings.some(
    (closing) => shiftTimeOf(closing) >= start && shiftTimeOf(closing) < time && closing.created_at! <= time,
  )
}

/** A payment that tills give back apart leaves the drawer once, in the first shift that has it. */
function withoutRepeated<E extends Entry>(entries: readonly E[]): E[] {
  const latestFirst = entries.toReversed().sort((one, other) => shiftTimeOf(other) - shiftTimeOf(one))
  const firsts = new Map(latestFirst.map((entry) => [entry.txn_id, entry]))
  return entries.filter((entry) => !entry.txn_id || firsts.get(entry.txn_id) === entry)
}

/** A payment that went back within its shift is as if it had never been made. */
function withoutReturned<E extends Entry>(entries: readonly E[]): E[] {
  const taken = new Set(entries.map(({ txn_id }) => txn_id))
  const returned = new Set(entries.map(({ returned_txn }) => returned_txn).filter((txn) => txn && taken.has(txn)))
  return entries.filter(({ txn_id, returned_txn }) => !returned.has(txn_id) && !returned.has(returned_txn))
}

/** Staff count the drawer when they open and when they close it. */
export const isCount = (entry: Entry): boolean => isOpening(entry) || isClosing(entry)
const isMove = ({ type }: Entry): boolean => type === AppConstants.kCashIn || type === AppConstants.kCashOut
const isOpening = ({ type }: Entry) => type === AppConstants.kOpenCashier
const isClosing = ({ type }: Entry) => type === AppConstants.kCloseCashier
const byTime = (one: Entry, other: Entry) =>
  (one.created_at ?? 0) - (other.created_at ?? 0) || ((one._id ?? '') < (other._id ?? '') ? -1 : 1)

/** Milliseconds. An entry is found by its time, which must not be before its shift when a clock has lost the date. */
export const timeInShift = (now: number, shift: number | null | undefined): number => Math.max(now, (shift ?? 0) * 1000)

const signs = new Map<unknown, number>([
  [AppConstants.kOpenCashier, 1],
  [AppConstants.kCashIn, 1],
  [AppConstants.kCashOut, -1],
])

/** Whether the shift that runs at a drawer is the one that a count was begun for. */
export const isCountOf = (drawer: Drawer, { open_cashier_epoch }: Entry): boolean =>
  isDrawerOpen(drawer) && (open_cashier_epoch ?? 0) >= drawer!.active_epoch!

/** What an entry puts into the drawer. Counting it at the end puts in nothing. */
export const intoDrawer = ({ type, amount }: Entry): number => (signs.get(type) ?? 0) * (amount ?? 0)

/** No cash moves while the cashier is closed, but where there is one and nobody has ever opened it, none is missed. */
export const isCashierClosed = (
  restaurant: RestaurantSwitches | null | undefined,
  drawers: readonly unknown[],
  own: Drawer,
): boolean => !isDrawerOpen(own) && (drawers.length > 0 || isMultipleCashierEnabled(restaurant))
