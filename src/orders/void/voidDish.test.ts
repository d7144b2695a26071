import { expect, test } from 'vitest'
import { newRecord, Realm } from '../../database'
import { order_billing, order_detail, SyncedSchemas, type InputOf, type Order } from '../../database/schema'
import { unvoidDish, voidDish } from './voidDish'

const by = { user_id: '9', user_name: 'Aisyah' }
const line = (order_item_id: string, item_quantity: number) => ({ order_item_id, item_quantity })

function orderWith(input: InputOf<typeof order_detail>, paidGuests: string[] = []) {
  const realm = new Realm('test', SyncedSchemas)
  const id = realm.write((edit) => edit.create(order_detail, { order_status: 3, ...input })._id)
  const bill = newRecord(order_billing, { guests: paidGuests.map((guest_id) => ({ guest_id, paid: 5, balance: 0 })) })
  const change = (block: (order: Order) => number) =>
    realm.write((edit) => block(edit.objectForPrimaryKey(order_detail, id)!))
  return {
    stored: () => realm.objectForPrimaryKey(order_detail, id)!,
    void: (orderItemId: string, quantity: number, reason = '') =>
      change((order) => voidDish(order, bill, { orderItemId, quantity, reason, by })),
    unvoid: (orderItemId: string, quantity: number) => change((order) => unvoidDish(order, { orderItemId, quantity })),
  }
}

test('voids of one dish add up in one entry with the latest reason, and take at most what is left', () => {
  const order = orderWith({ items: [line('rice', 5), line('tea', 1)] })
  expect([order.void('rice', 2, 'burnt'), order.void('rice', 1, 'cold')]).toEqual([2, 1])
  expect(order.stored()).toMatchObject({
    items: [line('rice', 2), line('tea', 1)],
    void_items: [
      { ...line('rice', 3), voided_by: by, decline_reason: { decline_item_code: 5, decline_reason: 'cold' } },
    ],
  })
  expect([order.void('rice', 4), order.void('rice', 1)]).toEqual([2, 0])
  expect(order.stored()).toMatchObject({ order_status: 3, items: [line('tea', 1)], void_items: [line('rice', 5)] })
})

test('the last dish takes the order with it', () => {
  const order = orderWith({ items: [line('tea', 1)] })
  order.void('tea', 1)
  const { finished_at } = order.stored()
  expect(finished_at).toBeGreaterThan(0)
  expect(order.stored()).toMatchObject({ order_status: 6, cancel_code: 2, completed_at: finished_at, items: [] })
})

test('a combo comes back whole, in parts and never more often than it was voided', () => {
  const combo_items = [{ item_name: 'Fries', quantity: '2' }]
  const order = orderWith({ items: [{ ...line('set', 3), combo_items, created_at: 100.75 }, line('tea', 1)] })
  order.void('set', 3)
  expect(order.unvoid('set', 1)).toBe(1)
  expect(order.stored().void_items).toMatchObject([{ ...line('set', 2), combo_items, created_at: 100 }])
  expect(order.unvoid('set', 9)).toBe(2)
  expect(order.stored()).toMatchObject({
    items: [line('tea', 1), { ...line('set', 3), combo_items, decline_reason: null }],
    void_items: [],
  })
})

test('a dish that was voided before anybody accepted it waits for that when it comes back, apart from its batch', () => {
  const served = { ...line('tea', 1), item_status: 3, itr: 1 }
  const note = 'no nuts'
  const void_items = [{ ...line('rice', 1), item_status: 0, itr: 1 }]
  const order = orderWith({ items: [served], void_items, special_notes: [{ itr: 1, note }] })
  order.unvoid('rice', 1)
  expect(order.stored()).toMatchObject({ order_status: 5, items: [served, { ...line('rice', 1), itr: 2 }] })
  expect(order.stored().special_notes.at(-1)).toMatchObject({ itr: 2, note })
})

test('what was accepted for later is with the kitchen, whatever its status says', () => {
  const order = orderWith({ items: [{ ...line('rice', 2), item_status: 0, confirmed_at: 100 }] })
  order.void('rice', 1)
  expect(order.stored().void_items).toMatchObject([{ ...line('rice', 1), item_status: 1 }])
})

test('once the kitchen has the rest of a dish, its entry no longer says that nobody has accepted it', () => {
  const [items, void_items] = [1, 0].map((item_status) => [{ ...line('rice', 1), item_status }])
  const order = orderWith({ items, void_items })
  order.void('rice', 1)
  expect(order.stored().void_items).toMatchObject([{ ...line('rice', 2), item_status: 1 }])
})

test.each([
  { voided: 1, left: { a: 2, b: 1, c: 2 }, why: 'a unit that is nobody’s goes first' },
  { voided: 2, left: { a: 2, c: 2 }, why: 'then that of the last guest who has yet to pay' },
  { voided: 5, left: { c: 1 }, why: 'those who have paid come last' },
])('voiding $voided of six shared units: $why', ({ voided, left }) => {
  const guests = Object.entries({ a: 2, b: 1, c: 2 }).map(([guest_id, units]) => ({
    guest_id,
    items: [line('rice', units)],
  }))
  const order = orderWith({ items: [line('rice', 6)], guests }, ['c'])
  order.void('rice', voided)
  const shares = order
    .stored()
    .guests.flatMap(({ guest_id, items }) => items.map((dish) => [guest_id, dish.item_quantity]))
  expect(Object.fromEntries(shares)).toEqual(left)
})
