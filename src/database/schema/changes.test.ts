/*
 * Exercises `merge` on orders, with a record that lacks a list and with two patches that
 * `difference` made from one starting order.
 */
import { expect, test } from 'vitest'
import { givenPreset } from '../../billing/presets'
import { difference, merge } from './changes'
import { discount, order_detail } from './index'
import { newRecord } from './records'

test('a record from before a list was declared takes what is added to the list', () => {
  const change = { id: 'off', order_item_id: 'satay', item_quantity: -1 }
  expect(merge(order_detail, { order_id: 'o' }, { dish_changes: { add: [change] } })).toEqual({
    order_id: 'o',
    dish_changes: [change],
  })
})

test('of two promotions that tills give an order apart, the later holds with all of its terms', () => {
  const given = (coupon_id: string, value: number, min_amount: number) =>
    newRecord(order_detail, givenPreset(newRecord(discount, { coupon_id, value, min_amount })))
  // `c` has the same value 5 as `a`, so a patch of changed fields alone would leave the 10 of `b`
  // standing; `second` must carry unchanged terms too.
  const [before, one, two] = [given('a', 5, 50), given('b', 10, 80), given('c', 5, 80)]
  const [first, second] = [one, two].map((after) => difference(order_detail, before, after)!)
  expect(merge(order_detail, merge(order_detail, before, first), second)).toEqual(two)
})
