import { beforeEach, describe, expect, test, vi } from 'vitest'
import { showToast } from '../../platform/toast'
import { ActionTypes, type AppAction } from '../../store'
import {
  cash_mgt,
  cash_mgt_entry,
  order_billing,
  order_detail,
  type Bill,
  type InputOf,
  type Payment,
} from '../schema'
import { newRecord } from '../schema/records'
import { openCounter } from './counter.fixture'

vi.mock('../../platform/storage')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast', () => ({ showToast: vi.fn() }))
vi.spyOn(console, 'warn').mockImplementation(() => {})

let counter: ReturnType<typeof openCounter>
beforeEach(() => {
  vi.clearAllMocks()
  counter = openCounter()
})

function placed(order_id: string, bill: InputOf<typeof order_billing>, order: InputOf<typeof order_detail> = {}) {
  const [orderKey, billKey] = counter.realm.write((edit) => [
    edit.create(order_detail, { order_id, order_no: `no ${order_id}`, ...order })._id,
    edit.create(order_billing, { order_id, paid: 0, balance: bill.bill_total, ...bill })._id,
  ])
  return {
    get order() { return counter.realm.objectForPrimaryKey(order_detail, orderKey)! },
    get bill() { return counter.realm.objectForPrimaryKey(order_billing, billKey)! },
  }
}
type Placed = ReturnType<typeof placed>

const drawer = () => counter.realm.objects(cash_mgt).records[0].cash_in_drawer
const entries = () => counter.realm.objects(cash_mgt_entry).records
const payment = (payment_id: string, amount: number): Payment =>
  newRecord(order_billing.fields.payments.list, { payment_id, amount, status: 1 })
/** The copy of a bill as a payment screen hands it over. */
const withPayment = (bill: Bill, paid: Payment, more: Partial<Bill> = {}): Bill => ({
  ...bill,
  payments: [...bill.payments, paid],
  paid: bill.paid! + paid.amount!,
  balance: bill.balance! - paid.amount!,
  ...more,
})
const select = ({ order }: Placed, orderBill: Bill): AppAction =>
  ({ type: ActionTypes.SET_SELECTED_ORDER, payload: { orderDetail: order, orderBill } })
const add: AppAction = { type: ActionTypes.SET_INIT_PAYMENT_ADDITION, payload: true }
const cash: AppAction = { type: ActionTypes.SET_INIT_CASH_MGT_ENTRY, payload: true }

describe('a payment', () => {
  test('in cash settles the bill, fills the drawer and opens it, all once', async () => {
    const table = placed('a', { bill_total: 25.5 })
    await counter.press(select(table, withPayment(table.bill, payment('p', 25.5))), add, cash)
    expect(table.bill).toMatchObject({ paid: 25.5, balance: 0, payments: [{ payment_id: 'p' }] })
    expect(entries()).toMatchObject([{ type: 'cash-in', amount: 25.5, txn_id: 'p', reason: 'Invoice complete #no a' }])
    expect([drawer(), counter.drawerKicks]).toEqual([225.5, [true]])
    expect(showToast).toHaveBeenCalledExactlyOnceWith('CASH-IN Done successfully')
    expect(counter.state.dashboard).toMatchObject({ paymentSuccess: true, initiatePaymentAddition: false })
    expect(counter.state.realmReducer.initiateCashMgtEntry).toBe(false)

    await counter.press(add, cash)
    expect([drawer(), entries().length, counter.drawerKicks.length]).toEqual([225.5, 1, 1])
  })

  test('by card leaves the drawer alone; one for a guest is no success of the whole bill', async () => {
    const guests = [{ guest_id: 'g', bill_total: 10, balance: 10, payment_ids: [] }, { guest_id: 'h', balance: 10 }]
    const table = placed('a', { bill_total: 20, guests })
    const [guest, other] = table.bill.guests
    const paidGuest = { ...guest, balance: 0, paid: 10, payment_ids: ['p'] }
    const copy = withPayment(table.bill, payment('p', 10), { guests: [paidGuest, other] })
    await counter.press({ type: ActionTypes.SET_GUEST_ID, payload: 'g' }, select(table, copy), add)
    expect(table.bill).toMatchObject({ paid: 10, balance: 10, guests: [paidGuest, other] })
    expect([drawer(), counter.drawerKicks, counter.state.dashboard.paymentSuccess]).toEqual([200, [], false])
  })

  test('joins those that other tills have taken meanwhile', async () => {
    const table = placed('a', { bill_total: 50 })
    const copy = withPayment(table.bill, payment('mine', 50))
    counter.realm.write((edit) => {
      const bill = edit.objectForPrimaryKey(order_billing, table.bill._id)!
      Object.assign(bill, { payments: [payment('theirs', 30)], paid: 30, balance: 20 })
    })
    await counter.press(select(table, copy), add)
    expect(table.bill).toMatchObject({ paid: 80, balance: -30 })
    expect(table.bill.payments.map(({ payment_id }) => payment_id)).toEqual(['theirs', 'mine'])
  })

  test('that is not stored moves no cash, and the screens see the bill as it is', async () => {
    const table = placed('a', { bill_total: 20 })
    const broken = { ...payment('p', 20), epoch: 0.5 }
    await counter.press(select(table, withPayment(table.bill, broken)), add, cash)
    expect([entries(), drawer(), counter.drawerKicks]).toEqual([[], 200, []])
    expect(showToast).toHaveBeenCalledExactlyOnceWith('Something went wrong')
    expect(counter.state.dashboard.selectedOrderBill).toBe(table.bill)
    await counter.press(select(table, withPayment(table.bill, payment('p', 20))), add, cash)
    expect([table.bill.balance, drawer()]).toEqual([0, 220])
  })

  test('for merged bills is entered for each of them', async () => {
    const tables = [placed('a', { bill_total: 10 }), placed('b', { bill_total: 20 }), placed('c', { bill_total: 5 })]
    const guests = [newRecord(order_billing.fields.guests.list, { guest_id: 'g', balance: 0 })]
    const billRecords = tables.map(({ bill }) =>
      withPayment(bill, payment(`p${bill.order_id}`, bill.balance!), { guests }))
    const detailRecords = tables.map(({ order }) => order)
    await counter.press(
      ...['a', 'b', 'c'].map((payload) => ({ type: ActionTypes.ADD_MERGE_BILL_IDS, payload }) as const),
      { type: ActionTypes.SET_MERGE_BILL_RECORDS, payload: { billRecords, detailRecords } },
      add, cash,
    )
    expect(tables.map(({ bill }) => [bill.balance, bill.guests.length])).toEqual([[0, 1], [0, 1], [0, 1]])
    expect(entries().map(({ amount, reason }) => [amount, reason])).toEqual([
      [10, 'Invoice complete #no a'], [20, 'Invoice complete #no b'], [5, 'Invoice complete #no c'],
    ])
    expect([drawer(), counter.drawerKicks.length]).toEqual([235, 1])
  })

  test.each([[1, 2], [2, 5]])('of an order to be paid first (rule %i) leaves it at status %i', async (rule, status) => {
    counter = openCounter({ settings: { global: { enable_pre_paid_order: 1, pre_paid_order: rule } } })
    await counter.press()
    const items = [{ order_item_id: 'x', item_status: 0 }, { order_item_id: 'y', item_status: 3 }]
    const table = placed('a', { bill_total: 8 }, { order_status: 5, pay_with_cash: 1, items })
    await counter.press(select(table, withPayment(table.bill, payment('p', 8))), add, cash)
    expect(table.order.order_status).toBe(status)
    expect(table.order.items.map(({ item_status }) => item_status)).toEqual([status === 2 ? 1 : 0, 3])
  })
})

test('a split keeps what a guest has paid at another till since', async () => {
  const guests = [{ guest_id: 'g', balance: 10, payment_ids: [] }, { guest_id: 'h', balance: 10, payment_ids: [] }]
  const table = placed('a', { bill_total: 20, guests })
  const copy = table.bill
  counter.realm.write((edit) => {
    Object.assign(edit.objects(order_billing)[0].guests[0], { balance: 0, paid: 10, payment_ids: ['p'] })
  })
  const split = { ...copy, guests: copy.guests.map((guest) => ({ ...guest, balance: 8 })) }
  await counter.press(select(table, split), { type: ActionTypes.INIT_UPDATE_GUESTS, payload: true })
  expect(table.bill.guests.map(({ balance }) => balance)).toEqual([0, 8])
})

test('a deleted cash payment leaves bill, journal and drawer, whatever is in that', async () => {
  const table = placed('a', { bill_total: 10 })
  await counter.press(select(table, withPayment(table.bill, payment('p', 10))), add, cash)
  counter.realm.write((edit) => {
    edit.objects(cash_mgt)[0].cash_in_drawer = 0
  })
  const copy = { ...table.bill, payments: [{ ...table.bill.payments[0], status: 4 }], paid: 0, balance: 10 }
  await counter.press(
    { type: ActionTypes.SET_DELETING_PAYMENT_ID, payload: 'p' }, select(table, copy),
    { type: ActionTypes.SET_INIT_PAYMENT_DELETION, payload: true },
    { type: ActionTypes.SET_INIT_DEL_CASH_MGT_ENTRY, payload: true },
  )
  expect(table.bill).toMatchObject({ paid: 0, balance: 10, payments: [{ status: 4 }] })
  expect([entries(), drawer()]).toEqual([[], -10])
  expect(counter.state.dashboard).toMatchObject({ initiatePaymentDeletion: false, deletingPaymentId: null })
})
