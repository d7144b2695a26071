/*
 * Checks with random journals that the order in which a server hears from its tills doesn't change
 * the drawers and reports it ends with. Three tills start from a server's records and work apart
 * while their writes pile up unsent. The same writes then go to two servers, to one till by till
 * and to the other in mixed portions, some of them twice. Both must end with equal books and no
 * faults under the cash rules, after which new tills start from the result. Moves that don't fit a
 * till's state do nothing, so a random sequence is always playable.
 */
import fc from 'fast-check'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { backend } from '../database/jobs/tills.fixture'

import { readAsServer, writeAsServer } from '../../backend/sync'
import { writerOf } from '../../backend/sync/records'
import { takeIn } from '../../backend/sync/takeIn'
import { cashBelongsToShifts } from '../../year/rules/cash'
import { AppConstants } from '../common/appConstants'
import { nowInSeconds } from '../common/clock'
import { isDrawerOpen, isReceived, OrderStatus, PaymentStatus } from '../common/orderStatus'
import { newCashEntry } from '../database'
import { Realm, tolerant } from '../database/engine/realm'
import { Replica, type ServerRecord } from '../database/engine/replica'
import type { Unit } from '../database/engine/sync/protocol'
import { enterCash, returnCash } from '../database/jobs/cashJournal'
import { workAt } from '../database/jobs/counter.fixture'
import {
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  order_billing,
  order_billing_paymentsSchema,
  order_detail,
  rd,
  SyncedSchemas,
  type RecordType,
} from '../database/schema'
import { newObjectId } from '../database/schema/objectId'
import { newRecord } from '../database/schema/records'
import { selectDrawer } from '../store/selectors/cashiers'
import { closeDrawer, moveCash, openDrawer, type DrawerWrite } from './drawer'

/** What staff do at a till that hears nothing of the others; `choice` picks the amount or the order. */
type Move = (till: Till, choice: number) => unknown

/**
 * Builds a move that writes a journal entry of the given type, but only while the drawer, as this
 * till sees it, is open or closed as isForOpen asks. Choices 0 to 9 become amounts of 0 to 90.
 */
const enter =
  (write: DrawerWrite, type: string, isForOpen: boolean): Move =>
  ({ realm, state }, choice) => {
    if (isDrawerOpen(selectDrawer(state)) !== isForOpen) return
    realm.write((edit) => write(edit, state, newCashEntry(state, { type, amount: 10 * choice, reason: 'Test' })))
  }

const moves = {
  open: enter(openDrawer, AppConstants.kOpenCashier, false),
  close: enter(closeDrawer, AppConstants.kCloseCashier, true),
  cashIn: enter(moveCash, AppConstants.kCashIn, true),
  cashOut: enter(moveCash, AppConstants.kCashOut, true),
  order({ realm }) {
    const order = { order_id: newObjectId(Date.now()), restaurant_id: '1' }
    realm.write((edit) => {
      edit.create(order_detail, { ...order, order_status: OrderStatus.Preparing })
      edit.create(order_billing, order)
    })
  },
  pay({ realm, state }, choice) {
    if (!isDrawerOpen(selectDrawer(state))) return
    realm.write((edit) => {
      // Choice counts back from the end of the list: 0 is the last bill, 2 the third from the end.
      // With fewer bills than that nothing is paid.
      const bill = edit.objects(order_billing).at(-1 - choice)
      if (!bill) return
      const payment = newRecord(order_billing_paymentsSchema, {
        payment_id: newObjectId(Date.now()),
        amount: choice + 0.35,
        status: PaymentStatus.Successful,
        payment_channel: 'cash',
        payment_method: 'Cash',
      })
      bill.payments.push(payment)
      enterCash(edit, state, payment, bill.order_id!)
    })
  },
  deletePayment({ realm, state }, choice) {
    if (!isDrawerOpen(selectDrawer(state))) return
    realm.write((edit) => {
      const payments = edit.objects(order_billing).flatMap((bill) => bill.payments.filter(isReceived))
      // Wraps the choice into the list: 7 with three payments picks index 1. With none the
      // remainder is NaN, which finds nothing and ends the move.
      const payment = payments[choice % payments.length]
      if (!payment) return
      payment.status = PaymentStatus.Deleted
      returnCash(edit, state, payment)
    })
  },
  complete({ realm }, choice) {
    realm.write((edit) => {
      const order = edit.objects(order_detail).at(-1 - choice)
      if (!order || order.order_status === OrderStatus.Served) return
      const now = nowInSeconds()
      Object.assign(order, { order_status: OrderStatus.Served, completed_at: now, finished_at: now })
    })
  },
} satisfies Record<string, Move>

const turn = fc.record({
  till: fc.nat(2),
  move: fc.constantFrom(...(Object.keys(moves) as (keyof typeof moves)[])),
  choice: fc.nat(9),
  seconds: fc.constantFrom(0, 1, 60, 3600),
})
/** The tills find their network again: each time one of them sends so many writes, and perhaps the last ones twice. */
const delivery = fc.record({ till: fc.nat(2), count: fc.integer({ min: 1, max: 5 }), twice: fc.boolean() })
/** Between two times at which all tills know all. */
const spell = fc.record({
  turns: fc.array(turn, { maxLength: 25 }),
  deliveries: fc.array(delivery, { maxLength: 15 }),
})

// Only Date is faked, so real timers keep running for the database work, while the clock moves
// just where the test sets it.
beforeAll(() => void vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: false }))
afterAll(() => void vi.useRealTimers())

/**
 * The fixed default seed draws the same journals on each run; the environment can ask for others
 * or for more.
 */
const { SEED = 1, JOURNALS = 40 } = process.env

test(
  'the same journal and orders give the same drawers and reports, whoever is heard first',
  { timeout: 600_000 },
  () =>
    fc.assert(
      fc.asyncProperty(fc.array(spell, { minLength: 1, maxLength: 3 }), async (spells) => {
        vi.setSystemTime(new Date('2026-03-06T18:00:00'))
        const servers = [await openServer(), await openServer()]
        for (const { turns, deliveries } of spells) {
          // New tills load from the first server alone; from the second spell on, both have been
          // found to hold equal drawers and reports.
          const tills = await Promise.all(['one', 'two', 'three'].map((name) => openTill(name, servers[0])))
          for (const { till, move, choice, seconds } of turns) {
            vi.setSystemTime(Date.now() + seconds * 1000)
            moves[move](tills[till], choice)
            // Moves judge by the till's state, so each turn waits for its realm's announcement
            // before the next begins.
            await tills[till].realm.announced()
          }
          // With no deliveries listed the first server gets everything till by till; the second
          // gets the portions first and then what is left.
          await Promise.all([deliver(servers[0], tills, []), deliver(servers[1], tills, deliveries)])
          for (const till of tills) till.close()
          const [one, other] = await Promise.all(servers.map(booksOf))
          expect(other).toEqual(one)
          // The books just compared include the faults, so looking at one server covers both.
          expect(one.faults).toEqual([])
        }
      }),
      { seed: Number(SEED), numRuns: Number(JOURNALS) },
    ),
)

/** Each is a restaurant of its own on the same server, with the same records. */
let servers = 0
/**
 * The running number gives every journal two fresh restaurants, while the fixed record ids let the
 * books of both be compared as they are.
 */
async function openServer(): Promise<string> {
  const id = `any order ${++servers}`
  await writeAsServer(backend.pool, id, (edit) => {
    edit.create(rd, { _id: idOf(1), id: '1', hq_id: id, country_code: 'MY' })
    edit.create(cash_mgt, { _id: idOf(2), restaurant_id: '1', counter_name: '', device_id: '', cash_in_drawer: 0 })
  })
  return id
}
const idOf = (number: number) => String(number).padStart(24, '0')

type Till = Awaited<ReturnType<typeof openTill>>

/** A till that has all that the server knows, and has just lost its network. */
async function openTill(name: string, server: string) {
  const replica = new Replica(SyncedSchemas, tolerant)
  const records = SyncedSchemas.map(async (type): Promise<ServerRecord[]> =>
    (await readAsServer(backend.pool, server, type)).map((record) => ({ type, id: record._id, record })),
  )
  replica.restore((await Promise.all(records)).flat(), [])
  const realm = new Realm(name, SyncedSchemas, replica)
  const till = Object.assign(workAt(realm, { restaurant_id: '1', user_id: '1' }, name), {
    name,
    unsent: replica.unsent,
  })
  await realm.announced()
  return till
}

async function deliver(server: string, tills: readonly Till[], deliveries: readonly Delivery[]): Promise<void> {
  const { rows } = await backend.pool.query('select owner, number from sync_counters where owner = $1', [
    `restaurant/${server}`,
  ])
  // Read before anything is sent: every unit, even of the last portion, claims to know only what
  // the server had before this delivery.
  const knew = Object.fromEntries(rows.map(({ owner, number }) => [owner, Number(number)]))
  const send = async ({ name }: Till, units: readonly Unit[]) => {
    const writer = writerOf({ restaurant_id: server, hq_id: server }, name)
    const sent = units.map((unit) => ({ ...unit, knew }))
    if (sent.length) expect(await takeIn(backend.pool, writer, sent)).toHaveProperty('known')
  }
  // Copies, since the portions are cut out of them and the other server's delivery needs the same
  // unsent writes whole.
  const left = tills.map(({ unsent }) => [...unsent])
  for (const { till, count, twice } of deliveries) {
    // Splice takes at most what is left: with 2 units and a count of 5 it gives 2, and the next
    // time an empty list, which send skips.
    const units = left[till].splice(0, count)
    for (let times = twice ? 2 : 1; times > 0; times--) await send(tills[till], units)
  }
  for (const [place, till] of tills.entries()) await send(till, left[place])
}
type Delivery = typeof delivery extends fc.Arbitrary<infer Value> ? Value : never

async function booksOf(server: string) {
  const read = <T extends RecordType>(type: T) => readAsServer(backend.pool, server, type)
  const [drawers, reports] = [await read(cash_mgt), await read(cash_report)]
  const faults = cashBelongsToShifts({
    cash_mgt: drawers,
    cash_mgt_entry: await read(cash_mgt_entry),
    cash_report: reports,
    order_detail: await read(order_detail),
    order_billing: await read(order_billing),
  })
  return { drawers, reports, faults }
}
