import { ActionTypes, follow, type AppStore } from '../../store'
import { findClosedShift, reportOf, type ShiftRecords } from './closedShift'

/**
 * Keeps `cashierReport`, which names its closing from the start, in line with the journal until the returned function
 * is called. The store hears of that closing later, and perhaps of those of other tills too.
 */
export function keepReport(store: AppStore, onShift: (records: ShiftRecords) => void): () => void {
  const { close_cashier_txn_id } = store.getState().user.cashierReport
  return follow(
    store,
    ({ realmReducer }) => [realmReducer.cashMgtEntryList, realmReducer.cashMgtList],
    ([entries]) => {
      const closed = entries.find(({ txn_id }) => txn_id === close_cashier_txn_id)
      const records = closed && findClosedShift(store.getState(), closed)
      const report = records && reportOf(store.getState(), records)
      if (!report) return
      onShift(records)
      store.dispatch({ type: ActionTypes.SET_CASHIER_PRINT_REPORT, payload: report })
    },
  )
}
