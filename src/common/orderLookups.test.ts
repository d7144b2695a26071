/*
 * Runs the lookups on small lists of orders, bills, drawers and staff accounts. The cases settle
 * how strictly ids are compared, which source wins when several could answer, and what comes back
 * when nothing fits.
 */
import { expect, test, vi } from 'vitest'
import {
  fetchOrderBillObj,
  getAllOrderDetailObject,
  getBalance,
  getCashMgtObject,
  getGuestBill,
  getStaffDataWithId,
  isSubCategoryAvailable,
} from './orderLookups'

// For the guest who is not on the bill, getBalance catches an error and logs it; the mock keeps
// that off the console.
vi.mock('./log', () => ({ log: vi.fn() }))

test('an order is found whichever way its id is written, a guest only by the very id', () => {
  expect(fetchOrderBillObj('123', [{ order_id: 7 }, { order_id: 123 }])).toEqual({ order_id: 123 })
  // Ids that are equal but empty still don't match.
  expect(fetchOrderBillObj(undefined, [{ order_id: undefined }])).toBeUndefined()
  expect(getGuestBill({ guests: [{ guest_id: 7 }] }, '7')).toBeUndefined()
})

test('merged bills give their orders in the order of the bills', () => {
  const orders = [{ order_id: 'c' }, { order_id: 'a' }]
  const bills = [{ order_id: 'a' }, { order_id: 'b' }, { order_id: 'c' }]
  expect(getAllOrderDetailObject(bills, orders)).toEqual([{ order_id: 'a' }, { order_id: 'c' }])
})

// A guest's id goes before merged bills, and those before the bill: 10 + 0 + 2.25 gives 12.25, and
// the bill's own 9 isn't read.
test.each([
  ['a guest', [], 'g2', [4.5, '4.50']],
  ['merged bills', [{ balance: 10 }, {}, { balance: 2.25 }], undefined, [12.25, '12.25']],
  ['the bill', [], undefined, [9, '9.00']],
  ['a guest who is not on it', [], 'g3', []],
])('the amount due of %s', (_, merged, guest, due) => {
  // Both setters push into one list, so it also pins their order: the amount, then its text.
  const told: unknown[] = []
  const bill = {
    balance: 9,
    guests: [
      { guest_id: 'g1', balance: 4.5 },
      { guest_id: 'g2', balance: 4.5 },
    ],
  }
  getBalance(
    (text) => told.push(text),
    (amount) => told.push(amount),
    merged,
    bill,
    'MY',
    guest,
  )
  expect(told).toEqual(due)
})

test('each cashier has a drawer where several work, else there is one', () => {
  const drawers = [
    { counter_name: 'Bar', device_id: 'A1' },
    { counter_name: 'Door' },
    { counter_name: '', device_id: '' },
  ]
  const several = { settings: { global: { multiple_cashier: 1 } } }
  expect(getCashMgtObject(several, drawers, 'Bar')).toBe(drawers[0])
  expect(getCashMgtObject(several, [], 'Bar')).toBeUndefined()
  // Bar and Door have a counter name, which leaves the drawer whose name and device are empty.
  expect(getCashMgtObject({}, drawers, 'Bar')).toBe(drawers[2])
})

test('a staff account comes as a copy that may be changed', () => {
  // Object.freeze is shallow, so the roles are frozen separately to show that the copy is deep.
  const accounts = [Object.freeze({ user_id: 5, roles: Object.freeze(['waiter']) })]
  const copy = getStaffDataWithId(accounts, '5')!
  expect(copy).toEqual(accounts[0])
  expect(Object.isFrozen(copy.roles)).toBe(false)
  expect(getStaffDataWithId(accounts, '6')).toBeNull()
})

test('sub-categories that are switched off or unknown are not available', () => {
  const list = [
    { id: 1, status: 1 },
    { id: 2, status: 9 },
  ]
  expect(['1', 2, 3, undefined].map((id) => isSubCategoryAvailable(list, id))).toEqual([true, false, false, false])
})
