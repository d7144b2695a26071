import { expect, test, vi } from 'vitest'
import { storage } from '../../platform/storage'
import { ActionCreators as action, configureStore } from '../../store'
import { Realm, tolerant } from '../engine/realm'
import { Replica } from '../engine/replica'
import { order_detail, rd, restaurant_device, SyncedSchemas } from '../schema'
import { newRecord } from '../schema/records'
import { fetchAndIncrementOrderSeq, generateNewOrderNo, getOnlineOrderNo } from './orderNumbers'

vi.mock('../../platform/storage')
vi.mock('../../platform/protectedStore')
vi.mock('../../platform/timers')
vi.mock('../../net', () => ({ apisRequestGet: () => new Promise(() => {}) }))

const own = {
  ...newRecord(restaurant_device, { uid: 'ab-12-cd34', udc: '3', restaurant_id: '12' }),
  _id: 'd'.repeat(24),
}

function openDevice(isConfirmed: boolean) {
  const replica = new Replica(SyncedSchemas, tolerant)
  if (isConfirmed) replica.restore([{ type: restaurant_device, id: own._id, record: own }], [])
  const realm = new Realm('device', SyncedSchemas, replica)
  // An offline device writes to its own record at every start.
  realm.write((edit) => {
    if (isConfirmed) edit.objectForPrimaryKey(restaurant_device, own._id)!.app_version = '2'
    else edit.create(restaurant_device, own)
  })
  const store = configureStore()
  store.dispatch(action.setRestaurantDetail(newRecord(rd, { id: '12', ruid: 'klx' }) as never))
  store.dispatch(action.setRestaurantDevicesList([own]))
  store.dispatch(action.setKeychainUniqueId(own.uid!))
  store.dispatch(action.checkInternet(false))
  return { store, realm, profile: { restaurant_id: '12', user_id: '9' } }
}

test.each([
  ['a device that the server knows numbers with its code', true, '3-1', 'KLX30001'],
  [
    'a new device that the server may still give another code has numbers that nobody repeats',
    false,
    '3XCD34-1',
    'KLX3XCD340001',
  ],
])('%s', async (_, isConfirmed, sequence, number) => {
  const device = openDevice(isConfirmed)
  expect(await fetchAndIncrementOrderSeq(device)).toBe(sequence)
  expect(generateNewOrderNo(device)).toBe(number)
})

test("a new day's first order has no number of a table that is still open", async () => {
  const device = openDevice(true)
  device.realm.write((edit) => {
    edit.create(order_detail, { order_seq: '3-1', order_status: 4, created_at: 5 })
    edit.create(order_detail, { order_seq: '3-1', order_status: 3, created_at: 5 })
    edit.create(order_detail, { order_seq: '3-2', order_status: 4, created_at: 5 })
  })
  expect(await fetchAndIncrementOrderSeq(device)).toBe('3-2')
})

test('after a restart the numbers go on from the kept one, also while the server hangs', async () => {
  await storage.set('lastSavedOrderNo', '"KLX30041"')
  const device = openDevice(true)
  device.store.dispatch(action.checkInternet(true))
  void getOnlineOrderNo(device)
  await expect.poll(() => generateNewOrderNo(device)).toBe('KLX30042')
})
