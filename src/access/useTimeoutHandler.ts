import { isOpen, openScreen, useAppStore } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'

/** What every screen in `UserInactivity` does when it is left alone: it asks whether anybody is still there. */
export function useTimeoutHandler(): () => void {
  const store = useAppStore()
  return () => {
    const state = store.getState()
    if (!selectGlobalSettings(state)?.lock_screen || isOpen('SyncProgressScreen')) return
    openScreen('TimeoutScreen', { currentScreen: state.sideMenu.currentScreen })
  }
}
