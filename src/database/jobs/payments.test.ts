/*
 * Checks how payments, their deletion, splits and discounts change the stored bill, the cash
 * drawer and its journal. Each test puts an order and its bill into a fresh counter, prepares a
 * changed copy as a payment screen would, and sends it through a command. It then reads the stored
 * records again and compares them with sums worked out by hand. The copy is often made before
 * something else changes the bill, because tills work side by side and the job has to merge the
 * two.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { refundsOfGuest } from '../../billing/refunds'
import { showToast } from '../../platform/toast'
import { ActionTypes } from '../../store'
import { addMergedPayment, addPayment, deletePayment, saveSplit, setOrderDiscount } from '../../store/commands'
import { cash_mgt, cash_mgt_entry, order_billing, order_detail, type Bill, type InputOf, type Payment } from '../schema'
import { newRecord } from '../schema/records'
import { paidCopy, splitCopies, splitOf, withoutPayment } from './bills.fixture'
import { openCounter } from './counter.fixture'

vi.mock('../../platform/device')
vi.mock('../../platform/storage')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast')
vi.spyOn(console, 'warn').mockImplementation(() => {})

let counter: ReturnType<typeof openCounter>
beforeEach(() => {
  // Clears the recorded calls but keeps the mocked behaviour, so toasts are counted anew in each
  // test while console.warn stays silent.
  vi.clearAllMocks()
  counter = openCounter()
})

/**
 * Stores an unpaid bill with its order. The spreads come last, so a test can override the
 * defaults, as the last one does with paid 30 and balance -10. The getters look the records up by
 * key at each read, so an expectation after a command sees what is stored then and not what was
 * stored at the start.
 */
function placed(order_id: string, bill: InputOf<typeof order_billing>, order: InputOf<typeof order_detail> = {}) {
  const [orderKey, billKey] = counter.realm.write((edit) => [
    edit.create(order_detail, { order_id, order_no: `no ${order_id}`, order_type: 0, ...order })._id,
    edit.create(order_billing, { order_id, paid: 0, balance: bill.bill_total, ...bill })._id,
  ])
  return {
    get order() {
      return counter.realm.objectForPrimaryKey(order_detail, orderKey)!
    },
    get bill() {
      return counter.realm.objectForPrimaryKey(order_billing, billKey)!
    },
  }
}
type Placed = ReturnType<typeof placed>

/** Three guests who have had the same, for 100 together. */
async function splitTable(id = 'a'): Promise<Placed> {
  // Three portions at 30 make the item_total of 90. The bill_total of 100 doesn't divide evenly by
  // three, so the guests owe 33.34, 33.33 and 33.33.
  const totals = { item_total: 90, bill_total: 100, savings: 0, earnings: 0, tax: 0 }
  const table = placed(id, totals, { items: [{ order_item_id: 'x', item_quantity: 3, item_price: 30 }] })
  await counter.ask(saveSplit, splitCopies(table, { g: [1], h: [1], i: [1] }))
  return table
}

const owed = ({ bill }: Placed) => bill.guests.map(({ balance }) => balance)
/**
 * A fresh counter starts with 200 in the drawer, which the sums below build on.
 */
const drawer = () => counter.realm.objects(cash_mgt).records[0].cash_in_drawer
const entries = () => counter.realm.objects(cash_mgt_entry).records
const payment = (payment_id: string, amount: number): Payment =>
  newRecord(order_billing.fields.payments.list, { payment_id, amount, status: 1 })
/** The copy of a bill as a payment screen hands it over. */
const withPayment = (bill: Bill, paid: Payment): Bill => ({
  ...bill,
  payments: [...bill.payments, paid],
  paid: bill.paid! + paid.amount!,
  balance: bill.balance! - paid.amount!,
})
/**
 * Resolves to whether the payment was stored: false stands for a job that failed, so the call
 * itself doesn't throw.
 */
const take = ({ order }: Placed, bill: Bill, isCash = true) => counter.ask(addPayment, { order, bill, isCash })

describe('a payment', () => {
  test('in cash settles the bill, fills the drawer and opens it, all once', async () => {
    const table = placed('a', { bill_total: 25.5 })
    await take(table, withPayment(table.bill, payment('p', 25.5)))
    expect(table.bill).toMatchObject({ paid: 25.5, balance: 0, payments: [{ payment_id: 'p' }] })
    expect(entries()).toMatchObject([{ type: 'cash-in', amount: 25.5, txn_id: 'p', reason: 'Invoice complete #no a' }])
    expect([drawer(), counter.drawerKicks]).toEqual([225.5, [true]])
    expect(showToast).toHaveBeenCalledExactlyOnceWith('CASH-IN Done successfully')
    expect(counter.state.dashboard).toMatchObject({ paymentSuccess: true, initiatePaymentAddition: false })
    expect(counter.state.realmReducer.initiateCashMgtEntry).toBe(false)

    // The screen's copy holds payment p already. Nothing new is found on it, so the job returns
    // before the toast and the drawer, and 225.5 stays 200 + 25.5.
    await take(table, counter.state.dashboard.selectedOrderBill!)
    expect([drawer(), entries().length, counter.drawerKicks.length]).toEqual([225.5, 1, 1])
  })

  test('by card leaves the drawer alone; one for a guest is no success of the whole bill', async () => {
    const table = await splitTable()
    // With a guest chosen, the job sets up no listener for the success of the whole bill, so
    // paymentSuccess stays false. The guest must therefore be set before the payment is taken.
    await counter.press({ type: ActionTypes.SET_GUEST_ID, payload: 'g' })
    const bill = paidCopy(table.bill, 'p', { guest: 'g' })
    expect(await take(table, bill, false)).toBe(true)
    expect(table.bill).toMatchObject({ paid: 33.34, balance: 66.66, guests: bill.guests })
    expect([drawer(), counter.drawerKicks, counter.state.dashboard.paymentSuccess]).toEqual([200, [], false])
  })

  test('by card of some cents leaves a rest in coins, which ends the bill', async () => {
    // The smallest coin is 0.05. After 10.03 by card, 16.10 leaves 6.07, which becomes 6.05;
    // paying that ends the bill at 16.08, although the total was 16.10.
    counter = openCounter({ base_roundoff: 0.05, round_off_close: 0 })
    const table = placed('odd', { bill_total: 16.1 })
    await take(table, paidCopy(table.bill, 'card', { amount: 10.03 }), false)
    expect(table.bill.balance).toBe(6.05)
    await take(table, paidCopy(table.bill, 'cash', { amount: 6.05 }))
    expect(table.bill).toMatchObject({ paid: 16.08, balance: 0 })
  })

  test('of the last guest leaves no cent open, and its deletion opens that share again', async () => {
    const table = await splitTable()
    // The uneven shares add up to exactly 100. Deleting the payment of h then opens 33.33 for h
    // alone.
    for (const guest of ['g', 'h', 'i']) {
      await take(table, paidCopy(table.bill, guest, { guest }))
    }
    expect(table.bill).toMatchObject({ paid: 100, balance: 0 })
    await counter.ask(deletePayment, withoutPayment(table, 'h'))
    expect([table.bill.balance, owed(table)]).toEqual([33.33, [0, 33.33, 0]])
  })

  test('of the whole table ends its split, until that is deleted', async () => {
    const table = await splitTable()
    await take(table, paidCopy(table.bill, 'own', { guest: 'g' }))
    // This payment names no guest. 46.66 of the bill is still open after it, yet no guest owes a
    // share any more. Once it is deleted, the 33.34 of g still counts and the other two owe 33.33
    // each.
    await take(table, paidCopy(table.bill, 'part', { amount: 20 }))
    expect(owed(table)).toEqual([0, 0, 0])
    await counter.ask(deletePayment, withoutPayment(table, 'part'))
    expect([table.bill.balance, owed(table)]).toEqual([66.66, [0, 33.33, 33.33]])
  })

  test('on an older copy keeps the split that was saved meanwhile', async () => {
    const table = await splitTable()
    // Both copies say that there are no guests, as if they were taken before the split. The stored
    // guests must survive, and the payment of the whole bill brings their balances to 0.
    const bill = paidCopy({ ...table.bill, guests: [] }, 'p')
    await counter.ask(addPayment, { order: { ...table.order, guests: [] }, bill, isCash: true })
    expect([table.order.guests.length, owed(table)]).toEqual([3, [0, 0, 0]])
  })

  test('joins those that other tills have taken meanwhile', async () => {
    const table = placed('a', { bill_total: 50 })
    const copy = withPayment(table.bill, payment('mine', 50))
    // The other till's payment is written after the copy was made, so the copy knows nothing of
    // it. Both count: 30 + 50 = 80 paid on a bill of 50, and the balance of -30 is what was paid
    // too much.
    counter.realm.write((edit) => {
      const bill = edit.objectForPrimaryKey(order_billing, table.bill._id)!
      Object.assign(bill, { payments: [payment('theirs', 30)], paid: 30, balance: 20 })
    })
    await take(table, copy, false)
    expect(table.bill).toMatchObject({ paid: 80, balance: -30 })
    expect(table.bill.payments.map(({ payment_id }) => payment_id)).toEqual(['theirs', 'mine'])
  })

  test('leaves what the bill says, whatever balance the screen shows', async () => {
    const table = placed('a', { bill_total: 20 })
    // The screen claims a balance of 0, but the stored one is worked out from the bill: 20 - 50 =
    // -30.
    await take(table, { ...withPayment(table.bill, payment('p', 50)), balance: 0 })
    expect(table.bill).toMatchObject({ paid: 50, balance: -30 })
  })

  test('that is not stored moves no cash, and the screens see the bill as it is', async () => {
    const table = placed('a', { bill_total: 20 })
    // An epoch of 0.5 makes the write fail as a whole, so neither the journal nor the drawer keeps
    // a trace of it. The screen's copy is replaced by the stored bill, and a sound payment goes
    // through afterwards.
    const broken = { ...payment('p', 20), epoch: 0.5 }
    const bill = withPayment(table.bill, broken)
    expect(await take(table, bill)).toBe(false)
    expect([entries(), drawer(), counter.drawerKicks]).toEqual([[], 200, []])
    expect(showToast).toHaveBeenCalledExactlyOnceWith('Something went wrong')
    expect(counter.state.dashboard.selectedOrderBill).toBe(table.bill)
    await take(table, withPayment(table.bill, payment('p', 20)))
    expect([table.bill.balance, drawer()]).toEqual([0, 220])
  })

  test('for merged bills is entered for each of them', async () => {
    const tables = [placed('a', { bill_total: 10 }), placed('b', { bill_total: 20 }), await splitTable('c')]
    const bills = tables.map(({ bill }) => paidCopy(bill, `p${bill.order_id}`))
    // More than one merged id makes the job take the merged bills instead of the selected one.
    // Each gets its own journal entry, 10 + 20 + 100 on top of 200, but the drawer opens just
    // once.
    await counter.press(...['a', 'b', 'c'].map((payload) => ({ type: ActionTypes.ADD_MERGE_BILL_IDS, payload })))
    await counter.ask(addMergedPayment, { orders: tables.map(({ order }) => order), bills, isCash: true })
    expect(tables.map((table) => [table.bill.balance, owed(table)])).toEqual([
      [0, []],
      [0, []],
      [0, [0, 0, 0]],
    ])
    expect(entries().map(({ amount, reason }) => [amount, reason])).toEqual([
      [10, 'Invoice complete #no a'],
      [20, 'Invoice complete #no b'],
      [100, 'Invoice complete #no c'],
    ])
    expect([drawer(), counter.drawerKicks.length]).toEqual([330, 1])
  })

  test.each([
    [1, 2],
    [2, 5],
  ])('of an order to be paid first (rule %i) leaves it at status %i', async (rule, status) => {
    counter = openCounter({ settings: { global: { enable_pre_paid_order: 1, pre_paid_order: rule } } })
    await counter.press()
    // Under rule 1 the order goes from status 5 to 2 and the first dish from 0 to 1. Under rule 2
    // both stay as they are. The dish at 3 is further on already and isn't set back in either
    // case.
    const items = [
      { order_item_id: 'x', item_status: 0 },
      { order_item_id: 'y', item_status: 3 },
    ]
    const table = placed('a', { bill_total: 8 }, { order_status: 5, pay_with_cash: 1, items })
    await take(table, withPayment(table.bill, payment('p', 8)))
    expect(table.order.order_status).toBe(status)
    expect(table.order.items.map(({ item_status }) => item_status)).toEqual([status === 2 ? 1 : 0, 3])
  })
})

test('a split keeps what a guest has paid at another till since', async () => {
  const table = await splitTable()
  // Made before h pays, so this split knows nothing of that payment. Two portions for g and the
  // paid one of h use up all three, which leaves none for k; g owes 100 - 33.33 = 66.67.
  const anew = splitCopies(table, { g: [2], k: [1] })
  await take(table, paidCopy(table.bill, 'p', { guest: 'h' }))
  await counter.ask(saveSplit, anew)
  expect([splitOf(table.order), owed(table)]).toEqual([{ g: [2], h: [1] }, [66.67, 0]])
})

test('what guests owe follows a discount that is taken back, and a split that is saved anew', async () => {
  const items = [30, 60].map((item_price, place) => ({ order_item_id: `${place}`, item_quantity: 1, item_price }))
  const totals = { item_total: 90, bill_total: 90, savings: 0, earnings: 0, tax: 0 }
  const table = placed('a', totals, { items, order_status: 2 })
  // The numbers are portions per dish: g has the second dish for 60, and h the first for 30.
  await counter.ask(saveSplit, splitCopies(table, { g: [0, 1], h: [1, 0] }))
  await take(table, paidCopy(table.bill, 'p', { guest: 'g' }))

  // 60 percent off turns 30 and 60 into 12 and 24. g has paid 60 already, but what is too much
  // there doesn't lower the share of h, so the balance is 12 and not 36 - 60.
  const discount = { id: 'mm_discount', name: '', type: 'per', value: 60, reason: '' }
  await counter.ask(setOrderDiscount, { order: table.order, discount })
  expect([table.bill.balance, owed(table)]).toEqual([12, [0, 12]])
  // Copied now but saved only at the end, after the discount has been taken back and given again.
  // It leaves h out.
  const before = splitCopies(table, { g: [0, 1] })
  await counter.ask(setOrderDiscount, { order: table.order, discount: null })
  expect([table.bill.balance, owed(table)]).toEqual([30, [0, 30]])

  // Nobody has the first dish any more: the table owes it, and the guest gets back what is too much for the second.
  await counter.ask(setOrderDiscount, { order: table.order, discount })
  await counter.ask(saveSplit, before)
  expect([table.bill.balance, owed(table)]).toEqual([12, [0]])
  // The second dish costs 24 with the discount, and g paid 60 for it, so 36 is to be given back.
  expect(refundsOfGuest('g', table.bill).open).toBe(36)
})

test('a deleted cash payment leaves bill and drawer, whatever is in that, and the journal tells of both', async () => {
  const table = placed('a', { bill_total: 10 })
  await take(table, paidCopy(table.bill, 'p'))
  counter.realm.write((edit) => {
    // Emptied by hand to show that the drawer has no lower limit: returning 10 from 0 leaves -10.
    // The deleted payment stays on the bill with status 4, and its cash-out entry names it in
    // returned_txn.
    edit.objects(cash_mgt)[0].cash_in_drawer = 0
  })
  await counter.ask(deletePayment, withoutPayment(table, 'p'))
  expect(table.bill).toMatchObject({ paid: 0, balance: 10, payments: [{ status: 4 }] })
  expect(drawer()).toBe(-10)
  expect(entries()).toMatchObject([
    { type: 'cash-in', amount: 10, txn_id: 'p' },
    { type: 'cash-out', amount: 10, returned_txn: 'p' },
  ])
  expect(counter.state.dashboard).toMatchObject({ initiatePaymentDeletion: false, deletingPaymentId: null })
})

test('what staff would give back later goes with the payment that it was of', async () => {
  // 30 was paid on a bill of 20, and the 10 too much was put off. Without that payment nothing is
  // left to give back, so put_off becomes null and the full 20 is owed again.
  const table = placed('a', { bill_total: 20, paid: 30, balance: -10, put_off: 10, payments: [payment('p', 30)] })
  await counter.ask(deletePayment, withoutPayment(table, 'p'))
  expect(table.bill).toMatchObject({ balance: 20, put_off: null })
})
