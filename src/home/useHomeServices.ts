/*
 * Starts the home screen's background work and ties it to the time that screen is mounted. A
 * layout effect first sends an unsynced device to the sync screen; then useSession restores the
 * login and watches the network, and the other effects start their followers on the store or the
 * database.
 */
import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { lockAfterSleep } from '../access/lockDevice'
import { startReporting } from '../analytics/reporting'
import { useRealm, useSyncProfile } from '../database'
import { tellOfUnheardChanges } from '../orders/void/unheardChanges'
import { doubtAfterPutBack } from '../payments/terminal/doubtAfterPutBack'
import { followDue } from '../payments/terminal/followDue'
import { appStore } from '../platform/appStore'
import { watchNetwork } from '../platform/network'
import { reportFailure } from '../platform/reportFailure'
import { usePrinterWatch } from '../print'
import { keepCallingOff } from '../shared/terminalCallOffs'
import { ActionTypes, openScreen, useActions, useAppStore, type CountryLng, type StoredSession } from '../store'
import { watchCampaigns } from './campaigns/watchCampaigns'
import { keepInLine } from './upkeep'

/** What goes on behind the home screen, whichever screen covers it. */
export function useHomeServices(session: StoredSession, countryLng: CountryLng): void {
  const store = useAppStore()
  const realm = useRealm()
  const { user_id } = useSyncProfile()
  // `synced` is read once and not selected, so a later change of it opens nothing from here.
  useLayoutEffect(() => {
    // Before the first drawing: nobody sees the desk who hasn't been asked for a PIN.
    if (!store.getState().realmReducer.synced) openScreen('SyncProgressScreen')
  }, [store])
  useSession(session, countryLng)
  // What each starter returns becomes the effect's cleanup, so it must be a stop function or
  // nothing. Another user_id restarts keepInLine alone.
  useEffect(() => keepInLine(store, user_id), [store, user_id])
  useEffect(() => lockAfterSleep(store), [store])
  useEffect(() => watchCampaigns(store), [store])
  useEffect(() => followDue(store), [store])
  useEffect(() => doubtAfterPutBack(store), [store])
  useEffect(() => keepCallingOff(store), [store])
  useEffect(() => tellOfUnheardChanges(realm), [realm])
  usePrinterWatch()
}

function useSession(session: StoredSession, countryLng: CountryLng): void {
  const store = useAppStore()
  const { checkInternet, login } = useActions()
  // An effect event sees the current props without depending on them, so a new `session` object
  // doesn't log in a second time.
  const start = useEffectEvent(() => {
    startReporting()
    appStore.installRelease().catch((error: unknown) => reportFailure('HomeScreen: release', error))
    store.dispatch({ type: ActionTypes.SET_COUNTRY_AND_LANG, payload: countryLng })
    // Without both tokens the login is skipped, but the network is still watched.
    if (session.loggedInToken && session.loggedInRealmToken) {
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
    }
    // Handed back through `start` as the effect's cleanup. A device that is connected but can't
    // reach the internet counts as offline.
    return watchNetwork(({ isConnected, isInternetReachable }) => checkInternet(isConnected && isInternetReachable))
  })
  useEffect(() => start(), [])
}
