import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import {
  apart,
  backend,
  caughtUp,
  copiesOf,
  inStep,
  openDevice,
  orderOf,
  takeOrder,
  until,
  type Device,
} from '../database/jobs/tills.fixture'

import { readAsServer, writeAsServer, type Editor } from '../../backend/sync'
import { AppConstants } from '../common/appConstants'
import { getLocaleNumber } from '../common/money'
import { OrderStatus } from '../common/orderStatus'
import { newCashEntry } from '../database'
import { paidCopy, withoutPayment } from '../database/jobs/bills.fixture'
import { settled } from '../database/jobs/counter.fixture'
import {
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  order_detail,
  rd,
  rd_receipt_printersSchema,
  type BillingCounter,
  type CashDrawer,
} from '../database/schema'
import { newRecord } from '../database/schema/records'
import { apiClient } from '../net'
import { showToast } from '../platform/toast'
import { composeCashSlips } from '../print/composeSlips'
import { ActionTypes } from '../store'
import * as command from '../store/commands'
import {
  selectAbandonedDrawers,
  selectCounterName,
  selectDrawer,
  selectIsCashierClosed,
} from '../store/selectors/cashiers'
import { setCount } from './counting/denominations'
import { kickDrawer, moveCash } from './drawer'
import { entryOf } from './form/entryForm'
import { findClosedShift } from './report/closedShift'
import { keepReport } from './report/keepReport'
import { approveClosing, offerClosing, openCashier, startClosing, startCount } from './shift/steps'
import { tryWrite } from './till'

vi.mock('../print', () => ({ startPrinting: vi.fn() }))

const { kOpenCashier, kCloseCashier, kCashIn, kCashOut, kDrawerKick } = AppConstants
let one: Device
let two: Device

beforeAll(async () => {
  vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true })
  one = await openDevice('8')
  two = await openDevice('9')
  await asServer((edit) => {
    for (const type of [cash_mgt, cash_mgt_entry]) for (const { _id } of edit.objects(type)) edit.delete(type, _id)
  })
  await until(() => !selectDrawer(one.state) && !selectDrawer(two.state))
})

afterAll(() => vi.useRealTimers())

const asServer = (write: (edit: Editor) => void) => writeAsServer(backend.pool, '1201', write)
const later = () => vi.setSystemTime(Date.now() + 2000)

function entry(till: Device, type: string, amount: number, drawer?: CashDrawer) {
  later()
  return newCashEntry(till.state, { type, amount, staff_name: 'Priya', reason: 'Test' }, drawer)
}
const open = (till: Device, float: number) => openCashier(till, entry(till, kOpenCashier, float))
const move = (till: Device, type: string, amount: number) => tryWrite(till, moveCash, entry(till, type, amount))
const abandonedAt = (till: Device) => selectAbandonedDrawers(till.state)[0]
const totalOf = (till: Device) => selectDrawer(till.state)?.cash_in_drawer

async function agreed() {
  await inStep()
  const cashOf = ({ state: { realmReducer: lists } }: Device) => [
    lists.cashMgtList,
    lists.cashMgtEntryList,
    lists.orderBillingList,
    lists.orderList,
  ]
  await vi.waitFor(() => expect(cashOf(one)).toEqual(cashOf(two)), 10_000)
}

/** The second till has no network meanwhile; the first one's doings reach the server first. */
async function twoOffline(work: () => unknown) {
  two.goOnline(false)
  await work()
  await caughtUp(one)
  two.goOnline(true)
  await agreed()
}

async function payCash(till: Device, id: string, paymentId: string, amount: number) {
  later()
  const { order, bill } = copiesOf(till, id)
  const paid = paidCopy(bill, paymentId, { amount })
  const counter_name = selectCounterName(till.state)
  const payments = paid.payments.map((each) => ({ ...each, payment_method: 'Cash', counter_name }))
  await till.ask(command.addPayment, { order, bill: { ...paid, payments }, isCash: true })
}

function complete(till: Device, id: string) {
  const { created_at } = entry(till, kDrawerKick, 0)
  till.realm.write((edit) => {
    const order = edit.objectForPrimaryKey(order_detail, orderOf(till, id)._id)!
    Object.assign(order, { order_status: OrderStatus.Served, completed_at: created_at, finished_at: created_at })
  })
}

/** Closes, with a manager where it takes one. The report is there at once, whatever becomes of the till. */
function close(till: Device, counted: number, drawer?: CashDrawer) {
  const closing = entry(till, kCloseCashier, counted, drawer)
  offerClosing(till, closing)
  const attempt = till.state.realmReducer.closeCashierReportObject
  if (attempt) approveClosing(till, attempt)
  const reports = till.realm.objects(cash_report, { where: { close_cashier_txn_id: closing.txn_id } }).records
  expect(reports).toHaveLength(1)
  return { closing, off: attempt?.excess_or_Short_amount ?? 0, report: reports[0] }
}

describe('two tills on one drawer', () => {
  test('that both create and open it apart have one record, one float and all takings', async () => {
    await twoOffline(() => {
      tryWrite(two, kickDrawer, entry(two, kDrawerKick, 0))
      open(two, 150)
      move(two, kCashIn, 3)
      open(one, 150)
      move(one, kCashOut, 200)
    })
    expect(await readAsServer(backend.pool, '1201', cash_mgt)).toMatchObject([{ cash_in_drawer: -47 }])

    open(two, 500)
    expect(showToast).toHaveBeenLastCalledWith('The cashier has been opened at another till')
    const { off, report } = close(two, 0)
    expect([off, report.opening_cash_float, report.expected_cash_in_drawer]).toEqual([47, '150', '-47'])
    await agreed()
  })

  test('the report adds up after a void, a deleted payment and a refund, in the records as on paper', async () => {
    open(one, 200.1)
    const [family, couple] = [await takeOrder(one, ['N01', 'N12']), await takeOrder(two, ['N02'])]
    await agreed()
    const paid = copiesOf(one, family).bill.bill_total!
    await twoOffline(async () => {
      await payCash(one, family, 'family', paid)
      await payCash(two, couple, 'by mistake', 7.35)
      await two.ask(command.deletePayment, withoutPayment(copiesOf(two, couple), 'by mistake'))
      await payCash(two, couple, 'deposit', 5.2)
      move(two, kCashIn, 1000.1)
      move(one, kCashOut, 30.3)
    })
    one.realm.write((edit) => void edit.objectForPrimaryKey(order_detail, orderOf(one, family)._id)!.items.pop())
    await one.ask(command.repriceAfterVoid, { order: orderOf(one, family) })
    complete(one, family)
    await agreed()
    const refund = -copiesOf(one, family).bill.balance!
    expect(refund).toBeGreaterThan(0)
    await apiClient.post(AppConstants.addRefund, { order_id: family, request_type: 'cash' })
    await until(() => orderOf(two, family).is_refunded)
    await agreed()

    const plain = (amount: number) => String(Math.round(amount * 100) / 100)
    const expected = 200.1 + paid + 5.2 + 1000.1 - 30.3 - refund
    setCount(two.store, '100.00', 12)
    setCount(two.store, '0.05', 3)
    const { closing, off, report } = close(two, 1200.15)
    expect(report).toMatchObject({
      opening_cash_float: '200.1',
      total_cash_in: plain(paid + 1005.3),
      cash_in_sales: plain(paid),
      cash_in_others: '1005.3',
      total_cash_out: plain(30.3 + refund),
      expected_cash_in_drawer: plain(expected),
      actual_cash_in_drawer: '1200.15',
      excess_short_cash: plain(1200.15 - expected),
      cash_count_enabled: 1,
    })
    expect(String(off)).toBe(report.excess_short_cash)
    expect(report.denominations).toContainEqual({ key: 'hundred', value: '100.00', count: 12 })
    expect(two.state.realmReducer.denominations).toBeNull()

    await settled()
    const paper = composeCashSlips(two.store, { kind: 'cashier-report', ...findClosedShift(two.state, closing)! })
    for (const amount of [expected, off]) expect(JSON.stringify(paper)).toContain(`RM ${getLocaleNumber('MY', amount)}`)

    // The deposit is deleted in the next shift.
    await agreed()
    open(one, 100)
    await one.ask(command.deletePayment, withoutPayment(copiesOf(one, couple), 'deposit'))
    expect(close(one, 94.8)).toMatchObject({ off: 0, report: { excess_short_cash: '0', cash_count_enabled: 0 } })
    await agreed()
  })

  test('a closing and cash that arrive late leave the next shift alone', async () => {
    open(one, 100)
    await agreed()
    await twoOffline(async () => {
      move(two, kCashIn, 20)
      close(one, 120)
      open(one, 80)
      close(two, 120)
    })
    expect([one, two].map(totalOf)).toEqual([80, 80])
    const { off, report } = close(two, 80)
    // The store knows of the late closing by now, and not of this one yet.
    const leave = keepReport(two.store, () => {})
    await agreed()
    leave()
    expect(off).toBe(0)
    for (const each of [report, two.state.user.cashierReport]) {
      expect(each).toMatchObject({ actual_cash_in_drawer: '80', expected_cash_in_drawer: '80' })
    }
  })

  test('cash that a till takes after the next opening, of which it has not heard, is in the next shift', async () => {
    open(one, 100)
    await agreed()
    const closed = { report: { _id: '' } }
    await apart(() => {
      Object.assign(closed, close(one, 100))
      open(one, 100)
      move(two, kCashIn, 20)
      return caughtUp(two)
    }, [one])
    expect(two.realm.objectForPrimaryKey(cash_report, closed.report._id)).toMatchObject({ excess_short_cash: '0' })
    expect([one, two].map(totalOf)).toEqual([120, 120])
    expect(close(two, 120).off).toBe(0)
    await agreed()
  })

  test('cash that goes back after the next opening, of which its till has not heard, leaves the next shift', async () => {
    open(one, 100)
    const id = await takeOrder(one, ['N01'])
    await payCash(one, id, 'regretted', 10)
    await agreed()
    const closed = { report: { _id: '' } }
    await twoOffline(async () => {
      Object.assign(closed, close(one, 110))
      open(one, 80)
      await two.ask(command.deletePayment, withoutPayment(copiesOf(two, id), 'regretted'))
    })
    expect(two.realm.objectForPrimaryKey(cash_report, closed.report._id)).toMatchObject({ excess_short_cash: '0' })
    expect([one, two].map(totalOf)).toEqual([70, 70])
    expect(close(one, 70).off).toBe(0)
    await agreed()
  })

  test('an order that a till completed without a network is in the sales of its shift, until it is reverted', async () => {
    open(one, 100)
    await agreed()
    const id = await takeOrder(two, ['N01'])
    const paid = copiesOf(two, id).bill.bill_total!
    await payCash(two, id, 'late', paid)
    await agreed()
    const closed = { report: { _id: '' } }
    await twoOffline(() => {
      complete(two, id)
      Object.assign(closed, close(one, 100 + paid))
    })
    const sales = () => one.realm.objectForPrimaryKey(cash_report, closed.report._id)!.cash_in_sales
    expect(sales()).toBe(String(paid))
    // A till brings it back to a restored server as it was before the order was completed.
    const report = one.realm.objectForPrimaryKey(cash_report, closed.report._id)!
    await asServer((edit) => edit.delete(cash_report, report._id))
    await agreed()
    one.realm.write((edit) => edit.create(cash_report, { ...report, cash_in_sales: '0' }))
    await until(() => sales() === String(paid))
    await apiClient.patch(AppConstants.revertOrder, { order_id: id })
    await until(() => sales() === '0')
    await agreed()
  })

  test('a report on the screen stays with its own closing when the other till closes too', async () => {
    open(one, 50)
    await agreed()
    let leave = () => {}
    await twoOffline(async () => {
      offerClosing(one, entry(one, kCloseCashier, 50))
      leave = keepReport(one.store, () => {})
      close(two, 45)
    })
    leave()
    expect(one.state.user.cashierReport.actual_cash_in_drawer).toBe('50')
  })
})

describe('another till acts while a form is open', () => {
  /** What staff type into a closing form that they opened earlier. */
  const fillIn = (till: Device, amount: number) => {
    later()
    const form = { staffName: 'Priya', amount, amountError: null, reason: 'eodUpdate', typedReason: '' } as const
    return entryOf(till.state, kCloseCashier, form)
  }
  const told = () => vi.mocked(showToast).mock.lastCall![0]

  test('a manager closes only what was counted', async () => {
    open(one, 100)
    await agreed()
    startCount(one.store, selectDrawer(one.state)!)
    startClosing(one)
    offerClosing(one, fillIn(one, 99))
    const counted = one.state.realmReducer.closeCashierReportObject!
    move(two, kCashIn, 40.35)
    await agreed()
    approveClosing(one, counted)
    const { popup, realmReducer } = one.state
    expect([popup.closeCashierTallyVisible, totalOf(one)]).toEqual([true, 140.35])
    expect(realmReducer.closeCashierReportObject).toMatchObject({ hasMoved: true, excess_or_Short_amount: -41.35 })

    approveClosing(one, realmReducer.closeCashierReportObject!)
    await agreed()
    expect(totalOf(one)).toBe(0)
  })

  test('a form closes the shift for which it was opened, and no other', async () => {
    open(one, 100)
    await agreed()
    startCount(one.store, selectDrawer(one.state)!)
    startClosing(one)
    close(two, 100)
    open(two, 100)
    await agreed()
    offerClosing(one, fillIn(one, 100))
    expect([told(), totalOf(one), one.state.popup.closeCashierMainVisible]).toEqual([
      'The cashier has been closed at another till',
      100,
      false,
    ])
  })

  test('no cash goes through a closed drawer, nor out of a shift that was reported', async () => {
    const id = await takeOrder(one, ['N01'])
    await payCash(one, id, 'reported', 10)
    await agreed()
    const { report } = close(two, 110)
    await agreed()
    move(one, kCashOut, 30)
    expect([told(), totalOf(one)]).toEqual(['Cashier is closed. To Cash Out Open cashier first !', 0])
    const deletion = () => one.ask(command.deletePayment, withoutPayment(copiesOf(one, id), 'reported'))
    await deletion()
    expect(told()).toBe('Please Open the Cashier First')

    open(two, 50)
    await agreed()
    await twoOffline(async () => {
      await deletion()
      expect(close(one, 40).off).toBe(0)
      open(one, 80)
      await two.ask(command.deletePayment, withoutPayment(copiesOf(two, id), 'reported'))
    })
    expect([totalOf(one), totalOf(two)]).toEqual([80, 80])
    expect(two.realm.objectForPrimaryKey(cash_report, report._id)).toEqual(report)
    close(one, 80)
    await agreed()
  })

  test('cash that a till took without a network is in the report of its shift', async () => {
    open(one, 100)
    await agreed()
    const closed = { report: { _id: '' } }
    await twoOffline(() => {
      move(two, kCashIn, 20)
      Object.assign(closed, close(one, 120))
    })
    const report = two.realm.objectForPrimaryKey(cash_report, closed.report._id)
    expect(report).toMatchObject({ total_cash_in: '20', expected_cash_in_drawer: '120', excess_short_cash: '0' })
  })
})

test('with billing counters each has its drawer, and a shift that ran before a change of counters can be closed', async () => {
  const standing = { status: 1, device_ids: ['device'] }
  const arrange = (multiple_cashier: number, names: string[]) =>
    asServer((edit) => {
      const [restaurant] = edit.objects(rd)
      restaurant.settings!.global!.multiple_cashier = multiple_cashier
      restaurant.receipt_printers = names.map((counter_name) =>
        newRecord(rd_receipt_printersSchema, { ...standing, counter_name }),
      )
    })
  open(one, 30)
  await agreed()
  await arrange(1, ['Front', 'Bar'])
  for (const [till, counter_name] of [
    [one, 'Front'],
    [two, 'Bar'],
  ] as const) {
    await until(() => till.state.realmReducer.restaurantDetail!.settings!.global!.multiple_cashier)
    await till.press(
      { type: ActionTypes.SET_DEVICE_IDENTIFIER, payload: `device at ${counter_name}` },
      { type: ActionTypes.SET_CURRENT_BILLING_COUNTER, payload: { counter_name } as BillingCounter },
    )
  }
  expect(close(two, 30, abandonedAt(two))).toMatchObject({ off: 0, report: { counter_name: '' } })
  await agreed()
  expect(selectIsCashierClosed(two.state)).toBe(true)
  open(one, 100)
  open(two, 0)
  const id = await takeOrder(one, ['N01'])
  await payCash(one, id, 'mistaken', 2)
  await agreed()
  await two.ask(command.deletePayment, withoutPayment(copiesOf(two, id), 'mistaken'))
  await agreed()
  expect([one, two].map(totalOf)).toEqual([100, 0])
  await twoOffline(async () => {
    await payCash(one, id, 'front', 4)
    await payCash(two, id, 'bar', 6.5)
  })
  complete(one, id)
  await agreed()

  const bar = { counter_name: 'Bar', device_id: 'device at Bar', cash_in_sales: '6.5', expected_cash_in_drawer: '6.5' }
  expect(close(two, 6.5)).toMatchObject({ off: 0, report: bar })
  await agreed()
  expect([one, two].map(totalOf)).toEqual([104, 0])
  const front = { counter_name: 'Front', cash_in_sales: '4', cash_in_others: '0', excess_short_cash: '-0.05' }
  expect(close(one, 103.95)).toMatchObject({ off: -0.05, report: front })

  // A shift is its counter's, whichever of its devices opens it, takes cash and closes it.
  await two.press({ type: ActionTypes.SET_CURRENT_BILLING_COUNTER, payload: one.state.dashboard.currentBillingCounter })
  await agreed()
  open(two, 70)
  await agreed()
  move(two, kCashIn, 40.35)
  await agreed()
  // A waiter's phone stands at no counter: what it deletes leaves the drawer that has taken it.
  await two.press({ type: ActionTypes.SET_CURRENT_BILLING_COUNTER, payload: null })
  await two.ask(command.deletePayment, withoutPayment(copiesOf(two, id), 'front'))
  await agreed()
  const shared = { counter_name: 'Front', total_cash_in: '40.35', total_cash_out: '4', excess_short_cash: '0' }
  expect(close(one, 106.35)).toMatchObject({ off: 0, report: shared })

  // Renamed or given up in the middle of its shift, a counter's drawer can be closed anywhere, and takes no cash.
  for (const [multiple_cashier, names] of [
    [1, ['Bar', 'Terrace']],
    [0, []],
  ] as const) {
    await agreed()
    open(one, 5)
    await agreed()
    await arrange(multiple_cashier, [...names])
    const counter = multiple_cashier ? ({ counter_name: 'Terrace' } as BillingCounter) : null
    await two.press({ type: ActionTypes.SET_CURRENT_BILLING_COUNTER, payload: counter })
    await until(() => abandonedAt(two))
    move(two, kCashIn, 2)
    expect([selectIsCashierClosed(two.state), abandonedAt(two)!.cash_in_drawer]).toEqual([true, 5])
    open(two, 40)
    await agreed()
    move(two, kCashIn, 2)
    await agreed()
    expect([totalOf(two), abandonedAt(two)!.cash_in_drawer]).toEqual([42, 5])
    const last = { counter_name: 'Front', expected_cash_in_drawer: '5' }
    expect(close(two, 5, abandonedAt(two))).toMatchObject({ off: 0, report: last })
    expect(close(two, 42).off).toBe(0)
    await agreed()
    expect(abandonedAt(two)).toBeUndefined()
    await arrange(1, ['Front', 'Bar'])
    await until(() => one.state.realmReducer.restaurantDetail!.receipt_printers[0]?.counter_name === 'Front')
  }
})
