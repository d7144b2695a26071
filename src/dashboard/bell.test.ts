/*
 * Checks how long the bell rings for dishes that guests add. Besides statuses and age, a row names
 * only what departs from a guest's second round with both rules on.
 */
import { expect, test } from 'vitest'
import { order_detail } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { bellDuration } from './bell'

const now = 1_000_000

test.each([
  { order_status: 2, item_status: 1, age: 900, rings: Infinity },
  { order_status: 2, item_status: 1, age: 900, acceptsDineIn: false, rings: 0 },
  { order_status: 2, item_status: 1, age: 900, order_by: 'MM', rings: 0 },
  { order_status: 2, item_status: 1, age: 0, itr: 1, rings: 0 },
  { order_status: 3, item_status: 3, age: 60, rings: 60_000 },
  { order_status: 3, item_status: 3, age: 61, rings: 0 },
  { order_status: 3, item_status: 3, age: 5, progresses: false, rings: 0 },
  { order_status: 4, item_status: 4, age: 5, rings: 0 },
])('%j', (row) => {
  const { order_status, item_status, age, rings } = row
  const { itr = 2, order_by = 'user', acceptsDineIn = true, progresses = true } = row
  // now is in milliseconds but created_at in seconds: an age of 60 gives 1000 - 60 = 940, exactly
  // a minute ago, which still rings, while 61 does not.
  const items = [{ order_item_id: 'a', itr, item_status, created_at: now / 1000 - age }]
  const order = newRecord(order_detail, { order_status, order_by, items })
  expect(bellDuration(order, { acceptsDineIn, progresses }, now)).toBe(rings)
})
