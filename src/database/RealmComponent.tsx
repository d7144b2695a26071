import { useEffect, useRef } from 'react'
import { now } from '../common/clock'
import { useAppSelector, useAppStore, type AppStore } from '../store'
import type { Payer } from './engine/debt'
import { heartbeatInterval, startHeartbeat } from './heartbeat'
import { getOnlineOrderNo, runCommands, type JobContext } from './jobs'
import { mirrorRealm } from './mirror'
import { inQuietHours } from './quietHours'
import { useRealm, useSyncProfile } from './RealmProvider'
import { restaurantSubscriptions } from './restaurantSubscriptions'
import { realmLogout } from './syncUser'

interface RealmComponentProps {
  /** The group whose staff may work here, from the stored session. */
  loggedInHQ_ID_Local?: string | number | null
  openDrawer?(kick: true): void
  pay: Payer
}

/**
 * Draws nothing. It copies the database's changes into the store, runs the jobs that screens ask for through the store's
 * flags, and has `pay` see to what writes owe.
 */
export function RealmComponent({ loggedInHQ_ID_Local, openDrawer, pay }: RealmComponentProps) {
  const realm = useRealm()
  const profile = useSyncProfile()
  const store = useAppStore()
  const kick = useRef(openDrawer)
  useEffect(() => {
    kick.current = openDrawer
  }, [openDrawer])

  useEffect(() => {
    const context: JobContext = { store, realm, profile, openDrawer: (isKicked) => kick.current?.(isKicked) }
    const subscriptions = restaurantSubscriptions(profile.restaurant_id, String(loggedInHQ_ID_Local || profile.hq_id))
    const subscribe = () => void realm.subscribe(subscriptions)
    subscribe()
    const stops = [
      mirrorRealm(realm, store, profile.restaurant_id),
      runCommands(context),
      startHeartbeat(realm, store),
      followOrderNumbers(store, () => void getOnlineOrderNo(context)),
      realm.payDebts(pay),
      // What has ended leaves a page that nobody reloads for weeks, too.
      inQuietHours(subscribe),
    ]
    return () => {
      for (const stop of stops) stop()
    }
  }, [loggedInHQ_ID_Local, pay, profile, realm, store])
  useEffect(() => () => realm.close(), [realm])

  const isLogoutAsked = useAppSelector(({ realmReducer }) => realmReducer.initiateRealmLogout)
  useEffect(() => {
    if (isLogoutAsked) void realmLogout()
  }, [isLogoutAsked])
  return null
}

/**
 * Asks the server for the last order number. Every device's heartbeat changes the restaurant's record, so this happens
 * at most once per heartbeat interval, but at once for a new device code.
 */
function followOrderNumbers(store: AppStore, refresh: () => void): () => void {
  let known: { restaurant: unknown; code: string } | null = null
  let askedAt = 0
  const look = () => {
    const { realmReducer, user } = store.getState()
    const { restaurantDetail: restaurant } = realmReducer
    const code = user.currentDeviceUdc
    if (!restaurant?.ruid || !code || (known?.restaurant === restaurant && known.code === code)) return
    if (known?.code === code && now() - askedAt < heartbeatInterval(restaurant)) return
    known = { restaurant, code }
    askedAt = now()
    refresh()
  }
  look()
  return store.subscribe(look)
}
