/*
 * Runs the heartbeat on fake time with a real `Realm` and store, and counts the calls of
 * `realm.write`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ActionCreators, configureStore } from '../store'
import { Realm } from './engine/realm'
import { startHeartbeat } from './heartbeat'
import { mirrorRealm } from './mirror'
import { rd, SyncedSchemas } from './schema'

vi.mock('../platform/protectedStore')
vi.mock('../platform/storage')
vi.mock('../platform/timers')
afterEach(() => void vi.useRealTimers())

test('beats at its own pace, whatever other devices write, until the database is closed', async () => {
  vi.useFakeTimers({ now: Date.parse('2026-12-21T20:00:00Z') })
  const [realm, store] = [new Realm('test', SyncedSchemas), configureStore()]
  const global = { last_active_feature: 1, last_active_call_interval: 5000 }
  const id = realm.write((edit) => edit.create(rd, { id: '1', settings: { global } })._id)
  // Spied on only now, so that creating the restaurant isn't counted.
  const beats = vi.spyOn(realm, 'write')
  mirrorRealm(realm, store, '1')
  startHeartbeat(realm, store)
  store.dispatch(ActionCreators.checkInternet(true))
  store.dispatch(ActionCreators.setKeychainUniqueId('till'))
  await vi.advanceTimersByTimeAsync(1000)
  // This is the early write, due after one second; the interval of 5000 hasn't passed yet.
  expect(beats).toHaveBeenCalledTimes(1)

  beats.mockClear()
  for (let second = 1; second <= 20; second++) {
    realm.write((edit) => (edit.objectForPrimaryKey(rd, id)!.last_active_time = second))
    await vi.advanceTimersByTimeAsync(1000)
  }
  // The loop writes 20 times. The beats at 5, 10, 15 and 20 seconds add one write each, for the
  // restaurant alone, as no device record exists. A timer restarted by each write would never get
  // to beat.
  expect(beats).toHaveBeenCalledTimes(20 + 4)

  realm.close()
  beats.mockClear()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(beats).not.toHaveBeenCalled()
})
