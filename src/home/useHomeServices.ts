import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { lockAfterSleep } from '../access/lockDevice'
import { updateIdleTimeLocalStorage } from '../access/storedLockSettings'
import { startReporting } from '../analytics/reporting'
import { realmLogout, removeAsyncAndRestart, useSyncProfile } from '../database'
import { watchNetwork } from '../platform/network'
import { reportFailure } from '../platform/reportFailure'
import {
  ActionTypes,
  openScreen,
  readCountryLng,
  useActions,
  useAppSelector,
  useAppStore,
  type StoredSession,
} from '../store'
import { lockEnabled } from '../store/sessionSettings'

/** What goes on behind the home screen, whichever screen covers it. */
export function useHomeServices(session: StoredSession): void {
  useFirstSync()
  useSession(session)
  useLock()
  useLogout()
}

/** Covers the home screen before it is drawn for the first time. */
function useFirstSync(): void {
  const store = useAppStore()
  const cover = useEffectEvent(() => {
    if (!store.getState().realmReducer.synced) openScreen('SyncProgressScreen')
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
function useLock(): void {
  const store = useAppStore()
  const { dispatch } = store
  const { user_id } = useSyncProfile()
  const settings = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.settings)
  const staff = useAppSelector(({ realmReducer }) => realmReducer.restaurantUserList)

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

  useEffect(() => lockAfterSleep(store), [store])
}

function useLogout(): void {
  const isAsked = useAppSelector(({ user }) => user.logoutWebWorkInitiate)
  useEffect(() => {
    if (isAsked) void realmLogout().then(removeAsyncAndRestart)
  }, [isAsked])
}
