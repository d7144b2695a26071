/*
 * Runs the check as a form would, with typed text and two setters, and compares what these are
 * told. The table uses the item flow with a price of 10; the last test leaves that flow.
 */
import { expect, test } from 'vitest'
import { checkDiscountInputValidation } from './typedDiscount'

const dish = { original_price: 10 }

test.each([
  ['%', '100', 'MY', 100, null],
  ['%', '12.5', 'ID', 12.5, null],
  ['%', '12,5', 'ID', NaN, 'Please enter a percentage with a point, such as 12.5'],
  ['%', '100.5', 'MY', 100.5, 'Percentage should be less than 100'],
  ['RM', '15', 'MY', 15, 'Discount value cannot be greater than item value'],
  ['RM', '1,234,567.5', 'MY', 1234567.5, 'Discount value cannot be greater than item value'],
  ['Rp', '10,000', 'ID', 10000, 'Discount value cannot be greater than item value'],
  ['Rp', '9,5', 'ID', 9.5, null],
  ['RM', '', 'MY', 0, null],
  ['Rp', '12,', 'ID', 12, 'Please enter a valid input'],
  ['RM', '1x', 'MY', NaN, 'Please enter a valid amount, such as 1,234.50'],
])('%s %s in %s', (side, typed, country, value, error) => {
  const told: unknown[] = []
  // One recorder stands in for both setters, so the expected pair also fixes the order: value
  // first, then the error or null.
  const tell = (what: unknown) => void told.push(what)
  checkDiscountInputValidation(side, typed, tell, tell, dish, true, country)
  expect(told).toEqual([value, error])
})

// The same RM 15 is refused in the table, where the flag is true.
test('outside the item flow the price is no limit', () => {
  const tellError = (error: unknown) => expect(error).toBeNull()
  checkDiscountInputValidation('RM', '15', () => {}, tellError, dish, false, 'MY')
})
