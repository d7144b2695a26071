/*
 * Stamps the current time on the restaurant's record and on this device's own at a steady
 * interval. `look` runs at the start and whenever the store reports a change, and decides whether
 * the timer starts, restarts or stops; the timer calls `beat`, which writes. Besides, one early
 * write follows after a second as long as the store's flag says that none was made, and
 * `writeRestaurant` then sets that flag.
 */
import { nowInSeconds } from '../common/clock'
import { findRestaurantDeviceObjUsingUniqueId } from '../common/orderLookups'
import { reportFailure } from '../platform/reportFailure'
import { after, every } from '../platform/timers'
import { ActionTypes, type AppStore, type RootState } from '../store'
import type { Realm } from './engine/realm'
import { rd, restaurant_device, type Restaurant } from './schema'

const usualInterval = 20_000

/** How often this restaurant's devices show that they are there, in milliseconds. */
export function heartbeatInterval(restaurant: Restaurant | null): number {
  const interval = restaurant?.settings?.global?.last_active_call_interval ?? 0
  // Missing, zero and negative settings all give 20 seconds, since a timer with no interval would
  // fire without pause.
  return interval > 0 ? interval : usualInterval
}

/** Writes down regularly that restaurant and device are active. */
export function startHeartbeat(realm: Realm, store: AppStore): () => void {
  let stopTimer = () => {}
  let stopFirst: (() => void) | null = null
  // What the running timer was started for, such as "5000 till", or empty when none should run.
  // Comparing this text is enough to see whether interval or device has changed.
  let rhythm = ''

  const beat = () => {
    if (realm.isClosed) return stopTimer()
    // Without a network nobody hears a heartbeat, and days of them would be sent before the device's orders.
    if (!store.getState().user.netStatus) return
    // Tried one by one, so that the device is still written when the restaurant's write fails.
    attempt(() => writeRestaurant(realm, store))
    attempt(() => writeDevice(realm, store.getState()))
  }
  const look = () => {
    const { realmReducer, user, dashboard } = store.getState()
    const restaurant = realmReducer.restaurantDetail
    if (restaurant && !dashboard.isLastActiveIntervalUpdate) {
      // `look` may run many times within this second, and `??=` keeps it to one pending write. The
      // variable is emptied before the write, so a later `look` can try again if it failed.
      stopFirst ??= after(1000, () => {
        stopFirst = null
        attempt(() => writeRestaurant(realm, store))
      })
    }
    // Every device's heartbeat changes the restaurant's record. Only a change of these settings restarts the timer.
    const isOn = !!restaurant?.settings?.global?.last_active_feature && !!user.keyChainUniqueId
    const wanted = isOn ? `${heartbeatInterval(restaurant)} ${user.keyChainUniqueId}` : ''
    if (wanted === rhythm) return
    rhythm = wanted
    stopTimer()
    stopTimer = isOn ? every(heartbeatInterval(restaurant), beat) : () => {}
  }

  const unsubscribe = store.subscribe(look)
  look()
  return () => {
    unsubscribe()
    stopTimer()
    stopFirst?.()
  }
}

function attempt(write: () => void): void {
  try {
    write()
  } catch (error) {
    reportFailure('The heartbeat was not written', error)
  }
}

function writeRestaurant(realm: Realm, { getState, dispatch }: AppStore): void {
  const { realmReducer, dashboard } = getState()
  const id = realmReducer.restaurantDetail?._id
  if (!id) return
  realm.write((edit) => {
    const restaurant = edit.objectForPrimaryKey(rd, id)
    if (restaurant) restaurant.last_active_time = nowInSeconds()
  })
  // Reached only if the write didn't throw, so a failed one leaves the flag unset.
  if (!dashboard.isLastActiveIntervalUpdate) {
    dispatch({ type: ActionTypes.IS_LAST_ACTIVE_INTERVAL_UPDATE, payload: true })
  }
}

function writeDevice(realm: Realm, { realmReducer, user }: RootState): void {
  const own = findRestaurantDeviceObjUsingUniqueId(realmReducer.restaurantDevicesList, user.keyChainUniqueId)
  if (!own?._id) return
  realm.write((edit) => {
    // The store's list only tells which record is meant. It is looked up again here because it may
    // be gone by now, and then nothing is written.
    const device = edit.objectForPrimaryKey(restaurant_device, own._id!)
    if (device) device.last_active_time = nowInSeconds()
  })
}
