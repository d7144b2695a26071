import { expect, test } from 'vitest'
import { asTypedAmount, readTypedAmount } from './typedAmount'

test.each([
  ['ID', '15.000', 15000],
  ['ID', '15000', 15000],
  ['ID', '1.250.000,5', 1250000.5],
  ['ID', '15.00', null],
  ['ID', '0.500', null],
  ['MY', '15.000', 15],
  ['MY', '1,250.50', 1250.5],
  ['MY', '12.', 12],
  ['MY', '.5', 0.5],
  ['MY', '12,50', null],
  ['MY', '-5', null],
  ['MY', '1e3', null],
  ['MY', '.', null],
  ['MY', '', null],
])('in %s "%s" is %s', (country, typed, amount) => {
  expect(readTypedAmount(typed, country)).toBe(amount)
})

test('a filled-in amount reads as itself', () => {
  expect(asTypedAmount(15000.5, 'ID')).toBe('15.000,5')
  for (const country of ['ID', 'MY']) {
    for (const amount of [0, 1.5, 999, 1000, 1234567.89]) {
      expect(readTypedAmount(asTypedAmount(amount, country), country)).toBe(amount)
    }
  }
})
