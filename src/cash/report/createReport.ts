import { nowInSeconds } from '../../common/clock'
import type { Editor } from '../../database'
import { cash_report, type CashEntry } from '../../database/schema'
import type { RootState } from '../../store'
import { selectCountedSum, selectDenominations } from '../counting/denominations'
import { findClosedShift, reportOf } from './closedShift'

/** Stores the report of a shift in the write that closes its drawer: no closed shift is ever without one. */
export function createReport(edit: Editor, state: RootState, closing: CashEntry): void {
  const report = reportOf(state, findClosedShift(state, closing))
  if (!report) return
  const isCounted = selectCountedSum(state) !== null
  edit.create(cash_report, {
    ...report,
    created_at: nowInSeconds(),
    cash_count_enabled: Number(isCounted),
    denominations: isCounted ? [...selectDenominations(state)] : [],
  })
}
