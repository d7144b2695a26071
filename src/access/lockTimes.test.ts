import { expect, test } from 'vitest'
import { countDownText, idleTime, secondsToLock } from './lockTimes'

test('a restaurant that sets no idle time gets ten seconds, never none', () => {
  expect([60_000, 0, -1000, NaN, undefined, null].map(idleTime)).toEqual([
    60_000, 10_000, 10_000, 10_000, 10_000, 10_000,
  ])
})

test("the count-down to the lock is the restaurant's own, and 0 locks at once", () => {
  expect([30, 0, -5, null, undefined].map(secondsToLock)).toEqual([30, 0, 0, 10, 10])
  expect([9, 30, 125].map(countDownText)).toEqual(['00:09 Sec', '00:30 Sec', '02:05 Sec'])
})
