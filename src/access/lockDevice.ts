import { AppConstants } from '../common/appConstants'
import { watchSleep } from '../platform/sleep'
import { ActionTypes, type AppDispatch, type AppStore } from '../store'
import { restaurantIdleTime } from './lockTimes'

/** Whatever is shown, the lock screen comes over it, without a typed PIN. */
export function lockDevice(dispatch: AppDispatch): void {
  dispatch({ type: ActionTypes.SET_NAVIGATION, payload: AppConstants.LOCK_SCREEN })
  dispatch({ type: ActionTypes.SET_HIDDEN, payload: true })
  dispatch({ type: ActionTypes.CLEAR_PIN })
}

/** A device that was put to sleep by its power button wakes up locked, not with the rights of whoever went home. */
export function lockAfterSleep({ getState, dispatch }: AppStore): () => void {
  return watchSleep((slept) => {
    const state = getState()
    const isLockEnabled = state.realmReducer.restaurantDetail?.settings?.global?.lock_screen
    const isTooLong = slept > restaurantIdleTime(state)
    const isSyncing = state.sideMenu.currentScreen === AppConstants.SYNC_PROGRESS_SCREEN
    if (isLockEnabled && isTooLong && !isSyncing) lockDevice(dispatch)
  })
}
