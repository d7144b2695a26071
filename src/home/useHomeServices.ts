import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { lockAfterSleep } from '../access/lockDevice'
import { updateIdleTimeLocalStorage } from '../access/storedLockSettings'
import { startReporting } from '../analytics/reporting'
import { AppConstants } from '../common/appConstants'
import { realmLogout, removeAsyncAndRestart, useSyncProfile } from '../database'
import { navigation } from '../platform/navigation'
import { watchNetwork } from '../platform/network'
import { reportFailure } from '../platform/reportFailure'
import {
  ActionTypes,
  readCountryLng,
  registeredName,
  useActions,
  useAppSelector,
  useAppStore,
  type StoredSession,
} from '../store'
import { lockEnabled } from '../store/sessionSettings'

/** What goes on behind the home screen, whichever screen covers it. */
export function useHomeServices(componentId: string, session: StoredSession): void {
  useFirstSync(componentId)
  useSession(session)
  useLock(componentId)
  useLogout()
}

/** Covers the home screen before it is drawn for the first time. */
function useFirstSync(componentId: string): void {
  const store = useAppStore()
  const cover = useEffectEvent(() => {
    if (store.getState().realmReducer.synced) return
    navigation.push(componentId, { name: registeredName('SyncProgressScreen'), id: 'SyncProgressScreen' })
    store.dispatch({ type: ActionTypes.SET_NAVIGATION, payload: AppConstants.SYNC_PROGRESS_SCREEN })
  })
  useLayoutEffect(() => cover(), [])
}

function useSession(session: StoredSession): void {
  const store = useAppStore()
  const { checkInternet, login } = useActions()
  const start = useEffectEvent(() => {
    startReporting()
    void readCountryLng().then((payload) => store.dispatch({ type: ActionTypes.SET_COUNTRY_AND_LANG, payload }))
    login(
      session.loggedInToken,
      session.loggedInRealmToken,
      session.loggedInHQ_ID,
      session.loggedInUser_ID,
      session.loggedInRole,
      session.loggedInPermissions,
      session.loggedInUser_Details,
      false,
    )
    return watchNetwork(({ isConnected, isInternetReachable }) => checkInternet(isConnected && isInternetReachable))
  })
  useEffect(() => start(), [])
}

/** Covers everything with the lock screen when it is asked for; without one, the device's own user is on duty. */
function useLock(componentId: string): void {
  const store = useAppStore()
  const { dispatch } = store
  const { user_id } = useSyncProfile()
  const settings = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.settings)
  const staff = useAppSelector(({ realmReducer }) => realmReducer.restaurantUserList)
  const isLocked = useAppSelector(({ sideMenu }) => sideMenu.currentScreen === AppConstants.LOCK_SCREEN)

  useEffect(() => {
    const follow = async () => {
      const isEnabled = await lockEnabled({ settings })
      dispatch({ type: ActionTypes.LOCK_SCREEN_ENABLED, payload: isEnabled })
      const own = staff.find((member) => member.user_id === user_id)
      if (!isEnabled && own) dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: own })
    }
    follow().catch((error: unknown) => reportFailure('HomeScreen: lock', error))
  }, [settings, staff, user_id, dispatch])

  useEffect(() => {
    updateIdleTimeLocalStorage({ settings }).catch((error: unknown) => reportFailure('HomeScreen: idle time', error))
  }, [settings])

  useEffect(() => {
    if (isLocked) navigation.push(componentId, { name: registeredName('LockScreen'), id: 'LockScreen' })
  }, [isLocked, componentId])
  useEffect(() => lockAfterSleep(store), [store])
}

function useLogout(): void {
  const isAsked = useAppSelector(({ user }) => user.logoutWebWorkInitiate)
  useEffect(() => {
    if (isAsked) void realmLogout().then(removeAsyncAndRestart)
  }, [isAsked])
}
