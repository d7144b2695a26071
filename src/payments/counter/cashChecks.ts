import { roundUptoN } from '../../common/money'
import { isDrawerOpen } from '../../common/orderStatus'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { ActionTypes, type AppStore, type RootState } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { selectDrawer, selectLacksCounter } from '../../store/selectors/cashiers'
import { selectSettlement } from '../settlement'

/** Leads on to the change for the cash that a guest hands over, if this device may take it. */
export function offerCash({ getState, dispatch }: AppStore, amount: number): void {
  const state = getState()
  const { kind, due } = selectSettlement(state)
  const guestAmtIsSmall = kind === 'guest' && amount < due
  if (guestAmtIsSmall) return showToast(string('guestBillWarning'))
  if (isCashierClosed(state)) return showToast(string('openCashierFirst'))

  dispatch({ type: ActionTypes.SET_CASH_REMAINING, payload: roundUptoN(due - amount) })
  dispatch(setPopupVisible(selectLacksCounter(state) ? 'billCounterAlertVisible' : 'balanceAmountVisible', true))
}

/** A restaurant that keeps no drawer record takes cash at any time. */
export function isCashierClosed(state: RootState): boolean {
  const drawer = selectDrawer(state)
  return drawer !== undefined && !isDrawerOpen(drawer)
}
