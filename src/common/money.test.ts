import { describe, expect, test } from 'vitest'
import {
  checkDiscountInputValidation,
  convertToDecimal,
  decimalValidation,
  getLocaleNumber,
  onChangeCashInput,
  parseValueUptoNDigit,
  roundUptoN,
  strToIdNumber,
} from './money'

test.each([
  ['MY', 0.5, '0.50'],
  [undefined, 1234.5, '1,234.50'],
  ['ID', 1234.5, '1.234,50'],
  ['MY', -5, '-5.00'],
  ['ID', 0, 0],
  ['MY', undefined, 0],
])('%s shows %s as %s', (country, amount, shown) => expect(getLocaleNumber(country, amount)).toBe(shown))

test.each([
  ['1,234.567', 'MY', 1234.56],
  ['1.234,567', 'ID', 1234.56],
  ['12.50', 'ID', 1250],
  [12.5, 'ID', 12.5],
  ['5.', 'MY', 5],
  [',5', 'MY', 5],
  ['', 'MY', ''],
])('%j in %s means %s', (typed, country, value) => expect(convertToDecimal(typed, country)).toBe(value))

test('denominations read as the country writes them', () => {
  expect(strToIdNumber('1234.5', 'MY')).toBe('1234.5')
  expect(strToIdNumber('1234567.89', 'ID')).toBe('1.234.567')
  expect(strToIdNumber('100000.00')).toBe('100.000')
})

describe('an amount field while it is typed', () => {
  test.each([
    ['MY', '1234', '1,234'],
    ['MY', '1234.', '1,234.'],
    ['MY', '1234.5', '1,234.5'],
    ['MY', '1234.50', '1,234.50'],
    ['MY', '1234.05', '1,234.05'],
    ['MY', '1234.000', '1,234.00'],
    ['MY', '1234.001', '1,234.00'],
    ['MY', '1234.567', '1,234.56'],
    ['MY', '0.0', '0.0'],
    ['ID', '1234', '1.234'],
    ['ID', '1234,5', '1.234,5'],
    ['ID', '1.234,567', '1.234,56'],
    ['ID', '12.', '12'],
    ['MY', '12..', '12.'],
    ['MY', '1.0.', '1.0'],
    ['ID', '12,,', '12,'],
    ['MY', 'a', ''],
    ['MY', '12a', 'untouched'],
    ['MY', ',.', 'untouched'],
  ])('%s: "%s" shows "%s"', (country, typed, shown) => {
    let text = 'untouched'
    onChangeCashInput(typed, (next) => (text = next), undefined, country)
    expect(text).toBe(shown)
  })

  test('only a plain amount has no error', () => {
    const errors: unknown[] = []
    for (const value of [12.5, '', -5]) decimalValidation(value, (error) => errors.push(error))
    expect(errors).toEqual([null, null, 'Please enter a valid amount'])
  })
})

test('rounding lifts what a double holds just below the half, balances stay as stored', () => {
  expect([1.005, 1.255, 2.675, -1.005, -2.5, '0', '', null].map((value) => roundUptoN(value))).toEqual([
    1.01, 1.26, 2.68, -1, -2.5, 0, 0, 0,
  ])
  expect(roundUptoN(-2.5, 0)).toBe(-2)
  expect(roundUptoN('abc')).toBeNaN()
  expect([1.005, 2.675, '12.345abc', 'abc', undefined].map((value) => parseValueUptoNDigit(value))).toEqual([
    1, 2.67, 12.35, 0, 0,
  ])
})

describe('a discount while it is typed', () => {
  const dish = { original_price: 10 }
  test.each([
    ['%', '100', 'MY', 100, null],
    ['%', '100.5', 'MY', 100.5, 'Percentage should be less than 100'],
    ['RM', '15', 'MY', 15, 'Discount value cannot be greater than item value'],
    ['RM', '1,234,567.5', 'MY', 1234567.5, 'Discount value cannot be greater than item value'],
    ['Rp', '1.500', 'ID', 1500, 'Discount value cannot be greater than item value'],
    ['Rp', '9,5', 'ID', 9.5, null],
    ['RM', '', 'MY', 0, null],
    ['Rp', '12,', 'ID', 12, 'Please enter a valid input'],
    ['RM', '1x', 'MY', NaN, 'Please enter a valid input'],
  ])('%s %s in %s', (side, typed, country, value, error) => {
    const told: unknown[] = []
    checkDiscountInputValidation(
      side,
      typed,
      (n) => told.push(n),
      (e) => told.push(e),
      dish,
      true,
      country,
    )
    expect(told).toEqual([value, error])
  })

  test('outside the item flow the price is no limit', () => {
    checkDiscountInputValidation(
      'RM',
      '15',
      () => {},
      (error) => expect(error).toBeNull(),
      dish,
      false,
      'MY',
    )
  })
})
