/**
 * Tills share a drawer and don't always hear of each other. So what counts is their journal and the orders: drawers and
 * the reports of closed shifts follow from these.
 */
import { sum } from '../../src/billing/amounts'
import { AppConstants } from '../../src/common/appConstants'
import { intoDrawer, isCount, isSameCounter, shiftsOf, shiftTimeOf, type Shift } from '../../src/common/cashShift'
import { nowInSeconds } from '../../src/common/clock'
import { roundUptoN } from '../../src/common/money'
import type { Editor } from '../../src/database/engine/editor'
import { changesOf } from '../../src/database/engine/replica'
import type { Change } from '../../src/database/engine/sync/protocol'
import { journalSince } from '../../src/database/lasting'
import {
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  order_billing,
  order_detail,
  rd,
  type CashDrawer,
  type CashEntry,
  type CashReport,
  type Order,
} from '../../src/database/schema'
import { cashierReport, reportToStore } from '../../src/slips/cash/cashierReport'
import { completedIn } from '../../src/slips/cash/closedShift'
import { types } from './records'

/** What was changed: drawers and orders as they were before, and entries, of which one that went has a minus. */
interface Moved {
  drawers: Partial<CashDrawer>[]
  entries: CashEntry[]
  orders: Partial<Order>[]
  /** Those that are new here: one that comes back after a restore may have been worked out without its orders. */
  reports: CashReport[]
}

/** `stored`: the record that a change is about, as it was before. */
export function movedBy(changes: readonly Change[], stored: (change: Change) => object | null | undefined): Moved {
  const changed = ({ name }: { name: string }, ...fields: string[]) =>
    changes.filter(({ type, patch }) => type === name && (!patch || fields.some((field) => field in patch)))
  const orders = [...changed(order_detail, 'order_status', 'completed_at'), ...changed(order_billing, 'payments')]
  const entryOf = (change: Change) => {
    const gone = stored(change) as CashEntry | null
    return (change.record ?? (gone && { ...gone, amount: -(gone.amount ?? 0) }) ?? []) as CashEntry
  }
  return {
    drawers: changed(cash_mgt, 'cash_in_drawer').map((change) => ({ _id: change.id, ...stored(change) })),
    entries: changed(cash_mgt_entry).flatMap(entryOf),
    orders: orders.map((change) => ({ ...change.record, ...stored(change) })),
    reports: changed(cash_report).flatMap(({ record }) => (record ?? []) as CashReport),
  }
}

/** `isInformed`: whoever has moved all this knew of all other cash. */
export function settleDrawers(edit: Editor, { drawers, entries, orders, reports }: Moved, isInformed: boolean): void {
  if (!drawers.length && !entries.length && !orders.length && !reports.length) return
  const order_id = orders.flatMap((order) => order.order_id ?? [])
  const sold = [...orders, ...edit.objects(order_detail, { order_id })].flatMap((order) => order.completed_at || [])
  for (const drawer of edit.objects(cash_mgt)) {
    const before = drawers.find(({ _id }) => _id === drawer._id) ?? drawer
    const own = entries.filter((entry) => isSameCounter(entry, drawer))
    const running = before.active_epoch ?? null
    // What is sold in the running shift is in no report yet.
    const times = sold.filter((time) => !running || time < running)
    const told = reports.filter((report) => isSameCounter(report, drawer))
    times.push(...told.flatMap(({ open_cashier_epoch }) => open_cashier_epoch ?? []))
    if (!isAddedUp(drawer, before, own, isInformed)) times.push(nowInSeconds(), ...own.map(shiftTimeOf))
    if (times.length) settleDrawer(edit, drawer, shiftAt(edit, drawer, running, Math.min(...times)))
  }
}

/** Mostly a till has added its cash to the running shift by itself, and the journal needn't be read. */
function isAddedUp(drawer: CashDrawer, before: Partial<CashDrawer>, moved: CashEntry[], isInformed: boolean): boolean {
  const running = before.active_epoch ?? null
  const due = (before.cash_in_drawer ?? 0) + sum(moved, intoDrawer)
  return (
    (isInformed || !moved.length) &&
    moved.every((entry) => !isCount(entry) && entry.open_cashier_epoch === running) &&
    roundUptoN(drawer.cash_in_drawer) === roundUptoN(due)
  )
}

/** A write of the server itself, with what follows from it for drawers and reports. */
export const withDrawers =
  <Result>(run: (edit: Editor) => Result) =>
  (edit: Editor): Result => {
    const result = run(edit)
    const commit = edit.commit()
    const before = ({ type, id }: Change) => commit.get(types.get(type)!)!.get(id)!.before
    // What it writes into a drawer holds.
    settleDrawers(edit, { ...movedBy(changesOf(commit), before), drawers: [] }, true)
    return result
  }

/** The last shift that had begun by then: what lies before it is as it was. */
function shiftAt(edit: Editor, drawer: CashDrawer, running: number | null, time: number): number {
  if (running && running <= time) return running
  const reports = edit.objects(cash_report).filter((report) => isSameCounter(report, drawer))
  // Of a shift whose journal was lost, a till may have brought back the report alone.
  const txn_id = reports.map(({ close_cashier_txn_id }) => close_cashier_txn_id)
  const closings = new Set(edit.objects(cash_mgt_entry, { txn_id }).map((closing) => closing.txn_id))
  const starts = reports
    .filter((report) => closings.has(report.close_cashier_txn_id) && report.open_cashier_epoch! < time)
    .map(({ open_cashier_epoch }) => open_cashier_epoch!)
  return starts.length ? Math.max(...starts) : time
}

/** Works out a drawer, and the reports of all shifts from `since` on. */
function settleDrawer(edit: Editor, drawer: CashDrawer, since: number): void {
  const journal = journalSince(since, (where) => edit.objects(cash_mgt_entry, where))
  // What went back to guests may have left the drawer in an earlier shift.
  const returned = journal.flatMap(({ type, txn_id }) => (type === AppConstants.kCashOut && txn_id) || [])
  const shifts = shiftsOf([...new Set([...journal, ...edit.objects(cash_mgt_entry, { txn_id: returned })])], drawer)
  const last = shifts.at(-1)
  // A drawer without a journal stays as the tills have it.
  if (!last) return
  const isOpen = !last.closings.length
  drawer.active_epoch = isOpen ? last.start : null
  drawer.cash_in_drawer = isOpen ? roundUptoN(sum(last.entries, intoDrawer)) : 0
  for (const shift of shifts) for (const closing of shift.closings) settleReport(edit, shift, closing)
}

/** The till that has closed a shift may not know of all that went through the drawer, or was sold. */
function settleReport(edit: Editor, shift: Shift<CashEntry>, closing: CashEntry): void {
  const [report] = edit.objects(cash_report, { close_cashier_txn_id: closing.txn_id })
  const [restaurant] = edit.objects(rd)
  if (!report || !restaurant) return
  const finished_at = { atLeast: String(shift.start), below: String(Math.min(shift.end, 9_999_999_999)) }
  const orders = completedIn(shift, edit.objects(order_detail, { finished_at }))
  const bills = edit.objects(order_billing, { order_id: orders.map(({ order_id }) => order_id) })
  const drawers = [{ counter_name: closing.counter_name }]
  const records = { ...shift, openEntries: [shift.opening], closeEntries: [closing], orders, bills, drawers }
  const country = restaurant.country_code ?? 'MY'
  const terms = { country, language: 'en-US', deviceIdentifier: null, now: closing.created_at! }
  const figures = reportToStore(cashierReport(restaurant, records, null, terms), shift.opening, closing, country)
  // Only the till knows when it was approved, and by whom.
  const close_cashier = report.close_cashier ?? figures.close_cashier
  const close_cashier_date_time = report.close_cashier_date_time ?? figures.close_cashier_date_time
  Object.assign(report, figures, { close_cashier, close_cashier_date_time })
}
