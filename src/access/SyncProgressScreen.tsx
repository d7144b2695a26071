import { log } from '../common/log'
import { checkCompleteDataSavedInLocal } from '../common/restaurantSettings'
import { useBackPress } from '../platform/backPress'
import { useWhileShown } from '../platform/shownScreen'
import { every } from '../platform/timers'
import { backToHome, openScreen, useAppStore, type AppStore, type RootState } from '../store'
import { lockEnabled } from '../store/sessionSettings'
import { SyncProgress } from './SyncProgress'

const checkedEvery = 5000

/** Covers the home screen until the restaurant's data has come down, then leads to the lock screen or the dashboard. */
export function SyncProgressScreen() {
  const store = useAppStore()
  useWhileShown(() => every(checkedEvery, () => goOnWhenComplete(store)))
  // Back would uncover a dashboard that isn't ready, and whose staff nobody has asked for a PIN.
  useBackPress(() => true)

  return <SyncProgress />
}

async function goOnWhenComplete(store: AppStore): Promise<void> {
  const { realmReducer } = store.getState()
  try {
    const isLocked = await lockEnabled(realmReducer.restaurantDetail)
    if (!(await isComplete(realmReducer))) return
    if (isLocked) openScreen('LockScreen')
    else backToHome()
  } catch (error) {
    log('error from checkCompleteDataSavedInLocal', error)
  }
}

const isComplete = (data: RootState['realmReducer']) =>
  checkCompleteDataSavedInLocal({
    restaurantDeviceRetrievalStatus: data.isRestaurantDeviceSchemaRetrieved,
    subCategoryListRetrievalStatus: data.isSubCategoryListSchemaRetrieved,
    categoryListRetrievalStatus: data.isCategoryListSchemaRetrieved,
    orderDetailListRetrievalStatus: data.isOrderDetailListSchemaRetrieved,
    orderBillingListRetrievalStatus: data.isOrderBillingListSchemaRetrieved,
    staffAttendanceListRetrievalStatus: data.isStaffAttendanceListSchemaRetrieved,
    discountListRetrivalStatus: data.isDiscountListSchemaRetrieved,
  })
