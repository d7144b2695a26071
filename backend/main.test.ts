/*
 * Starts one real backend on free ports with its data in a temporary folder, and speaks to it over
 * HTTP, WebSocket and raw printer sockets as devices do. The tests run one after another against
 * that backend and share its database and the session in `token`, so a record that one of them
 * changes stays changed for those below unless it is put back. Most requests go through `call`;
 * records that need a certain state are read and written past the services with `readAsServer` and
 * `writeAsServer`. Several tests send requests at the same moment, to show that a count or a
 * payment holds against a race.
 */
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { Agent, request } from 'node:http'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Pool } from 'pg'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import WebSocket from 'ws'
import { freePorts } from '../e2e/system'
import { anonymousCustomer } from '../src/common/anonymousCustomer'
import { Editor } from '../src/database/engine/editor'
import {
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  discount,
  kitchen_counter,
  order_billing,
  order_detail,
  order_detail_void_itemsSchema,
  rd,
  type InputOf,
  type Order,
  type RecordType,
} from '../src/database/schema'
import { newObjectId } from '../src/database/schema/objectId'
import { newRecord } from '../src/database/schema/records'
import type { PrintEvent } from '../src/store'
import { startBackend } from './main'
import { readBooks } from './office/figures'
import { endCharge, recordedAs } from './payments/charges'
import { openSampleRestaurants } from './sample'
import { addPrintEvent, forgetOldPrints } from './services/printEvents'
import { printDockets } from './services/serverPrints'
import { readAsServer, writeAsServer } from './sync'

/**
 * Neighbouring numbers are used too: `port` is for HTTP, `port + 1` for PostgreSQL and `port + 2`
 * for the first printer, and one test moves the printers up by one more.
 */
const port = await freePorts(10)
const dataDir = mkdtempSync(join(tmpdir(), 'backend-'))
let backend: Awaited<ReturnType<typeof startBackend>>
let pool: Pool
/**
 * Filled by `beforeAll`. The default in `call` is read at each call, so the log-in itself still
 * goes out without a usable token.
 */
let token: string

beforeAll(async () => {
  backend = await startBackend({ port, dataDir, printerPort: port + 2 })
  pool = backend.pool
  token = (await call('POST', 'api/auth/login', logins.malaysian)).token
})

// The backend ends first, since its database works in the folder that is then removed. The
// question mark is for a start that failed: the folder still has to go.
afterAll(async () => {
  await backend?.close()
  rmSync(dataDir, { recursive: true, force: true })
})

/**
 * The first account belongs to restaurant 1201, which nearly all tests use. The second is there
 * for the guessed PINs, so that its used-up tries block nobody else.
 */
const logins = {
  malaysian: { login_email: 'aisyah@dapurpandan.example', password: 'nasi-lemak' },
  indonesian: { login_email: 'ratna@warungkemangi.example', password: 'nasi-goreng' },
}

/**
 * An empty string as `session` doesn't bring in the default and sends a request without a token.
 * For a form the content type is left to `fetch`, which alone knows the boundary between the
 * parts.
 */
async function call(method: string, path: string, body?: object | FormData, session = token) {
  const isForm = body instanceof FormData
  const response = await fetch(`http://127.0.0.1:${port}/${path}`, {
    method,
    headers: { authorization: `Bearer ${session}`, ...(!isForm && { 'content-type': 'application/json' }) },
    body: isForm ? body : body && JSON.stringify(body),
  })
  // The HTTP status goes under `http`, apart from the `status` and `statusCode` in the body,
  // because many refusals arrive with HTTP 200. A reply that is no JSON makes the call fail.
  return { http: response.status, ...(await response.json()) }
}

function form(fields: Record<string, string>): FormData {
  const data = new FormData()
  for (const [name, value] of Object.entries(fields)) data.append(name, value)
  return data
}

// Two refusals are told apart: 403 for a valid session that asks for restaurant 6201, 401 for a
// token that no session has.
test('a session sees its own restaurant only', async () => {
  const own = await call('POST', 'api/restaurant/details', { rest_id: '1201', fields: { name: 1 } })
  expect(own).toMatchObject({ statusCode: 200, data: { name: 'Dapur Pandan' } })
  expect(await call('POST', 'api/restaurant/details', { rest_id: '6201', fields: { name: 1 } })).toMatchObject({
    http: 403,
  })
  expect(await call('GET', 'api/orders/order-no/6201/WKJ1')).toMatchObject({ http: 403 })
  expect(await call('GET', 'api/repo-version/partner', undefined, 'guessed')).toMatchObject({ http: 401 })
})

test('a request that is too large spoils no connection for the next one', async () => {
  // With one socket that is kept alive, the second request has to wait for the first and takes
  // over its connection if that is still open. Unread rest of the large body would then be taken
  // for the start of the next request.
  const agent = new Agent({ keepAlive: true, maxSockets: 1 })
  onTestFinished(() => agent.destroy())
  const post = async (body: string) => {
    const sent = request(`http://127.0.0.1:${port}/api/auth/login`, { method: 'POST', agent }).end(body)
    // `once` rejects when the request emits an error, so a connection that breaks before the reply
    // fails the test.
    const [reply] = await once(sent, 'response')
    // The agent gives a socket to the next request only after the reply has been read to its end.
    await once(reply.resume(), 'end')
    return reply.statusCode
  }
  // The list is worked out from left to right, so the small body is sent after the large one has
  // had its answer.
  expect([await post(' '.repeat(30_000_000)), await post('{}')]).toEqual([413, 200])
})

test('guessing a PIN is stopped after five tries', async () => {
  const { login_email } = logins.indonesian
  const guess = (admin_cred: string) => call('POST', 'api/auth/admin/verify', { login_email, admin_cred })
  // Twelve guesses at once, 0000 to 0009 and then 0000 and 0001 again. Each is counted before it
  // is compared, so tries 1 to 5 are told that the PIN is wrong and 6 to 12 that they must wait,
  // in whatever order they arrive.
  const replies = await Promise.all(Array.from({ length: 12 }, (_, index) => guess(`000${index % 10}`)))
  expect(replies.filter(({ message }) => message === 'Your login details are invalid.')).toHaveLength(5)
  // Tries are counted by e-mail and kind of secret, so a blocked PIN leaves the password usable.
  expect(await call('POST', 'api/auth/login', logins.indonesian)).toMatchObject({ status: 1 })
  // The count comes before the comparison, so no PIN gets through now, right or wrong. Less than a
  // minute has passed since the first try, which gives 15 - 0 = 15 minutes.
  expect(await guess('2468')).toMatchObject({
    status: 0,
    message: 'Too many attempts. Please try again in 15 minutes.',
  })
})

// A request with a foreign origin or a `via` header doesn't count as a local window, so `serve`
// passes over the trials and the router finds no such route. In the last row the address becomes
// `//`, which is not the bare `/` that devices ask for, hence 404 and not 204.
test.each([
  ['a foreign page uses up no log-in tries', 'api/auth/login', { origin: 'http://elsewhere.example' }, 403],
  ["a foreign page doesn't reach the trials", 'trials/error', { origin: 'http://elsewhere.example' }, 404],
  ['nor does a phone, through the device host', 'trials/error', { via: '1.1 device-host' }, 404],
  ["this machine's own window does", 'trials/error', {}, 204],
  ['an odd address is no service', '/', {}, 404],
])('%s', async (_, path, headers, status) => {
  expect((await fetch(`http://127.0.0.1:${port}/${path}`, { method: 'POST', headers })).status).toBe(status)
})

// PostgreSQL text can't hold a zero character, and an object whose `toString` is a number or null
// throws when it is turned into a string. Both survive JSON, so they reach the services and have
// to be refused there.
test.each([
  ['GET', 'api/orders/seq-no/1201/%00', undefined],
  ['POST', 'api/receipt/receipt-data', { order_id: '\0' }],
  ['POST', 'api/receipt/receipt-data', { order_id: { toString: 1 } }],
  ['POST', 'api/print/fetch', { printer_ids: ['master', { toString: null }], device_uid: 'till' }],
  ['POST', 'php/order/apply_mm_discount.php', form({ order_id: '\0' })],
])('%s %s refuses what can be no text: %j', async (method, path, body) => {
  // The refusal comes with HTTP 200 and `status: 0`, the form that the app reads, instead of a
  // failed request.
  const message = 'The request could not be read'
  expect(await call(method, path, body)).toMatchObject({ http: 200, status: 0, message })
})

test("a log-out ends that device's tokens, and no others", async () => {
  // A second log-in to the same account gives tokens of its own. The shared `token` must outlive
  // the log-out, as all later tests need it.
  const { token: own, realm_token } = await call('POST', 'api/auth/login', logins.malaysian)
  // Each question opens a new socket, so what is tested is the token and not a connection that was
  // let in earlier. The result is the last kind of message heard before the server closed the
  // socket.
  const ask = async (kind: string) => {
    const socket = new WebSocket(`ws://127.0.0.1:${port}/sync`)
    const heard: string[] = []
    socket.on('open', () => socket.send(JSON.stringify({ kind, token: realm_token })))
    socket.on('message', (text) => heard.push(JSON.parse(String(text)).kind))
    await once(socket, 'close')
    return heard.at(-1)
  }
  // The order counts: the token works, is logged out, and then no longer works.
  expect([await ask('logIn'), await ask('logOut'), await ask('logIn')]).toEqual(['done', 'done', 'error'])
  expect(await call('GET', 'api/repo-version/partner', undefined, own)).toMatchObject({ http: 401 })
  expect(await call('GET', 'api/repo-version/partner')).toMatchObject({ http: 200 })
})

test('an order from no calendar, and a QR code that is too long, stop nothing', async () => {
  // A JavaScript date reaches no further than 8.64e15 milliseconds, so 9e15 is no date, and
  // formatting it would throw. The service that looks through the orders must get past this one.
  await writeAsServer(pool, '1201', (edit) => void edit.create(order_detail, { created_at: 9e15 }))
  expect(await call('GET', 'api/orders/seq-no/1201/1')).toMatchObject({ status: 1 })

  // The two bytes after the command's three give the length of what follows, low byte first,
  // counting the 49. For the long code that is 1 + 2 + 2400 = 2403, sent as 99 and 9, since 9 *
  // 256 + 99 = 2403.
  const qr = (...data: number[]) => [0x1d, 0x28, 0x6b, (data.length + 1) % 256, (data.length + 1) >> 8, 49, ...data]
  // `resume` throws away whatever the printer sends back. Without it the socket would not see the
  // other side's end, and the wait for `close` could last for ever.
  const printer = connect(port + 2, '127.0.0.1').resume()
  printer.end(Uint8Array.from([...qr(80, 48, ...Buffer.from('a'.repeat(2400))), ...qr(81, 48)]))
  await once(printer, 'close')
  // The slips come as a stream of events, so one piece is read and the stream cancelled; waiting
  // for the whole text might not end. A slip must be drawn even though its code could not be.
  const paper = (await fetch(`http://127.0.0.1:${port}/printers/events`)).body!.getReader()
  expect(Buffer.from((await paper.read()).value!).toString()).toContain('<svg')
  await paper.cancel()
})

test('the codes on slips lead to a sentence that says what guests would see there', async () => {
  const { data: slip } = await call('POST', 'api/receipt/generate-dynamic-qr', { table_id: 't1', table_no: '1' })
  // The link is searched for in the slip's JSON, wherever it stands there; the match stops at the
  // closing quote.
  const [orders] = JSON.stringify(slip).match(/http[^"]+/)!
  expect(await (await fetch(orders)).text()).toContain('Here guests would see the menu and order')
  const pays = `http://127.0.0.1:${port}/guest/payments/o1?qr=true`
  expect(await (await fetch(pays)).text()).toContain('Here guests would see their bill and pay it')
})

test('a print event goes to one device at a time, until one has printed it', async () => {
  const printing_id = await addPrintEvent(pool, {
    restaurant_id: '1201',
    printer_id: 'master',
    counter_name: 'Cashier',
    order_id: 'o1',
    order_seq: '1-1',
    order_name: '',
    order_created_at: 0,
    itr: 1,
    print_data: [{ ptr_name: 'x' }],
  })
  // Nothing is excluded, so what comes back depends only on which device holds the event.
  const fetchFor = async (device_uid: string) =>
    (await call('POST', 'api/print/fetch', { printer_ids: ['master'], exclude_printing_ids: [], device_uid })).data
  // Both devices ask at the same moment. Their answers together must hold the event once,
  // whichever of them wins.
  const [first, second] = await Promise.all([fetchFor('till'), fetchFor('phone')])
  expect([...first, ...second]).toMatchObject([{ event_data: { printing_id, attempt_count: 0 } }])
  // Who won is open, so the rest of the test speaks of holder and other.
  const [holder, other] = first.length ? ['till', 'phone'] : ['phone', 'till']
  // While one device holds the event, the other gets nothing, but the holder may ask again.
  // `attempt_count` is 0 at the first handing out and grows by one with each further one here.
  expect(await fetchFor(other)).toEqual([])
  // The line broke before the answer was there.
  expect(await fetchFor(holder)).toMatchObject([{ event_data: { printing_id, attempt_count: 1 } }])

  // A failed print sets the event free. The other device takes it, and the former holder now gets
  // nothing.
  await call('PUT', 'api/print', { printing_id, printed: false })
  expect(await fetchFor(other)).toMatchObject([{ event_data: { printing_id, attempt_count: 2 } }])
  expect(await fetchFor(holder)).toEqual([])
  // Who is about to tell the kitchen of a void can't wait for the other, which may be asleep.
  const ofOrder = await call('POST', 'api/print/fetch', { order_id: 'o1', device_uid: holder })
  // Asked for by order and not by printer, the event is given out although the other device holds
  // it.
  expect(ofOrder.data).toMatchObject([{ event_data: { printing_id } }])
  await call('PUT', 'api/print', { printing_id, printed: true })
  expect(await fetchFor('till')).toEqual([])

  // The query selects no columns; the number of rows is all that is needed.
  const left = async () => (await pool.query('select from print_events where printing_id = $1', [printing_id])).rowCount
  // The event is already printed, yet it stays while it is young. Only age removes it.
  await forgetOldPrints(pool)
  expect(await left()).toBe(1)
  await pool.query(`update print_events set created_at = now() - interval '3 days'`)
  await forgetOldPrints(pool)
  expect(await left()).toBe(0)
})

test('a docket that waited at the server has what was ordered, or what is left where nothing tells of voids', async () => {
  const orders = await readAsServer(pool, '1201', order_detail, { order_status: 3 })
  // All dishes must be of the first round, or the docket for round 1 would not match the whole
  // order. There must be at least two, so that one can be taken off and one left.
  const order = orders.find(({ items }) => items.length > 1 && items.every(({ itr }) => itr === 1))!
  await printDockets(pool, order, 1)
  // Only the printers of events that are still open, so nothing that was printed before gets in.
  const { rows } = await pool.query('select distinct printer_id from print_events where ended_at is null')
  const printer_ids = rows.map(({ printer_id }) => printer_id)
  // The till asks for the same events again and again, which it may as their holder. The dishes
  // differ between the calls, which shows that a docket's content is settled when it is fetched
  // and not when it is made.
  const dishesOnPaper = async () => {
    const { data } = await call('POST', 'api/print/fetch', { printer_ids, device_uid: 'till' })
    return new Set((data as PrintEvent[]).flatMap(({ print_data }) => print_data![0].dishes ?? []))
  }
  const idsOf = ({ items }: Pick<Order, 'items'>) => new Set(items.map(({ order_item_id }) => order_item_id))
  // Leaves the first `count` dishes and moves the others to the voided ones, as a void at the till
  // does.
  const keep = (count: number) =>
    writeAsServer(pool, '1201', (edit) => {
      const stored = edit.objectForPrimaryKey(order_detail, order._id)!
      // The ids are copied before `items` is cut, while the dishes are still in the list.
      const off = stored.items.slice(count).map(({ order_item_id }) => ({ order_item_id }))
      stored.void_items.push(...off.map((dish) => newRecord(order_detail_void_itemsSchema, dish)))
      stored.items = stored.items.slice(0, count)
    })
  const tellOfVoids = (void_enabled: number) =>
    writeAsServer(pool, '1201', (edit) => void (edit.objects(rd)[0].settings!.print!.void_enabled = void_enabled))
  expect(await dishesOnPaper()).toEqual(idsOf(order))
  await keep(1)
  // With void slips switched on, the kitchen gets the full docket and hears of the void
  // separately. Leaving the dish out here would announce a void of something it never saw.
  expect(await dishesOnPaper()).toEqual(idsOf(order))
  await tellOfVoids(0)
  // With void slips off, nothing would correct the docket later, so it shows only what is left.
  expect(await dishesOnPaper()).toEqual(idsOf({ items: order.items.slice(0, 1) }))
  await keep(0)
  expect(await dishesOnPaper()).toEqual(new Set())
  // Puts the setting back for the tests below.
  await tellOfVoids(1)
})

test('a counted preset changes order and bill on the server, and is refused once it is used up', async () => {
  const [preset] = await readAsServer(pool, '1201', discount, { code: 'FIRST 100 GUESTS' })
  const orders = await readAsServer(pool, '1201', order_detail, { order_status: [2, 3] })
  const bills = await readAsServer(pool, '1201', order_billing)
  // Two orders are needed that have dishes, no coupon yet and more than 60 on the bill, so that
  // the discount is large enough to measure.
  const large = orders.filter(
    ({ order_id, coupon_id, items }) =>
      items.length > 0 && !coupon_id && bills.some((bill) => bill.order_id === order_id && bill.item_total! > 60),
  )
  const billOf = async (order_id: string) => (await readAsServer(pool, '1201', order_billing, { order_id }))[0]
  const apply = (order_id: string, more = {}) =>
    call('POST', 'php/order/apply_mm_discount.php', form({ order_id, coupon_name: preset.code!, ...more }))

  const [id, other] = large.map(({ order_id }) => order_id!)
  const before = await billOf(id)
  expect(await apply(id)).toMatchObject({ status: 1 })
  const discounted = await billOf(id)
  // The bill must fall by more than 14, and the balance must follow it: new total less what was
  // paid.
  expect(discounted.bill_total).toBeLessThan(before.bill_total! - 14)
  expect(discounted.balance).toBeCloseTo(discounted.bill_total! - discounted.paid!)

  await writeAsServer(pool, '1201', (edit) => {
    // The first order has used the preset once, so a limit of one leaves nothing for the second.
    edit.objectForPrimaryKey(discount, preset._id)!.coupon_limit!.total_coupons = 1
  })
  expect(await apply(other)).toMatchObject({ status: 0, message: 'This promotion is used up' })
  expect(await apply(id, { action: 'remove' })).toMatchObject({ status: 1 })
  // Taking the discount off must restore the total exactly, with no rounding left behind.
  expect((await billOf(id)).bill_total).toBe(before.bill_total)

  // Nobody knows whether guests without a name have been here before.
  await writeAsServer(pool, '1201', (edit) => {
    // A total of 0 sets no limit here, while each customer may use the preset once. Both orders
    // then get the same nameless customer, so counting by customer would wrongly refuse the
    // second.
    const once = { total_coupons: 0, customer_coupons: 1, daily_customer_coupons: 1 }
    Object.assign(edit.objectForPrimaryKey(discount, preset._id)!.coupon_limit!, once)
    for (const order of edit.objects(order_detail, { order_id: [id, other] })) Object.assign(order, anonymousCustomer)
  })
  expect([await apply(id), await apply(other)]).toMatchObject([{ status: 1 }, { status: 1 }])
})

test("a start after idle hours clears the sample's own open orders and closes its old shift, with a report", async () => {
  const open = { order_status: [2, 3] }
  const sample = await readAsServer(pool, '1201', order_detail, open)
  await writeAsServer(pool, '1201', (edit) => {
    // Stands for an order that staff entered. The clearing must tell it from the sample's own,
    // though it is just as open.
    edit.create(order_detail, { order_id: 'staff', order_no: 'DPK100001', order_seq: '10-1', order_status: 2 })
  })
  const openAfter = async (hours: number) => {
    // Only `Date` is moved. The database connection needs real timers, and the real clock must be
    // back before the records are read, even if the start fails.
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + hours * 3_600_000 })
    await openSampleRestaurants(pool, port + 2).finally(() => vi.useRealTimers())
    return (await readAsServer(pool, '1201', order_detail, open)).map(({ order_id }) => order_id)
  }
  // After two hours nothing is cleared: all sample orders are there, and the one from staff.
  expect(await openAfter(2)).toHaveLength(sample.length + 1)
  const left = await openAfter(20)
  expect(left).toContain('staff')
  expect(left).not.toContain(sample[0].order_id)
  const [drawer] = await readAsServer(pool, '1201', cash_mgt)
  const reports = await readAsServer(pool, '1201', cash_report)
  // The old shift ends with the money it should have, neither too much nor too little, and before
  // the new drawer begins.
  expect(reports).toMatchObject([{ opening_cash_float: '200', excess_short_cash: '0' }])
  const [{ open_cashier_epoch, close_cashier_epoch }] = reports
  expect(close_cashier_epoch).toBeGreaterThan(open_cashier_epoch!)
  expect(close_cashier_epoch).toBeLessThan(drawer.active_epoch!)
})

test("printers that move to other ports take the sample's records along", async () => {
  // The places where a printer's address is kept: the restaurant's own printer, the one for the
  // end of day and those of the kitchen counters.
  const addresses = async () => {
    const [{ printer, settings }] = await readAsServer(pool, '1201', rd)
    const counters = await readAsServer(pool, '1201', kitchen_counter)
    return [printer, settings!.reports!.eod_printer, ...counters.map(({ printer_name }) => printer_name)]
  }
  const before = await addresses()
  await openSampleRestaurants(pool, port + 3)
  // The printers start one port higher, so each address must be higher by exactly one.
  expect(await addresses()).toEqual(before.map((address) => `127.0.0.1:${Number(address!.split(':')[1]) + 1}`))
  // The real printers still listen from `port + 2`, so the records go back there.
  await openSampleRestaurants(pool, port + 2)
  expect(await addresses()).toEqual(before)
})

test('what was paid too much goes out of the drawer once, and then the order can no longer be reverted', async () => {
  const read = <T extends RecordType>(type: T, where = {}) => readAsServer(pool, '1201', type, where)
  // A negative balance is money owed to the guest. With -5 on the bill and 200 in the drawer, the
  // refund leaves 200 + -5 = 195.
  const { order_id, balance } = (await read(order_billing)).find((bill) => bill.balance! < 0)!
  const [{ cash_in_drawer }] = await read(cash_mgt)
  const refund = (request_type: string) =>
    call('POST', 'api/refunds/add', { order_id, request_type, staff_name: 'Priya' })

  expect(await call('PATCH', 'api/orders/revert', { order_id, status: 3 })).toMatchObject({ status: 1 })
  expect(await read(order_detail, { order_id })).toMatchObject([{ order_status: 3, is_reverted: 1 }])
  // A reverted order is open again and its bill may still change, so no refund is given until its
  // status is 4.
  expect(await refund('cash')).toMatchObject({ status: 0 })
  await writeAsServer(pool, '1201', (edit) =>
    edit.objects(order_detail, { order_id }).forEach((one) => (one.order_status = 4)),
  )

  expect(await refund('online')).toMatchObject({ status: 0 })
  // Two refunds at once, as after a double tap: one is booked and one refused. The drawer and its
  // single entry below show that the money left once.
  const replies = await Promise.all([refund('cash'), refund('cash')])
  expect(replies.map(({ statusCode }) => statusCode).sort()).toEqual([201, 400])
  expect((await read(cash_mgt))[0].cash_in_drawer).toBeCloseTo(cash_in_drawer! + balance!)
  expect(await read(cash_mgt_entry, { type: 'cash-out' })).toMatchObject([{ amount: -balance!, staff_name: 'Priya' }])
  expect(await call('GET', `api/orders/give_refund_visible/${order_id}`)).toMatchObject({ data: false })
  // The refund has left the drawer, so opening the order again is now refused.
  expect(await call('PATCH', 'api/orders/revert', { order_id, status: 3 })).toMatchObject({ status: 0 })
})

test('a charge is paid together with its bill, or not at all: a declined card pays nothing, a good one at the outlet', async () => {
  const running = (await readAsServer(pool, '1201', order_detail, { order_status: 3 })).map((order) => order.order_id)
  const bills = await readAsServer(pool, '1201', order_billing, { order_id: running })
  const { order_id, balance } = bills.find(({ balance }) => balance! > 0)!
  const { payment_channel } = recordedAs.terminal
  // Each call starts a charge of its own and gives the number by which `endCharge` finds it.
  const initiate = async (): Promise<string> =>
    (await call('POST', 'payments/api/v1/payment/initiate', { order_id, payment_channel })).data.invoice_number
  await endCharge(pool, await initiate(), 'failed')
  expect(await readAsServer(pool, '1201', order_billing, { order_id })).toMatchObject([{ balance }])

  const invoice = await initiate()
  // Replaces `commit` for every editor, so the work breaks off at the last step, when the charge
  // and the bill were about to be stored.
  const breakOff = vi.spyOn(Editor.prototype, 'commit').mockImplementation(() => {
    throw new Error('The server ends')
  })
  await expect(endCharge(pool, invoice, 'paid')).rejects.toThrow('The server ends')
  breakOff.mockRestore()
  // The same charge is ended again. Had the broken attempt marked it as paid by itself, this call
  // would find nothing to do and the bill would stay open.
  await endCharge(pool, invoice, 'paid')
  expect(await readAsServer(pool, '1201', order_billing, { order_id })).toMatchObject([{ balance: 0 }])
  // Money taken at the terminal can be given back at the outlet but not online.
  const { data: ways } = await call('GET', `api/refunds/refund_option/${order_id}`)
  expect(ways.data).toMatchObject({ offline: { disable: 0, error_message: '' }, online: { disable: 1 } })
})

test('a cash entry has a slip where the restaurant wants one', async () => {
  const [{ txn_id }] = await readAsServer(pool, '1201', cash_mgt_entry)
  // The service answers with a list of slips: one when the restaurant prints receipts for cash
  // entries, an empty one when it doesn't.
  const slips = async (printReceipt: number) =>
    (await call('POST', 'api/receipt/cash-mgt', { txn_id, printReceipt, new_format: 1 })).data
  expect([await slips(1), await slips(0)]).toEqual([[expect.anything()], []])
})

test("the back office's page hears of a guest's order, and its reports need the page's token", async () => {
  // The mark is fetched before the order is made. Asking for what came after it misses nothing,
  // whichever of the two requests arrives first.
  const { mark } = await call('GET', 'office/api/news')
  // Not awaited yet, because the order that it should report is only made in the next step.
  const news = call('GET', `office/api/news?after=${mark}`)
  await fetch(`http://127.0.0.1:${port}/trials/order`, { method: 'POST' })
  const { messages } = await news
  expect(messages).toMatchObject([{ action: 'order_created', data: { itr: 1 } }])

  const [{ order_id }] = messages
  const oldBill = await call('POST', 'php/api/orders/billing/get_receipt_data.php', form({ order_id }))
  expect(oldBill.data).toMatchObject([{ type: 'receipt', printerName: expect.stringContaining(':') }])
  // The page sends its token in the body and not in the header. Without either the report is
  // refused.
  expect(await call('POST', 'api/report/order-report', {}, '')).toMatchObject({ http: 401 })
  const report = await call('POST', 'api/report/order-report', { authorizationToken: token }, '')
  // The answer is a link to the file, which opens without a token, as a browser would follow it.
  expect(await (await fetch(report.data)).text()).toContain('"Order","Table"')
})

test('the back office offers the end of each day on which money came in', async () => {
  const { figures, samples } = await call('GET', 'office/api/figures')
  const slips = samples.days.map((date: string) =>
    call('POST', 'api/report/eod-report', { action: 'eod_report', date }),
  )
  // The last amount on each slip is set against the sum for that day in the figures. The two lists
  // run in opposite directions, hence `reverse`.
  const told = (await Promise.all(slips)).map(({ data }) => [data.date, `RM ${data.keys[0].key.at(-1).amount}`])
  expect(told.reverse()).toEqual(figures.days.rows.map(([day, , sum]: string[]) => [day, sum]))
})

test('money that moves today for an order of two months ago is in the books of the day', async () => {
  // Both are in seconds: `then` lies 60 * 86,400 = 5,184,000 before `today`. `newObjectId` takes
  // milliseconds, hence the factor of 1000 below.
  const [today, then] = [0, 60 * 86_400].map((ago) => Math.floor(Date.now() / 1000) - ago)
  const payment = { status: 1, payment_method: 'Garden cash', counter_name: 'Garden' }
  const write = (order: InputOf<typeof order_detail>, bill: InputOf<typeof order_billing>) =>
    writeAsServer(pool, '1201', (edit) => {
      // Order and bill get an id of two months ago, so books that looked only at recent records
      // would miss the money that moved today.
      const _id = newObjectId(then * 1000)
      edit.create(order_detail, { _id, ...order })
      edit.create(order_billing, { _id, order_id: order.order_id, ...bill })
    })
  await write({ order_id: 'party', order_status: 3 }, { payments: [{ ...payment, amount: 900, epoch: today }] })
  await write(
    { order_id: 'lunch', order_status: 4, finished_at: then },
    {
      payments: [{ ...payment, amount: 40, epoch: then }],
      given_back: [{ id: 'lunch', amount: 5.65, kind: 'cash', epoch: today }],
    },
  )
  const { takings } = await readBooks(pool, '1201')
  // No other test uses the counter Garden. The refund names no counter itself and must still be
  // booked there.
  const told = takings.filter(({ counter_name }) => counter_name === 'Garden').map(({ name, amount }) => [name, amount])
  // The 900 for the open order and the refund of 5.65 count today; the 40 belongs to the day on
  // which it was paid.
  expect(told.sort()).toEqual([
    ['Garden cash', 900],
    ['Refunds in cash', -5.65],
  ])
})
