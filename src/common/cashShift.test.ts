/*
 * Runs short journals of a drawer through `shiftsOf` and compares the shifts that come out. Each
 * case is a list of tuples, which `entryOf` turns into journal entries; the result is then cut
 * down to times, since no two entries of a case share one. What a till knew when it made an entry
 * is part of the case, because shifts are told apart by it.
 */
import { expect, test } from 'vitest'
import { AppConstants } from './appConstants'
import { shiftsOf } from './cashShift'

const { kOpenCashier: open, kCloseCashier: close, kCashIn: cashIn, kCashOut: cashOut } = AppConstants

/** `shift`: the one that its till took for running; of an opening, the last one that its till knew. */
type Entry = [type: string, time: number, shift?: number, txn_id?: string, returned_txn?: string]

/**
 * The third place of a tuple lands in different fields. `[open, 30, 10]` becomes an opening with
 * `open_cashier_epoch` 30 and `previous_epoch` 10, while `[cashIn, 35, 10]` keeps 10 as its
 * `open_cashier_epoch`. Left out, it stays undefined, as in entries that name no shift.
 */
const entryOf = ([type, created_at, shift, txn_id, returned_txn]: Entry) => ({
  type,
  created_at,
  txn_id,
  returned_txn,
  ...(type === open ? { open_cashier_epoch: created_at, previous_epoch: shift } : { open_cashier_epoch: shift }),
})

/** Each shift as the times of what went through its drawer and of its closings. */
type Expected = [entries: number[], closings: number[]][]

// An expected shift begins with its opening's time, because the opening is among the entries with
// its float. In the second case the closing at 40 names shift 10, so it counts at 10 and not at
// 40. In the third, the opening at 20 knew of no earlier shift and no closing lies between 10 and
// 20, so it starts nothing and its float is missing from the result.
test.each<[what: string, journal: Entry[], expected: Expected]>([
  [
    'cash that was entered after the next opening is in the next shift, what was taken after the count is not',
    [
      [open, 10, 0],
      [close, 20, 10],
      [cashIn, 25, 10],
      [open, 30, 10],
      [cashIn, 35, 10],
    ],
    [
      [[10, 25], [20]],
      [[30, 35], []],
    ],
  ],
  [
    'a late closing ends the shift that was counted, and leaves the next one alone',
    [
      [open, 10, 0],
      [close, 20, 10],
      [open, 30, 10],
      [close, 40, 10],
    ],
    [
      [[10], [20, 40]],
      [[30], []],
    ],
  ],
  [
    'openings made apart are one shift with one float, which each of their tills can close',
    [
      [open, 10, 0],
      [open, 20, 0],
      [cashIn, 25, 20],
      [close, 30, 20],
    ],
    [[[10, 25], [30]]],
  ],
  [
    'an opening whose till knew that the shift before had ended is a shift of its own, though that closing is lost',
    [
      [open, 10, 0],
      [open, 20, 10],
    ],
    [
      [[10], []],
      [[20], []],
    ],
  ],
  [
    'cash taken before anybody had opened a cashier is in no shift; days without a closing are one',
    [
      [cashIn, 5],
      [open, 10, 0],
      [cashIn, 15],
      [open, 300_000, 0],
      [cashOut, 300_001, 300_000],
    ],
    [[[10, 15, 300_001], []]],
  ],
  [
    'entries of earlier versions, which name no shift, are told apart by their times',
    [
      [open, 10],
      [cashIn, 15],
      [close, 20],
      [open, 30],
      [cashIn, 35],
    ],
    [
      [[10, 15], [20]],
      [[30, 35], []],
    ],
  ],
  [
    'a payment that two tills give back leaves the drawer once',
    [
      [open, 10, 0],
      [cashOut, 20, 10, 'deleted'],
      [cashOut, 25, 10, 'deleted'],
    ],
    [[[10, 20], []]],
  ],
  [
    'a payment that goes back in its shift has never been, and one that goes back after the next opening leaves that shift',
    [
      [open, 10, 0],
      [cashIn, 12, 10, 'a'],
      [cashIn, 13, 10, 'b'],
      [cashOut, 15, 10, 'a deleted', 'a'],
      [close, 20, 10],
      [open, 30, 10],
      [cashOut, 35, 10, 'b deleted', 'b'],
    ],
    [
      [[10, 13], [20]],
      [[30, 35], []],
    ],
  ],
  [
    'a payment that they give back before and after a closing leaves the drawer in the first of both shifts',
    [
      [open, 10, 0],
      [cashOut, 15, 10, 'deleted'],
      [close, 20, 10],
      [open, 30, 10],
      [cashOut, 35, 10, 'deleted'],
    ],
    [
      [[10, 15], [20]],
      [[30], []],
    ],
  ],
])('%s', (_, journal, expected) => {
  const timesOf = (entries: readonly { created_at: number }[]) => entries.map(({ created_at }) => created_at)
  // The journal goes in newest first, so a case passes only if `shiftsOf` sorts by time itself.
  // The entries have no `counter_name`, which matches the counter's null: both are compared as an
  // empty string.
  const shifts = shiftsOf(journal.toReversed().map(entryOf), { counter_name: null })
  expect(shifts.map(({ entries, closings }) => [timesOf(entries), timesOf(closings)])).toEqual(expected)
})
