import { isCashierClosed } from '../../common/cashShift'
import { getCashMgtObject } from '../../common/orderLookups'
import { isMultipleCashierEnabled } from '../../common/restaurantSettings'
import type { CashDrawer } from '../../database/schema'
import type { RootState } from '../rootReducer'

/** Each billing counter has a cashier and a drawer of its own. While an earlier cashier is still open, it decides. */
export function selectHasCounters(state: RootState): boolean {
  const drawer = selectDrawer(state)
  return drawer ? Boolean(drawer.counter_name) : isMultipleCashierEnabled(state.realmReducer.restaurantDetail)
}

/** The billing counter for which this device records money; empty where there are none, or it stands at none. */
export function selectCounterName(state: RootState): string {
  if (!selectHasCounters(state)) return ''
  return (selectDrawer(state) ?? state.dashboard.currentBillingCounter)?.counter_name ?? ''
}

/** Cash that this device took or gave back would belong to no drawer. */
export const selectLacksCounter = (state: RootState): boolean => selectHasCounters(state) && !selectCounterName(state)

export function selectDrawer({ realmReducer, dashboard }: RootState): CashDrawer | undefined {
  const { restaurantDetail, cashMgtList } = realmReducer
  return getCashMgtObject(restaurantDetail, cashMgtList, dashboard.currentBillingCounter?.counter_name)
}

export const selectIsCashierClosed = (state: RootState): boolean =>
  isCashierClosed(state.realmReducer.restaurantDetail, state.realmReducer.cashMgtList, selectDrawer(state))
