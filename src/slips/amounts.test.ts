/*
 * Pins the codes for how far a bill is paid, and rounding at ties, below zero and for sums that
 * miss a multiple by a hair.
 */
import { expect, test } from 'vitest'
import { getIsPaid, getRoundOffValue } from './amounts'

test('tells how far a bill is paid', () => {
  const states = [{ balance: '0' }, { balance: 10, paid: 0 }, { balance: 10, paid: 5 }, { balance: -2 }, {}, null]
  expect(states.map(getIsPaid)).toEqual([3, 1, 2, 4, 1, 0])
  expect(getIsPaid({ balance: null, paid: 5 })).toBe(1)
})

// -0.75 is -1.5 steps of 0.5; cutting to -1 step gives -0.5, the multiple nearer zero.
test.each([
  [1.25, 0.5, false, 1.5],
  [1.2, 0.5, false, 1],
  [1.2, 0.5, true, 1.5],
  [1e-9, 0.5, false, 0],
  [-0.75, 0.5, false, -0.5],
  [2.5, 0, false, 3],
  [-1.1 + -1.2, 0.05, false, -2.3],
  [0.1 + 0.2, 0.1, true, 0.3],
])('rounds %f to a multiple of %f (up: %s)', (value, unit, roundUp, result) => {
  expect(getRoundOffValue(value, unit, roundUp)).toBeCloseTo(result, 10)
})
