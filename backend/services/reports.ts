/*
 * Serves the back office's downloads and the end-of-day slip. A table maps each path to a function
 * of the books and the body; one shared handler finds the account, reads the books for the day
 * asked and calls that function. Most answers keep a file made from one set of figures, while the
 * slip is composed here from the takings.
 */
import type { OldRecord } from '../../src/print/oldReceipts/records'
import { accountOfToken } from '../accounts'
import { figuresOf, readBooks, totals, type Books } from '../office/figures'
import { keepFile, type Format } from '../office/files'
import { bearer, done, HttpError, type Reply, type Route } from '../router'

type Body = Record<string, unknown>
type Name = keyof ReturnType<typeof figuresOf>

/**
 * Other report types fall back to the figures by day.
 */
const salesReports: Record<string, Name> = { 2: 'methods', 4: 'orders' }

/**
 * Takes the books in a second call, so that the table can hold a ready answer for each path.
 */
const fileOf = (name: Name, format: Format) => (books: Books) =>
  done({ data: keepFile(figuresOf(books)[name], format) })

const reports: Record<string, (books: Books, body: Body) => Reply> = {
  'api/report/sales-report': (books, body) => fileOf(salesReports[Number(body.report_type)] ?? 'days', 'pdf')(books),
  'api/report/eod-report': (books, body) =>
    body.action === 'eod_report' ? done({ data: endOfDaySlip(books, dayAsked(body)) }) : fileOf('days', 'pdf')(books),
  'api/report/order-report': fileOf('orders', 'csv'),
  'api/report/dish-report': fileOf('dishes', 'csv'),
  'api/report/dish-report/addons': fileOf('dishes', 'csv'),
  'api/report/promotion-report': fileOf('discounts', 'csv'),
  'api/cash-mgt/download': fileOf('cash', 'pdf'),
  'api/inventory/product/download/category': fileOf('dishes', 'csv'),
}

/** A device asks for files without its usual headers: the page puts the session into the message. */
export const routes = Object.entries(reports).map(([path, answer]): Route => ({
  method: 'POST',
  path,
  open: true,
  async handle(request) {
    const { body, pool } = request
    // The header wins; the token in the body is used when the header gives none.
    const account = await accountOfToken(pool, bearer(request) || String(body.authorizationToken ?? ''))
    if (!account) throw new HttpError(401, 'Please log in again')
    // Without a readable date, Date.parse gives NaN and readBooks receives undefined instead of a
    // day.
    return answer(await readBooks(pool, account.restaurant_id, Date.parse(dayAsked(body)) || undefined), body)
  },
}))

/**
 * Keeps the day of a longer text: "2024-05-03T10:00" gives "2024-05-03". Anything else gives an
 * empty text.
 */
const dayAsked = ({ date }: Body): string => /^\d{4}-\d\d-\d\d/.exec(String(date))?.[0] ?? ''

function endOfDaySlip({ restaurant, takings, dayOf }: Books, asked: string): OldRecord {
  const date = asked || dayOf(Date.now() / 1000)
  const ofDay = takings.filter((taking) => dayOf(taking.epoch, taking) === date)
  const entries = (nameOf: (taking: (typeof ofDay)[number]) => string) =>
    totals(ofDay, nameOf, ({ amount }) => amount).map(({ name, count, sum }) => ({
      name,
      order_qyt: count,
      amount: sum.toFixed(2),
    }))
  // The same takings are added up twice, by name and then under one shared name. Cash of 10 and 5
  // and a card payment of 20 give 15.00, 20.00 and a Total of 35.00 with a count of 3.
  const key = [...entries(({ name }) => name), ...entries(() => 'Total')]
  return {
    printerName: restaurant.settings?.reports?.eod_printer ?? '',
    rest_name: restaurant.name,
    report_title: 'End of Day Report',
    date,
    keys: [{ name: 'Payments', unit: restaurant.curr_sym, key }],
  }
}
