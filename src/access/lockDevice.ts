import { AppConstants } from '../common/appConstants'
import { watchSleep } from '../platform/sleep'
import { ActionTypes, type AppDispatch, type AppStore } from '../store'
import { idleTime } from './lockTimes'

/** Whatever is shown, the lock screen comes over it, without a typed PIN. */
export function lockDevice(dispatch: AppDispatch): void {
  dispatch({ type: ActionTypes.SET_NAVIGATION, payload: AppConstants.LOCK_SCREEN })
  dispatch({ type: ActionTypes.SET_HIDDEN, payload: true })
  dispatch({ type: ActionTypes.CLEAR_PIN })
}

/** A device that was put to sleep by its power button wakes up locked, not with the rights of whoever went home. */
export function lockAfterSleep({ getState, dispatch }: AppStore): () => void {
  return watchSleep((slept) => {
    const { realmReducer, sideMenu } = getState()
    const settings = realmReducer.restaurantDetail?.settings?.global
    const isTooLong = slept > idleTime((settings?.lock_screen_idle ?? 0) * 1000)
    const isSyncing = sideMenu.currentScreen === AppConstants.SYNC_PROGRESS_SCREEN
    if (settings?.lock_screen && isTooLong && !isSyncing) lockDevice(dispatch)
  })
}
