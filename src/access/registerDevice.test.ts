/*
 * Runs `registerDevice` against a Realm and a store that `counter` builds afresh for each test,
 * and reads the outcome from both. The identifier under which the device is looked up comes from
 * the mocked keychain, or from the mocked `uniqueId` when nothing is kept there. That kept entry
 * is removed before each test, because otherwise one test's identifier would turn the next test's
 * new device into a known one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextDeviceCode } from '../common/deviceCode'
import { Realm } from '../database/engine/realm'
import { rd, restaurant_device, SyncedSchemas } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { keychain } from '../platform/keychain'
import { protectedStore } from '../platform/protectedStore'
import { ActionCreators, configureStore } from '../store'
import { registerDevice } from './registerDevice'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.mock('../platform/device', () => ({ device: { platform: 'android', appVersion: '2.0.0', uniqueId: 'tablet-7' } }))
vi.spyOn(console, 'warn').mockImplementation(() => {})
beforeEach(() => protectedStore.remove('keychain'))

function counter(...devices: Parameters<typeof newRecord<typeof restaurant_device>>[1][]) {
  const store = configureStore()
  const realm = new Realm('test', SyncedSchemas)
  realm.write((edit) => devices.forEach((device) => edit.create(restaurant_device, { restaurant_id: '12', ...device })))
  store.dispatch(ActionCreators.setRestaurantDetail(newRecord(rd, { id: '12' })))
  const codes = () => realm.objects(restaurant_device).records.map(({ udc }) => udc)
  return { store, realm, codes, register: () => registerDevice(realm, store) }
}

test('a code follows the highest that is held, also when devices are gone', () => {
  // The record with a null code still counts: '1', '2' and null lead to '4', not '3'. The last two
  // expectations fit counting in base 36, where Z is 35 and 36 is written '10'.
  const following = (...codes: (string | null)[]) => nextDeviceCode(codes.map((udc) => ({ udc })))
  expect([following(), following('1', '2', null), following('A'), following('Z')]).toEqual(['1', '4', 'B', '10'])
})

test('a new device takes the next code and is known by it from then on', async () => {
  const { store, codes, register } = counter({ uid: 'a', udc: '1' }, { uid: 'b', udc: '5' })
  await register()
  expect(codes().sort()).toEqual(['1', '5', '6'])
  expect(store.getState().user).toMatchObject({ currentDeviceUdc: '6', keyChainUniqueId: 'tablet-7' })
  expect(store.getState().realmReducer.isDeviceEntryUpdate).toBe(true)
  // The second run finds the record by its uid 'tablet-7' and refreshes it, so there are still
  // three.
  await register()
  expect(codes()).toHaveLength(3)
})

test('a device that comes back keeps its code', async () => {
  // The kept identifier wins over 'tablet-7', so the record with code '3' is found although '9' is
  // the highest.
  await keychain.set('gnxkupwdopektzspcw', 'old-id')
  const { realm, store, register } = counter({ uid: 'old-id', udc: '3', app_version: '1.0.0' }, { uid: 'b', udc: '9' })
  await register()
  expect(store.getState().user).toMatchObject({ currentDeviceUdc: '3', currentDeviceAppVersion: '2.0.0' })
  expect(realm.objects(restaurant_device, { where: { uid: 'old-id' } }).records[0].app_version).toBe('2.0.0')
})

test('when another device was quicker with the same code, the registration is due again', async () => {
  const { realm, store, register } = counter()
  await register()
  const [{ _id }] = realm.objects(restaurant_device).records
  // Deleting the record locally plays the server's refusal.
  realm.write((edit) => edit.delete(restaurant_device, _id))
  await expect.poll(() => store.getState().realmReducer.isDeviceEntryUpdate).toBe(false)
})
