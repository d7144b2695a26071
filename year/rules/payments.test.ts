/*
 * Gives tellsWhatGoesBack one order, one bill with two payments and one till, and compares the
 * faults it names with those expected.
 */
import { expect, test } from 'vitest'
import { order_billing, order_detail, rd } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { newRecord } from '../../src/database/schema/records'
import type { Till } from '../page/app'
import { tellsWhatGoesBack } from './payments'

// One till takes a little by card, another one the whole bill meanwhile. The server puts them in either order.
test.each([
  ['less than a coin', [1.72, 20_000], []],
  ['less than a coin, and came first', [20_000, 1.72], []],
  ['the bill once more', [20_000, 20_000], ['nobody knows that 20000 too much was paid for order 3-2']],
])('a till that tells of nothing is at fault unless too much was %s', (_, amounts, faults) => {
  // The id is made from the present time, since orders older than 28 days are passed over and the
  // last case would then find no fault.
  const order = newRecord(order_detail, { _id: objectIdAt(Date.now()), order_id: 'a', order_seq: '3-2', order_type: 2 })
  const payments = amounts.map((amount) => ({ amount, status: 1 }))
  // Against a total of 20,000 this is 1.72 too much in the first two cases, in either order, and
  // 20,000 in the last.
  const paid = amounts[0] + amounts[1]
  const bill = newRecord(order_billing, { order_id: 'a', bill_total: 20_000, paid, balance: 0, payments })
  const till = { billOf: () => bill, state: { realmReducer: { orderList: [order], orderBillingList: [bill] } } }
  const restaurant = newRecord(rd, { base_roundoff: 1000 })
  const books = { order_detail: [order], order_billing: [bill], rd: [restaurant], tills: [till as unknown as Till] }
  expect(tellsWhatGoesBack(books)).toEqual(faults)
})
