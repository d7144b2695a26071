import { nowInSeconds } from '../common/clock'
import { Config } from '../common/config'
import { keepFilesForGood, openRecordFile } from '../platform/recordFiles'
import { reportFailure } from '../platform/reportFailure'
import { openSyncSocket } from '../platform/syncSocket'
import { storedSession, type AppStore } from '../store'
import { openRealm, type RealmConfiguration } from './engine/openRealm'
import type { Realm } from './engine/realm'
import { restaurantFile } from './forgetRestaurants'
import { recoveryOf } from './recovery'
import { restaurantSubscriptions } from './restaurantSubscriptions'
import { SyncedSchemas } from './schema'
import { settleBills } from './settleBills'
import { currentSyncUser, realmLogin, type SyncUser } from './syncUser'
import { tellOfLosses } from './troubles'

export interface OpenRestaurant {
  realm: Realm
  profile: SyncUser['profile']
}

/**
 * Kept per store and not in a React context, because screens opened later are drawn beside the provider, not below it.
 */
export const openFor = new WeakMap<AppStore, OpenRestaurant>()

/** Whether the server has yet to hear from this device, or this device from the server. */
export const isBehind = (store: AppStore): boolean => openFor.get(store)?.realm.isSent === false

/** Opens the logged-in restaurant's database; a new device first fetches all of it. Null without a sync user. */
export async function openRestaurantRealm(store: AppStore): Promise<OpenRestaurant | null> {
  const user = (await currentSyncUser()) ?? (await logInAgain())
  if (!user) return null
  const { profile } = user
  const { restaurant_id, user_id, hq_id } = profile
  const realmConfig: RealmConfiguration = {
    path: restaurantFile(restaurant_id, user_id),
    schema: SyncedSchemas,
    token: user.token,
    settle: settleBills,
    openFile: openRecordFile,
    openSocket: (listener) => openSyncSocket(Config.syncUrl, listener),
    events: (opened) => {
      const recovery = recoveryOf(opened)
      return {
        ...recovery,
        onProgress: (payload) => store.dispatch({ type: 'SET_SYNC_PROGRESS', payload }),
        onAfterReset(setBack) {
          recovery.onAfterReset(setBack)
          store.dispatch({ type: 'SET_SERVER_PUT_BACK_AT', payload: nowInSeconds() })
        },
      }
    },
  }
  const realm = await openRealm(realmConfig)
  void tellOfLosses()
  keepFilesForGood().then(
    (isKept) => {
      if (!isKept) reportFailure('Browser storage', new Error('The browser may clear the data of this device'))
    },
    () => {},
  )
  await realm.subscribe(restaurantSubscriptions(restaurant_id, hq_id))
  const opened = { realm, profile }
  openFor.set(store, opened)
  return opened
}

/** For a session that was stored without its device-sync user. */
async function logInAgain(): Promise<SyncUser | null> {
  const session = JSON.parse((await storedSession.read()) ?? '{}')
  const outcome = await realmLogin(session.loggedInRealmToken ?? '')
  return outcome === 'loggedIn' ? currentSyncUser() : null
}
