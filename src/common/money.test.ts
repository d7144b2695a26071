/*
 * Pins exact results of the money helpers: the texts per country, the check of a typed amount, and
 * two roundings that part ways at halves which a double can't hold.
 */
import { expect, test } from 'vitest'
import { decimalValidation, getLocaleNumber, parseValueUptoNDigit, roundUptoN, strToIdNumber } from './money'

test.each([
  ['MY', 0.5, '0.50'],
  [undefined, 1234.5, '1,234.50'],
  ['ID', 1234.5, '1.234,50'],
  ['MY', -5, '-5.00'],
  ['ID', 0, 0],
  ['MY', undefined, 0],
])('%s shows %s as %s', (country, amount, shown) => expect(getLocaleNumber(country, amount)).toBe(shown))

test('denominations read as the country writes them', () => {
  expect(strToIdNumber('1234.5', 'MY')).toBe('1234.5')
  expect(strToIdNumber('1234567.89', 'ID')).toBe('1.234.567')
  // Without a country the Indonesian dots are set, whereas getLocaleNumber writes a missing
  // country the Malaysian way.
  expect(strToIdNumber('100000.00')).toBe('100.000')
})

test('only a plain amount has no error', () => {
  // The setter is called for valid values too, with null, so each value leaves one entry.
  const errors: unknown[] = []
  for (const value of [12.5, '', -5]) decimalValidation(value, (error) => errors.push(error))
  expect(errors).toEqual([null, null, 'Please enter a valid amount'])
})

test('rounding lifts what a double holds just below the half, balances stay as stored', () => {
  expect([1.005, 1.255, 2.675, -1.005, -2.5, '0', '', null].map((value) => roundUptoN(value))).toEqual([
    1.01, 1.26, 2.68, -1, -2.5, 0, 0, 0,
  ])
  // Math.round takes a half towards positive infinity, so -2.5 becomes -2 and not -3.
  expect(roundUptoN(-2.5, 0)).toBe(-2)
  expect(roundUptoN('abc')).toBeNaN()
  expect([1.005, 2.675, '12.345abc', 'abc', undefined].map((value) => parseValueUptoNDigit(value))).toEqual([
    1, 2.67, 12.35, 0, 0,
  ])
})
