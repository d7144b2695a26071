/*
 * Checks how a bill that is being settled responds to payments from elsewhere and to part
 * payments. The first test goes through the store and database that are set up anew before each
 * test; the second calls `withPayment` directly and feeds each resulting bill into the next
 * payment.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { recordPayment } from '../../backend/payments/recordPayment'
import { isLeftOpen } from '../billing/splits'
import { openCounter, settled } from '../database/jobs/counter.fixture'
import { order_billing, order_detail, type Bill } from '../database/schema'
import { ActionTypes } from '../store'
import { billOf, settling } from './bills.fixture'
import { paymentTurn } from './onlinePayments'
import { cashMethod, withPayment } from './paymentRecords'
import { isSettledAsWhole } from './settlement'
import { takePayment } from './takePayment'

vi.mock('../platform/storage')
vi.mock('../platform/timers')
vi.mock('../platform/toast')
vi.spyOn(console, 'warn').mockImplementation(() => {})

let counter: ReturnType<typeof openCounter>

beforeEach(async () => {
  vi.clearAllMocks()
  counter = openCounter()
  // This till is "a", while `payElsewhere` records its payments under "b"; the first test rests on
  // that difference.
  counter.store.dispatch({ type: ActionTypes.SET_DEVICE_IDENTIFIER, payload: 'a' })
  counter.realm.write((edit) => {
    const ids = { order_id: 'ours', restaurant_id: '12' }
    edit.create(order_detail, { ...ids, order_status: 2, order_type: 0, order_seq: '7', table_no: '4' })
    edit.create(order_billing, { ...ids, bill_total: 40, balance: 40, paid: 0 })
  })
  await counter.press({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: 'ours' })
})

/** The server, or another till. */
async function payElsewhere(payment_id: string, amount: number): Promise<void> {
  counter.realm.write((edit) =>
    recordPayment(edit, edit.objects(order_billing, { order_id: 'ours' })[0], { payment_id, amount, device_id: 'b' }),
  )
  await settled()
}

test('what staff have typed is used up by a payment at their till, not by one elsewhere', async () => {
  // A function, so that each call reads the state as it is by then.
  const turn = () => paymentTurn(counter.state)
  const before = turn()
  await payElsewhere('theirs', 5)
  expect(turn()).toBe(before)
  await takePayment(counter.store, { method: cashMethod, amount: 5 })
  expect(turn()).not.toBe(before)
})

test('a part payment of the whole bill pays no share of a split, and ends it', () => {
  const guests = ['x', 'y'].map((guest_id) => ({ guest_id, bill_total: 20, balance: 20, paid: 0 }))
  const stamp = { epoch: 0, device_id: 'b', counter_name: '' }
  const pay = (bill: Bill, amount: number, guest?: string) =>
    withPayment(settling([bill], guest), { method: cashMethod, amount }, stamp, 0.05)![0]
  // Lists whether x's share and then y's is left open, and last whether the bill is settled as a
  // whole.
  const stateOf = (bill: Bill) => [...bill.guests.map((share) => isLeftOpen(bill, share)), isSettledAsWhole(bill)]

  const own = pay(billOf(40, { guests }), 20, 'x')
  const part = pay(own, 10)
  // Of the 40, 20 is unpaid after x's own share, then 10, then nothing. The first payment names a
  // guest and leaves the split in force. The second names none, so both shares count as left open
  // and the bill as settled whole; the third pays the rest, and all three turn false.
  expect([own, part, pay(part, 10)].map(stateOf)).toEqual([
    [false, false, false],
    [false, true, true],
    [false, false, false],
  ])
})
