import { watchSleep } from '../platform/sleep'
import { ActionTypes, isOpen, openScreen, type AppDispatch, type AppStore } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { restaurantIdleTime } from './lockTimes'

/** Whatever is shown, the lock screen comes over it, without a typed PIN. */
export function lockDevice(dispatch: AppDispatch): void {
  openScreen('LockScreen')
  dispatch({ type: ActionTypes.SET_HIDDEN, payload: true })
  dispatch({ type: ActionTypes.CLEAR_PIN })
}

/** A device that was put to sleep by its power button wakes up locked, not with the rights of whoever went home. */
export function lockAfterSleep({ getState, dispatch }: AppStore): () => void {
  return watchSleep((slept) => {
    const state = getState()
    const isLockEnabled = selectGlobalSettings(state)?.lock_screen
    const isTooLong = slept > restaurantIdleTime(state)
    if (!isLockEnabled || !isTooLong || isOpen('SyncProgressScreen')) return
    // As if nobody had answered, or whoever returns would miss the section that was open.
    openScreen('TimeoutScreen', { currentScreen: state.sideMenu.currentScreen })
    lockDevice(dispatch)
  })
}
