/*
 * Gathers a restaurant's last week from its synced records and shapes it into the tables and
 * sample values that the office page asks for. readBooks does the reading, with readEarlier for
 * older orders; figuresOf and samplesOf then work from its result without another query. Takings
 * are chosen by the time the money moved, not by the age of the order. Bounds here are in
 * milliseconds, while payments and shifts carry seconds.
 */
import type { Pool } from 'pg'
import { Config } from '../../src/common/config'
import { isDeletedOrder, runningStatuses, scheduledStatuses } from '../../src/common/orderStatus'
import {
  cash_mgt_entry,
  discount,
  kitchen_counter,
  order_billing,
  order_detail,
  rd,
  table,
  type Order,
} from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { testSlip } from '../services/receipts'
import { readAsServer } from '../sync'
import { keepFile, type Figures } from './files'
import { cashMoves, daysOf, takingsOf } from './takings'

export type Books = Awaited<ReturnType<typeof readBooks>>

const day = 86_400_000
const week = 7 * day

/** What the restaurant did in the week up to a day. An order that staff have deleted is in no books. */
export async function readBooks(pool: Pool, id: string, upTo = Date.now()) {
  const from = upTo - week
  // Ids stand in for creation times here. The upper bound lies two days past `upTo`, so the window
  // spans nine days and what is made shortly after `upTo` still comes in.
  const recent = { _id: { atLeast: objectIdAt(from), below: objectIdAt(upTo + 2 * day) } }
  const [[restaurant], made, bills, earlier, cashEntries, counters, [floorPlan], discounts] = await Promise.all([
    readAsServer(pool, id, rd),
    readAsServer(pool, id, order_detail, recent),
    readAsServer(pool, id, order_billing, recent),
    readEarlier(pool, id, from),
    readAsServer(pool, id, cash_mgt_entry, recent),
    readAsServer(pool, id, kitchen_counter, { status: [1, 6] }),
    readAsServer(pool, id, table),
    readAsServer(pool, id, discount, { status: 1 }),
  ])
  const orders = made.filter(isKept)
  const billOf = new Map([...bills, ...earlier.bills].map((bill) => [bill.order_id, bill]))
  // takingsOf looks up the ids of refunds here: one whose id is also in the drawer's journal is
  // named a cash refund, whatever kind its bill tells.
  const moved = new Set(cashEntries.map(({ txn_id }) => txn_id))
  // An order without a bill adds nothing. The filter at the end judges each taking by itself: if
  // an order was paid nine days ago and refunded yesterday, the payment falls out and the refund
  // stays.
  const takings = [...orders, ...earlier.orders.filter(isKept)]
    .flatMap((order) => {
      const bill = billOf.get(order.order_id)
      return bill ? takingsOf(order, bill, moved) : []
    })
    .filter(({ epoch }) => epoch * 1000 >= from)
  const dayOf = daysOf(restaurant, cashEntries)
  return { restaurant, orders, bills, takings, dayOf, cashEntries, counters, floorPlan, discounts }
}

const isKept = (order: Order) => !isDeletedOrder(order)

/** Orders from before a time whose money may have moved since: they hadn't ended, or guests have got money back. */
async function readEarlier(pool: Pool, id: string, time: number) {
  // `since` is text because the query compares the epochs as text. That gives the order of time as
  // long as both sides have ten digits: 1767225600123 ms becomes '1767225600'.
  const [earlier, since] = [{ _id: { below: objectIdAt(time) } }, String(Math.floor(time / 1000))]
  const { rows: refunded } = await pool.query(
    `select body->>'order_id' as order_id from sync_records
     where owner = $1 and type = 'order_billing' and id < $2 and body->'given_back'->0 is not null
       and exists (select from json_array_elements(body->'given_back') as back where back->>'epoch' >= $3)`,
    [`restaurant/${id}`, earlier._id.below, since],
  )
  // Three ways for an old order to matter: its bill has a refund since then, it is still running
  // or scheduled, or it has finished since then.
  const lists = await Promise.all([
    readAsServer(pool, id, order_detail, { order_id: refunded.map(({ order_id }) => order_id) }),
    readAsServer(pool, id, order_detail, { ...earlier, order_status: [...runningStatuses, ...scheduledStatuses] }),
    readAsServer(pool, id, order_detail, { ...earlier, finished_at: { atLeast: since, below: '9999999999' } }),
  ])
  // An order can be in more than one list, such as one that finished and was refunded this week.
  // Keeping one per order_id stops its money from counting twice.
  const orders = [...new Map(lists.flat().map((order) => [order.order_id, order])).values()]
  const bills = await readAsServer(pool, id, order_billing, { order_id: orders.map(({ order_id }) => order_id) })
  return { orders, bills }
}

/**
 * The page looks tables up by these keys, so a renamed key must change in the sections of page.js
 * too. Amounts are summed as numbers and become text with two decimals only at the end.
 */
export function figuresOf(books: Books) {
  const { restaurant, orders, bills, takings, dayOf, cashEntries, counters, floorPlan, discounts } = books
  const money = (amount?: number | null) => `${restaurant.curr_sym} ${(amount ?? 0).toFixed(2)}`
  const sums = <T>(list: readonly T[], nameOf: (one: T) => string | null, amountOf: (one: T) => number | null) =>
    totals(list, nameOf, amountOf).map(({ name, count, sum }) => [name, count, money(sum)])
  const totalOf = new Map(bills.map((bill) => [bill.order_id, bill.bill_total]))
  const latest = orders.slice(-12).reverse()
  // One entry per order line, not per piece: a line of 3 at 5.00 counts as ordered once and adds
  // 15.00.
  const dishes = orders.flatMap(({ items }) => items)
  return {
    days: {
      title: 'Sales by day',
      columns: ['Day', 'Times', 'Amount'],
      rows: sums(
        takings,
        (taking) => dayOf(taking.epoch, taking),
        ({ amount }) => amount,
      ),
    },
    methods: {
      title: 'Sales by payment method',
      columns: ['Method', 'Times', 'Amount'],
      rows: sums(
        takings,
        ({ name }) => name,
        ({ amount }) => amount,
      ),
    },
    orders: {
      title: 'Latest orders',
      columns: ['Order', 'Table', 'Guest', 'Total'],
      rows: latest.map((one) => [one.order_no, one.table_no, one.name, money(totalOf.get(one.order_id))]),
    },
    dishes: {
      title: 'Dishes sold',
      columns: ['Dish', 'Times ordered', 'Amount'],
      rows: sums(
        dishes,
        (dish) => dish.item_name,
        (dish) => (dish.item_price ?? 0) * (dish.item_quantity ?? 0),
      ),
    },
    cash: {
      title: 'Cash drawer',
      columns: ['Entry', 'Times', 'Amount'],
      rows: sums(
        cashMoves(cashEntries),
        ({ type }) => type,
        ({ amount }) => amount,
      ),
    },
    printers: {
      title: 'Sections and printers',
      columns: ['Section', 'Printer'],
      rows: [['Bills', restaurant.printer], ...counters.map((one) => [one.counter_name, one.printer_name])],
    },
    floors: {
      title: 'Tables',
      columns: ['Floor', 'Tables'],
      rows: (floorPlan?.floors ?? []).map(({ floor_id, floor_name }) => [
        floor_name,
        floorPlan.tables
          .filter((one) => one.floor_id === floor_id)
          .map(({ table_no }) => table_no)
          .join(', '),
      ]),
    },
    discounts: {
      title: 'Promotions',
      columns: ['Code', 'Kind'],
      rows: discounts.map(({ code, discount_type }) => [code, discount_type]),
    },
    details: {
      title: 'Restaurant',
      columns: ['Detail', 'Value'],
      rows: [
        ['Name', restaurant.name],
        ['Address', restaurant.address],
        ['Time zone', restaurant.time_zone],
      ],
    },
  } satisfies Record<string, Figures>
}

/** What the page's controls put into their messages. */
export function samplesOf(books: Books) {
  const { restaurant, orders, cashEntries, floorPlan } = books
  const { table_id, table_no } = floorPlan?.tables[0] ?? {}
  // Whoever has closed the cashier after midnight asks for the day that has ended then.
  const days = new Set(books.takings.map((taking) => books.dayOf(taking.epoch, taking)))
  // The page takes the first day as today, so the newest comes first and the list is never empty:
  // without takings it holds the current day. Each call also stores a new CSV through keepFile,
  // which pushes out the oldest file once a hundred are kept.
  return {
    days: days.size ? [...days].sort().reverse() : [books.dayOf(Date.now() / 1000)],
    order_id: orders.at(-1)?.order_id,
    cashEntry: { action: cashEntries.at(-1)?.type, txn_id: cashEntries.at(-1)?.txn_id },
    table: { table_id, table_no },
    printer: restaurant.printer,
    dkick_code: restaurant.dkick_code,
    print_data: [testSlip(restaurant, restaurant.printer ?? '')],
    fileUrl: keepFile(figuresOf(books).dishes, 'csv'),
    promotionReport: `${Config.baseUrlNest}api/report/promotion-report`,
  }
}

/**
 * Groups by name, with a missing name under '' and a missing amount as 0: A 2, B null, A 3 gives A
 * with count 2 and sum 5, then B with count 1 and sum 0. Sorting by name also puts days in order
 * of time.
 */
export function totals<T>(list: readonly T[], nameOf: (one: T) => string | null, amountOf: (one: T) => number | null) {
  const byName = new Map<string, { name: string; count: number; sum: number }>()
  for (const one of list) {
    const name = nameOf(one) ?? ''
    const { count = 0, sum = 0 } = byName.get(name) ?? {}
    byName.set(name, { name, count: count + 1, sum: sum + (amountOf(one) ?? 0) })
  }
  return [...byName.values()].sort((a, b) => a.name.localeCompare(b.name))
}
