import { nowInSeconds } from '../../common/clock'
import { cash_report, type CashReport } from '../../database/schema'
import { reportFailure } from '../../platform/reportFailure'
import { ActionTypes, follow } from '../../store'
import { clearCounts, selectCountedSum, selectDenominations } from '../counting/denominations'
import type { Till } from '../till'
import { findClosedShift, reportOf, type ShiftRecords } from './closedShift'

/**
 * Keeps `cashierReport` in line with the journal, and sees to it that the shift has its one stored report: what can't
 * be stored now is tried again at the next change, and at the end.
 */
export function keepReport(till: Till, onShift: (records: ShiftRecords) => void): () => void {
  const { store, realm } = till
  let report: Partial<CashReport> | null = null

  const generate = () => {
    const records = findClosedShift(store.getState())
    const made = records && reportOf(store.getState(), records)
    // The report stays with its closing when another till closes too, or opens the next shift.
    if (made && (!report || isOfSameShift(made, report))) {
      report = made
      onShift(records)
      store.dispatch({ type: ActionTypes.SET_CASHIER_PRINT_REPORT, payload: made })
    }
    if (report) createReportEntry(till, report)
  }

  const stop = follow(store, ({ realmReducer }) => [realmReducer.cashMgtEntryList, realmReducer.cashMgtList], generate)
  return () => {
    stop()
    // Whoever leaves at once may be quicker than the closing entry on its way into the store.
    if (report) createReportEntry(till, report)
    else void realm.announced().then(generate)
  }
}

const isOfSameShift = (one: Partial<CashReport>, other: Partial<CashReport>) =>
  one.close_cashier_txn_id === other.close_cashier_txn_id && one.open_cashier_epoch === other.open_cashier_epoch

function createReportEntry({ store, realm }: Till, report: Partial<CashReport>): void {
  const isCounted = selectCountedSum(store.getState()) !== null
  try {
    const isNew = realm.write((edit) => {
      if (edit.objects(cash_report, { close_cashier_txn_id: report.close_cashier_txn_id }).length) return false
      edit.create(cash_report, {
        ...report,
        created_at: nowInSeconds(),
        cash_count_enabled: Number(isCounted),
        denominations: isCounted ? [...selectDenominations(store.getState())] : [],
      })
      return true
    })
    if (isNew) clearCounts(store)
  } catch (error) {
    reportFailure('Error in createReportEntry', error)
  }
}
