/**
 * Tills share a drawer and don't always hear of each other. So what counts is the journal, whose entries name their
 * shift by the time of its opening: drawers and reports follow from it.
 */
import { sum } from '../../src/billing/amounts'
import { AppConstants } from '../../src/common/appConstants'
import { intoDrawer, isOfShift, isSameCounter } from '../../src/common/cashShift'
import { nowInSeconds } from '../../src/common/clock'
import { roundUptoN } from '../../src/common/money'
import type { Editor } from '../../src/database/engine/editor'
import type { Change } from '../../src/database/engine/sync/protocol'
import { entriesSince } from '../../src/database/lasting'
import {
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  order_billing,
  order_detail,
  rd,
  type CashDrawer,
  type CashEntry,
} from '../../src/database/schema'
import { cashierReport, reportToStore } from '../../src/slips/cash/cashierReport'
import { completedInShift, entriesOfShift } from '../../src/slips/cash/closedShift'

/** The drawers that tills have changed, as they were before, and the entries that came or went. */
interface MovedCash {
  drawers: CashDrawer[]
  entries: CashEntry[]
}

/** `stored`: the record that a change is about, as it was before. */
export function movedCash(changes: readonly Change[], stored: (change: Change) => object | null | undefined) {
  const of = ({ name }: { name: string }) => changes.filter(({ type }) => type === name)
  return {
    drawers: of(cash_mgt).map((change) => stored(change) ?? { ...change.record, _id: change.id, active_epoch: null }),
    entries: of(cash_mgt_entry).flatMap((change) => change.record ?? stored(change) ?? []),
  } as MovedCash
}

/**
 * A till that knew of all other cash has added it up by itself. It may lack old orders, which belong in a report, or be
 * late with the cash of an earlier shift; and one that still runs an earlier version doesn't name the shift.
 */
export const needsSettling = ({ drawers, entries }: MovedCash, unheard: readonly Change[]): boolean =>
  entries.some((entry) => isClosing(entry) || !shiftOf(entry)) ||
  drawers.some((drawer) =>
    entries.some((entry) => isSameCounter(drawer, entry) && shiftOf(entry) !== drawer.active_epoch),
  ) ||
  (drawers.length + entries.length > 0 &&
    unheard.some(({ type }) => [cash_mgt.name, cash_mgt_entry.name].includes(type)))

export function settleDrawers(edit: Editor, { drawers, entries }: MovedCash): void {
  for (const counter_name of new Set([...drawers, ...entries].map((record) => record.counter_name ?? ''))) {
    const isHere = (record: CashDrawer | CashEntry) => isSameCounter(record, { counter_name })
    const before = drawers.find(isHere) ?? edit.objects(cash_mgt).find(isHere)
    const drawer = before && edit.objectForPrimaryKey(cash_mgt, before._id)
    if (drawer) settleDrawer(edit, drawer, before.active_epoch, entries.filter(isHere))
  }
}

/** `ran`: the shift that was running before the tills' writes. */
function settleDrawer(edit: Editor, drawer: CashDrawer, ran: number | null, moved: readonly CashEntry[]): void {
  const named = Math.min(ran ?? nowInSeconds(), ...moved.map((entry) => shiftOf(entry) ?? entry.created_at! - aDay))
  const isBegun = (since: number) =>
    journalOf(edit, drawer, since).some((entry) => isOpening(entry) && entry.created_at! <= named)
  // A till may still name the shift that it opened apart, when that has been joined to an earlier one.
  const since = moved.some(shiftOf) && !isBegun(named) && isBegun(named - aMonth) ? named - aMonth : named
  const journal = journalOf(edit, drawer, since)
  // A drawer without a journal stays as the tills have it.
  if (!journal.some(isOpening)) return

  // What was taken before anybody opened a cashier stays without a shift.
  for (const entry of journal) entry.open_cashier_epoch ??= shiftAt(entry.created_at!, journal) ?? null
  const arrived = journal.filter(({ _id }) => moved.some((entry) => entry._id === _id))
  for (const entry of arrived) entry.open_cashier_epoch = shiftFor(entry, ran, journal)
  // Tills that open a drawer apart share the shift that came first, and its float.
  const begun = [ran, ...arrived.filter(isOpening).map(shiftOf)]
  const [running = null, ...joined] = begun.filter((shift) => shift !== null && !endOf(shift, journal))
  for (const entry of arrived) {
    if (joined.includes(shiftOf(entry))) entry.open_cashier_epoch = running
    // Whoever reads the journal by its times finds each entry in its shift too.
    entry.created_at = Math.max(entry.created_at!, shiftOf(entry) ?? 0)
  }
  dropRepeated(edit, journal, arrived)

  const entries = journalOf(edit, drawer, since)
  const inShift = entries.filter((entry) => running !== null && isOfShift(running, entry))
  drawer.active_epoch = running
  if (running === null || inShift.some(isOpening)) drawer.cash_in_drawer = roundUptoN(sum(inShift, intoDrawer))

  const touched = [...moved, ...arrived].map(shiftOf)
  for (const closing of entries.filter(isClosing)) {
    if (touched.includes(shiftOf(closing))) settleReport(edit, closing, entries)
  }
}

/** Its till took the shift for running that it names. Others may have ended that since, or joined it to their own. */
function shiftFor(entry: CashEntry, ran: number | null, journal: readonly CashEntry[]): number | null {
  const shift = shiftOf(entry)
  const starts = [ran, ...journal.filter(isOpening).map(({ created_at }) => created_at)]
  const isOver = !isClosing(entry) && entry.created_at! > (endOf(shift, journal) ?? Infinity)
  if (starts.includes(shift) && !isOver) return shift
  return starts.findLast((start) => start !== null && start <= entry.created_at!) ?? ran ?? shift
}

const shiftAt = (time: number, journal: readonly CashEntry[]) =>
  journal.findLast((entry) => isOpening(entry) && entry.created_at! <= time)?.created_at

/** A shift has one float, and a payment that tills give back apart leaves the drawer once. */
function dropRepeated(edit: Editor, journal: readonly CashEntry[], arrived: readonly CashEntry[]): void {
  const keyOf = (entry: CashEntry) => (isOpening(entry) ? shiftOf(entry) : entry.txn_id)
  const known = new Set(journal.filter((entry) => !arrived.includes(entry)).map(keyOf))
  for (const entry of arrived) if (keyOf(entry) && known.has(keyOf(entry))) edit.delete(cash_mgt_entry, entry._id)
}

/** The till that has closed a shift may not know of all that went through the drawer. */
function settleReport(edit: Editor, closing: CashEntry, journal: readonly CashEntry[]): void {
  const [report] = edit.objects(cash_report, { close_cashier_txn_id: closing.txn_id })
  if (!report) return
  const { close_cashier, close_cashier_date_time } = report
  Object.assign(report, reportOf(edit, closing, journal), { close_cashier, close_cashier_date_time })
}

/** The report of the shift that `closing` ended. */
export function reportOf(edit: Editor, closing: CashEntry, journal: readonly CashEntry[]) {
  const [restaurant] = edit.objects(rd)
  const { opening, entries } = entriesOfShift(closing, journal)
  const finished_at = { atLeast: String(opening.created_at), below: String(closing.created_at) }
  const orders = completedInShift(closing, edit.objects(order_detail, { finished_at }))
  const bills = edit.objects(order_billing, { order_id: orders.map(({ order_id }) => order_id) })
  const drawers = [{ counter_name: closing.counter_name }]
  const shift = { openEntries: [opening], closeEntries: [closing], orders, bills, drawers, entries }
  const country = restaurant?.country_code ?? 'MY'
  const terms = { country, language: 'en-US', deviceIdentifier: null, now: closing.created_at! }
  return reportToStore(cashierReport(restaurant, shift, null, terms), opening, closing, country)
}

/** What went through the drawer in this shift and all that began later, in the order of time. */
export const journalOf = (edit: Editor, drawer: CashDrawer, since: number) =>
  entriesSince(since)
    .flatMap((where) => edit.objects(cash_mgt_entry, where))
    .filter((entry) => isSameCounter(entry, drawer))
    .sort((one, other) => one.created_at! - other.created_at!)

const aDay = 86_400
const aMonth = 30 * aDay
const isOpening = ({ type }: CashEntry) => type === AppConstants.kOpenCashier
const isClosing = ({ type }: CashEntry) => type === AppConstants.kCloseCashier
const endOf = (shift: number | null, journal: readonly CashEntry[]) =>
  journal.find((entry) => isClosing(entry) && shiftOf(entry) === shift)?.created_at
const shiftOf = ({ open_cashier_epoch }: CashEntry) => open_cashier_epoch
