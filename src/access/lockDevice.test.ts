import { expect, test, vi } from 'vitest'
import { rd } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { ActionCreators, configureStore } from '../store'
import { lockAfterSleep } from './lockDevice'

vi.mock('../platform/timers')

test('a device that slept longer than it may be left alone wakes up locked', () => {
  vi.useFakeTimers()
  const store = configureStore()
  const settings = { global: { lock_screen: 1, lock_screen_idle: 60 } }
  store.dispatch(ActionCreators.setRestaurantDetail(newRecord(rd, { settings })))
  const stop = lockAfterSleep(store)
  const isLockedAfter = (sleep: number) => {
    vi.setSystemTime(Date.now() + sleep)
    vi.advanceTimersByTime(1000)
    return store.getState().sideMenu.isHidden
  }
  expect([0, 50_000, 8 * 3_600_000].map(isLockedAfter)).toEqual([false, false, true])
  stop()
  vi.useRealTimers()
})
