/** The road from a closed cashier to an open one and back, popup by popup. */
import { AppConstants } from '../../common/appConstants'
import { newCashEntry } from '../../database'
import { cash_mgt, type CashEntry } from '../../database/schema'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { startPrinting } from '../../print'
import { openPopup } from '../../shared/openPopup'
import { ActionTypes, type AppStore, type CloseAttempt } from '../../store'
import type { PopupFlag } from '../../store/popup'
import { selectDrawer } from '../../store/selectors/cashiers'
import { clearCounts } from '../counting/denominations'
import { closeDrawer, kickDrawer, openDrawer, untallied } from '../drawer'
import { enter, hide, tryWrite, type Till } from '../till'
import { isClosingBlocked } from './activeOrders'

export function startOpening({ store }: Till): void {
  startCount(store)
  goOn(store, 'openCashierMainVisible', 'openCashierVisible', 'cashDrawerVisible')
}

export function openCashier(till: Till, entry: CashEntry): void {
  if (enter(till, openDrawer, entry, 'openCashierSuccess')) exitAndReset(till.store)
}

/** The drawer springs open to be counted, which the journal notes whatever becomes of the closing. */
export function startClosing(till: Till): void {
  const { store } = till
  const entry = newCashEntry(store.getState(), { type: AppConstants.kDrawerKick, amount: 0, reason: 'Close Cashier' })
  if (!tryWrite(till, kickDrawer, entry)) return
  void startPrinting(store, { kind: 'openDrawerOnly' })
  startCount(store)
  goOn(store, 'closeCashierMainVisible', 'closeCashierVisible', 'cashDrawerVisible')
}

/** Closes if the count tallies; otherwise the attempt is held for another count or a manager. */
export function offerClosing(till: Till, entry: CashEntry): void {
  const { store, realm } = till
  if (isClosingBlocked(store.getState())) return showToast(string('completeOrCancelOrders'))
  const shown = selectDrawer(store.getState())
  const drawer = shown && realm.objectForPrimaryKey(cash_mgt, shown._id)
  // No count mends a drawer that another till has closed: the write refuses it.
  const attempt = drawer?.active_epoch ? untallied(entry, drawer.cash_in_drawer) : null
  if (!attempt) return closeCashier(till, entry)
  hold(store, attempt)
  goOn(store, 'closeCashierTallyVisible', 'closeCashierMainVisible')
}

export function closeCashier(till: Till, entry: CashEntry): void {
  const { store } = till
  if (!enter(till, closeDrawer, entry, 'closeCashierSuccess')) return
  clearCounts(store)
  store.dispatch({ type: ActionTypes.SET_CASHIER_PRINT_REPORT, payload: { close_cashier_txn_id: entry.txn_id } })
  goOn(store, 'closeCashierPrintVisible', 'closeCashierMainVisible', 'closeCashierManagerVisible')
  hold(store, null)
}

export const reTally = (store: AppStore) => goOn(store, 'closeCashierMainVisible', 'closeCashierTallyVisible')

export const callManager = (store: AppStore) => goOn(store, 'closeCashierManagerVisible', 'closeCashierTallyVisible')

/** The cashier stays open; its counts wait for the next try. */
export function dropAttempt(store: AppStore): void {
  hide(store, 'closeCashierTallyVisible', 'closeCashierManagerVisible')
  hold(store, null)
}

/** Leaves the form with nothing kept. */
export function exitAndReset(store: AppStore): void {
  hide(store, 'openCashierMainVisible', 'closeCashierMainVisible')
  clearCounts(store)
  hold(store, null)
}

/** A count that was interrupted goes on, unless it was of another shift. */
function startCount({ getState, dispatch }: AppStore): void {
  const payload = selectDrawer(getState())?.active_epoch ?? null
  if (payload !== getState().realmReducer.countedShift) dispatch({ type: ActionTypes.START_CASH_COUNT, payload })
}

function hold({ dispatch }: AppStore, payload: CloseAttempt | null): void {
  dispatch({ type: ActionTypes.SET_CLOSE_CASHIER_REPORT_OBJECT, payload })
}

function goOn(store: AppStore, next: PopupFlag, ...passed: PopupFlag[]): void {
  openPopup(store, next, { isGranted: true })
  hide(store, ...passed)
}
