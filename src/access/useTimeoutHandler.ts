import { AppConstants } from '../common/appConstants'
import { navigation } from '../platform/navigation'
import { ActionTypes, registeredName, useAppStore } from '../store'

const { LOCK_SCREEN, SYNC_PROGRESS_SCREEN, TIMEOUT_SCREEN, APP_SETTINGS } = AppConstants
const unattended: string[] = [LOCK_SCREEN, SYNC_PROGRESS_SCREEN, TIMEOUT_SCREEN]

/** What every screen in `UserInactivity` does when it is left alone: it asks whether anybody is still there. */
export function useTimeoutHandler(componentId: string): () => void {
  const store = useAppStore()
  return () => {
    const { realmReducer, sideMenu } = store.getState()
    const { currentScreen } = sideMenu
    if (!realmReducer.restaurantDetail?.settings?.global?.lock_screen) return
    if (unattended.includes(currentScreen)) return
    if (currentScreen !== APP_SETTINGS) store.dispatch({ type: ActionTypes.SET_NAVIGATION, payload: TIMEOUT_SCREEN })
    navigation.push(componentId, { name: registeredName('TimeoutScreen'), props: { currentScreen } })
  }
}
