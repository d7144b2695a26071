import type { Pool } from 'pg'
import { Config } from '../../src/common/config'
import { isReceived, OrderStatus } from '../../src/common/orderStatus'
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
import { wallClock } from '../../src/slips/texts/wallClock'
import { testSlip } from '../services/receipts'
import { readAsServer } from '../sync'
import { keepFile, type Figures } from './files'

export type Books = Awaited<ReturnType<typeof readBooks>>

const week = 7 * 86_400_000

/** What the restaurant has done in the last seven days. An order that staff have deleted is in no books. */
export async function readBooks(pool: Pool, id: string) {
  const recent = { _id: { atLeast: objectIdAt(Date.now() - week) } }
  const [[restaurant], allOrders, allBills, cashEntries, counters, [floorPlan], discounts] = await Promise.all([
    readAsServer(pool, id, rd),
    readAsServer(pool, id, order_detail, recent),
    readAsServer(pool, id, order_billing, recent),
    readAsServer(pool, id, cash_mgt_entry, recent),
    readAsServer(pool, id, kitchen_counter, { status: [1, 6] }),
    readAsServer(pool, id, table),
    readAsServer(pool, id, discount, { status: 1 }),
  ])
  const deleted = new Set(allOrders.filter(isDeleted).map(({ order_id }) => order_id))
  const isKept = ({ order_id }: { order_id: string | null }) => !deleted.has(order_id)
  const [orders, bills] = [allOrders.filter(isKept), allBills.filter(isKept)]
  const payments = bills.flatMap((bill) => bill.payments).filter(isReceived)
  return { restaurant, orders, bills, payments, cashEntries, counters, floorPlan, discounts }
}

const isDeleted = ({ order_status }: Order) => order_status === OrderStatus.Deleted

export function figuresOf(books: Books) {
  const { restaurant, orders, bills, payments, cashEntries, counters, floorPlan, discounts } = books
  const money = (amount?: number | null) => `${restaurant.curr_sym} ${(amount ?? 0).toFixed(2)}`
  const sums = <T>(list: readonly T[], nameOf: (one: T) => string | null, amountOf: (one: T) => number | null) =>
    totals(list, nameOf, amountOf).map(({ name, count, sum }) => [name, count, money(sum)])
  const totalOf = new Map(bills.map((bill) => [bill.order_id, bill.bill_total]))
  const latest = orders.slice(-12).reverse()
  const dishes = orders.flatMap(({ items }) => items)
  return {
    days: {
      title: 'Sales by day',
      columns: ['Day', 'Payments', 'Amount'],
      rows: sums(
        payments,
        ({ epoch }) => dayOf(epoch ?? 0, books),
        ({ amount }) => amount,
      ),
    },
    methods: {
      title: 'Sales by payment method',
      columns: ['Method', 'Payments', 'Amount'],
      rows: sums(
        payments,
        (one) => one.payment_method ?? one.payment_channel,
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
        cashEntries,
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
  return {
    today: dayOf(Date.now() / 1000, books),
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

export function dayOf(seconds: number, { restaurant }: Pick<Books, 'restaurant'>): string {
  const { year, month, day } = wallClock(seconds, restaurant)
  return `${year}-${month}-${day}`
}

export function totals<T>(list: readonly T[], nameOf: (one: T) => string | null, amountOf: (one: T) => number | null) {
  const byName = new Map<string, { name: string; count: number; sum: number }>()
  for (const one of list) {
    const name = nameOf(one) ?? ''
    const { count = 0, sum = 0 } = byName.get(name) ?? {}
    byName.set(name, { name, count: count + 1, sum: sum + (amountOf(one) ?? 0) })
  }
  return [...byName.values()].sort((a, b) => a.name.localeCompare(b.name))
}
