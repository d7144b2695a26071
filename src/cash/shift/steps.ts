/** The road from a closed cashier to an open one and back, popup by popup. */
import { AppConstants } from '../../common/appConstants'
import { isCountOf, isSameCounter } from '../../common/cashShift'
import { roundUptoN } from '../../common/money'
import { newCashEntry } from '../../database'
import { cash_mgt, type CashDrawer, type CashEntry } from '../../database/schema'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { startPrinting } from '../../print'
import { openPopup } from '../../shared/openPopup'
import { ActionTypes, type AppStore, type CloseAttempt } from '../../store'
import type { PopupFlag } from '../../store/popup'
import { clearCounts } from '../counting/denominations'
import { closeDrawer, compareCount, kickDrawer, openDrawer, tallies } from '../drawer'
import { enter, hide, tryWrite, type Till } from '../till'
import { isClosingBlocked } from './activeOrders'

export function startOpening({ store }: Till): void {
  startCount(store, null)
  goOn(store, 'openCashierMainVisible', 'openCashierVisible', 'cashDrawerVisible')
}

export function openCashier(till: Till, entry: CashEntry): void {
  if (enter(till, openDrawer, entry, 'openCashierSuccess') !== 'failed') exitAndReset(till.store)
}

/** The drawer springs open to be counted, which the journal notes whatever becomes of the closing. */
export function startClosing(till: Till): void {
  const { store } = till
  const state = store.getState()
  const kick = { type: AppConstants.kDrawerKick, amount: 0, reason: 'Close Cashier' }
  const entry = newCashEntry(state, kick, state.realmReducer.countedDrawer!)
  if (tryWrite(till, kickDrawer, entry) !== 'written') return
  void startPrinting(store, { kind: 'openDrawerOnly' })
  goOn(store, 'closeCashierMainVisible', 'closeCashierVisible', 'cashDrawerVisible')
}

/** Closes if the count tallies; otherwise the attempt is held for another count or a manager. */
export function offerClosing(till: Till, entry: CashEntry): void {
  const { store } = till
  if (isClosingBlocked(store.getState())) return showToast(string('completeOrCancelOrders'))
  const attempt = countAgainst(till, entry)
  if (!attempt || tallies(attempt)) return closeCashier(till, entry)
  hold(store, attempt)
  goOn(store, 'closeCashierTallyVisible', 'closeCashierMainVisible')
}

/** A manager's PIN closes only what was counted: if cash has moved since, staff decide anew. */
export function approveClosing(till: Till, held: CloseAttempt): void {
  const entry = held.cash_mgt_realm_obj
  const attempt = countAgainst(till, entry)
  const hasMoved = attempt && roundUptoN(attempt.cash_in_drawer_amount) !== roundUptoN(held.cash_in_drawer_amount)
  if (!hasMoved) return closeCashier(till, entry)
  hold(till.store, { ...attempt, hasMoved })
  goOn(till.store, 'closeCashierTallyVisible', 'closeCashierManagerVisible')
}

/** Null if another till has ended the shift that was counted: no count mends that, and the write refuses it. */
function countAgainst({ realm }: Till, entry: CashEntry): CloseAttempt | null {
  const drawer = realm.objects(cash_mgt).records.find((each) => isSameCounter(each, entry))
  return isCountOf(drawer, entry) ? compareCount(entry, drawer!.cash_in_drawer) : null
}

function closeCashier(till: Till, entry: CashEntry): void {
  const { store } = till
  const outcome = enter(till, closeDrawer, entry, 'closeCashierSuccess')
  if (outcome === 'failed') return
  if (outcome === 'written') {
    const { txn_id: close_cashier_txn_id, counter_name } = entry
    store.dispatch({ type: ActionTypes.SET_CASHIER_PRINT_REPORT, payload: { close_cashier_txn_id, counter_name } })
    goOn(store, 'closeCashierPrintVisible')
  }
  hide(store, 'closeCashierManagerVisible')
  exitAndReset(store)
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

/**
 * Whatever follows is about this drawer, which may be one that the restaurant has given up. A count that was interrupted
 * goes on, unless it was of another shift.
 */
export function startCount({ getState, dispatch }: AppStore, drawer: CashDrawer | null): void {
  const { countedDrawer: counted } = getState().realmReducer
  const isSameShift = drawer?._id === counted?._id && drawer?.active_epoch === counted?.active_epoch
  if (!isSameShift) dispatch({ type: ActionTypes.START_CASH_COUNT, payload: drawer })
}

function hold({ dispatch }: AppStore, payload: CloseAttempt | null): void {
  dispatch({ type: ActionTypes.SET_CLOSE_CASHIER_REPORT_OBJECT, payload })
}

function goOn(store: AppStore, next: PopupFlag, ...passed: PopupFlag[]): void {
  openPopup(store, next, { isGranted: true })
  hide(store, ...passed)
}
