/*
 * Checks the texts that numbers get, singly and inside nested data, where lists of field names
 * decide which fields gain one.
 */
import { expect, test } from 'vitest'
import { getInternationalizedNumber, getInternationalizedQuantity, getLocalizedData } from './numberTexts'

test.each([
  [1234.5, 'MY', '1,234.50', '1,234.5'],
  [1234.5, 'ID', '1.234,5', '1.234,5'],
  ['1234.5', 'Indonesia', '1.234,5', '1.234,5'],
  [-7.5, undefined, '-7.50', '-7.5'],
  [null, 'MY', '0.00', '0'],
  ['paid', 'MY', 'paid', 'paid'],
])('%s in %s reads %s as an amount, %s as a quantity', (value, country, amount, quantity) => {
  expect(getInternationalizedNumber(value, country)).toBe(amount)
  expect(getInternationalizedQuantity(value, country)).toBe(quantity)
})

test('the chosen keys gain texts at every depth, the others stay as they are', () => {
  const bill = { fees: [{ value: 1234.5678, name: '7' }, { value: Number.NaN }], bill_total: '10', status: 1 }
  // NaN turns to null in the JSON copy and so gets no text. The name "7" is numeric too, but
  // stands in neither list.
  expect(getLocalizedData(bill, '', 'MY', [], ['value', 'bill_total'])).toEqual({
    fees: [{ value: 1234.5678, value_text: '1,234.568', name: '7' }, { value: null }],
    bill_total: 10,
    bill_total_text: '10',
    status: 1,
  })
  // The trimmed locale wins over MY, by which the 1 would read 1.00. Excluding count chooses every
  // other field.
  expect(getLocalizedData({ cash: [1, null], count: 3 }, ' id-ID ', 'MY', [], [], ['count'], '_shown')).toEqual({
    cash: [1, null],
    cash_shown: ['1', null],
    count: 3,
  })
  expect(getLocalizedData({ totals: { cash: 10, by: '' } }, '', 'SG')).toEqual({
    totals: { cash: 10, cash_text: '10.00', by: '' },
  })
})
