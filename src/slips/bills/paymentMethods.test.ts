/*
 * Checks the names, the groups and the filter of the ways to pay through their exported functions.
 */
import { expect, test } from 'vitest'
import { getOnlySuccessfulPayments, getPmtMethodName, getPmtMethods, PaymentGroup } from './paymentMethods'

test('knows every way to pay by its exact key', () => {
  // Upper case isn't matched, and "toString" shows that names which objects inherit aren't taken
  // for ways to pay.
  const names = ['fpx_mb2u', 'rpp_duitnowqr', 'RPP_DUITNOWQR', 'offline_grab_settle', 'toString'].map(getPmtMethodName)
  expect(names).toEqual(['Maybank', 'DuitNow', 'RPP_DUITNOWQR', 'Grab Food Settlement', 'toString'])

  // The repeated 7 and the unknown 8 change nothing, and cash comes first although 7 was asked for
  // first.
  expect(Object.keys(getPmtMethods([7, 1, 7, 8]))).toEqual(['cash', 'offline_citibank'])
})

test('no way to pay is in two groups', () => {
  const groups = Object.values(PaymentGroup)
  const keys = groups.flatMap((group) => Object.keys(getPmtMethods([group])))
  // A key in two groups would come twice on the left but once on the right.
  expect(keys).toEqual(Object.keys(getPmtMethods(groups)))
})

test('names the payments that went through', () => {
  const payments = [
    { status: 1, payment_channel: 'offline_visa', payment_method: 'Visa', amount: 5 },
    { status: 1, payment_channel: null, payment_method: 'cash' },
    { status: 2, payment_method: 'cash' },
  ]
  expect(getOnlySuccessfulPayments(payments)).toEqual([
    { status: 1, payment_channel: 'offline_visa', payment_method: 'Visa Card', amount: 5 },
    { status: 1, payment_channel: 'Cash', payment_method: 'Cash' },
  ])
  expect(getOnlySuccessfulPayments(null)).toEqual([])
})
