import { expect, test } from 'vitest'
import { getIsPaid } from './amounts'

test('tells how far a bill is paid', () => {
  const states = [{ balance: '0' }, { balance: 10, paid: 0 }, { balance: 10, paid: 5 }, { balance: -2 }, {}, null]
  expect(states.map(getIsPaid)).toEqual([3, 1, 2, 4, 1, 0])
  expect(getIsPaid({ balance: null, paid: 5 })).toBe(1)
})
