/*
 * Puts orders and bills through an OrderBook and compares the lists that come out. Two tests build
 * small cases with listsOf, which uses their keys as order ids, so an expected list reads as
 * names. The last makes up histories of changes and compares a book that lived through them with a
 * new one.
 */
import fc from 'fast-check'
import { expect, test } from 'vitest'
import {
  order_billing,
  order_billing_paymentsSchema,
  order_detail,
  type Bill,
  type InputOf,
  type Order,
} from '../database/schema'
import { newRecord } from '../database/schema/records'
import { OrderBook } from './orderLists'

const payment = (status: number) => ({ ...newRecord(order_billing_paymentsSchema, { status }) })
/**
 * A remainder of 0.004 has to count as paid, so a balance need not be exactly zero for that.
 */
const bills = {
  paid: { balance: 0.004, paid: 10 },
  part: { balance: 5, paid: 5 },
  unpaid: { balance: 10, paid: 0 },
  failed: { balance: 10, paid: 0, payments: [payment(2)] },
  paymentDeleted: { balance: 10, paid: 0, payments: [payment(4)] },
}
type Case = [order: InputOf<typeof order_detail>, bill: keyof typeof bills | null]

/**
 * Ties are settled by comparing _id as text, hence the equal width: unpadded, '10' would come
 * before '9'. The case's own fields are spread last and win over the defaults.
 */
const orderOf = (index: number, order: Case[0]) =>
  newRecord(order_detail, { _id: String(index).padStart(24, '0'), order_by: 'MM', order_status: 1, ...order })
/**
 * A mask of 0 gives 0 in both fields; 7 gives 1 and 7.
 */
const prepaymentOf = (prepaid_order: number) => ({ enable_prepaid_order: prepaid_order && 1, prepaid_order })

function listsOf(cases: Record<string, Case>, prepaid_order = 0) {
  const all = Object.entries(cases)
  const book = new OrderBook()
  book.sortOrderList(
    all.map(([order_id, [order]], index) => orderOf(index, { order_id, ...order })),
    all.flatMap(([order_id, [, bill]]) => (bill ? newRecord(order_billing, { order_id, ...bills[bill] }) : [])),
    prepaymentOf(prepaid_order),
  )
  const ids = Object.entries(book.lists).map(([tab, list]) => [
    tab,
    list.map(({ orderDetailObj }) => orderDetailObj.order_id),
  ])
  return Object.fromEntries(ids)
}

// Statuses 2 and 3 are equally urgent, so both twins rank 2 * 3 + 0 = 6, and at equal times the
// higher _id comes first: twin2. Part payment makes that 7, full payment 8, whatever created_at
// says. newPaid leads with 0 * 3 + 2 = 2. Past orders skip the question whether staff may see
// them, so the unpaid 'auto' one is listed.
test('running orders stand by urgency, then by what is unpaid, then newest first', () => {
  expect(
    listsOf({
      cookingPaid: [{ order_status: 3, created_at: 9 }, 'paid'],
      cookingPart: [{ order_status: 3, created_at: 8 }, 'part'],
      confirmed: [{ order_status: 2, created_at: 7 }, 'unpaid'],
      twin1: [{ order_status: 3, created_at: 6 }, 'unpaid'],
      twin2: [{ order_status: 2, created_at: 6 }, 'unpaid'],
      added: [{ order_status: 5, created_at: 2 }, 'unpaid'],
      newPaid: [{ created_at: 1 }, 'paid'],
      waitsForBill: [{}, null],
      deleted: [{ order_status: 9 }, 'paid'],
      later: [{ order_status: 11 }, 'paid'],
      laterUnpaid: [{ order_status: 11, order_by: 'user' }, 'unpaid'],
      laterConfirmed: [{ order_status: 12 }, 'paid'],
      served: [{ order_status: 4, finished_at: 3 }, 'unpaid'],
      cancelled: [{ order_status: 6, finished_at: 4, order_by: 'auto' }, 'unpaid'],
    }),
  ).toEqual({
    running: ['newPaid', 'added', 'confirmed', 'twin2', 'twin1', 'cookingPart', 'cookingPaid'],
    unpaidRunning: ['added', 'confirmed', 'twin2', 'twin1', 'cookingPart'],
    paidRunning: ['newPaid', 'cookingPaid'],
    scheduled: ['laterConfirmed', 'later'],
    past: ['cancelled', 'served'],
  })
})

const guest = { order_by: 'user', order_type: 0, table_no: '5' }
const takeaway = { ...guest, order_type: 2, table_no: 'Takeaway' }

// Rows differ in little, to show what decides: an unpaid guest order is shown under mask 2, hidden
// under 1, and shown again once part is paid or its status is 2.
test.each<[...Case, prepaidMask: number, isShown: boolean]>([
  [{ order_by: 'mPOS', order_type: 1 }, 'unpaid', 7, true],
  [{ order_by: 'staff' }, 'unpaid', 0, true],
  [{ order_by: 'auto' }, 'unpaid', 0, false],
  [{ order_by: 'auto' }, 'paid', 0, true],
  [{ order_by: 'auto', order_status: 2 }, 'paymentDeleted', 0, true],
  [{ ...guest, order_type: 1, pay_with_cash: 1 }, 'failed', 0, false],
  [{ ...guest, order_type: 1 }, 'part', 0, true],
  [{ ...guest, order_type: 1 }, 'paymentDeleted', 0, true],
  [takeaway, 'unpaid', 0, false],
  [takeaway, 'part', 0, true],
  [{ ...takeaway, pay_with_cash: 1 }, 'unpaid', 7, true],
  [guest, 'unpaid', 0, true],
  [guest, 'unpaid', 2, true],
  [guest, 'unpaid', 1, false],
  [guest, 'part', 1, true],
  [{ ...guest, order_status: 2 }, 'unpaid', 1, true],
])('%j, %s, prepayment for %d: shown %s', (order, bill, prepaidMask, isShown) => {
  expect(listsOf({ one: [order, bill] }, prepaidMask).running).toEqual(isShown ? ['one'] : [])
})

test('lists that follow change after change are those that a fresh start gives', () => {
  const change = fc.record({
    index: fc.nat(7),
    order_status: fc.constantFrom(null, undefined, 1, 2, 4, 5, 9, 11),
    bill: fc.constantFrom(null, undefined, ...Object.values(bills)),
    time: fc.nat(2),
  })
  // A turn may hold no change at all, and a switch of the mask between 0 and 1 makes the book
  // place every order again.
  const turns = fc.array(fc.tuple(fc.array(change, { maxLength: 3 }), fc.nat(1)))
  fc.assert(
    fc.property(turns, (history) => {
      const [book, orders, paying] = [new OrderBook(), [] as (Order | null)[], [] as (Bill | null)[]]
      for (const [changes, prepaidMask] of history) {
        // Null takes a record away, undefined leaves it alone.
        for (const { index, order_status, bill, time } of changes) {
          const order = { ...guest, order_id: `o${index}`, order_status, created_at: time, finished_at: 2 - time }
          // The book tells changes by identity, so a change makes a new record and an index left
          // alone keeps its object.
          if (order_status !== undefined) orders[index] = order_status ? orderOf(index, order) : null
          if (bill !== undefined)
            paying[index] = bill && newRecord(order_billing, { order_id: order.order_id, ...bill })
        }
        // This book meets only the present state, while the other has followed every turn.
        const fresh = new OrderBook()
        for (const each of [book, fresh]) {
          each.sortOrderList(
            orders.filter((one) => !!one),
            paying.filter((one) => !!one),
            prepaymentOf(prepaidMask),
          )
        }
        expect(book.lists).toEqual(fresh.lists)
      }
    }),
    { seed: Number(process.env.SEED ?? 1) },
  )
})
