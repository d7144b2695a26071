import { expect, test } from 'vitest'
import { Realm, type OwedPrint } from '../../database'
import { order_detail, SyncedSchemas } from '../../database/schema'
import type { RootState } from '../../store'
import { unvoidAndTell } from './voidAndTell'

test.each([
  { why: 'the kitchen has read that it is off', atVoid: 1, rest: null, isTold: true },
  { why: 'the others have been served since', atVoid: 2, rest: 4, isTold: true },
  { why: 'only the others were accepted after the void', atVoid: 0, rest: 1, isTold: true },
  { why: 'nobody has accepted it yet', atVoid: 0, rest: null, isTold: false },
  { why: 'it was on the table by then', atVoid: 4, rest: 4, isTold: false },
  { why: 'the restaurant prints no voids', atVoid: 1, rest: null, isTold: false, void_enabled: 0 },
])('a dish is put back, and $why: printed $isTold', async ({ atVoid, rest, isTold, void_enabled = 1 }) => {
  const realm = new Realm('test', SyncedSchemas)
  const line = (item_status: number) => ({ order_item_id: 'satay', item_quantity: 2, item_status, itr: 1 })
  const state = { realmReducer: { restaurantDetail: { settings: { print: { void_enabled } } } }, dashboard: {} }
  realm.write((edit) => {
    const items = rest === null ? [] : [line(rest)]
    const order = edit.create(order_detail, { order_status: 3, items, void_items: [line(atVoid)] })
    unvoidAndTell(edit, order, { orderItemId: 'satay', quantity: 1 }, state as RootState)
  })
  const told = { kind: 'unvoidItem', orderItemId: 'satay', quantity: 1 } satisfies OwedPrint
  await realm.announced()
  await Promise.resolve()
  expect(realm.owes.map(({ what }) => what)).toMatchObject(isTold ? [told] : [])
})
