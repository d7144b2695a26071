/*
 * Checks the numbering of orders on a realm and a store put together for each device, with the
 * platform mocked and a server that never answers. A test opens a device, draws numbers as placing
 * an order would, and compares them with what the device had kept or already used.
 */
import { expect, test, vi } from 'vitest'
import { storage } from '../../platform/storage'
import { ActionCreators as action, configureStore } from '../../store'
import { Realm, tolerant } from '../engine/realm'
import { Replica } from '../engine/replica'
import { removeAsyncAndRestart } from '../recovery'
import { order_detail, rd, restaurant_device, SyncedSchemas } from '../schema'
import { newRecord } from '../schema/records'
import { fetchAndIncrementOrderSeq, generateNewOrderNo, getOnlineOrderNo, keepGreater } from './orderNumbers'

vi.mock('../../platform/storage')
vi.mock('../../platform/protectedStore')
vi.mock('../../platform/timers')
vi.mock('../../platform/window')
// The promise never settles, so numbers have to come from what the device itself knows.
vi.mock('../../net', () => ({ apisRequestGet: () => new Promise(() => {}) }))

/**
 * From this uid come the last four letters and digits, CD34, that a provisional code carries
 * behind the device's 3.
 */
const own = {
  ...newRecord(restaurant_device, { uid: 'ab-12-cd34', udc: '3', restaurant_id: '12' }),
  _id: 'd'.repeat(24),
}

function openDevice(isConfirmed: boolean, ruid = 'klx') {
  const replica = new Replica(SyncedSchemas, tolerant)
  // Restored before the realm is built, the record counts as known to the server; the one created
  // below is still unconfirmed.
  if (isConfirmed) replica.restore([{ type: restaurant_device, id: own._id, record: own }], [])
  const realm = new Realm('device', SyncedSchemas, replica)
  // An offline device writes to its own record at every start.
  realm.write((edit) => {
    if (isConfirmed) edit.objectForPrimaryKey(restaurant_device, own._id)!.app_version = '2'
    else edit.create(restaurant_device, own)
  })
  const store = configureStore()
  store.dispatch(action.setRestaurantDetail(newRecord(rd, { id: '12', ruid }) as never))
  store.dispatch(action.setRestaurantDevicesList([own]))
  store.dispatch(action.setKeychainUniqueId(own.uid!))
  store.dispatch(action.checkInternet(false))
  return { store, realm, profile: { restaurant_id: '12', user_id: '9' } }
}

/** The next order's two numbers. */
async function nextNumbers(device: ReturnType<typeof openDevice>) {
  // The sequence comes first, because the order number takes its code from it.
  const order_seq = await fetchAndIncrementOrderSeq(device)
  const order_no = generateNewOrderNo(device, order_seq)!
  // The order must be stored before the next draw, which skips numbers that it finds in the realm.
  device.realm.write((edit) => edit.create(order_detail, { order_seq, order_no, order_status: 3 }))
  keepGreater(device.store, order_no)
  return [order_seq, order_no]
}

test('a new device that the server may still give another code has numbers that nobody repeats', async () => {
  const [sequence, number] = await nextNumbers(openDevice(false))
  // The rest of the number is counted from the clock's minutes, so just the prefix is compared.
  expect([sequence, number.slice(0, 9)]).toEqual(['3XCD34-1', 'KLX3XCD34'])
})

test('a number is given once, though the line drops as the device logs in after a log-out', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const given: string[] = []
  const logIn = async (ruid: string) => {
    const device = openDevice(true, ruid)
    given.push((await nextNumbers(device))[1], (await nextNumbers(device))[1])
    await removeAsyncAndRestart()
    // 11 days are 15840 minutes, which moves the provisional counter well past the numbers given
    // before.
    vi.setSystemTime(Date.now() + 11 * 86_400_000)
  }
  // Nobody has told how far the code was counted before the browser's data was cleared.
  await logIn('klx')
  await logIn('klx')
  await storage.set('lastSavedOrderNo KLX3', '"KLX30041"')
  for (const ruid of ['klx', 'wkj', 'klx']) await logIn(ruid)
  vi.useRealTimers()
  // Five log-ins draw two numbers each. Those of 8 characters have the plain prefix KLX3 and four
  // digits; provisional ones are longer.
  expect(new Set(given).size).toBe(10)
  expect(given.filter((number) => number.length === 8)).toEqual(['KLX30042', 'KLX30043', 'KLX30044', 'KLX30045'])
})

test("a new day's first order has no number of a table that is still open", async () => {
  const device = openDevice(true)
  device.realm.write((edit) => {
    // 5 is a time in 1970, so neither order is of today: 3-1 is held by the one at status 3, while
    // 3-2 is free again.
    edit.create(order_detail, { order_seq: '3-1', order_status: 4, created_at: 5 })
    edit.create(order_detail, { order_seq: '3-1', order_status: 3, created_at: 5 })
    edit.create(order_detail, { order_seq: '3-2', order_status: 4, created_at: 5 })
  })
  // A counter of 0 is a known one, which keeps the device on its plain code 3.
  keepGreater(device.store, 'KLX30000')
  expect(await fetchAndIncrementOrderSeq(device)).toBe('3-2')
})

test('after a restart the numbers go on from the kept one, also while the server hangs', async () => {
  await storage.set('lastSavedOrderNo', '"KLX30041"')
  const device = openDevice(true)
  device.store.dispatch(action.checkInternet(true))
  void getOnlineOrderNo(device)
  // Asking for a number stores nothing, so it can be polled until the kept number has been read.
  await expect.poll(() => generateNewOrderNo(device, '3-1')).toBe('KLX30042')
})
