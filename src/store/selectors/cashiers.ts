import { isCashierClosed } from '../../common/cashShift'
import { abandonedDrawers, getCashMgtObject } from '../../common/orderLookups'
import { isMultipleCashierEnabled } from '../../common/restaurantSettings'
import type { CashDrawer } from '../../database/schema'
import type { RootState } from '../rootReducer'

/** Each billing counter has a cashier and a drawer of its own. */
const selectHasCounters = ({ realmReducer }: RootState): boolean =>
  isMultipleCashierEnabled(realmReducer.restaurantDetail)

/** The billing counter for which this device records money; empty where there are none, or it stands at none. */
export const selectCounterName = (state: RootState): string =>
  (selectHasCounters(state) && state.dashboard.currentBillingCounter?.counter_name) || ''

/** Cash that this device took or gave back would belong to no drawer. */
export const selectLacksCounter = (state: RootState): boolean => selectHasCounters(state) && !selectCounterName(state)

/** The drawer into which this device puts cash. */
export function selectDrawer({ realmReducer, dashboard }: RootState): CashDrawer | undefined {
  const { restaurantDetail, cashMgtList } = realmReducer
  return getCashMgtObject(restaurantDetail, cashMgtList, dashboard.currentBillingCounter?.counter_name)
}

export const selectAbandonedDrawers = ({ realmReducer }: RootState): CashDrawer[] =>
  abandonedDrawers(realmReducer.restaurantDetail, realmReducer.cashMgtList)

export const selectIsCashierClosed = (state: RootState): boolean =>
  isCashierClosed(state.realmReducer.restaurantDetail, state.realmReducer.cashMgtList, selectDrawer(state))
