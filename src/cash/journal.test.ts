import fc from 'fast-check'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { apart, backend, copiesOf, inStep, openDevice, takeOrder, type Device } from '../database/jobs/tills.fixture'

import { writeAsServer, type Editor } from '../../backend/sync'
import { cashBelongsToShifts } from '../../year/rules/cash'
import { AppConstants } from '../common/appConstants'
import { isDrawerOpen, isReceived, OrderStatus } from '../common/orderStatus'
import { newCashEntry } from '../database'
import { paidCopy, withoutPayment } from '../database/jobs/bills.fixture'
import {
  cash_mgt,
  cash_mgt_entry,
  order_billing,
  order_detail,
  rd,
  rd_receipt_printersSchema,
  type BillingCounter,
} from '../database/schema'
import { newRecord } from '../database/schema/records'
import { apiClient } from '../net'
import { ActionTypes, type RootState } from '../store'
import * as command from '../store/commands'
import { selectDrawer } from '../store/selectors/cashiers'
import { closeDrawer, kickDrawer, moveCash, openDrawer, type DrawerWrite } from './drawer'
import { tryWrite } from './till'

vi.mock('../print', () => ({ startPrinting: vi.fn() }))

const { kOpenCashier, kCloseCashier, kCashIn, kCashOut, kDrawerKick } = AppConstants
let tills: Device[]
let order_id: string

beforeAll(async () => {
  vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true })
  tills = [await openDevice('1'), await openDevice('2'), await openDevice('3')]
  order_id = await takeOrder(tills[0], ['N01'])
})

afterAll(() => vi.useRealTimers())

/** What staff do at a till; `choice` picks the amount or the payment. */
type Move = (till: Device, choice: number) => unknown

const isOpenAt = ({ state }: Device) => isDrawerOpen(selectDrawer(state))

const enter =
  (write: DrawerWrite, type: string, isForOpen: boolean): Move =>
  (till, choice) => {
    const entry = newCashEntry(till.state, { type, amount: choice * 10.1, reason: 'Test', staff_name: 'Priya' })
    return isOpenAt(till) === isForOpen && tryWrite(till, write, entry)
  }

const moves = {
  open: enter(openDrawer, kOpenCashier, false),
  kick: enter(kickDrawer, kDrawerKick, false),
  close: enter(closeDrawer, kCloseCashier, true),
  cashIn: enter(moveCash, kCashIn, true),
  cashOut: enter(moveCash, kCashOut, true),
  pay(till, choice) {
    const { order, bill } = copiesOf(till, order_id)
    const paid = paidCopy(bill, `paid at ${Date.now()}`, { amount: choice + 0.35 })
    return isOpenAt(till) && till.ask(command.addPayment, { order, bill: paid, isCash: true })
  },
  deletePayment(till, choice) {
    const copies = copiesOf(till, order_id)
    const payment = copies.bill.payments.filter(isReceived).at(-1 - choice)
    return payment && till.ask(command.deletePayment, withoutPayment(copies, payment.payment_id!))
  },
  /** The server pays out what a finished order was paid too much. */
  async refund(till, choice) {
    const refunded = `refunded at ${Date.now()}`
    await asServer((edit) => {
      edit.create(order_detail, { order_id: refunded, restaurant_id: '1201', order_status: OrderStatus.Served })
      edit.create(order_billing, { order_id: refunded, balance: -1 - choice })
    })
    const device_id = till.state.dashboard.currentBillingCounter?.counter_name
    await apiClient.post(AppConstants.addRefund, { order_id: refunded, request_type: 'cash', device_id })
  },
} satisfies Record<string, Move>

const asServer = (write: (edit: Editor) => void) => writeAsServer(backend.pool, '1201', write)

const turn = fc.record({
  at: fc.nat(2),
  pair: fc.nat(3),
  move: fc.constantFrom(...(Object.keys(moves) as (keyof typeof moves)[])),
  choice: fc.nat(9),
})
/** Which tills are without a network meanwhile, in the order in which they find it again. */
const spell = fc.record({
  offline: fc.shuffledSubarray([0, 1, 2], { maxLength: 2 }),
  turns: fc.array(turn, { minLength: 20, maxLength: 60 }),
})
const evening = fc.array(spell, { minLength: 12, maxLength: 12 })

/** Two tills work at the front, the third at the bar; there are several of both. */
const counterAt = (pair: number, at: number) => `${at < 2 ? 'Front' : 'Bar'} ${pair}`
const counters = [0, 1, 2, 3].flatMap((pair) => [0, 2].map((at) => counterAt(pair, at)))

test.each([
  ['one drawer', 0],
  ['billing counters', 1],
])('with %s, an open one holds what its journal comes to', { timeout: 600_000 }, async (_, multiple_cashier) => {
  for (const spells of fc.sample(evening, {
    seed: Number(process.env.SEED ?? 1),
    numRuns: Number(process.env.HISTORIES ?? 1),
  })) {
    await asServer((edit) => {
      const [restaurant] = edit.objects(rd)
      restaurant.settings!.global!.multiple_cashier = multiple_cashier
      restaurant.receipt_printers = counters.map((counter_name) =>
        newRecord(rd_receipt_printersSchema, { counter_name, status: 1, device_ids: [counter_name] }),
      )
      for (const type of [cash_mgt, cash_mgt_entry]) for (const { _id } of edit.objects(type)) edit.delete(type, _id)
    })
    await inStep()

    for (const { offline, turns } of spells) {
      const play = async () => {
        for (const { at, pair, move, choice } of turns) {
          vi.setSystemTime(Date.now() + 1000)
          const counter = { counter_name: counterAt(pair, at) } as BillingCounter
          await tills[at].press({ type: ActionTypes.SET_CURRENT_BILLING_COUNTER, payload: counter })
          await moves[move](tills[at], choice)
        }
      }
      await apart(
        play,
        offline.map((at) => tills[at]),
      )
      for (const { state } of tills) expect(faultsIn(state)).toEqual([])
    }
  }
})

const faultsIn = ({ realmReducer: lists }: RootState) =>
  cashBelongsToShifts({
    cash_mgt: lists.cashMgtList,
    cash_mgt_entry: lists.cashMgtEntryList,
    cash_report: lists.cashReportList,
    order_detail: lists.orderList,
    order_billing: lists.orderBillingList,
  })
