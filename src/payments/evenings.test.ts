/*
 * Plays random evenings in which two tills change the same tables, with and without a network, and
 * checks that they end up agreeing. The histories are drawn up front, and each has one list of
 * turns per spell. Within a spell a turn reads the order as its till shows it and makes one move.
 * After the spell both tills must equal the server's copy, the bill must break none of the rules
 * in faultsOf, and the drawer must still match the cash journal.
 */
import fc from 'fast-check'
import { expect, test } from 'vitest'
import {
  apart,
  backend,
  copiesOf,
  inStep,
  openDevice,
  split,
  takeOrder,
  type Device,
} from '../database/jobs/tills.fixture'

import { readAsServer } from '../../backend/sync'
import { sum } from '../billing/amounts'
import { calculateItemTotal } from '../billing/division'
import { overpaidByGuests } from '../billing/splits'
import { intoDrawer, shiftsOf } from '../common/cashShift'
import { isPaid, isReceived, isRunningOrder, OrderStatus } from '../common/orderStatus'
import { nextStep, writeStep } from '../database'
import type { Copies } from '../database/jobs/bills.fixture'
import { cash_mgt, cash_mgt_entry, order_billing, order_detail, type Order } from '../database/schema'
import { unvoidDish, voidDish } from '../orders/void/voidDish'
import * as command from '../store/commands'
import { cashMethod, withoutPayment, withPayment } from './paymentRecords'
import { settlementOf } from './settlement'

/** What staff do at a till to the order as it stands there; `choice` picks the dish, guest or amount. */
type Move = (till: Device, shown: Copies, choice: number) => unknown

/**
 * The choice wraps round the list, so 5 picks index 2 of three. With an empty list the remainder
 * is NaN and the result undefined, which callers must allow for.
 */
const pick = <T>(list: readonly T[], choice: number): T | undefined => list[choice % list.length]

const moves = {
  round: (till, { order }, choice) => takeOrder(till, [`N0${1 + (choice % 4)}`], order),
  void: (till, { order, bill }, choice) =>
    changeDishes(till, order, (draft) =>
      voidDish(draft, bill, {
        orderItemId: pick(order.items, choice)!.order_item_id,
        quantity: 1 + (choice % 3),
        reason: '',
        by: { user_id: '1', user_name: 'Aisyah' },
      }),
    ),
  unvoid: (till, { order }, choice) =>
    changeDishes(till, order, (draft) =>
      unvoidDish(draft, { orderItemId: pick(order.void_items, choice)?.order_item_id ?? null, quantity: 1 }),
    ),
  // Choices 0 to 3 stand for 0, 10, 35 and 100 per cent and then repeat. Zero is sent as null, not
  // as a discount of nothing.
  discount: (till, { order }, choice) => {
    const value = pick([0, 10, 35, 100], choice)!
    const discount = value ? { id: 'mm_discount', name: 'By Restaurant', type: 'per', value, reason: '' } : null
    return till.ask(command.setOrderDiscount, { order, discount })
  },
  // The two shares of a line add up to its quantity. Quantities 2 and 3 with choice 1 give the
  // first guest 1 and 2, the second 1 and 1. An odd choice names them a1 and b1, an even one a0
  // and b0, so a later split may reuse names or change them.
  split: (till, { order }, choice) => {
    const first = order.items.map(({ item_quantity }, line) => (choice + line) % (item_quantity! + 1))
    const second = order.items.map(({ item_quantity }, line) => item_quantity! - first[line])
    return split(till, order.order_id!, { [`a${choice % 2}`]: first, [`b${choice % 2}`]: second })
  },
  pay: (till, shown, choice) => pay(till, shown, null, choice),
  payPart: (till, shown, choice) => pay(till, shown, null, choice, 5),
  // The lowest bit of the choice already decides between cash and card in pay, so it is shifted
  // out before a guest is picked. Choices 2 and 3 thus mean the same guest with either method. A
  // bill without guests falls back to null, as in a payment for the whole bill.
  payGuest: (till, shown, choice) => pay(till, shown, pick(shown.bill.guests, choice >> 1)?.guest_id ?? null, choice),
  deletePayment: (till, { order, bill }, choice) => {
    const payment = pick(bill.payments.filter(isReceived), choice)
    return payment && till.ask(command.deletePayment, { order, bill: withoutPayment(bill, payment), payment })
  },
  // Takes one to four steps: choice 3 runs with left at 3, 2, 1 and 0. The order is read anew each
  // time because the next step depends on the one just written.
  steps: ({ realm }, { order: { _id } }, choice) => {
    for (let left = choice % 4; left >= 0; left--) {
      const step = nextStep(realm.objectForPrimaryKey(order_detail, _id)!)
      if (step) realm.write((edit) => writeStep(edit, _id, step, null))
    }
  },
} satisfies Record<string, Move>

/**
 * The dishes change in the till's own database first, and only then is the bill repriced through a
 * command.
 */
function changeDishes(till: Device, order: Order, change: (draft: Order) => unknown) {
  till.realm.write((edit) => change(edit.objectForPrimaryKey(order_detail, order._id)!))
  return till.ask(command.repriceAfterVoid, { order })
}

/**
 * Pays the part if one is given, otherwise what is due from the guest or the bill. When
 * withPayment returns nothing, no command is sent and the turn passes without effect.
 */
function pay(till: Device, { order, bill }: Copies, guestId: string | null, choice: number, part?: number) {
  const settlement = settlementOf([order.order_id!], [bill], [order], guestId)
  const isCash = choice % 2 === 0
  const tender = { method: isCash ? cashMethod : { name: 'Card', data: null }, amount: part ?? settlement.due }
  const [paid] = withPayment(settlement, tender, { epoch: 0, device_id: '', counter_name: '' }, 0.05) ?? []
  return paid && till.ask(command.addPayment, { order, bill: paid, isCash })
}

/** Which tills are without a network in each spell of the evening, in the order in which they find it again. */
const spells = [[], [0, 1], [1], [1, 0], [0]]

type Turn = [till: number, move: keyof typeof moves, choice: number]
/**
 * A turn is till 0 or 1, the name of a move and a choice from 0 to 11.
 */
const turn = fc.tuple(fc.nat(1), fc.constantFrom(...(Object.keys(moves) as Turn[1][])), fc.nat(11))
const history = fc.tuple(...spells.map(() => fc.array(turn, { minLength: 2, maxLength: 5 })))

// All tables share one evening: it is finding the network again that takes the time.
test('whatever two tills do to a table, they end with one sound bill', { timeout: 120_000 }, async () => {
  const tills = [await openDevice('1'), await openDevice('2')]
  const tables: { id: string; turns: Turn[][] }[] = []
  // The fixed seed gives the same 20 histories on every run, so a failure can be repeated.
  for (const turns of fc.sample(history, { seed: 1, numRuns: 20 })) {
    tables.push({ turns, id: await takeOrder(tills[0], ['N01', 'N02']) })
  }
  await inStep()
  // Measured once the tills are in step and before any turn. Later checks compare with this figure
  // and not with zero.
  const unexplained = cashBeyondJournal(tills[0])

  for (const [spell, offline] of spells.entries()) {
    await apart(
      async () => {
        for (const { id, turns } of tables) {
          for (const [at, move, choice] of turns[spell]) {
            const shown = copiesOf(tills[at], id)
            if (isRunningOrder(shown.order)) await moves[move](tills[at], shown, choice)
            // With both tills connected, each move reaches the other before the next is made. In
            // the other spells the copies may drift apart until the network is back.
            if (!offline.length) await inStep()
          }
        }
      },
      offline.map((at) => tills[at]),
    )

    for (const { id, turns } of tables) {
      // The turns so far serve as the failure message. The soft checks let the remaining tables
      // and spells run, so one failure does not hide others.
      const told = JSON.stringify(turns.slice(0, spell + 1))
      const [order] = await readAsServer(backend.pool, '1201', order_detail, { order_id: id })
      const [bill] = await readAsServer(backend.pool, '1201', order_billing, { order_id: id })
      for (const till of tills) expect.soft(copiesOf(till, id), told).toEqual({ order, bill })
      expect.soft(faultsOf({ order, bill }, tills[0]), told).toEqual([])
    }
    for (const till of tills) expect.soft(cashBeyondJournal(till)).toBeCloseTo(unexplained)
  }
})

function faultsOf({ order, bill }: Copies, { realm }: Device): string[] {
  // Allows less than half a cent, plus any extra cents: 0.005 by default and 0.055 when 5 are
  // passed, as for the balance of a bill with guests.
  const isNear = (one: number, other: number, cents = 0) => Math.abs(one - other) < (cents + 0.5) / 100
  const [total, paid, balance] = [bill.bill_total!, bill.paid!, bill.balance!]
  // What a guest gets back pays for nobody else.
  const kept = balance > 0 ? overpaidByGuests(bill) : 0
  const owed = sum(bill.guests, (share) => share.balance!)
  const held = (id: string | null) =>
    sum(
      order.guests.flatMap(({ items }) => items),
      (dish) => (dish.order_item_id === id ? dish.item_quantity! : 0),
    )
  // Cash entered for a payment, or zero once some entry names that payment as returned. A deleted
  // cash payment thus has to match an expected amount of 0.
  const entered = (txn_id: string | null) => {
    const hasGoneBack = realm.objects(cash_mgt_entry, { where: { returned_txn: txn_id } }).records.length > 0
    return hasGoneBack ? 0 : sum(realm.objects(cash_mgt_entry, { where: { txn_id } }).records, ({ amount }) => amount!)
  }
  // Each key is the text reported when its rule fails. In the balance rule, a total of 100 with 70
  // paid, 10 of it overpaid by a guest, must leave 40.
  const rules = {
    'the bill is of the dishes': !order.items.length
      ? total === 0
      : isNear(bill.item_total!, calculateItemTotal(order.items)),
    'paid is the living payments': isNear(
      paid,
      sum(bill.payments.filter(isReceived), ({ amount }) => amount!),
    ),
    'the balance is what is left': isNear(balance, total - paid + kept, bill.guests.length && 5),
    'guests owe no more than the bill': owed <= Math.max(balance, 0) + 0.001,
    'guests hold only what was ordered': order.items.every((dish) => held(dish.order_item_id) <= dish.item_quantity!),
    'each guest has a share': String(order.guests.map(idOf).sort()) === String(bill.guests.map(idOf).sort()),
    'money that is due is on the desk': isRunningOrder(order) || isPaid(bill),
    'only an empty order is cancelled': (order.order_status === OrderStatus.Cancelled) === (order.items.length === 0),
    'the journal has the living cash': bill.payments.every((payment) =>
      isNear(entered(payment.payment_id), isReceived(payment) && payment.config_id === 'cash' ? payment.amount! : 0),
    ),
  }
  return Object.entries(rules).flatMap(([rule, holds]) => (holds ? [] : rule))
}

const idOf = ({ guest_id }: { guest_id: string | null }) => guest_id

/** What the drawer holds beside the cash in the journal. It must stay the same all evening. */
function cashBeyondJournal({ realm }: Device): number {
  // Only the latest shift's entries are set against the drawer. A drawer of 150 with entries that
  // come to 50 gives 100, and a cash payment must raise both figures alike.
  const [drawer] = realm.objects(cash_mgt).records
  const { entries } = shiftsOf(realm.objects(cash_mgt_entry).records, drawer).at(-1)!
  return drawer.cash_in_drawer! - sum(entries, intoDrawer)
}
