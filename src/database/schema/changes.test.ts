import { expect, test } from 'vitest'
import { merge } from './changes'
import { order_detail } from './index'

test('a record from before a list was declared takes what is added to the list', () => {
  const change = { id: 'off', order_item_id: 'satay', item_quantity: -1 }
  expect(merge(order_detail, { order_id: 'o' }, { dish_changes: { add: [change] } })).toEqual({
    order_id: 'o',
    dish_changes: [change],
  })
})
