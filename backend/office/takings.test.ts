/*
 * Checks how payments, refunds and the drawer's journal become takings, drawer moves and business
 * days. Most cases share one journal of a New Year's Eve shift that runs past midnight and holds
 * entries made twice, as by two tills that were apart. The refund cases build their own small bill
 * instead.
 */
import { expect, test } from 'vitest'
import { AppConstants } from '../../src/common/appConstants'
import {
  cash_mgt_entry,
  order_billing,
  order_billing_given_backSchema,
  order_billing_paymentsSchema,
  order_detail,
  rd,
} from '../../src/database/schema'
import { newRecord } from '../../src/database/schema/records'
import { cashMoves, daysOf, takingsOf } from './takings'

const { kOpenCashier, kCloseCashier, kCashIn, kCashOut, kDrawerKick } = AppConstants
/**
 * Seconds, as the journal has them. The fixed offset is that of Kuala Lumpur, so the results don't
 * depend on the time zone of the machine.
 */
const at = (time: string) => Date.parse(`${time}+08:00`) / 1000
const entry = (type: string, time: string, amount: number, more: object = {}) =>
  newRecord(cash_mgt_entry, { type, amount, created_at: at(time), counter_name: '', ...more })

const [open, opened] = ['2026-12-31T17:00', at('2026-12-31T17:00')]
const shift = { open_cashier_epoch: opened }
/**
 * The sums agree when the doubled refund counts once: 100 + 50 - 5.65 = 144.35. The first entry
 * comes before the opening and so belongs to no opened shift.
 */
const newYear = [
  entry(kCashIn, '2026-12-31T12:00', 3),
  entry(kOpenCashier, open, 100, shift),
  entry(kCashIn, '2027-01-01T00:30', 50, { ...shift, txn_id: 'paid' }),
  entry(kDrawerKick, '2027-01-01T00:40', 0, shift),
  // Two tills that hadn't heard of each other.
  entry(kCashOut, '2027-01-01T00:50', 5.65, { ...shift, txn_id: 'refund' }),
  entry(kCashOut, '2027-01-01T00:51', 5.65, { ...shift, txn_id: 'refund' }),
  entry(kCloseCashier, '2027-01-01T02:00', 144.35, shift),
  entry(kCloseCashier, '2027-01-01T02:01', 144.35, shift),
]

test('what two tills have entered apart went through the drawer once', () => {
  const told = cashMoves(newYear).map(({ type, amount }) => `${type} ${amount}`)
  expect(told.sort()).toEqual([
    'cash-in 3',
    'cash-in 50',
    'cash-out 5.65',
    'close-cashier 144.35',
    'drawer-kick 0',
    'open-cashier 100',
  ])
})

// Before the opening and after the last closing the calendar decides; at 01:59 the shift opened on
// the 31st is still running.
test.each([
  ['2026-12-31T16:00', '2026-12-31'],
  ['2026-12-31T23:00', '2026-12-31'],
  ['2027-01-01T01:59', '2026-12-31'],
  ['2027-01-01T09:00', '2027-01-01'],
])('what was paid at %s belongs to %s', (time, day) => {
  expect(daysOf(newRecord(rd, { time_zone: 'Asia/Kuala_Lumpur' }), newYear)(at(time))).toBe(day)
})

test('a cashier that nobody closes does not make one day of a week', () => {
  // The first two entries leave the opening without a closing. Ten hours after it the night still
  // counts to the 31st; 67 hours after it, past the limit of one day, the calendar decides.
  const dayOf = daysOf(newRecord(rd, { time_zone: 'Asia/Kuala_Lumpur' }), newYear.slice(0, 2))
  expect(['2027-01-01T03:00', '2027-01-03T12:00'].map((time) => dayOf(at(time)))).toEqual(['2026-12-31', '2027-01-03'])
})

test('money that went back is no sale, whichever server has noted it', () => {
  const payment = newRecord(order_billing_paymentsSchema, { payment_method: 'Cash', amount: 40, status: 1, epoch: 7 })
  // 40 paid on a bill of 34.35 leaves 5.65 to give back, hence the balance of -5.65.
  const bill = (more: object) =>
    newRecord(order_billing, { bill_total: 34.35, paid: 40, balance: -5.65, payments: [payment], ...more })
  const back = newRecord(order_billing_given_backSchema, { id: 'a', amount: 5.65, kind: 'cash', epoch: 9 })
  const sales = (order: object, more: object, moved = new Set<string>()) =>
    takingsOf(newRecord(order_detail, order), bill(more), moved).map(({ name, amount }) => [name, amount])
  expect(sales({}, {})).toEqual([['Cash', 40]])
  expect(sales({}, { balance: 0, given_back: [back] })).toEqual([
    ['Cash', 40],
    ['Refunds in cash', -5.65],
  ])
  // Another till has entered it without cash meanwhile.
  const unsure = { balance: 0, given_back: [{ ...back, kind: 'offline' }] }
  expect(sales({}, unsure, new Set(['a']))[1]).toEqual(['Refunds in cash', -5.65])
  // Here only the order is marked and the bill lists nothing given back, so the amount comes from
  // the bill's balance and the name doesn't mention cash.
  expect(sales({ is_refunded: 1 }, {})).toEqual([
    ['Cash', 40],
    ['Refunds', -5.65],
  ])
})
