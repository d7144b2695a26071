import { expect, test } from 'vitest'
import { nowInSeconds } from '../common/clock'
import { order_billing, order_detail, rd, type InputOf } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { getCouponDict, getFeeName, getDictForTopup } from './bill/billTexts'
import { declineDishes, type DeclineReason } from './decline/declineDishes'
import { newItemUntil } from './dishes/dishLists'
import { deleteRefusal, orderTypeOf, revertRefusal } from './orderRules'
import { paymentStateOf } from './paymentState'
import { phaseOf } from './terminal/terminalPayment'

type OrderInput = InputOf<typeof order_detail>
type BillInput = InputOf<typeof order_billing>

const orderWith = (input: OrderInput) => newRecord(order_detail, { created_at: nowInSeconds(), ...input })
const billWith = (input: BillInput) => newRecord(order_billing, input)
const money = (amount: number | null | undefined) => `RM ${amount}`

test.each<[BillInput, string]>([
  [{ balance: 0.009 }, 'paid'],
  [{}, 'paid'],
  [{ balance: 5, paid: 1, payments: [{ payment_id: 'a', status: 2 }] }, 'partiallyPaid'],
  [
    {
      balance: 5,
      payments: [
        { payment_id: 'a', status: 2 },
        { payment_id: 'b', status: 4 },
      ],
    },
    'failed',
  ],
  [{ balance: 0.01 }, 'unpaid'],
])('a bill with %j is %s', (bill, state) => {
  expect(paymentStateOf(billWith(bill))).toBe(state)
})

test.each<[OrderInput, BillInput, string | null, string | null]>([
  [{}, {}, null, null],
  [{ is_refunded: 1, order_by: 'auto' }, {}, 'orderCantReverted', 'orderCantDeleted'],
  [{ order_by: 'auto' }, {}, 'thirdPartyAutoSyncedCantRevert', null],
  [{ created_at: nowInSeconds() - 2 * 86_400 }, {}, 'sameDayOrderOnly', 'orderCantBeDeleted'],
  [{}, { settlements: [{}] }, 'sameDayOrderOnly', 'orderCantBeDeleted'],
])('with %j and %j a revert meets %s and a deletion %s', (order, bill, revert, deletion) => {
  expect(revertRefusal(orderWith(order), billWith(bill))).toBe(revert)
  expect(deleteRefusal(orderWith(order), billWith(bill), true)).toBe(deletion)
})

test.each([
  ['corvana', 2],
  ['grab', 1],
  ['grab', 2],
  ['no longer listed', 1],
])('dishes added to an order of %s and type %i are priced for that', (platform, order_type) => {
  const offline_platforms = [
    { id: 'foodpanda', order_type: 1 },
    { id: 'grab', order_type: 1 },
  ]
  const entry = orderTypeOf(orderWith({ platform, order_type }), newRecord(rd, { offline_platforms }))
  expect(entry).toMatchObject({ platform, order_type })
})

test.each<[number, DeclineReason, number | undefined, unknown[]]>([
  [
    1,
    { option: 'itemNotAvailable', missing: ['b'] },
    6,
    [
      [1, 'Item not available'],
      [2, 'Available but declined'],
    ],
  ],
  [
    11,
    { option: 'fakeOrder', text: ' ' },
    6,
    [
      [3, 'Fake Order'],
      [3, 'Fake Order'],
    ],
  ],
  [
    5,
    { option: 'otherReason', text: 'Closing' },
    undefined,
    [
      [4, 'Closing'],
      [4, 'Closing'],
    ],
  ],
  [2, { option: 'fakeOrder', text: '' }, undefined, []],
])('declining in status %i for %j', (order_status, reason, statusAfter, reasons) => {
  const items = [['a', 3] as const, ['b', 0] as const, ['c', 0] as const].map(([order_item_id, item_status]) => ({
    order_item_id,
    item_status,
  }))
  const changes = declineDishes(orderWith({ order_status, items }), reason, 1000)
  const declined = changes.items?.filter(({ item_status }) => item_status === 5) ?? []
  expect(changes.order_status).toBe(statusAfter)
  expect(declined.map(({ decline_reason: why }) => [why?.decline_item_code, why?.decline_reason])).toEqual(reasons)
})

const unattended = { auto_accept: 5, paid_order_complete: 1 }

test.each([
  [{}, { item_status: 0, itr: 1 }, Infinity],
  [{}, { item_status: 0, itr: 1, order_by: 'MM' }, 0],
  [{ auto_accept: 1 }, { item_status: 0, itr: 1 }, 0],
  [{ auto_accept: 1 }, { item_status: 1, itr: 2 }, Infinity],
  [{ auto_accept: 1 }, { item_status: 3, itr: 3 }, 0],
  [unattended, { item_status: 3, itr: 3 }, 160_000],
  [unattended, { item_status: 3, itr: 2 }, 0],
])('with %j a guest’s dish %j is new until %d', (global, dish, until) => {
  const items = [
    { order_item_id: 'a', order_by: 'user', created_at: 100, ...dish },
    { order_item_id: 'b', itr: 3 },
  ]
  const order = orderWith({ order_status: 3, items })
  expect(newItemUntil(order.items[0], order, newRecord(rd, { settings: { global } }))).toBe(until)
})

const promotion = { coupon_id: '7', coupon_name: 'Raya', dtype: 'per', dvalue: 15 }

test.each<[OrderInput, number, string, string | null]>([
  [{}, -5, 'Discount', null],
  [{ coupon_id: 'mm_discount', dtype: 'fixed', dvalue: 5 }, -5, 'Discount', '(FLAT RM 5 OFF)'],
  [{ coupon_id: 'mm_discount', dtype: 'per', dvalue: 10 }, -5, 'Discount', '(10% OFF)'],
  [{ coupon_id: 'mm_topup', dtype: 'fixed', dvalue: 5 }, 5, 'Top Up', '(RM 5)'],
  [{ coupon_id: '7', dtype: '', coupon_name: 'raya' }, -5, 'Discount', 'RAYA'],
  [{ ...promotion, coupon_terms: { coupon_id: '7', value_ranges: [100], values: [5] } }, -5, 'Discount', 'Raya'],
  [{ ...promotion, coupon_terms: { coupon_id: '7', discount_type: 'sxgdo' } }, -5, 'Discount', 'Raya'],
  [{ ...promotion, coupon_terms: { coupon_id: 'earlier', value_ranges: [100] } }, -5, 'Discount', '(15% OFF)'],
  [{ coupon_id: '7', dtype: 'per', dvalue: 10 }, 0, 'Discount', null],
  [{ coupon_id: '7', dtype: 'per', dvalue: 10, order_by: 'auto' }, 0, 'Discount', '(10% OFF)'],
])('the discount line of %j with a fee of %d', (order, fee, label, terms) => {
  const bill = billWith({ fees: [{ id: 'coupon_discount', fee }] })
  expect(getCouponDict(orderWith(order), bill, 'running', money)).toEqual({ label, terms })
})

test('fees are named with their rate or reason, and a top-up to the cent', () => {
  const bill = billWith({
    fees: [
      { id: 'service_tax', fee_name: 'Service Charge @10%' },
      { id: 'coupon_discount', fee_name: 'Discount', reason: 'Birthday' },
      { id: 'topup', fee_name: 'Topup', fee: 5.5 },
    ],
  })
  expect(bill.fees.map((fee) => getFeeName(fee, orderWith({ coupon_id: 'mm_discount' }), bill))).toEqual([
    'Service Charge @10%',
    'Discount ("Birthday")',
    'Topup',
  ])
  expect(getDictForTopup(bill, money).terms).toBe('(RM 5.5)')
})

test.each([
  [1, 500, 'paid'],
  [2, 1, 'over'],
  [4, 240, 'running'],
  [4, 241, 'over'],
])('a terminal payment of status %i is at second %i %s', (status, now, phase) => {
  const started = {
    amount: 10,
    orderId: 'A',
    mergedOrderArr: [],
    isMergedObj: false,
    transactionId: 'T',
    startTime: 0,
    deadlineTime: 240,
    ptrId: 1,
    merchantId: 1,
  }
  const payments = [{ payment_id: 'a', status, transaction_id: 'T', payment_channel: 'pine-labs-pos-channel' }]
  expect(phaseOf(started, billWith({ payments }), now)).toBe(phase)
})
