import { useEffect } from 'react'
import { useRealm } from '../database'
import { every } from '../platform/timers'
import { useAppStore } from '../store'
import { registerDevice } from './registerDevice'

const triedEvery = 5000

/** Shows nothing. The home screen mounts it until the device is registered. */
export function UpdateDeviceInfo() {
  const realm = useRealm()
  const store = useAppStore()
  useEffect(() => {
    const register = () => {
      const { isDeviceEntryUpdate, restaurantDevicesSyncStatus } = store.getState().realmReducer
      if (!isDeviceEntryUpdate && restaurantDevicesSyncStatus) void registerDevice(realm, store)
    }
    register()
    return every(triedEvery, register)
  }, [realm, store])
  return null
}
