/*
 * Compares what an evening should have left behind with what is there, by name and by how often.
 * One routine does the comparing, and the checks of dockets and of database records turn their
 * data into two lists of names for it. Dockets due are derived from the orders, looked for among
 * the printed slips and then among the notices that staff have read. The drawer is checked apart
 * from this, by adding up its journal.
 */
import type { Pool } from 'pg'
import { printerNames } from '../../backend/sample/house'
import { readAsServer } from '../../backend/sync'
import { sum } from '../../src/billing/amounts'
import { AppConstants } from '../../src/common/appConstants'
import { roundUptoN } from '../../src/common/money'
import { isReceived } from '../../src/common/orderStatus'
import { cash_report, type Order } from '../../src/database/schema'
import { house } from '../atDesk'
import { booksOfServer } from '../books'
import { docketsDue, readDocket, type Docket } from './dockets'
import { later } from './Waiter'

/** What there should be once, and what of it isn't there or is there too often. */
export interface Count {
  due: number
  missing: string[]
  doubled: string[]
}

/**
 * Each name due uses up one equal name found, so what is left in the copy came too often or wasn't
 * due at all. With a and b due and a, a and c found, b is missing and a and c are doubled.
 */
export function count(due: readonly string[], found: readonly string[]): Count {
  const doubled = [...found]
  const missing = due.filter((name) => !takeOut(doubled, (other) => other === name))
  return { due: due.length, missing, doubled }
}

/** `notices` are those that staff have read: "Not printed: order #3-39 (T4) for Dapur". */
export function countDockets(
  orders: readonly Order[],
  slips: readonly [printer: string, slip: string][],
  notices: readonly string[],
): Count & { toldOf: number } {
  // Keyed by name, so equal dockets of an order are due just once, and a missing name leads back
  // to its order.
  const due = new Map(orders.flatMap((order) => docketsDue(order).map((docket) => [nameOf(docket), { order, docket }])))
  const onPaper = slips.flatMap(([printer, slip]) => readDocket(printer, slip) ?? [])
  const { missing: absent, doubled } = count([...due.keys()], onPaper.map(nameOf))
  const unused = [...notices]
  const missing = absent.filter((name) => {
    const { order, docket } = due.get(name)!
    // The first printer isn't a kitchen's, so the counters begin at the second: index 2 among the
    // printers is index 1 among the counters.
    const counter = Object.values(house.counters)[printerNames.indexOf(docket.printer) - 1]
    // A notice is used up by the docket it excuses, so two missing dockets need two notices. The
    // space after the number keeps #3-3 from matching a notice about #3-39.
    return !takeOut(unused, (notice) => notice.includes(`#${order.order_seq} `) && notice.includes(counter))
  })
  return { due: due.size, missing, doubled, toldOf: absent.length - missing.length }
}

export const nameOf = ({ invoice, printer, cause }: Docket) => `${invoice} ${printer}: ${cause}`

/** `taken` are the orders that staff have taken and served, `earlier` the ids of those that stood there before. */
export async function countRecords(pool: Pool, taken: readonly Order[], earlier: ReadonlySet<string>) {
  const books = await booksOfServer(pool)
  const reports = await readAsServer(pool, house.id, cash_report)
  const orders = books.orders.filter(({ _id, order_by }) => !earlier.has(_id) && order_by === AppConstants.kOrderByMM)
  const numbers = taken.map(({ order_no }) => order_no!)
  // From here on a payment carries its order's number, so bills and journal can both be counted by
  // order.
  const payments = orders.flatMap(({ order_no, order_id }) =>
    books.bills
      .filter((bill) => bill.order_id === order_id)
      .flatMap((bill) =>
        bill.payments.filter(isReceived).map(({ payment_id }) => ({ order_no: order_no!, payment_id })),
      ),
  )
  const closings = books.journal.filter(({ type }) => type === AppConstants.kCloseCashier)
  // Each order taken must show one round, one move, one void, one received payment and one journal
  // entry for that payment. A second payment repeats the order's number, which then turns up as
  // doubled.
  return {
    orders: count(
      numbers,
      orders.map(({ order_no }) => order_no!),
    ),
    'rounds, moves and voids': count(
      numbers.flatMap((number) => [`${number} round`, `${number} move`, `${number} void`]),
      orders.flatMap(({ order_no, items, analytics, void_items }) => [
        ...items.filter(({ item_name }) => item_name === later).map(() => `${order_no} round`),
        ...(analytics?.old_tables ?? []).map(() => `${order_no} move`),
        ...void_items.map(() => `${order_no} void`),
      ]),
    ),
    'payments on bills': count(
      numbers,
      payments.map(({ order_no }) => order_no),
    ),
    'payments in the journal': count(
      numbers,
      payments.flatMap(({ order_no, payment_id }) =>
        books.journal.filter(({ txn_id }) => txn_id === payment_id).map(() => order_no),
      ),
    ),
    'cash reports': count(
      closings.map(({ txn_id }) => txn_id!),
      reports.map(({ close_cashier_txn_id }) => close_cashier_txn_id!),
    ),
  }
}

/** By how much the open drawer's total differs from the journal of its shift. */
export async function drawerIsOff(pool: Pool): Promise<number> {
  const { drawers, journal } = await booksOfServer(pool)
  const [{ active_epoch, cash_in_drawer }] = drawers
  // Entries of other types count as 0. Opened with 100, 50 put in and 20 taken out makes 130, so a
  // drawer holding 135 is off by 5.
  const signs: Record<string, number> = {
    [AppConstants.kOpenCashier]: 1,
    [AppConstants.kCashIn]: 1,
    [AppConstants.kCashOut]: -1,
  }
  // Inclusive, so an entry stamped with the very start of the shift counts too.
  const shift = journal.filter(({ created_at }) => created_at! >= active_epoch!)
  return roundUptoN(cash_in_drawer! - sum(shift, ({ type, amount }) => (signs[type!] ?? 0) * amount!))
}

/** Takes the first that fits out of the list, and tells whether there was one. */
function takeOut(list: string[], fits: (one: string) => boolean): boolean {
  const place = list.findIndex(fits)
  // Without the check, a place of -1 would make splice remove the last entry.
  if (place >= 0) list.splice(place, 1)
  return place >= 0
}
