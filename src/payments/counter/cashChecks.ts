import { roundUptoN } from '../../common/money'
import { getCashMgtObject } from '../../common/orderLookups'
import { isDrawerOpen } from '../../common/orderStatus'
import { isMultipleCashierEnabled } from '../../common/restaurantSettings'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { ActionTypes, type AppStore, type RootState } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { selectSettlement } from '../settlement'

/** Leads on to the change for the cash that a guest hands over, if this device may take it. */
export function offerCash({ getState, dispatch }: AppStore, amount: number): void {
  const state = getState()
  const { kind, due } = selectSettlement(state)
  const guestAmtIsSmall = kind === 'guest' && amount < due
  if (guestAmtIsSmall) return showToast(string('guestBillWarning'))
  if (isCashierClosed(state)) return showToast(string('openCashierFirst'))

  const hasCounters = isMultipleCashierEnabled(state.realmReducer.restaurantDetail)
  const lacksCounter = hasCounters && !state.dashboard.currentBillingCounter?.counter_name
  dispatch({ type: ActionTypes.SET_CASH_REMAINING, payload: roundUptoN(due - amount) })
  dispatch(setPopupVisible(lacksCounter ? 'billCounterAlertVisible' : 'balanceAmountVisible', true))
}

/** A restaurant that keeps no drawer record takes cash at any time. */
export function isCashierClosed({ realmReducer, dashboard }: RootState): boolean {
  const { restaurantDetail, cashMgtList } = realmReducer
  const drawer = getCashMgtObject(restaurantDetail, cashMgtList, dashboard.currentBillingCounter?.counter_name)
  return drawer !== undefined && !isDrawerOpen(drawer)
}
