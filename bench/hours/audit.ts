/*
 * Holds the pad, filled from what staff did, against the server's books, and then those books
 * against what each page holds. Each claim is a sentence with true or false beside it, so one that
 * fails doesn't keep the others from being reported. Totals can be compared exactly because both
 * sides have been through the same rounding. The devices come last and are given time to catch up.
 */
import { isDeepStrictEqual } from 'node:util'
import type { Pool } from 'pg'
import type { Page } from 'playwright-core'
import { readAsServer } from '../../backend/sync'
import { sum } from '../../src/billing/amounts'
import { roundUptoN } from '../../src/common/money'
import { isReceived, OrderStatus } from '../../src/common/orderStatus'
import { cash_mgt, type Bill } from '../../src/database/schema'
import { house } from '../atDesk'
import { booksOfDevice, booksOfServer, type Books } from '../books'
import type { Pad, Taking } from './Pad'
import { until } from './until'

/** What must be true at closing time, each with whether it is. */
export async function audit(pool: Pool, pad: Pad, pages: Page[]): Promise<Record<string, boolean>> {
  const books = await booksOfServer(pool)
  // The books may also hold orders from before the evening, so orders and bills are narrowed down
  // to those on the pad.
  const tonights = new Set(pad.orders.map(({ order_id }) => order_id))
  const orders = books.orders.filter(({ order_id }) => tonights.has(order_id))
  const bills = books.bills.filter(({ order_id }) => tonights.has(order_id))
  const received = bills.flatMap(({ payments }) => payments.filter(isReceived))
  // Kept by method, because a payment booked under the wrong one wouldn't show in the sum of all
  // payments.
  const booked = byMethod(received.map(({ payment_method, amount }) => ({ method: payment_method!, amount: amount! })))
  const taken = byMethod(pad.takings)
  const paid = roundUptoN(sum(bills, (bill) => bill.paid!))
  const gained = roundUptoN((await inDrawer(pool)) - pad.float)
  // Measured against the pad and not against the orders found. With 300 on the pad and 299 in the
  // books it fails, even if those 299 all differ, whereas the claims made with every() wouldn't
  // notice the lost one.
  const differ = (number: 'order_no' | 'order_seq') =>
    new Set(orders.map((order) => order[number])).size === pad.orders.length

  return {
    [`${orders.length} orders are complete`]: orders.every(({ order_status }) => order_status === OrderStatus.Served),
    'no two of them share a number': differ('order_no') && differ('order_seq'),
    'each has reached the kitchen on paper': orders.every(({ order_seq }) => isOn(pad.dockets, `#${order_seq}`)),
    'each has a receipt': orders.every(({ order_no }) => isOn(pad.receipts, order_no!)),
    'each bill is paid in full and no more': bills.every(isSettled),
    [`the bills show RM ${paid} as paid, which is what guests gave`]:
      paid === roundUptoN(sum(pad.takings, ({ amount }) => amount)),
    [`it is booked as it was taken: ${Object.entries(booked)
      .map((way) => way.join(' '))
      .join(', ')}`]: isDeepStrictEqual(booked, taken),
    [`the drawer has gained RM ${gained}, which is the cash`]: gained === taken.Cash,
    [`all ${pages.length} devices hold the server's orders, bills, drawer and cash journal`]: (
      await Promise.all(pages.map((page) => holds(page, books)))
    ).every(Boolean),
  }
}

export const inDrawer = async (pool: Pool): Promise<number> =>
  (await readAsServer(pool, house.id, cash_mgt))[0].cash_in_drawer!

/** Shares are roundUptoN one by one, so a split bill may be off by a cent a guest. */
const isSettled = ({ bill_total, paid, balance, guests }: Bill) =>
  balance === 0 && Math.abs(roundUptoN(bill_total! - paid!)) <= guests.length / 100

function isOn(slips: Set<string>, number: string): boolean {
  // The word boundary keeps #3-3 from being found on a slip that shows #3-39.
  const whole = new RegExp(`${number}\\b`)
  return [...slips].some((slip) => whole.test(slip))
}

function byMethod(takings: Taking[]): Record<string, number> {
  const totals: Record<string, number> = {}
  // Rounded at each step, so that the residue of sums such as 0.1 + 0.2 doesn't build up and make
  // equal totals differ.
  for (const { method, amount } of takings) totals[method] = roundUptoN((totals[method] ?? 0) + amount)
  return totals
}

function holds(page: Page, books: Books): Promise<boolean> {
  // Keyed by id, so it doesn't matter in which order page and server list their records. A
  // missing, extra or changed record does.
  const byId = (lists: Books) =>
    new Map(
      Object.values(lists)
        .flat()
        .map((record) => [record._id, record]),
    )
  const isSame = async () => isDeepStrictEqual(byId(await booksOfDevice(page)), byId(books))
  // A device that doesn't catch up makes the claim false instead of breaking off the whole audit.
  return until('a device to catch up', isSame).catch(() => false)
}
