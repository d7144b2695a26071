import { beforeEach, expect, test, vi } from 'vitest'
import { recordPayment } from '../../backend/payments/recordPayment'
import type { Editor } from '../database/engine/editor'
import { openCounter, settled } from '../database/jobs/counter.fixture'
import { cash_mgt, order_billing, order_detail, restaurant_user, type Bill, type InputOf } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { mergeBills } from '../shared/openPaymentScreen'
import { ActionTypes } from '../store'
import { receivedPayments } from './onlinePayments'
import { cashMethod } from './paymentRecords'
import { selectSettlement } from './settlement'
import { selectChange } from './success/change'
import { takePayment } from './takePayment'

vi.mock('../platform/device')
vi.mock('../platform/storage')
vi.mock('../platform/timers')
vi.mock('../platform/toast')
vi.spyOn(console, 'warn').mockImplementation(() => {})

let counter: ReturnType<typeof openCounter>
beforeEach(() => {
  vi.clearAllMocks()
  counter = openCounter({
    settings: { print: { post_settle: 1 }, global: { enable_pre_paid_order: 1, pre_paid_order: 7 } },
  })
  const payload = newRecord(restaurant_user, { user_name: 'Priya' })
  counter.store.dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload })
})

async function place(order_id: string, total: number, order: InputOf<typeof order_detail> = {}) {
  const ids = { order_id, restaurant_id: '12' }
  counter.realm.write((edit) => {
    edit.create(order_detail, { ...ids, order_status: 2, ...order })
    edit.create(order_billing, { ...ids, bill_total: total, balance: total, paid: 0 })
  })
  await counter.press({ type: ActionTypes.SET_SETTLING_ORDER_ID, payload: order_id })
}

const payCash = (amount: number) => takePayment(counter.store, { method: cashMethod, amount })
const printed = () => counter.owedPrints
const drawer = () => counter.realm.objects(cash_mgt).records[0].cash_in_drawer

test('cash settles the order that the screen holds, whatever the desk selects, and only once', async () => {
  await place('other', 9)
  await place('ours', 42.3)
  await counter.press({ type: ActionTypes.SET_SELECTED_ORDER_ID, payload: 'other' })
  expect(await payCash(50)).toBe(true)
  expect(selectSettlement(counter.state)).toMatchObject({ orderIds: ['ours'], due: 0, isPaid: true })
  expect(await payCash(50)).toBe(false)
  expect([drawer(), counter.state.dashboard.cashRemaining]).toEqual([242.3, -7.7])
  expect(printed()).toMatchObject([{ kind: 'finalBill', order: { order_id: 'ours' }, staffName: 'Priya' }])
})

test('the change is that of the payment made here, whatever else has come in, and goes when that is deleted', async () => {
  await place('a', 40.35)
  const change = async (write: (bill: Bill, edit: Editor) => void) => {
    counter.realm.write((edit) => write(edit.objects(order_billing)[0], edit))
    await settled()
    return selectChange(counter.state)
  }
  expect(await change(() => {})).toBe(0)
  await payCash(50)
  expect(await change((bill, edit) => recordPayment(edit, bill, { payment_id: 'card', amount: 40.35 }))).toBe(9.65)
  expect(await change((bill) => void (bill.payments[0].status = 4))).toBe(0)
})

test('the change for merged orders stays the same when one of them is cancelled before it is handed over', async () => {
  await place('a', 34.7)
  await place('b', 148)
  const { orderList, orderBillingList } = counter.state.realmReducer
  mergeBills(counter.store.dispatch, [...orderList], [...orderBillingList])
  await payCash(200)
  expect(selectChange(counter.state)).toBe(17.3)
  counter.realm.write((edit) => void (edit.objects(order_detail, { order_id: 'a' })[0].order_status = 6))
  await settled()
  expect(selectChange(counter.state)).toBe(17.3)
})

test('an order that waited for its payment prints the dockets of every round in place of the bill', async () => {
  const items = [1, 2].map((itr) => ({ order_item_id: `dish ${itr}`, item_quantity: 1, item_status: 0, itr }))
  await place('ours', 10, { order_status: 1, order_type: 0, pay_with_cash: 1, items })
  await payCash(10)
  expect(printed()).toMatchObject([
    { kind: 'acceptOrderPrint', itr: 1, staffName: 'Priya' },
    { kind: 'acceptOrderPrint', itr: 2, staffName: 'Priya' },
  ])
})

test('a write that fails leaves the bill open and prints nothing', async () => {
  await place('ours', 10)
  vi.spyOn(counter.realm, 'write').mockImplementation(() => {
    throw new Error('The disk is full')
  })
  expect(await payCash(10)).toBe(false)
  expect(selectSettlement(counter.state)).toMatchObject({ due: 10, isPaid: false })
  expect(printed()).toEqual([])
})

test('merged bills owe their sum, and a failed online payment on them is not received', async () => {
  await place('a', 30)
  await place('b', 10)
  await counter.press(...['b', 'a'].map((payload) => ({ type: ActionTypes.ADD_MERGE_BILL_IDS, payload })))
  const before = selectSettlement(counter.state)
  await place('unrelated', 5)
  expect(selectSettlement(counter.state)).toBe(before)

  counter.realm.write((edit) => {
    const [bill] = edit.objects(order_billing, { order_id: 'a' })
    Object.assign(bill, { payments: [{ payment_id: 'refused', status: 2, amount: 40 }] })
  })
  await settled()
  await payCash(20)
  expect(selectSettlement(counter.state)).toMatchObject({ kind: 'merged', due: 20 })
  expect(receivedPayments(counter.state).map(({ amount }) => amount)).toEqual([5, 15])
  expect(drawer()).toBe(220)
})
