import { SideMenuAssets, type SideMenuEntry } from '../../shared/sideMenuEntries'
import type { RootState } from '../../store'
import { selectGlobalSettings } from '../../store/selectors/restaurant'

/** The entries that whoever is on duty sees; the last is the way out, to the lock screen or out of the app. */
export function selectListedEntries(state: RootState): SideMenuEntry[] {
  const settings = selectGlobalSettings(state)
  const lock = settings?.lock_screen
  return SideMenuAssets.filter(({ uid, permissions }) => {
    if (uid === 'lockScreen') return lock === 1
    if (uid === 'logout') return lock !== 1
    if (uid === 'tableBookings') return Boolean(settings?.show_resv_tab_on_pos)
    return lock === 0 || permissions.every((permission) => state.realmReducer.rolePermissions.includes(permission))
  })
}
