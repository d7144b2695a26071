/*
 * Answers requests for slips by composing print records on the server: bills, cash entries, the
 * cashier report, a printer test and a table's QR code. Each handler reads the restaurant's stored
 * records through readAsServer, passes them to a generator from the slips code and returns the
 * result as data. Nothing is stored along the way, so a request can be repeated freely.
 */
import { shiftsOf } from '../../src/common/cashShift'
import { Config } from '../../src/common/config'
import {
  cash_mgt,
  cash_mgt_entry,
  order_billing,
  order_detail,
  rd,
  type RecordType,
  type Restaurant,
} from '../../src/database/schema'
import { generateCashierReportData, generateDynamicQrPrintData, generatePrintData } from '../../src/slips'
import { centred, line_break } from '../../src/slips/layout/rows'
import type { PrintDataRecord } from '../../src/slips/printRecord'
import { done, refused, type Request, type Route } from '../router'
import { readAsServer } from '../sync'

const finalBill = 1
/**
 * Two hours in seconds, to match the expiry below: a code asked for at 1700000000 lasts until
 * 1700007200.
 */
const tableCodeLasts = 2 * 3600

/** Slips that the back-office page asks a device to print: the server composes them. */
export const routes: Route[] = [
  { method: 'POST', path: 'api/receipt/receipt-data', handle: (request) => billOf(request, 1) },
  { method: 'POST', path: 'php/api/orders/billing/get_receipt_data.php', handle: (request) => billOf(request, 0) },
  { method: 'POST', path: 'api/receipt/cash-mgt', handle: cashSlipOf },
  {
    method: 'POST',
    path: 'api/receipt/test-print',
    async handle(request) {
      const restaurant = await restaurantOf(request)
      // A missing or empty printer_ip falls back to the printer of the restaurant record.
      return done({ data: [testSlip(restaurant, String(request.body.printer_ip || restaurant.printer))] })
    },
  },
  {
    method: 'POST',
    path: 'api/receipt/generate-dynamic-qr',
    async handle(request) {
      const { table_id = '', table_no = '' } = request.body
      const expiry = Math.floor(Date.now() / 1000) + tableCodeLasts
      const data = generateDynamicQrPrintData(await restaurantOf(request), `${table_id}`, `${table_no}`, expiry)
      return data ? done({ data }) : refused('This restaurant takes no orders by QR code')
    },
  },
]

export const testSlip = ({ name }: Restaurant, printer: string): PrintDataRecord => ({
  type: 'counter',
  ptr_name: printer,
  p_width: 72,
  data: [centred(name ?? ''), line_break(), centred('TEST PRINT'), centred(printer), line_break()],
})

const restaurantOf = async ({ account, pool }: Request) => (await readAsServer(pool, account.restaurant_id, rd))[0]

/**
 * Both bill routes end here and differ in response_format alone, which the route sets and the
 * caller can't choose.
 */
async function billOf(request: Request, response_format: 0 | 1) {
  const { account, body, pool } = request
  const where = { order_id: String(body.order_id ?? '') }
  const [restaurant, orders, bills] = await Promise.all([
    restaurantOf(request),
    readAsServer(pool, account.restaurant_id, order_detail, where),
    readAsServer(pool, account.restaurant_id, order_billing, where),
  ])
  // The settings are copied at both levels, so the other print settings stay and the format of the
  // route wins over the stored one.
  const settings = { ...restaurant.settings, print: { ...restaurant.settings?.print, response_format } }
  const none = undefined
  const slips = generatePrintData(
    orders,
    { ...restaurant, settings },
    finalBill,
    none,
    none,
    none,
    none,
    bills,
    '',
    0,
    '',
    none,
    Config.cloudFront,
  )
  // An order without slips is still answered as done: the message travels inside data, with status
  // 0.
  return done({ data: slips.length > 0 ? slips : { status: 0, data: [], message: 'This order has no bill' } })
}

/** The slip of one entry; for the cashier report, the figures of the latest shift so far. */
async function cashSlipOf(request: Request) {
  const { account, body, pool } = request
  const read = <T extends RecordType>(type: T) => readAsServer(pool, account.restaurant_id, type)
  const [restaurant, journal] = await Promise.all([restaurantOf(request), read(cash_mgt_entry)])
  if (body.action !== 'cashier_report_print') {
    // Several entries may carry the same txn_id, and all of them go onto the slip.
    const entries = journal.filter(({ txn_id }) => txn_id === body.txn_id)
    if (entries.length === 0) return refused('There is no such cash entry')
    const slip = generateCashierReportData(restaurant, 1, [], [], [], [], [], entries)
    // The restaurant may want no slip of such entries. In the old format the device leaves out the text by itself.
    return done({ data: Array.isArray(slip) && body.printReceipt === 0 ? [] : slip })
  }
  // The last opening by position in the journal counts, so this relies on the journal being in
  // order of time.
  const latest = journal.findLast(({ type }) => type === 'open-cashier')
  if (!latest) return refused('The drawer has never been opened')
  const [orders, bills, drawers] = await Promise.all([read(order_detail), read(order_billing), read(cash_mgt)])
  const drawer = drawers.find(({ counter_name }) => counter_name === latest.counter_name) ?? drawers[0]
  const shift = shiftsOf(journal, latest).at(-1)!
  // A shift that is still open is reported as if it closed now, with a drawer that tallies.
  const closed = { ...drawer, active_epoch: null }
  // Without a closing entry, the opening one is copied with the cash now in the drawer as its
  // amount.
  const closing = shift.closings[0] ?? { ...latest, amount: drawer.cash_in_drawer }
  // One payment since the start of the shift brings in the whole bill. With a start of 1000,
  // payments at 900 and 1200 count and a single one at 900 doesn't; a payment without epoch is
  // taken as 0.
  const paid = bills.filter(({ payments }) => payments.some(({ epoch }) => (epoch ?? 0) >= shift.start))
  const served = orders.filter(({ order_id }) => paid.some((bill) => bill.order_id === order_id))
  const data = generateCashierReportData(
    restaurant,
    1,
    served,
    paid,
    [shift.opening],
    [closing],
    [closed],
    shift.entries,
    'report',
    restaurant.country_code ?? 'MY',
  )
  // Object.keys covers both shapes of the result: an empty list and an empty object each have
  // length 0.
  return Object.keys(data).length > 0 ? done({ data }) : refused('There is no report of this shift')
}
