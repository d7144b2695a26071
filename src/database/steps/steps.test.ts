/*
 * Runs the steps of an order against a real `Realm` and checks what ends up stored, so that
 * `decideStep` and `writeStep` are tested together. `counterWith` sets up one order with its bill
 * and hands back `take`, which runs a step in a write of its own, and `stored`, which reads the
 * order afterwards. Two tables cover the steps that go through and those that are refused. The
 * tests after them follow what a step leaves besides the order's status: dockets owed, kitchen
 * counters on the dishes and the record of a used coupon.
 */
import { expect, test, vi } from 'vitest'
import { Realm } from '../engine/realm'
import {
  menu_items,
  order_billing,
  order_detail,
  rd,
  sub_category,
  SyncedSchemas,
  user_coupon,
  type InputOf,
} from '../schema'
import { newRecord } from '../schema/records'
import type { Step } from './decideStep'
import { writeStep } from './writeStep'

// Vitest hoists this call above the imports, so the modules imported above it already load with
// the mock.
vi.mock('../../platform/device')

const prepared = { mark_order_prepared_user: 1 }
/**
 * Completing by payment needs both flags: `paid_order_complete` without `mark_order_prepared_user`
 * leaves the order as it is.
 */
const zeroStep = { ...prepared, paid_order_complete: 1 }
const prepaid = { enable_pre_paid_order: 1, pre_paid_order: 1 }
const cash = { pay_with_cash: 1 }

interface Given {
  /**
   * What is still owed. The default of 10 makes `complete` answer 'payFirst'; 0.004 passes as
   * paid, 0.01 doesn't. A negative balance is enough for `complete` but not for `completePaid`,
   * which wants the exact amount.
   */
  balance?: number
  global?: object
  order?: InputOf<typeof order_detail>
  discount?: number
}

/** An order whose every dish is a batch of its own. */
function counterWith(order_status: number, dishes: number[], { balance = 10, global, order, discount = 0 }: Given) {
  const realm = new Realm('steps', SyncedSchemas)
  // Dish statuses [3, 0, 0] become batches 1, 2 and 3, so accepting the two new dishes must report
  // [2, 3].
  const items = dishes.map((item_status, at) => ({ order_item_id: `dish ${at}`, item_status, itr: at + 1 }))
  const id = realm.write((edit) => {
    edit.create(order_billing, { order_id: 'A', balance, fees: [{ id: 'coupon_discount', fee: discount }] })
    // `order` is spread last, so a test can replace `items` altogether. The fixed `_id` matters
    // too: the id of a coupon's record is derived from it.
    return edit.create(order_detail, { _id: 'a'.repeat(24), order_id: 'A', order_status, items, ...order })._id
  })
  const take = (step: Step) => realm.write((edit) => writeStep(edit, id, step, newRecord(rd, { settings: { global } })))
  return { realm, take, stored: () => realm.objectForPrimaryKey(order_detail, id)! }
}

// The columns are step, order status, dish statuses, setup, then the expected order status, dish
// statuses and accepted batches. Steps that send nothing to the kitchen leave out the last one,
// which then matches an undefined `acceptedBatches`. Dishes at 5 or 6 are declined and must keep
// their status.
test.each<[Step, number, number[], Given, number, number[], number[]?]>([
  ['accept', 1, [0], {}, 2, [1], [1]],
  ['accept', 1, [0], { global: prepared, order: { is_reverted: 1 } }, 2, [1], [1]],
  ['accept', 1, [0, 5, 6], { global: prepared, balance: 0 }, 3, [3, 5, 6], [1]],
  ['accept', 1, [0], { global: zeroStep, balance: -0.5 }, 3, [3], [1]],
  ['accept', 1, [0], { global: zeroStep, balance: 0 }, 4, [4], [1]],
  ['accept', 1, [0], { global: { ...prepaid, pre_paid_order: 2 }, order: cash }, 2, [1], [1]],
  ['accept', 5, [3, 0, 0], { global: zeroStep, balance: 0 }, 2, [3, 1, 1], [2, 3]],
  ['accept', 11, [0], { global: prepaid, order: cash }, 12, [0], [1]],
  ['acceptPaid', 5, [2, 0], { global: prepaid, order: cash, balance: 0.004 }, 2, [2, 1], [2]],
  ['startPreparing', 2, [3, 1], {}, 3, [3, 2]],
  ['startPreparing', 5, [1, 5], {}, 3, [2, 5]],
  ['markPrepared', 3, [2, 5], {}, 3, [3, 5]],
  ['markPrepared', 3, [3, 1, 0], {}, 3, [3, 3, 3]],
  ['markPrepared', 5, [2, 5], {}, 5, [3, 5]],
  ['complete', 3, [3, 5, 6], { balance: 0.004 }, 4, [4, 5, 6]],
  ['complete', 5, [3, 5], { balance: -2 }, 4, [4, 5]],
  ['completePaid', 2, [1], { global: zeroStep, balance: 0 }, 4, [4]],
])('%s takes status %i with dishes %j and %j to %i', (step, status, dishes, given, after, dishesAfter, batches) => {
  const { take, stored } = counterWith(status, dishes, given)
  const outcome = take(step)
  expect(outcome).toHaveProperty('changes')
  // Comparing with 'payFirst' first narrows the type, as a string has no `acceptedBatches`.
  expect(outcome !== 'payFirst' && outcome?.acceptedBatches).toEqual(batches)
  expect(stored().order_status).toBe(after)
  expect(stored().items.map(({ item_status }) => item_status)).toEqual(dishesAfter)
})

test.each<[Step, number, number[], Given, 'payFirst' | null]>([
  ['accept', 1, [0], { global: prepaid, order: cash }, 'payFirst'],
  ['accept', 5, [3, 0], { global: prepaid, order: cash }, 'payFirst'],
  ['complete', 3, [3], { balance: 0.01 }, 'payFirst'],
  ['complete', 5, [3], {}, 'payFirst'],
  ['accept', 2, [1], {}, null],
  ['accept', 6, [0], {}, null],
  ['complete', 5, [3, 0], { balance: 0 }, null],
  ['acceptPaid', 1, [0], { global: prepaid, order: cash }, null],
  ['acceptPaid', 1, [0], { order: cash, balance: 0 }, null],
  ['completePaid', 6, [5], { global: zeroStep, balance: 0 }, null],
  ['completePaid', 4, [4], { global: zeroStep, balance: 0 }, null],
  ['completePaid', 5, [3, 0], { global: zeroStep, balance: 0 }, null],
  ['completePaid', 3, [3], { global: zeroStep, balance: 0, order: { is_reverted: 1 } }, null],
  ['completePaid', 3, [3], { global: zeroStep, balance: -1 }, null],
  ['completePaid', 3, [3], { global: { paid_order_complete: 1 }, balance: 0 }, null],
])('%s leaves status %i with dishes %j and %j as it is', (step, status, dishes, given, outcome) => {
  const { take, stored } = counterWith(status, dishes, given)
  const before = stored()
  expect(take(step)).toBe(outcome)
  // `toBe` compares identity: a refused step must not even replace the stored record with an equal
  // one.
  expect(stored()).toBe(before)
})

test('of a batch that the kitchen has in part, it gets the rest', async () => {
  const items = [
    { order_item_id: 'by staff', item_status: 1, itr: 2 },
    { order_item_id: 'by a guest', item_status: 0, itr: 2 },
  ]
  const { realm, take } = counterWith(5, [], { order: { items } })
  const owed: unknown[] = []
  realm.payDebts(async ({ what }) => void owed.push(what))
  take('accept')
  await realm.announced()
  expect(owed).toEqual([{ kind: 'acceptOrderPrint', itr: 2, dishes: ['by a guest'] }])
})

test('who gets the docket of a dish stays with it, whatever the menu says later', () => {
  const parts = [{ mapped_item_id: 'tea' }, { mapped_item_id: 'satay', kitchen_counter_id: 'grill' }]
  const items = [{ order_item_id: '1', item_id: 'set', item_status: 0, itr: 1, is_combo_item: 1, combo_items: parts }]
  const { realm, take, stored } = counterWith(1, [], { order: { items } })
  // The menu is written after the order, so the step itself must look the counters up. The set
  // takes its own, the tea falls back on its subcategory, and the satay keeps the one it had.
  realm.write((edit) => {
    edit.create(menu_items, { id: 'set', kitchen_counter_id: 'wok, grill' })
    edit.create(menu_items, { id: 'tea', subcategory_id: 'drinks' })
    edit.create(sub_category, { id: 'drinks', kitchen_counters: [{ kitchen_counter_id: 'bar', status: 1 }] })
  })
  take('accept')
  const [{ kitchen_counter_id, combo_items }] = stored().items
  expect([kitchen_counter_id, ...combo_items.map((part) => part.kitchen_counter_id)]).toEqual([
    'wok,grill',
    'bar',
    'grill',
  ])
})

test.each<[Given, object[]]>([
  [{}, []],
  [{ discount: -5 }, [{ coupon_id: 'mm_discount', coupon_code: 'By Restaurant', coupon_amount: -5, order_id: 'A' }]],
  [{ discount: -5, order: { coupon_id: 'mm_topup' } }, [{ coupon_amount: 5 }]],
])('an order with %j that is completed, reverted and completed again has used %j', (given, uses) => {
  const { realm, take, stored } = counterWith(3, [3], { ...given, balance: 0 })
  take('complete')
  // Only the order's status goes back; the dish stays at 4. As that isn't below `Prepared`, the
  // next step is `complete` again.
  realm.write((edit) => void (edit.objectForPrimaryKey(order_detail, stored()._id)!.order_status = 3))
  take('complete')
  expect(realm.objects(user_coupon).records).toMatchObject(uses)
})

test('two devices that complete an order by themselves write one record of its coupon', () => {
  const ids = [1, 2].map(() => {
    const { realm, take } = counterWith(3, [3], { global: zeroStep, discount: -5, balance: 0 })
    take('completePaid')
    return realm.objects(user_coupon).records.map(({ _id }) => _id)
  })
  // Eight characters of the order's id and sixteen of a hash make 24.
  expect(ids[0]).toEqual([expect.stringMatching(/^[\da-f]{24}$/)])
  expect(ids[1]).toEqual(ids[0])
})
