import { AppConstants } from '../../common/appConstants'
import type { RootState } from '../rootReducer'

const { DASHBOARD, HOME_SCREEN, PAYMENT_SCREEN, LOCK_SCREEN, LOGOUT_SCREEN, SYNC_PROGRESS_SCREEN } = AppConstants
const { TIMEOUT_SCREEN, APP_SETTINGS, AI_INSIGHTS_SCREEN } = AppConstants

const overTheDesk: readonly string[] = [
  DASHBOARD,
  HOME_SCREEN,
  LOGOUT_SCREEN,
  PAYMENT_SCREEN,
  LOCK_SCREEN,
  SYNC_PROGRESS_SCREEN,
  TIMEOUT_SCREEN,
  APP_SETTINGS,
]

/** What lies beside the side menu: the order desk, the insights, or a section of the back office. */
export function selectHomeContent({ sideMenu: { currentScreen } }: RootState): 'desk' | 'insights' | 'page' {
  if (currentScreen === AI_INSIGHTS_SCREEN) return 'insights'
  return overTheDesk.includes(currentScreen) ? 'desk' : 'page'
}
