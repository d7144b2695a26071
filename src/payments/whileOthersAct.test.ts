import { beforeEach, expect, test, vi } from 'vitest'
import { recordPayment } from '../../backend/payments/recordPayment'
import { isLeftOpen } from '../billing/splits'
import { nowInSeconds } from '../common/clock'
import { openCounter, settled } from '../database/jobs/counter.fixture'
import {
  order_billing,
  order_detail,
  order_detail_itemsSchema,
  order_detail_void_itemsSchema,
  type Bill,
} from '../database/schema'
import { newRecord } from '../database/schema/records'
import { showAlert } from '../platform/alert'
import { ActionTypes } from '../store'
import { billOf, settling } from './bills.fixture'
import { paymentTurn } from './onlinePayments'
import { cashMethod, withPayment } from './paymentRecords'
import { isSettledAsWhole } from './settlement'
import { takePayment } from './takePayment'
import { tellOverpayments } from './tellOverpayments'

vi.mock('../platform/storage')
vi.mock('../platform/timers')
vi.mock('../platform/toast')
vi.mock('../platform/alert', () => ({ showAlert: vi.fn(() => closeAlert) }))
vi.spyOn(console, 'warn').mockImplementation(() => {})

const closeAlert = vi.fn()
let counter: ReturnType<typeof openCounter>

beforeEach(async () => {
  vi.clearAllMocks()
  counter = openCounter()
  counter.store.dispatch({ type: ActionTypes.SET_DEVICE_IDENTIFIER, payload: 'a' })
  counter.realm.write((edit) => {
    const ids = { order_id: 'ours', restaurant_id: '12' }
    edit.create(order_detail, { ...ids, order_status: 2, order_type: 0, order_seq: '7', table_no: '4' })
    edit.create(order_billing, { ...ids, bill_total: 40, balance: 40, paid: 0 })
  })
  await counter.press({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: 'ours' })
})

/** The server, or another till. */
async function change(write: (bill: Bill) => void): Promise<void> {
  counter.realm.write((edit) => write(edit.objects(order_billing, { order_id: 'ours' })[0]))
  await settled()
}
const payElsewhere = (payment_id: string, amount: number) =>
  change((bill) => recordPayment(bill, { payment_id, amount, device_id: 'b' }))

test('staff are told what to give back as soon as too much has come in, and no more once it is given back', async () => {
  const stop = tellOverpayments(counter.store)
  await change((bill) => Object.assign(bill, { bill_total: 30, balance: 30 }))
  await takePayment(counter.store, { method: cashMethod, amount: 30 })
  expect(showAlert).not.toHaveBeenCalled()

  await counter.press({ type: 'SET_NAVIGATION', payload: 'Lock Screen' })
  await payElsewhere('card', 30)
  expect(showAlert).not.toHaveBeenCalled()
  await counter.press({ type: 'SET_NAVIGATION', payload: 'Dashboard' })
  expect(showAlert).toHaveBeenCalledExactlyOnceWith(
    'Give back RM 30.00',
    expect.stringContaining('#7'),
    expect.anything(),
  )

  expect(closeAlert).not.toHaveBeenCalled()
  await change((bill) => Object.assign(bill, { bill_total: 20, balance: -40 }))
  expect(closeAlert).toHaveBeenCalledOnce()
  expect(showAlert).toHaveBeenLastCalledWith('Give back RM 40.00', expect.anything(), expect.anything())
  counter.realm.write((edit) => void (edit.objects(order_detail)[0].is_refunded = 1))
  await settled()
  expect(closeAlert).toHaveBeenCalledTimes(2)
  stop()
})

test('a till that starts again tells of money that nobody has read about yet, and then no more', async () => {
  const start = async () => {
    const stop = tellOverpayments(counter.store)
    await settled()
    stop()
  }
  await payElsewhere('cash', 40)
  await start()
  expect(showAlert).not.toHaveBeenCalled()
  await payElsewhere('card', 40)
  for (let times = 0; times < 2; times++) await start()
  expect(showAlert).toHaveBeenCalledTimes(2)
  vi.mocked(showAlert).mock.lastCall![2][0].onPress!()
  await start()
  expect(showAlert).toHaveBeenCalledTimes(2)
})

test.each([
  ['twice', 40, 1],
  ['in two halves', 20, 0],
])('a till that starts after a void tells of a bill that was paid %s', async (_, amount, times) => {
  const dish = { item_quantity: 1, item_price: 20, original_price: 20, base_qty: 1, item_status: 1 }
  counter.realm.write((edit) => {
    const [order] = edit.objects(order_detail)
    order.items = [newRecord(order_detail_itemsSchema, { ...dish, order_item_id: 'satay' })]
    const voided = { ...dish, order_item_id: 'rojak', void_at: nowInSeconds() + 60 }
    order.void_items = [newRecord(order_detail_void_itemsSchema, voided)]
  })
  for (const half of ['first', 'second']) await payElsewhere(half, amount)
  await change((bill) => Object.assign(bill, { bill_total: 20, balance: 20 - bill.paid! }))
  const stop = tellOverpayments(counter.store)
  await settled()
  stop()
  expect(showAlert).toHaveBeenCalledTimes(times)
})

test('what staff have typed is used up by a payment at their till, not by one elsewhere', async () => {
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
  const stateOf = (bill: Bill) => [...bill.guests.map((share) => isLeftOpen(bill, share)), isSettledAsWhole(bill)]

  const own = pay(billOf(40, { guests }), 20, 'x')
  const part = pay(own, 10)
  expect([own, part, pay(part, 10)].map(stateOf)).toEqual([
    [false, false, false],
    [false, true, true],
    [false, false, false],
  ])
})
