import { isOpen, openScreen, useAppStore } from '../store'

/** What every screen in `UserInactivity` does when it is left alone: it asks whether anybody is still there. */
export function useTimeoutHandler(): () => void {
  const store = useAppStore()
  return () => {
    const { realmReducer, sideMenu } = store.getState()
    if (!realmReducer.restaurantDetail?.settings?.global?.lock_screen || isOpen('SyncProgressScreen')) return
    openScreen('TimeoutScreen', { currentScreen: sideMenu.currentScreen })
  }
}
