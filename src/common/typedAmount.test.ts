/*
 * Typed amounts are read, written back and masked in the two forms, where comma and point swap
 * their roles. Reading is strict: a text either gives one amount or is refused with a sentence.
 * The mask is lenient, since it sees each text half typed, and leaves what it can't read for staff
 * to mend.
 */
import { expect, test } from 'vitest'
import { asTypedAmount, convertToDecimal, onChangeCashInput, readAmount } from './typedAmount'

/**
 * Parts of the refusals, matched with `toContain`; they show the form expected in each country.
 */
const form = { MY: 'such as 1,234.50', ID: 'such as 15.000' }

// A number is the amount, a text is part of the refusal, null means that nothing was typed. In
// Indonesia "15,000" is fifteen thousand, because three digits after a comma can't be decimals,
// but "0,500" is refused, as no group starts with 0.
test.each([
  ['MY', '1,234.50', 1234.5],
  ['MY', '1234.5', 1234.5],
  ['MY', '.50', 0.5],
  ['MY', '12.', 12],
  ['MY', ' 45.60 ', 45.6],
  ['MY', '007', 7],
  ['MY', '0', 0],
  ['MY', '12,50', form.MY],
  ['MY', '1.234,50', form.MY],
  ['MY', '15.000', form.MY],
  ['MY', '1.234', form.MY],
  ['MY', '1,2345', form.MY],
  ['MY', '250 .50', form.MY],
  ['MY', '1 250.50', form.MY],
  ['MY', '45-.60', form.MY],
  ['MY', '-5', form.MY],
  ['MY', '1e3', form.MY],
  ['MY', 'RM 5', form.MY],
  ['MY', '1.2.3', form.MY],
  ['MY', '.', form.MY],
  ['MY', '95560017', 'at most 9,999,999.99'],
  ['ID', '1.234,50', 1234.5],
  ['ID', '15000', 15000],
  ['ID', '15.000', 15000],
  ['ID', '15,000', 15000],
  ['ID', '1,250,000', 1250000],
  ['ID', '12,5', 12.5],
  ['ID', '15.00', form.ID],
  ['ID', '12.50', form.ID],
  ['ID', '0,500', form.ID],
  ['ID', '1,234.50', form.ID],
  ['ID', '1500,000', form.ID],
  ['ID', '081234567890', 'at most 999.999.999,99'],
  ['MY', '  ', null],
] as const)('in %s "%s" is %s', (country, typed, meant) => {
  const { amount, problem } = readAmount(typed, country)
  expect(amount).toBe(typeof meant === 'number' ? meant : null)
  if (typeof meant === 'string') expect(problem).toContain(meant)
  else expect(problem).toBeNull()
})

// What fills a field must be readable again, or an untouched field would show a problem.
test('a filled-in amount reads as itself', () => {
  expect(asTypedAmount(15000.5, 'ID')).toBe('15.000,5')
  for (const country of ['ID', 'MY']) {
    for (const amount of [0, 1.5, 999, 1000, 1234567.89]) {
      expect(readAmount(asTypedAmount(amount, country), country).amount).toBe(amount)
    }
  }
})

// The minus is taken off before the pattern, which knows no sign, and put back on the result;
// `readAmount` refuses "-5".
test('a figure of a slip keeps its sign, a number and an empty field stay as they are', () => {
  const given = ['-1.234,50', '-5,00', 12.5, '', null].map((input) => convertToDecimal(input, 'ID'))
  expect(given).toEqual([-1234.5, -5, 12.5, '', null])
})

// The whole text is tried before its decimals are cut: "15,000" in Indonesia becomes "15.000", not
// "15,00". "1,250,00" fits no form in any attempt and stays as typed.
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
  ['MY', '.', '0.'],
  ['MY', '05', '5'],
  ['ID', '1234', '1.234'],
  ['ID', '1234,5', '1.234,5'],
  ['ID', '1.234,567', '1.234,56'],
  ['ID', '15,000', '15.000'],
  ['ID', '12.', '12'],
  ['ID', '12.5', '12.5'],
  ['ID', '1,250,', '1.250'],
  ['ID', '1,250,00', '1,250,00'],
  ['ID', '1,250,000', '1.250.000'],
  ['ID', '15,000.5', '15,000.5'],
  ['MY', '1.250.', '1.250.'],
  ['MY', '12..', '12.'],
  ['MY', '12..5', '12.5'],
  ['MY', '1.0.', '1.0'],
  ['ID', '12,,', '12,'],
  ['MY', 'a', ''],
  ['MY', '12a', 'untouched'],
])('%s: the last key of "%s" leaves "%s" in the field', (country, typed, shown) => {
  // Stays if `setText` is never called, as for "12a", whose last key is neither digit nor sign.
  let text = 'untouched'
  onChangeCashInput(typed, (next) => (text = next), undefined, country)
  expect(text).toBe(shown)
})
