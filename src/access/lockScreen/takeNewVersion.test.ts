import { expect, test, vi } from 'vitest'
import { leftBehind } from '../../database'
import { restartApp } from '../../platform/window'
import { ActionCreators, configureStore } from '../../store'
import { takeNewVersion } from './takeNewVersion'

vi.mock('../../platform/timers')
vi.mock('../../platform/newVersion', () => ({ ringsAfterReload: () => true, isOutdated: async () => true }))
vi.mock('../../platform/window', () => ({ restartApp: vi.fn() }))
vi.mock('../../database', () => ({ leftBehind: vi.fn(() => '') }))

test('a locked device takes the new version in a quiet hour, once it has nothing that others lack', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('window', new EventTarget())
  const store = configureStore()
  const stop = takeNewVersion(store)
  const pass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * 60_000)

  await pass(59)
  window.dispatchEvent(new Event('pointerdown'))
  await pass(59)
  store.dispatch(ActionCreators.setOrderList([]))
  await pass(59)
  vi.mocked(leftBehind).mockReturnValueOnce('an order')
  await pass(59)
  expect(restartApp).not.toHaveBeenCalled()
  await pass(2)
  expect(restartApp).toHaveBeenCalledTimes(1)
  stop()
  await pass(90)
  expect(restartApp).toHaveBeenCalledTimes(1)
  vi.useRealTimers()
})
