/*
 * Checks an offer of cash against the settlement and this device's counter and cashier, then opens
 * the balance popup.
 */
import { roundUptoN } from '../../common/money'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { ActionTypes, type AppStore } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { selectIsCashierClosed, selectLacksCounter } from '../../store/selectors/cashiers'
import { selectSettlement } from '../settlement'

/** Leads on to the change for the cash that a guest hands over, if this device may take it. */
export function offerCash({ getState, dispatch }: AppStore, amount: number): void {
  const state = getState()
  const { kind, due } = selectSettlement(state)
  // A guest has to cover the whole share; less is let through for other settlements.
  const guestAmtIsSmall = kind === 'guest' && amount < due
  if (guestAmtIsSmall) return showToast(string('guestBillWarning'))
  if (selectLacksCounter(state)) return void dispatch(setPopupVisible('billCounterAlertVisible', true))
  if (selectIsCashierClosed(state)) return showToast(string('openCashierFirst'))

  // Negative when change is owed: 50 for a due of 42 gives -8. Set before the popup opens, which
  // reads it once.
  dispatch({ type: ActionTypes.SET_CASH_REMAINING, payload: roundUptoN(due - amount) })
  dispatch(setPopupVisible('balanceAmountVisible', true))
}
