/*
 * Finds this device's record by its identifier or creates one, then copies the record into the
 * store and watches it. The write comes first, since the store is told what the record really
 * holds, including a code that was chosen during the write. `isDeviceEntryUpdate` turns true at
 * the end of that path and false again if the record is deleted.
 */
import { nowInIso, nowInSeconds } from '../common/clock'
import { nextDeviceCode } from '../common/deviceCode'
import { log } from '../common/log'
import { findRestaurantDeviceObjUsingUniqueId } from '../common/orderLookups'
import type { Editor, Realm } from '../database'
import { restaurant_device, type RestaurantDevice } from '../database/schema'
import { device } from '../platform/device'
import { getOrCreateDeviceIdentifier } from '../platform/deviceIdentifier'
import { ActionCreators, type AppStore } from '../store'

/** Makes this device known to its restaurant, or refreshes what that knows. What fails is left for the next try. */
export async function registerDevice(realm: Realm, store: AppStore): Promise<void> {
  const uid = await getOrCreateDeviceIdentifier()
  if (!uid) return
  // Comes before the restaurant is looked up, so the store has the identifier even when there is
  // no restaurant yet.
  store.dispatch(ActionCreators.setKeychainUniqueId(uid))
  const restaurantId = store.getState().realmReducer.restaurantDetail?.id
  if (!restaurantId) return
  try {
    // Looking up the device, choosing its code and creating the record share one write, so no
    // other local write can take the code in between.
    const id = realm.write((edit) => writeDevice(edit, restaurantId, uid))
    tellStore(store, realm.objectForPrimaryKey(restaurant_device, id)!)
    followOwnRecord(realm, store, id)
  } catch (error) {
    log('The device record was not written', error)
  }
}

function writeDevice(edit: Editor, restaurant_id: string, uid: string): string {
  const devices = edit.objects(restaurant_device)
  // What may change between two runs. The uid, code, restaurant and creation time are set once, at
  // creation.
  const seen = {
    platform: device.platform,
    platform_version: device.osVersion,
    app_version: device.appVersion,
    device_brand: device.brand,
    device_model: device.model,
    last_active_time: nowInSeconds(),
  }
  const known = findRestaurantDeviceObjUsingUniqueId(devices, uid)
  // Assigns to the found record itself, which leaves its `udc` alone: a device with code '3' keeps
  // it after an app update.
  if (known) return Object.assign(known, seen)._id
  const created_at = nowInIso()
  return edit.create(restaurant_device, { ...seen, restaurant_id, uid, udc: nextDeviceCode(devices), created_at })._id
}

function tellStore(store: AppStore, record: RestaurantDevice): void {
  const text = (value: string | null) => value ?? ''
  store.dispatch(
    ActionCreators.setCurrentDeviceInfo(
      text(record.restaurant_id),
      text(record.platform),
      text(record.app_version),
      text(record.device_brand),
      text(record.device_model),
      text(record.platform_version),
      text(record.uid),
      text(record.udc),
    ),
  )
  // Follows the device info, so whoever sees the flag turn true finds the code in the store.
  store.dispatch(ActionCreators.setIsDeviceEntryUpdate(true))
}

/** Two devices may take the same code at once. The server then refuses one of the records, whose device tries again. */
function followOwnRecord(realm: Realm, store: AppStore, id: string): void {
  const stop = realm.addRecordListener(restaurant_device, id, (_, { deleted }) => {
    // Mere changes to the record, such as a new `last_active_time`, keep the listener in place.
    if (!deleted) return
    stop()
    store.dispatch(ActionCreators.setIsDeviceEntryUpdate(false))
  })
}
