import { rounded, sum } from '../../src/billing/amounts'
import { AppConstants } from '../../src/common/appConstants'
import { isDrawerOpen } from '../../src/common/orderStatus'
import type { CashEntry } from '../../src/database/schema'
import type { Books } from './books'

const { kOpenCashier, kCloseCashier, kCashIn, kCashOut } = AppConstants
const signs = new Map<string | null, number>([
  [kOpenCashier, 1],
  [kCashIn, 1],
  [kCashOut, -1],
])
/** Within one second. */
const rankOf = ({ type }: CashEntry) => (type === kOpenCashier ? 0 : type === kCloseCashier ? 2 : 1)
const total = (entries: readonly CashEntry[]) =>
  rounded(sum(entries, ({ type, amount }) => (signs.get(type) ?? 0) * amount!))

/** Each entry belongs to one shift; an open drawer holds what its shift comes to; each closing has one report, of it all. */
export function cashBelongsToShifts({
  cash_mgt: drawers,
  cash_mgt_entry: entries,
  cash_report: reports,
}: Books): string[] {
  const faults: string[] = []
  for (const counter of new Set(entries.map(({ counter_name }) => counter_name))) {
    const journal = entries
      .filter((entry) => entry.counter_name === counter)
      .sort((a, b) => a.created_at! - b.created_at! || rankOf(a) - rankOf(b))
    let shift: CashEntry[] | null = null
    for (const entry of journal) {
      if (entry.type === kOpenCashier) {
        if (shift) faults.push(`${nameOf(entry)} opens an open drawer`)
        shift = [entry]
      } else if (entry.type === kCloseCashier) {
        const of = reports.filter(({ close_cashier_txn_id }) => close_cashier_txn_id === entry.txn_id)
        if (!shift) faults.push(`${nameOf(entry)} closes a closed drawer`)
        else if (of.length !== 1) faults.push(`${nameOf(entry)} has ${of.length} reports`)
        else if (Number(of[0].expected_cash_in_drawer) !== total(shift)) {
          faults.push(
            `${nameOf(entry)}: its report expects ${of[0].expected_cash_in_drawer}, its shift comes to ${total(shift)}`,
          )
        }
        shift = null
      } else if (signs.has(entry.type)) {
        if (shift) shift.push(entry)
        else faults.push(`${nameOf(entry)} belongs to no shift`)
      }
    }
    const drawer = drawers.find(({ counter_name }) => (counter_name ?? '') === (counter ?? ''))
    if (isDrawerOpen(drawer) !== Boolean(shift))
      faults.push(`the drawer "${counter}" is open or closed against its journal`)
    else if (shift && drawer!.cash_in_drawer !== total(shift)) {
      faults.push(`the drawer "${counter}" holds ${drawer!.cash_in_drawer}, its shift comes to ${total(shift)}`)
    }
  }
  return faults
}

const nameOf = ({ type, amount, reason, created_at }: CashEntry) =>
  `${type} of ${amount} (${reason}) at ${new Date(created_at! * 1000).toISOString()}`
