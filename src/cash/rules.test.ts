import { expect, test } from 'vitest'
import type { Bill, Order } from '../database/schema'
import { complaintAbout, type EntryForm } from './form/entryForm'
import { isActiveOrdersPresent } from './shift/activeOrders'

test.each([
  ['mPOS', 2, 10, true],
  ['MM', 11, 10, true],
  ['mPOS', 12, 10, false],
  ['mPOS', 4, 0, false],
  ['user', 2, 0, true],
  ['user', 2, 10, false],
  ['user', 2, undefined, false],
  ['auto', 2, 0, false],
])('an order by %s in status %i with the balance %s is active: %s', (order_by, order_status, balance, isActive) => {
  const bills = balance === undefined ? [] : [{ order_id: 'a', balance } as Bill]
  expect(isActiveOrdersPresent([{ order_id: 'a', order_by, order_status } as Order], bills)).toBe(isActive)
})

test.each([
  [{ staffName: '', amount: '' }, 'reason', 'validEnterStaffName'],
  [{ amount: '', reason: 'other' }, 'reason', 'validEnterAmount'],
  [{ amount: '', reason: 'other' }, 'amount', 'validEnterReason'],
  [{ amountError: 'Wrong' }, 'amount', 'invalidDecimal'],
  [{}, 'amount', undefined],
] as const)('a form with %o that ends with its %s is answered with %s', (fields, last, complaint) => {
  const form: EntryForm = { staffName: 'Priya', amount: '0', amountError: null, reason: 'tip', typedReason: '' }
  expect(complaintAbout({ ...form, ...fields }, last)).toBe(complaint)
})
