import { sum } from '../../src/billing/amounts'
import { AppConstants } from '../../src/common/appConstants'
import { intoDrawer, isSameCounter } from '../../src/common/cashShift'
import { roundUptoN } from '../../src/common/money'
import { isDrawerOpen } from '../../src/common/orderStatus'
import type { CashEntry } from '../../src/database/schema'
import type { Books } from './books'

const { kOpenCashier, kCloseCashier, kDrawerKick } = AppConstants

/** Each entry belongs to one shift; an open drawer holds what its shift comes to; each closing has one report, of it all. */
export function cashBelongsToShifts({ cash_mgt: drawers, cash_mgt_entry, cash_report: reports }: Books): string[] {
  const journal = cash_mgt_entry.filter(({ type }) => type !== kDrawerKick)
  const shiftOf = (shift: number | null, counter: string | null) =>
    journal.filter((entry) => entry.open_cashier_epoch === shift && (entry.counter_name ?? '') === (counter ?? ''))
  const total = (shift: CashEntry[]) => roundUptoN(sum(shift, intoDrawer))

  const openings = journal.filter(({ type }) => type === kOpenCashier)
  // Before somebody opens a cashier for the first time, a restaurant takes cash without one.
  const isEarlier = (entry: CashEntry) =>
    openings.every((opening) => !isSameCounter(opening, entry) || entry.created_at! < opening.created_at!)
  const strays = journal.filter((entry) => {
    const shift = shiftOf(entry.open_cashier_epoch, entry.counter_name)
    const hasNone = entry.open_cashier_epoch === null && isEarlier(entry)
    return !hasNone && openings.filter((opening) => shift.includes(opening)).length !== 1
  })
  const closings = journal.filter(({ type }) => type === kCloseCashier)
  return [
    ...strays.map((entry) => `${nameOf(entry)} belongs to no shift, or to two`),
    ...drawers.flatMap(({ active_epoch, cash_in_drawer, counter_name }) => {
      const due = isDrawerOpen({ active_epoch }) ? total(shiftOf(active_epoch, counter_name)) : 0
      return cash_in_drawer === due
        ? []
        : `the drawer "${counter_name}" holds ${cash_in_drawer}, its shift comes to ${due}`
    }),
    ...closings.flatMap((closing) => {
      const own = reports.filter(({ close_cashier_txn_id }) => close_cashier_txn_id === closing.txn_id)
      if (own.length !== 1) return `${nameOf(closing)} has ${own.length} reports`
      const due = total(shiftOf(closing.open_cashier_epoch, closing.counter_name))
      const { expected_cash_in_drawer: told } = own[0]
      return Number(told) === due ? [] : `${nameOf(closing)}: its report expects ${told}, its shift comes to ${due}`
    }),
  ]
}

const nameOf = ({ type, amount, reason, created_at }: CashEntry) =>
  `${type} of ${amount} (${reason}) at ${new Date(created_at! * 1000).toISOString()}`
