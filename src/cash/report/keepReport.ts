import { ActionTypes, follow, type AppStore } from '../../store'
import { findClosedShift, type ShiftRecords } from './closedShift'

/**
 * Keeps `cashierReport`, which names its closing from the start, equal to the stored report until the returned function
 * is called: the server adds to that what this till didn't know of.
 */
export function keepReport(store: AppStore, onShift: (records: ShiftRecords) => void): () => void {
  const { close_cashier_txn_id } = store.getState().user.cashierReport
  return follow(
    store,
    ({ realmReducer }) => [realmReducer.cashReportList, realmReducer.cashMgtEntryList],
    ([reports, entries]) => {
      const report = reports.find((each) => each.close_cashier_txn_id === close_cashier_txn_id)
      const closing = entries.find(({ txn_id }) => txn_id === close_cashier_txn_id)
      if (!report || !closing) return
      onShift(findClosedShift(store.getState(), closing))
      store.dispatch({ type: ActionTypes.SET_CASHIER_PRINT_REPORT, payload: report })
    },
  )
}
