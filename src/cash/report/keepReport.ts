import type { CashReport } from '../../database/schema'
import { ActionTypes, follow, type AppStore } from '../../store'
import { findClosedShift, reportOf, type ShiftRecords } from './closedShift'

/** Keeps `cashierReport` in line with the journal until the returned function is called. */
export function keepReport(store: AppStore, onShift: (records: ShiftRecords) => void): () => void {
  let report: Partial<CashReport> | null = null
  return follow(
    store,
    ({ realmReducer }) => [realmReducer.cashMgtEntryList, realmReducer.cashMgtList],
    () => {
      const records = findClosedShift(store.getState())
      const made = records && reportOf(store.getState(), records)
      // The report stays with its closing when another till closes too, or opens the next shift.
      if (!made || (report && !isOfSameShift(made, report))) return
      report = made
      onShift(records)
      store.dispatch({ type: ActionTypes.SET_CASHIER_PRINT_REPORT, payload: made })
    },
  )
}

const isOfSameShift = (one: Partial<CashReport>, other: Partial<CashReport>) =>
  one.close_cashier_txn_id === other.close_cashier_txn_id && one.open_cashier_epoch === other.open_cashier_epoch
