/*
 * Runs the sync service end to end: a Postgres in a temporary directory, two HTTP servers with
 * sync attached to one pool, and devices that open realms and reach a server over WebSockets. A
 * test writes through `realm.write` or directly with `writeAsServer`, then waits until the result
 * shows on the devices or in `readAsServer`. `setAway` cuts a service off from its devices, so
 * that two of them can write apart. The database lives through the whole run and keeps what
 * earlier tests wrote, so tests find their own records by id, order name, counter name or
 * restaurant. Several tests also swap the stored tables for an older copy, or move the clock of
 * the whole process.
 */
import { randomBytes } from 'node:crypto'
import { once } from 'node:events'
import { mkdtempSync, rmSync } from 'node:fs'
import { createServer, type Server } from 'node:http'
import { connect, createServer as createTcpServer, type AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import pg from 'pg'
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import WebSocket from 'ws'
import { freePorts } from '../../e2e/system'
import type { Editor } from '../../src/database/engine/editor'
import { openRealm } from '../../src/database/engine/openRealm'
import type { Realm } from '../../src/database/engine/realm'
import type { Replica } from '../../src/database/engine/replica'
import { restaurantSubscriptions } from '../../src/database/restaurantSubscriptions'
import {
  cash_mgt,
  cash_mgt_entry,
  cash_report,
  menu_items,
  oc,
  order_billing,
  order_billing_paymentsSchema,
  order_detail,
  order_detail_itemsSchema,
  payment_config,
  rd,
  restaurant_device,
  restaurant_user,
  role_permission,
  staff_attendance,
  SyncedSchemas,
} from '../../src/database/schema'
import { newObjectId } from '../../src/database/schema/objectId'
import { newRecord } from '../../src/database/schema/records'
import { settleBills } from '../../src/database/settleBills'
import { copyRecordFile, openRecordFile } from '../../src/platform/recordFiles'
import type { SocketListener, SyncSocket } from '../../src/platform/syncSocket'
import { accountTables, createAccount } from '../accounts'
import { isDatabaseAway, openPostgres, type Postgres } from '../postgres'
import { issueTokens, syncTokenTables } from '../syncTokens'
import { attachSync, readAsServer, takeInBackup, writeAsServer, type SyncService } from './index'
import { transaction } from './records'
import { beginRun } from './runs'
import { cleanUp } from './tables'

// Vitest lifts these calls above the imports, so the engine modules get the replaced platform
// modules as well when they load.
vi.mock('../../src/platform/recordFiles')
vi.mock('../../src/platform/timers')
vi.mock('../../src/platform/host', () => ({}))

const dataDir = mkdtempSync(join(tmpdir(), 'sync-'))
let postgres: Postgres
/** Two processes of the back end, as far as they know: they share nothing but the database. */
let services: { server: Server; sync: SyncService }[]

/**
 * Maps each restaurant to its group. 1201 and 1202 share group 120, so records that carry only
 * `hq_id` reach both, while 6201 stands for a stranger to them.
 */
const restaurants = { '1201': '120', '1202': '120', '6201': '620' }
const tokens = new Map<string, string>()

// The tables come first, since accounts and tokens are stored in them. The `rd` record written for
// each restaurant is relied on later: tests look it up by position and expect exactly one.
beforeAll(async () => {
  postgres = await openPostgres({ dataDir, port: await freePorts(1) })
  const { pool } = postgres
  await pool.query(accountTables)
  await pool.query(syncTokenTables)
  services = await Promise.all([serve(), serve()])
  for (const [id, hq_id] of Object.entries(restaurants)) {
    const account = { email: `${id}@example`, user_id: `u${id}`, restaurant_id: id, hq_id, role: 'rest_admin' }
    await createAccount(pool, { ...account, password: 'p', pin: '1234' })
    tokens.set(id, (await issueTokens(pool, account)).realm_token)
    await writeAsServer(pool, id, (edit) => void edit.create(rd, { id, hq_id, name: `Restaurant ${id}` }))
  }
})

// Sync closes before its server, and both before Postgres. The directory goes last, because the
// database keeps its files in it until then.
afterAll(async () => {
  for (const { server, sync } of services) {
    await sync.close()
    server.close()
  }
  await postgres.close()
  rmSync(dataDir, { recursive: true, force: true })
})

/**
 * Port 0 lets the system choose, so both servers can listen side by side; `portOf` reads the
 * choice afterwards. Sync is attached before listening starts, so no device can connect to a
 * server that does not know the protocol yet.
 */
async function serve() {
  const server = createServer()
  const sync = await attachSync(server, postgres.pool)
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  return { server, sync }
}

const portOf = (service: number) => (services[service].server.address() as AddressInfo).port

function openSocket(service: number, listener: SocketListener): SyncSocket {
  const socket = new WebSocket(`ws://127.0.0.1:${portOf(service)}/sync`)
  socket.on('open', listener.onOpen)
  socket.on('message', (data) => listener.onMessage(String(data)))
  socket.on('close', listener.onClose)
  // An `error` event without a listener would throw and end the run. Nothing is lost by ignoring
  // it, since `ws` emits `close` after a failed connection and the engine hears of it through
  // `onClose`.
  socket.on('error', () => {})
  return { send: (text) => socket.send(text), close: () => socket.close() }
}

const opened: Realm[] = []
afterEach(() => {
  // `splice(0)` empties the list as it hands the realms out, so the next test starts with none. A
  // realm that a test closed itself is closed here a second time.
  for (const realm of opened.splice(0)) realm.close()
})

/**
 * Opens a realm and starts its subscriptions without waiting for them, so a test can write or cut
 * the line before the first download. Callers await `ready` when they need the data. The default
 * path is new for each device, which therefore starts empty; passing the path of a closed realm
 * opens the same device again with what its file holds.
 */
async function openDevice(
  restaurant: string,
  { service = 0, token = tokens.get(restaurant)!, path = `device ${newObjectId(Date.now())}` } = {},
) {
  const events = {
    onError: vi.fn(),
    onDiskFailure: vi.fn(),
    onLoggedOut: vi.fn(),
    onBeforeReset: vi.fn(),
    onAfterReset: vi.fn(),
    onResetFailed: vi.fn(),
    onProgress: vi.fn(),
  }
  const realm = await openRealm({
    path,
    schema: SyncedSchemas,
    token,
    settle: settleBills,
    // Hands out the same object of spies at each call, so a test can count calls, clear them or
    // set a behaviour at any time after the realm was opened.
    events: () => events,
    openFile: openRecordFile,
    openSocket: (listener) => openSocket(service, listener),
  })
  opened.push(realm)
  const ready = realm.subscribe(
    restaurantSubscriptions(restaurant, restaurants[restaurant as keyof typeof restaurants]),
  )
  return { realm, events, ready }
}

/**
 * Devices alternate between the two services: the first is on service 0, the second on service 1.
 * Tests rely on this when they cut off one of a pair with `services[0]` or `services[1]`, and a
 * lone device is on service 0.
 */
async function openDevices(count: number, restaurant = '1201'): Promise<Realm[]> {
  const all = await Promise.all(
    Array.from({ length: count }, (_, index) => openDevice(restaurant, { service: index % 2 })),
  )
  await Promise.all(all.map(({ ready }) => ready))
  return all.map(({ realm }) => realm)
}

/**
 * Reads past the private modifier and returns the live list, not a copy. Tests wait for it to
 * become empty and also push hand-made units into it. Empty means that the service has answered
 * for everything, not that it accepted everything: refused writes leave the list too.
 */
const unsentOf = (realm: Realm) => (Reflect.get(realm, 'replica') as Replica).unsent

const createOrder = (realm: Realm, order_id: string) =>
  realm.write((edit) => {
    // The bill is made first, but the ids come back as order, then bill. The order has no dishes
    // although the bill says 50, so once a bill is settled anew its total falls to 0 and whatever
    // was paid becomes a negative balance.
    const bill = edit.create(order_billing, { order_id, restaurant_id: '1201', bill_total: 50, balance: 50 })
    return [edit.create(order_detail, { order_id, restaurant_id: '1201', items: [] })._id, bill._id]
  })

/** Copies the data of the service. What it returns puts them back, after a power cut that has also set the clock back. */
async function copyData(): Promise<() => Promise<void>> {
  const { pool } = postgres
  const tables = ['sync_records', 'sync_units', 'sync_counters', 'sync_runs']
  for (const table of tables) {
    // Dropping first lets several tests take a copy in turn. The copy has the rows but no indexes
    // or constraints, which is enough, because the rows go back into the tables that still have
    // them.
    await pool.query(`drop table if exists old_${table}; create table old_${table} as table ${table}`)
  }
  return async () => {
    // Both statements travel in one query without parameters, which Postgres runs as a single
    // transaction. The services therefore cannot see a table between being emptied and being
    // filled again.
    for (const table of tables) await pool.query(`truncate ${table}; insert into ${table} table old_${table}`)
    // Only the next call of `Date.now` gets 5; later ones get the time as before. Nothing that
    // reads the clock may come between this line and `beginRun`, or it would use up the value.
    vi.spyOn(Date, 'now').mockReturnValueOnce(5)
    await beginRun(pool)
  }
}

/** However busy the machine is. */
const waitFor = (holds: () => unknown) => vi.waitFor(holds, 20_000)

test('a write arrives on the other devices, whichever process they are connected to', async () => {
  const [first, second] = await openDevices(2)
  const [id] = createOrder(first, 'live')
  await waitFor(() =>
    expect(second.objectForPrimaryKey(order_detail, id)).toEqual(first.objectForPrimaryKey(order_detail, id)),
  )
  // This write goes straight to the database and through neither device's service, so both
  // services have to learn of it from the database to pass it on.
  await writeAsServer(postgres.pool, '1201', (edit) => (edit.objects(order_detail, { order_id: 'live' })[0].pax = 4))
  await waitFor(() =>
    expect([first, second].map((realm) => realm.objectForPrimaryKey(order_detail, id)!.pax)).toEqual([4, 4]),
  )
})

test('two payments taken apart leave the true balance, and the drawer has both', async () => {
  const [first, second] = await openDevices(2)
  const [, billId] = createOrder(first, 'paid twice')
  const drawerId = first.write((edit) => edit.create(cash_mgt, { restaurant_id: '1201', cash_in_drawer: 200 })._id)
  await waitFor(() => expect(second.objectForPrimaryKey(cash_mgt, drawerId)).toBeTruthy())

  // Both write before either can hear of the other.
  const pay = (realm: Realm, payment_id: string, amount: number, cash: number) =>
    realm.write((edit) => {
      const bill = edit.objectForPrimaryKey(order_billing, billId)!
      bill.payments.push(newRecord(order_billing_paymentsSchema, { payment_id, amount, status: 1 }))
      bill.paid = (bill.paid ?? 0) + amount
      bill.balance = bill.balance! - amount
      edit.objectForPrimaryKey(cash_mgt, drawerId)!.cash_in_drawer! += cash
    })
  // Cash and amount differ on purpose, so bill and drawer must each add up by themselves: paid is
  // 30 + 50 = 80, and the drawer 200 + 50 + 35 = 285. If the later write simply won, the drawer
  // would end at 250 or 235.
  pay(first, 'a', 30, 50)
  pay(second, 'b', 50, 35)
  for (const realm of [first, second]) {
    await waitFor(() => {
      expect(realm.objectForPrimaryKey(order_billing, billId)!.payments).toHaveLength(2)
      expect(realm.objectForPrimaryKey(cash_mgt, drawerId)!.cash_in_drawer).toBe(285)
    })
  }
  await waitFor(async () => {
    const [bill] = await readAsServer(postgres.pool, '1201', order_billing, { order_id: 'paid twice' })
    expect(bill.paid).toBe(80)
    // Compared with the bill's own total instead of 50, because settling an order without dishes
    // can change that total. Whatever it is, the balance has to be the total less both payments.
    expect(bill.balance).toBe(bill.bill_total! - 80)
  })
})

test('a till that wrote before it had heard anything, as after an update, takes nothing off a bill that others have paid', async () => {
  const [till] = await openDevices(1)
  const [, billId] = createOrder(till, 'paid during an update')
  await waitFor(() => expect(unsentOf(till)).toEqual([]))
  const paid = { payments: [newRecord(order_billing_paymentsSchema, { payment_id: 'a', amount: 20, status: 1 })] }
  await writeAsServer(postgres.pool, '1201', (edit) => {
    Object.assign(edit.objectForPrimaryKey(order_billing, billId)!, paid)
  })
  await waitFor(() => expect(till.objectForPrimaryKey(order_billing, billId)).toMatchObject(paid))

  const changes = [{ type: order_billing.name, id: billId, patch: { paid: 0, balance: 50 } }]
  // Puts a unit into the list by hand, past `realm.write`. With `seen: null` it claims that
  // nothing is paid and 50 is due, though 20 has been paid by then. The ordinary write after it
  // sets the sending off, and the hand-made unit goes along.
  unsentOf(till).push({ id: 'wrote early', changes, seen: null })
  createOrder(till, 'sends it')
  await waitFor(() => expect(unsentOf(till)).toEqual([]))
  // The order has no dishes, so all of it goes back.
  expect(till.objectForPrimaryKey(order_billing, billId)).toMatchObject({ paid: 20, balance: -20 })
})

test('a dish that two devices void apart is gone from the bill, and takes nothing else off it', async () => {
  const [first, second] = await openDevices(2)
  const [orderId, billId] = createOrder(first, 'voided twice')
  first.write((edit) => {
    const dish = (order_item_id: string, item_quantity: number) =>
      newRecord(order_detail_itemsSchema, {
        order_item_id,
        item_quantity,
        item_price: 10,
        original_price: 10,
        item_status: 1,
      })
    edit.objectForPrimaryKey(order_detail, orderId)!.items = [dish('satay', 3), dish('rice', 1)]
  })
  await waitFor(() => expect(second.objectForPrimaryKey(order_detail, orderId)?.items).toHaveLength(2))
  for (const realm of [first, second]) {
    realm.write((edit) => {
      // Each device takes 2 of the 3 portions, so the changes add up to 3 - 2 - 2 = -1. The satay
      // has to disappear at that point. Counted as -1 portion at 10, it would cancel the rice and
      // leave a total of 0 instead of 10.
      edit.objectForPrimaryKey(order_detail, orderId)!.items[0].item_quantity! -= 2
    })
  }
  for (const realm of [first, second]) {
    await waitFor(() => {
      expect(realm.objectForPrimaryKey(order_detail, orderId)!.items.map(({ order_item_id }) => order_item_id)).toEqual(
        ['rice'],
      )
      expect(realm.objectForPrimaryKey(order_billing, billId)!.bill_total).toBe(10)
    })
  }
})

test('a cash payment that two devices delete apart leaves the drawer once', async () => {
  const [first, second] = await openDevices(2)
  const place = { restaurant_id: '1201', counter_name: 'Bar' }
  const shift = { ...place, open_cashier_epoch: 1_700_000_000, created_at: 1_700_000_000 }
  const [drawerId, , entryId] = first.write((edit) => [
    edit.create(cash_mgt, { ...place, cash_in_drawer: 230, active_epoch: shift.created_at })._id,
    edit.create(cash_mgt_entry, { type: 'open-cashier', amount: 200, ...shift })._id,
    edit.create(cash_mgt_entry, { type: 'cash-in', amount: 30, ...shift })._id,
  ])
  await waitFor(() => expect(second.objectForPrimaryKey(cash_mgt_entry, entryId)).toBeTruthy())
  for (const realm of [first, second]) {
    realm.write((edit) => {
      // Both devices subtract 30 for the same entry. Adding up the two changes would leave 230 -
      // 60 = 170, but the entry can be deleted only once, so the drawer ends at 230 - 30 = 200,
      // the amount it was opened with.
      edit.objectForPrimaryKey(cash_mgt, drawerId)!.cash_in_drawer! -= 30
      edit.delete(cash_mgt_entry, entryId)
    })
  }
  for (const realm of [first, second]) {
    await waitFor(() => {
      // Each device shows 200 by itself right after its own write. The check says something only
      // once the service has answered, hence the empty list first.
      expect(unsentOf(realm)).toEqual([])
      expect(realm.objectForPrimaryKey(cash_mgt, drawerId)!.cash_in_drawer).toBe(200)
    })
  }
})

test('cash of tills that still run an earlier version, and name no shift, is in the drawer and in its report', async () => {
  const [former, latest] = await openDevices(2)
  const place = { restaurant_id: '1201', counter_name: 'Terrace' }
  const at = Math.floor(Date.now() / 1000) - 100
  // Entries made here have no `open_cashier_epoch`, so their shift has to be found from counter
  // and time. `after` counts seconds from `at`, which lies 100 seconds back so that the entries up
  // to 9 seconds after it are still in the past.
  const enter = (edit: Editor, type: string, amount: number, after: number) =>
    edit.create(cash_mgt_entry, { type, amount, created_at: at + after, txn_id: `${type} ${after}`, ...place })
  const drawerId = latest.write((edit) => edit.create(cash_mgt, { ...place, cash_in_drawer: 0 })._id)
  const drawerAt = (realm: Realm) => realm.objectForPrimaryKey(cash_mgt, drawerId)
  await waitFor(() => expect(drawerAt(former)).toBeTruthy())

  // Nobody has opened a cashier yet.
  former.write((edit) => enter(edit, 'cash-in', 20, -50))
  // Both write before they hear of each other.
  latest.write((edit) => enter(edit, 'drawer-kick', 0, 0))
  former.write((edit) => {
    enter(edit, 'open-cashier', 50, 0)
    Object.assign(edit.objectForPrimaryKey(cash_mgt, drawerId)!, { active_epoch: at, cash_in_drawer: 50 })
  })
  // The 20 that came in 50 seconds before the opening belongs to no shift and is not counted; the
  // drawer holds just the 50 of the opening. The drawer kick, entered in the same second, changes
  // nothing either.
  await waitFor(() => expect(drawerAt(latest)).toMatchObject({ active_epoch: at, cash_in_drawer: 50 }))
  former.write((edit) => {
    enter(edit, 'cash-in', 7, 5)
    edit.objectForPrimaryKey(cash_mgt, drawerId)!.cash_in_drawer! += 7
  })
  await waitFor(() => expect(drawerAt(latest)!.cash_in_drawer).toBe(57))
  // No write here sets `expected_cash_in_drawer`. It is worked out from the entries of the shift
  // that the closing entry ends, 50 + 7 = 57, and is stored as text.
  const reportId = former.write((edit) => {
    const { txn_id } = enter(edit, 'close-cashier', 57, 9)
    Object.assign(edit.objectForPrimaryKey(cash_mgt, drawerId)!, { active_epoch: null, cash_in_drawer: 0 })
    return edit.create(cash_report, { close_cashier_txn_id: txn_id, ...place })._id
  })
  await waitFor(() => {
    expect(latest.objectForPrimaryKey(cash_report, reportId)).toMatchObject({ expected_cash_in_drawer: '57' })
    expect(drawerAt(latest)).toMatchObject({ active_epoch: null, cash_in_drawer: 0 })
  })
})

// `late` is the index of the service that is cut off. The older opening is made on the device of
// service 0, so 0 holds it back and it arrives last; 1 holds back the newer one, and the older
// arrives first.
test.each([
  ['last', 0],
  ['first', 1],
])('two openings made apart are one shift for good, the older arriving %s', async (order, late) => {
  const [away, here] = await openDevices(2)
  const place = { restaurant_id: '1201', counter_name: `Garden ${order}` }
  const now = Math.floor(Date.now() / 1000)
  const enter = (edit: Editor, type: string, amount: number, shift: number, created_at = shift) => {
    const fields = {
      type,
      amount,
      created_at,
      open_cashier_epoch: shift,
      txn_id: `${type} ${shift} ${order}`,
      ...place,
    }
    // The id is made from the same moment as `created_at`, so the record is as old by its id as by
    // its field. Counter and `txn_id` contain `order`, which keeps the two runs of this test
    // apart.
    return edit.create(cash_mgt_entry, { _id: newObjectId(created_at * 1000), ...fields })
  }
  const drawerId = here.write((edit) => edit.create(cash_mgt, { ...place, cash_in_drawer: 0 })._id)
  const open = (realm: Realm, shift: number, cash_in_drawer: number, also?: (edit: Editor) => unknown) =>
    realm.write((edit) => {
      enter(edit, 'open-cashier', 100, shift)
      Object.assign(edit.objectForPrimaryKey(cash_mgt, drawerId)!, { active_epoch: shift, cash_in_drawer })
      also?.(edit)
    })
  await waitFor(() => expect(away.objectForPrimaryKey(cash_mgt, drawerId)).toBeTruthy())
  services[late].sync.setAway(true)
  open(here, now, 100)
  // Opened three days earlier with 100, of which 3 is then taken out. Joined with the opening on
  // the other device, this is one shift with one opening amount: 100 - 3 = 97, and not 197.
  open(away, now - 3 * 86_400, 97, (edit) => enter(edit, 'cash-out', 3, now - 3 * 86_400))
  // Picks the device that is still connected: `here` when service 0 is away, `away` when service 1
  // is. Its writes must be settled before the other service returns, or the order of arrival would
  // be left to chance.
  await waitFor(() => expect(unsentOf([here, away][late])).toEqual([]))
  services[late].sync.setAway(false)
  await waitFor(() => expect(here.objectForPrimaryKey(cash_mgt, drawerId)).toMatchObject({ cash_in_drawer: 97 }))

  // A new device has nothing but what its subscriptions bring. Finding all three entries shows
  // that those from three days ago are still delivered as part of the running shift.
  const { realm: restarted, ready } = await openDevice('1201')
  await ready
  const journal = restarted.objects(cash_mgt_entry, { where: place }).records
  expect(journal.map(({ type }) => type).sort()).toEqual(['cash-out', 'open-cashier', 'open-cashier'])
  const reportId = here.write((edit) => {
    // Only the closing entry is written, one second into the newer shift, and the drawer is left
    // alone. That `active_epoch` becomes null and the cash 0, as checked further down, has to
    // follow from this entry.
    const { txn_id } = enter(edit, 'close-cashier', 97, now, now + 1)
    return edit.create(cash_report, { close_cashier_txn_id: txn_id, ...place })._id
  })
  await waitFor(() =>
    expect(here.objectForPrimaryKey(cash_report, reportId)).toMatchObject({ expected_cash_in_drawer: '97' }),
  )

  // Cash that is late for its shift changes the report, and no drawer.
  here.write((edit) => {
    enter(edit, 'cash-in', 5, now)
    // The device adds 5 to a drawer whose shift is over. The report goes from 97 to 102, but the
    // drawer must return to 0, since no shift runs in it.
    edit.objectForPrimaryKey(cash_mgt, drawerId)!.cash_in_drawer! += 5
  })
  await waitFor(() => {
    expect(here.objectForPrimaryKey(cash_report, reportId)).toMatchObject({ expected_cash_in_drawer: '102' })
    expect(here.objectForPrimaryKey(cash_mgt, drawerId)).toMatchObject({ active_epoch: null, cash_in_drawer: 0 })
  })
})

test('a device sees its own restaurant and group, whatever it asks for', async () => {
  await writeAsServer(postgres.pool, '1201', (edit) => void edit.create(payment_config, {}))
  // Holds the token of 6201 but asks for the data of 1201. The `payment_config` record belongs to
  // no restaurant or group and does arrive, which shows that the download worked and that the
  // empty `rd` list is not just a late one.
  const foreign = await openDevice('1201', { token: tokens.get('6201') })
  await foreign.ready
  expect(foreign.realm.objects(rd).records).toEqual([])
  expect(foreign.realm.objects(payment_config).records).toHaveLength(1)

  // The last four characters of a working token are replaced. Not even the record that everybody
  // may see arrives with it.
  const forged = await openDevice('1201', { token: `${tokens.get('6201')!.slice(0, -4)}AAAA` })
  await waitFor(() => expect(forged.events.onLoggedOut).toHaveBeenCalled())
  expect(forged.realm.objects(payment_config).records).toEqual([])
})

test('a device writes what the app writes, and nothing else', async () => {
  const [dish, waiter] = await writeAsServer(postgres.pool, '1201', (edit) => [
    edit.create(menu_items, { restaurant_id: '1201', price: 9, status: 1 })._id,
    edit.create(restaurant_user, { hq_id: '120', user_roles: ['waiter'] })._id,
  ])
  const { realm, events, ready } = await openDevice('1201')
  await ready
  const [{ _id: restaurant }] = realm.objects(rd).records
  // Each pair tells whether the service takes the write. The cases are taken one after another on
  // the same records, so a refused change must also be undone on the device, or the last check of
  // the dish would find its price at 0.
  const writes: [isTaken: boolean, write: (edit: Editor) => unknown][] = [
    [true, (edit) => (edit.objectForPrimaryKey(rd, restaurant)!.last_active_time = 5)],
    [true, (edit) => edit.create(menu_items, { restaurant_id: '1201', status: 7 })],
    [true, (edit) => (edit.objectForPrimaryKey(menu_items, dish)!.kitchen_counter_id = 'bar')],
    [false, (edit) => edit.objectForPrimaryKey(restaurant_user, waiter)!.user_roles.push('admin')],
    [false, (edit) => edit.create(role_permission, { hq_id: '120' })],
    [false, (edit) => edit.create(payment_config, {})],
    [false, (edit) => (edit.objectForPrimaryKey(rd, restaurant)!.hq_id = '620')],
    [false, (edit) => edit.delete(rd, restaurant)],
    [false, (edit) => (edit.objectForPrimaryKey(menu_items, dish)!.price = 0)],
    // Nothing comes of it: the dish stays as it is.
    [
      true,
      () => unsentOf(realm).push({ id: 'over', changes: [{ type: 'menu_items', id: dish, record: { status: 7 } }] }),
    ],
  ]
  for (const [isTaken, write] of writes) {
    events.onError.mockClear()
    // Each case travels in one write with a new order that is allowed, so there is something to
    // send even when the case only pushes a unit by hand. A refusal is reported once for the whole
    // write, not once per change.
    realm.write((edit) => void (write(edit), edit.create(order_detail, { restaurant_id: '1201' })))
    await waitFor(() => expect(unsentOf(realm)).toEqual([]))
    expect(events.onError, String(write)).toHaveBeenCalledTimes(isTaken ? 0 : 1)
  }
  // Covers two cases at once: the refused price is back at 9, and the hand-made unit that brought
  // a whole record for an existing id has not put its status of 7 in place.
  await waitFor(() => expect(realm.objectForPrimaryKey(menu_items, dish)).toMatchObject({ price: 9, status: 1 }))
})

test("another branch that guesses a till's name and its next ids takes nothing from it", async () => {
  const till = await openDevice('1201')
  await till.ready
  // Swallows the next message on a socket, so the till's write goes out and never arrives. The
  // till gets no answer and keeps the unit, whose id the other branch then uses before it.
  const lost = vi.spyOn(WebSocket.prototype, 'send').mockImplementationOnce(() => {})
  const id = till.realm.write((edit) => edit.create(order_detail, { restaurant_id: '1201' })._id)
  const [unit] = unsentOf(till.realm)
  const { notes } = Object.fromEntries(await (await openRecordFile(till.realm.path)).readAll())
  // A backup as the other branch might hand it in: the till's own notes, the id of its waiting
  // unit and the id of its new order, but for a record of another type. If such a match counted as
  // the till's write, the real one would be dropped as a repeat.
  const file = {
    notes,
    'unit/1': JSON.stringify({
      id: unit.id,
      changes: [{ type: 'staff_attendance', id, record: { _id: id, hq_id: '120' } }],
    }),
  }
  lost.mockRestore()
  await takeInBackup(
    postgres.pool,
    { restaurant_id: '1202', hq_id: '120' },
    Object.entries(file)
      .map((row) => JSON.stringify(row))
      .join('\n'),
  )
  await waitFor(() => expect(till.realm.objectForPrimaryKey(staff_attendance, id)).toBeTruthy())
  // Cutting the line and allowing it again makes the till connect anew and send what it still
  // holds. Its order must be stored even though the unit id and the record id have been used.
  services[0].sync.setAway(true)
  services[0].sync.setAway(false)
  await waitFor(async () =>
    expect(await readAsServer(postgres.pool, '1201', order_detail, { _id: id })).toHaveLength(1),
  )
})

test("strangers' odd addresses and long messages end their own line only", async () => {
  for (const path of ['//', '/elsewhere']) {
    // A raw socket sends the path exactly as written, including `//`, which `new URL` rejects even
    // with a base address. `resume` throws away whatever comes back; without reading, the socket
    // might not report that it was closed.
    const socket = connect(portOf(0), '127.0.0.1')
      .on('error', () => {})
      .resume()
    socket.write(`GET ${path} HTTP/1.1\r\nHost: a\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n`)
    await new Promise((closed) => socket.once('close', closed))
  }
  const stranger = new WebSocket(`ws://127.0.0.1:${portOf(0)}/sync`)
  await once(stranger, 'open')
  stranger.send(JSON.stringify({ kind: 'logIn', token: 'a'.repeat(3e6) }))
  // 1009 is the WebSocket code for a message that is too big. The limit holds before log-in: the
  // known device below sends an order just as long, and it goes through.
  expect((await once(stranger, 'close'))[0]).toBe(1009)

  const [known] = await openDevices(1)
  known.write((edit) => void edit.create(order_detail, { restaurant_id: '1201', table_no: 'a'.repeat(3e6) }))
  await waitFor(() => expect(unsentOf(known)).toEqual([]))
})

test('a device whose log-in is refused goes on, and sends what it has as soon as it may again', async () => {
  const { realm, events, ready } = await openDevice('6201')
  await ready
  const setActive = (active: boolean) =>
    postgres.pool.query(`update accounts set active = $1 where user_id = 'u6201'`, [active])
  await setActive(false)
  // The device is already logged in, and switching off the account alone does not make it log in
  // again. Cutting the line for a moment does.
  services[0].sync.setAway(true)
  services[0].sync.setAway(false)
  const id = realm.write((edit) => edit.create(order_detail, { restaurant_id: '6201' })._id)
  await waitFor(() => expect(events.onLoggedOut).toHaveBeenCalled())
  await setActive(true)
  // Nothing reopens the device or gives it a new token. It has to try again by itself once the
  // account is active, and then send the order it wrote while it was shut out.
  await waitFor(async () =>
    expect(await readAsServer(postgres.pool, '6201', order_detail, { _id: id })).toHaveLength(1),
  )
})

test('two devices never hold the same code', async () => {
  const [first, second] = await Promise.all([openDevice('1202'), openDevice('1202', { service: 1 })])
  await Promise.all([first.ready, second.ready])
  const register = ({ realm }: typeof first, uid: string) =>
    realm.write((edit) => edit.create(restaurant_device, { restaurant_id: '1202', uid, udc: '1' })._id)
  const ids = [register(first, 'one'), register(second, 'two')]
  // Each device can register the code by itself, as neither has heard of the other. Exactly one of
  // them is refused, whichever arrives second, so the errors are counted over both.
  await waitFor(() => expect(first.events.onError.mock.calls.length + second.events.onError.mock.calls.length).toBe(1))
  for (const { realm } of [first, second]) {
    await waitFor(() => expect(realm.objects(restaurant_device).records).toHaveLength(1))
    expect(ids).toContain(realm.objects(restaurant_device).records[0]._id)
  }
})

test('a device that comes back after a busy time has it all, with its own writes on top', async () => {
  const away = await openDevice('1201')
  const [busy] = await openDevices(1)
  await away.ready
  const [kept] = createOrder(busy, 'kept')
  const [deleted] = createOrder(busy, 'deleted')
  await waitFor(() => expect(away.realm.objectForPrimaryKey(order_detail, deleted)).toBeTruthy())

  away.realm.close()
  // Every round is a write of its own, so the device that is away falls 1200 changes behind on one
  // record.
  for (let pax = 1; pax <= 1200; pax++) {
    busy.write((edit) => {
      edit.objectForPrimaryKey(order_detail, kept)!.pax = pax
    })
  }
  await waitFor(() => expect(unsentOf(busy)).toEqual([]))
  await writeAsServer(postgres.pool, '1201', (edit) => edit.delete(order_detail, deleted))

  const back = await openDevice('1201', { path: away.realm.path })
  // Written without waiting for `ready`, on the order as the file had it before the 1200 changes.
  // Only `table_no` may travel; if the whole record did, `pax` would fall back from 1200.
  back.realm.write((edit) => {
    edit.objectForPrimaryKey(order_detail, kept)!.table_no = '7'
  })
  await waitFor(() => expect(back.realm.objects(order_detail).records).toEqual(busy.objects(order_detail).records))
  expect(busy.objectForPrimaryKey(order_detail, kept)).toMatchObject({ pax: 1200, table_no: '7' })
})

test('an order that runs again while a device is off is there when the device comes back a week later', async () => {
  const { realm: away, ready } = await openDevice('1201')
  const [here] = await openDevices(1)
  await ready
  const [orderId, billId] = createOrder(here, 'reverted')
  const end = (order_status: number, finished_at: number) =>
    here.write((edit) => Object.assign(edit.objectForPrimaryKey(order_detail, orderId)!, { order_status, finished_at }))
  end(4, Math.floor(Date.now() / 1000))
  await waitFor(() => expect(away.objectForPrimaryKey(order_detail, orderId)?.order_status).toBe(4))
  away.close()
  end(3, 0)
  await waitFor(() => expect(unsentOf(here)).toEqual([]))

  // Only `Date` is replaced, so sockets and timers run as usual, and the replaced clock keeps
  // moving. It is shared by devices and services, since all run in this process. The restore is
  // registered at once so that it happens even when the test fails.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 7 * 86_400_000, shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  const { realm: back } = await openDevice('1201', { path: away.path })
  await waitFor(() => expect(back.objectForPrimaryKey(order_detail, orderId)?.order_status).toBe(3))
  expect(back.objectForPrimaryKey(order_billing, billId)).toBeTruthy()
})

test('a device that knows more than a restored service begins anew, gives back what was written at tills, and tells what else is gone', async () => {
  const { realm, ready } = await openDevice('1201')
  await ready
  const { pool } = postgres
  const dish = { restaurant_id: '1201', item_name: 'after the backup' }
  const createDish = (fields: object) =>
    writeAsServer(pool, '1201', (edit) => edit.create(menu_items, { ...dish, ...fields })._id)
  // Both dishes are written by the service and not at a till. The device may not bring such
  // records back after the restore; it can only report that one has changed and the other is gone.
  const [dearer, lost] = [await createDish({ price: 7 }), await createDish({})]
  const typed = realm.write((edit) => edit.create(menu_items, { ...dish, status: 7 })._id)
  const cart = realm.write((edit) => edit.create(oc, { current_restaurant_id: '1201' })._id)
  await waitFor(() => expect(realm.objectForPrimaryKey(menu_items, lost)).toBeTruthy())
  const [paidId] = createOrder(realm, 'after the backup, sent')
  const [orderId, billId] = createOrder(realm, 'after the backup, paid')
  await waitFor(() => expect(unsentOf(realm)).toEqual([]))
  services[0].sync.setAway(true)
  // The service is away, so this payment stays in the device's file as unsent when the realm
  // closes. After the restore it has to reach a bill that the service no longer has, and that the
  // device must give back first.
  realm.write((edit) => (edit.objectForPrimaryKey(order_billing, billId)!.paid = 50))
  realm.close()
  services[0].sync.setAway(false)

  // The service is set back by these writes, and then gives their numbers to others.
  await pool.query('delete from sync_records where id = any($1)', [[lost, typed, cart, paidId, orderId, billId]])
  // Joining the two objects replaces the price alone and leaves the other fields of the stored
  // dish as they are, so the patch reported later contains nothing but the price.
  await pool.query(`update sync_records set body = (body::jsonb || '{"price": 5}')::json where id = $1`, [dearer])
  // The units that mention this test keep their numbers but lose their ids and contents, as if
  // other writes had been given those numbers. The device therefore cannot tell from a number
  // alone that the service knows its writes.
  await pool.query(`update sync_units set id = number, changes = '[]' where changes::text like '%after the backup%'`)
  // The restaurant was closed for some days.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * 86_400_000, shouldAdvanceTime: true })
  onTestFinished(() => void vi.useRealTimers())
  const back = await openDevice('1201', { path: realm.path })
  await waitFor(() => expect(back.events.onAfterReset).toHaveBeenCalledOnce())
  // Just the two dishes written by the service are named: one with the price it has now, one
  // without a patch because it is gone. The dish, cart and orders made on the device are not
  // listed, since it gives those back.
  expect(back.events.onAfterReset).toHaveBeenCalledWith([
    { type: 'menu_items', id: dearer, patch: { price: 5 } },
    { type: 'menu_items', id: lost },
  ])
  expect(back.realm.objectForPrimaryKey(menu_items, lost)).toBeNull()
  await waitFor(async () => {
    expect(await readAsServer(pool, '1201', menu_items, { _id: [typed, lost] })).toMatchObject([{ _id: typed }])
    expect(await readAsServer(pool, '1201', oc, { _id: cart })).toHaveLength(1)
    expect(await readAsServer(pool, '1201', order_detail, { _id: [paidId, orderId] })).toHaveLength(2)
    expect(await readAsServer(pool, '1201', order_billing, { _id: billId })).toMatchObject([{ paid: 50 }])
  })
})

test('after a restore, tills bring back the same table and shift together, with what each has taken and the shift before', async () => {
  const tills = await openDevices(2)
  const { pool } = postgres
  const place = { restaurant_id: '1201', counter_name: 'Roof' }
  const shift = Math.floor(Date.now() / 1000) - 60
  const former = shift - 3600
  const enter = (edit: Editor, type: string, amount: number, created_at = shift, open_cashier_epoch = shift) =>
    edit.create(cash_mgt_entry, { type, amount, created_at, open_cashier_epoch, txn_id: `${type} ${amount}`, ...place })
  const drawerId = tills[0].write((edit) => {
    enter(edit, 'open-cashier', 40, former, former)
    return edit.create(cash_mgt, { ...place, active_epoch: former, cash_in_drawer: 40 })._id
  })
  await waitFor(() => expect(tills[1].objectForPrimaryKey(cash_mgt, drawerId)).toBeTruthy())
  const [grown, moved] = ['grown since', 'moved since'].map((table) => createOrder(tills[0], table)[0])
  await waitFor(() => expect(tills[1].objectForPrimaryKey(order_detail, moved)).toBeTruthy())
  // `grown` and `moved` exist before the copy, so the restore leaves them in an older state. What
  // follows up to the return of the services is written after it and is lost, apart from what the
  // tills know.
  const putBack = await copyData()

  const [orderId, billId] = createOrder(tills[0], 'on two tills')
  tills[0].write((edit) => {
    for (const id of [grown, moved]) edit.objectForPrimaryKey(order_detail, id)!.pax = 9
  })
  const device = { restaurant_id: '1201', udc: '77' }
  const deviceId = tills[0].write((edit) => edit.create(restaurant_device, device)._id)
  const ownIds = tills.map((till, position) => createOrder(till, `on till ${position}`)[0])
  const newDrawer = { restaurant_id: '1201', counter_name: 'Cellar', active_epoch: shift, cash_in_drawer: 7 }
  const newDrawerId = tills[0].write((edit) => {
    edit.create(cash_mgt_entry, {
      type: 'open-cashier',
      amount: 7,
      created_at: shift,
      open_cashier_epoch: shift,
      restaurant_id: '1201',
      counter_name: 'Cellar',
    })
    return edit.create(cash_mgt, newDrawer)._id
  })
  const reportId = tills[0].write((edit) => {
    // The former shift was opened with 40, so with this 5 it closes at 45. The report is made
    // after the copy and has to come back with that amount, although the drawer has moved on to
    // the next shift by then.
    enter(edit, 'cash-in', 5, shift - 20, former)
    const { txn_id } = enter(edit, 'close-cashier', 45, shift - 10, former)
    return edit.create(cash_report, { close_cashier_txn_id: txn_id, ...place })._id
  })
  tills[0].write((edit) => {
    enter(edit, 'open-cashier', 100)
    Object.assign(edit.objectForPrimaryKey(cash_mgt, drawerId)!, { active_epoch: shift, cash_in_drawer: 100 })
  })
  await waitFor(() => expect(tills[1].objectForPrimaryKey(cash_mgt, drawerId)!.cash_in_drawer).toBe(100))

  for (const { sync } of services) sync.setAway(true)
  tills.forEach((till, position) =>
    till.write((edit) => {
      // Both tills take money for the same bill of 50 while cut off, and each writes a balance as
      // if it were alone. Together they make paid 30 + 50 = 80, and the drawer 100 + 30 + 50 =
      // 180.
      const amount = [30, 50][position]
      const bill = edit.objectForPrimaryKey(order_billing, billId)!
      bill.payments.push(newRecord(order_billing_paymentsSchema, { payment_id: `${amount}`, amount, status: 1 }))
      Object.assign(bill, { paid: amount, balance: 50 - amount })
      edit.objectForPrimaryKey(order_detail, ownIds[position])!.pax = 2
      edit.objectForPrimaryKey(restaurant_device, deviceId)!.last_active_time = amount
      enter(edit, 'cash-in', amount, shift + 9)
      edit.objectForPrimaryKey(cash_mgt, drawerId)!.cash_in_drawer! += amount
    }),
  )
  await putBack()
  await writeAsServer(pool, '1201', (edit) => {
    // The code is free again, so another device takes it, and the server refuses the first.
    edit.create(restaurant_device, device)
    edit.objectForPrimaryKey(order_detail, moved)!.table_no = 'Garden'
  })
  for (const { sync } of services) sync.setAway(false)

  for (const till of tills) {
    await waitFor(() => {
      expect(unsentOf(till)).toEqual([])
      for (const id of [orderId, ...ownIds]) expect(till.objectForPrimaryKey(order_detail, id)).toBeTruthy()
      expect(till.objectForPrimaryKey(order_detail, grown)!.pax).toBe(9)
      // `grown` was left alone after the restore, so the tills' 9 counts. `moved` was changed at
      // the service since then, and that newer table name must survive what the tills bring back.
      expect(till.objectForPrimaryKey(order_detail, moved)!.table_no).toBe('Garden')
      expect(till.objectForPrimaryKey(order_billing, billId)).toMatchObject({ paid: 80, payments: [{}, {}] })
      expect(till.objectForPrimaryKey(cash_mgt, drawerId)).toMatchObject({ active_epoch: shift, cash_in_drawer: 180 })
      expect(till.objectForPrimaryKey(cash_mgt, newDrawerId)).toMatchObject(newDrawer)
      // The six are the opening with 40, the 5 and the closing with 45 of the former shift, then
      // the opening with 100 and the payments of 30 and 50. Two tills give back the same entries,
      // and none may appear twice.
      expect(till.objects(cash_mgt_entry, { where: { counter_name: 'Roof' } }).records).toHaveLength(6)
      expect(till.objectForPrimaryKey(cash_report, reportId)).toMatchObject({ expected_cash_in_drawer: '45' })
    })
  }
  // What a till brings back of a shift that still runs comes without the drawer.
  tills[0].write((edit) => enter(edit, 'cash-in', 7))
  await waitFor(() => expect(tills[1].objectForPrimaryKey(cash_mgt, drawerId)!.cash_in_drawer).toBe(187))
})

test('a till that was updated while an old copy of the data was put back gives back what it has, too', async () => {
  const { realm, ready } = await openDevice('1201')
  await ready
  const putBack = await copyData()
  const [orderId] = createOrder(realm, 'before the update')
  await waitFor(() => expect(unsentOf(realm)).toEqual([]))
  realm.close()
  await putBack()
  const file = await openRecordFile(realm.path)
  // Replaces the description of types stored in the file, so the realm finds another form than its
  // own when it opens. The order was already sent, so it is not among the unsent units and has to
  // come back from the stored records.
  await file.save(new Map([['types', ['an earlier form']]]), { urgent: false })

  const { realm: updated } = await openDevice('1201', { path: realm.path })
  await waitFor(async () =>
    expect(await readAsServer(postgres.pool, '1201', order_detail, { _id: orderId })).toHaveLength(1),
  )
  expect(updated.objectForPrimaryKey(order_detail, orderId)).toBeTruthy()
})

test('after a restore, what the till knew that heard the service last counts, whichever connects first', async () => {
  const { pool } = postgres
  await beginRun(pool)
  const [away, here] = await openDevices(2)
  const [orderId] = createOrder(here, 'grew while a till slept')
  const dish = (order_item_id: string) =>
    newRecord(order_detail_itemsSchema, { order_item_id, item_quantity: 1, item_status: 1 })
  const order = (realm: Realm) => realm.objectForPrimaryKey(order_detail, orderId)!
  const add = (realm: Realm, name: string) =>
    realm.write((edit) => edit.objectForPrimaryKey(order_detail, orderId)!.items.push(dish(name)))
  await waitFor(() => expect(unsentOf(here)).toEqual([]))
  const putBack = await copyData()
  // The computer has had bad minutes.
  for (let start = 0; start < 30; start++) await beginRun(pool)
  for (const isAway of [true, false]) for (const { sync } of services) sync.setAway(isAway)

  add(here, 'soup')
  await waitFor(() => expect(order(away).items).toHaveLength(1))
  services[0].sync.setAway(true)
  add(here, 'rice')
  await waitFor(() => expect(unsentOf(here)).toEqual([]))
  services[1].sync.setAway(true)
  // By now the till on service 0 knows the soup only, the one on service 1 knows soup and rice,
  // and the service has lost both.
  await putBack()

  services[0].sync.setAway(false)
  await waitFor(async () => {
    expect(await readAsServer(pool, '1201', order_detail, { _id: orderId })).toMatchObject([{ items: [{}] }])
  })
  // The till that knows less has connected first and builds on its own order. When the other
  // returns, its soup and rice count, and the tea is added to them instead of being lost or
  // replacing the rice.
  add(away, 'tea')
  await waitFor(() => expect(unsentOf(away)).toEqual([]))
  services[1].sync.setAway(false)
  for (const till of [away, here]) {
    await waitFor(() => {
      expect(unsentOf(till)).toEqual([])
      expect(order(till).items.map(({ order_item_id }) => order_item_id)).toEqual(['soup', 'rice', 'tea'])
    })
  }
})

test('after a restore, a payment counts that was made while a till changes the bill that it gives back', async () => {
  const { realm, events, ready } = await openDevice('1201')
  await ready
  const [orderId, billId] = createOrder(realm, 'paid and changed')
  await waitFor(() => expect(unsentOf(realm)).toEqual([]))
  const pay = (amount: number) =>
    writeAsServer(postgres.pool, '1201', (edit) => {
      const payment = { payment_id: `${amount}`, amount, status: 1 }
      edit.objectForPrimaryKey(order_billing, billId)!.payments.push(newRecord(order_billing_paymentsSchema, payment))
      // Names the bill as touched, in both roles that `settleBills` asks for, so that `paid`
      // follows from the payments. After the first call it is 20; the second runs on the restored
      // data and makes it 50.
      const touched = new Map([[order_billing.name, new Set([billId])]])
      settleBills(edit, touched, touched)
    })
  await pay(20)
  await waitFor(() => expect(realm.objectForPrimaryKey(order_billing, billId)!.paid).toBe(20))
  const putBack = await copyData()
  realm.write((edit) => (edit.objectForPrimaryKey(order_detail, orderId)!.pax = 2))
  await waitFor(() => expect(unsentOf(realm)).toEqual([]))
  services[0].sync.setAway(true)
  // No guest may be asked for what is due before the till knows what the service has lost.
  await waitFor(() => expect(realm.isSent).toBe(false))
  await putBack()
  await pay(30)

  await transaction(postgres.pool, async (client) => {
    // What the till gives back waits at the service for this.
    await client.query('select from sync_counters for update')
    services[0].sync.setAway(false)
    await waitFor(() => expect(events.onAfterReset).toHaveBeenCalledOnce())
    // Leaves time for the returned records to reach the service and wait at the lock. The write
    // after it then changes the bill while its return is under way, with a balance that knows
    // nothing of the 30 paid since.
    await pause(300)
    realm.write((edit) => (edit.objectForPrimaryKey(order_billing, billId)!.balance = 70))
  })
  await waitFor(() => expect(unsentOf(realm)).toEqual([]))
  // The order has no dishes, so all of it goes back.
  expect(realm.objectForPrimaryKey(order_billing, billId)).toMatchObject({ paid: 50, balance: -50 })
})

test('an old order that the service has lost comes back, also if staff change it while their device begins anew', async () => {
  const { realm, events, ready } = await openDevice('1201')
  await ready
  // Order and bill share one id, so the single delete below removes both. The id dates them five
  // days back.
  const fields = { _id: newObjectId(Date.now() - 5 * 86_400_000), order_id: 'days old', restaurant_id: '1201' }
  realm.write((edit) => {
    edit.create(order_billing, { ...fields, balance: 5 })
    edit.create(order_detail, { ...fields, order_status: 3, order_by: 'MM' })
  })
  await waitFor(() => expect(unsentOf(realm)).toEqual([]))
  await postgres.pool.query('delete from sync_records where id = $1', [fields._id])
  // The write is put off to a microtask, so it runs just after the handler has returned and not
  // within it. It changes an order that the device is about to give back, and the change must
  // arrive along with the order.
  events.onBeforeReset.mockImplementation(() =>
    // By then the device has told what it needs.
    queueMicrotask(() => realm.write((edit) => (edit.objectForPrimaryKey(order_detail, fields._id)!.pax = 2))),
  )
  services[0].sync.resetClients({ recovers: true })
  await waitFor(async () => {
    expect(await readAsServer(postgres.pool, '1201', order_detail, { _id: fields._id })).toMatchObject([{ pax: 2 }])
  })
})

test('no till goes on alone with an order that the service has lost', async () => {
  const [till] = await openDevices(1)
  const [orderId] = createOrder(till, 'lost')
  await waitFor(() => expect(unsentOf(till)).toEqual([]))
  await postgres.pool.query('delete from sync_records where id = $1', [orderId])
  // There is no reset here, so the device is not asked to give anything back. A change to a record
  // that the service does not have makes the device drop its own copy.
  till.write((edit) => (edit.objectForPrimaryKey(order_detail, orderId)!.pax = 2))
  await waitFor(() => expect(till.objectForPrimaryKey(order_detail, orderId)).toBeNull())
})

test("orders that have not ended stay with their bills however old they are, and come back once they are staff's", async () => {
  const daysAgo = (days: number) => Date.now() - days * 86_400_000
  const finished_at = Math.floor(daysAgo(0) / 1000)
  const paid = { payments: [newRecord(order_billing_paymentsSchema, { status: 1 })] }
  // Each entry has the fields of an order and those of its bill, whose balance is 5 unless given
  // here. The key serves as `order_id`, and all are 400 days old by their ids, so only their state
  // can bring them into view. `finished_at: 5` stands for an order that ended long ago.
  const old = {
    later: [{ order_status: 12, order_by: 'user' }, { balance: 0 }],
    table: [{ order_status: 3, order_by: 'MM' }, {}],
    toppedUp: [{ order_status: 1, order_by: 'user', order_type: 1 }, paid],
    endedToday: [{ order_status: 4, finished_at }, {}],
    reverted: [{ order_status: 4, finished_at: 5 }, {}],
    neverPaid: [{ order_status: 1, order_by: 'user', order_type: 1 }, {}],
    paidAtLast: [{ order_status: 11, order_by: 'user' }, {}],
  }
  await writeAsServer(postgres.pool, '1202', (edit) => {
    for (const [order_id, [order, bill]] of Object.entries(old)) {
      const fields = { order_id, restaurant_id: '1202' }
      edit.create(order_detail, { _id: newObjectId(daysAgo(400)), ...fields, ...order })
      edit.create(order_billing, { _id: newObjectId(daysAgo(400)), ...fields, balance: 5, ...bill })
    }
    // Half of a record, from a tablet that broke, holds nobody up.
    edit.create(order_detail, { _id: newObjectId(daysAgo(400)), restaurant_id: '1202', order_status: 3 })
  })
  const shown = (realm: Realm) => {
    const bills = realm.objects(order_billing).records.map(({ order_id }) => order_id)
    const orders = realm.objects(order_detail).records.map(({ order_id }) => order_id)
    return [orders.sort(), bills.sort()]
  }
  const expected = (...ids: (keyof typeof old)[]) => [ids.sort(), ids.sort()]
  const [{ realm, ready }, another] = [await openDevice('1202'), await openDevice('1202')]
  await Promise.all([ready, another.ready])
  const inSight = ['later', 'table', 'toppedUp', 'endedToday'] as const
  expect(shown(realm)).toEqual(expected(...inSight))

  await writeAsServer(postgres.pool, '1202', (edit) => {
    edit.objects(order_detail, { order_id: 'reverted' })[0].order_status = 2
    edit.objects(order_billing, { order_id: 'paidAtLast' })[0].balance = 0
    Object.assign(edit.objects(order_detail, { order_id: 'table' })[0], { order_status: 6, finished_at: 5 })
  })
  // `table` has ended with an old finishing time but stays on the device that has been showing it.
  // It goes only when the device starts again or subscribes again, which the lines below check one
  // by one.
  await waitFor(() => expect(shown(realm)).toEqual(expected(...inSight, 'reverted', 'paidAtLast')))
  const left = expected('later', 'toppedUp', 'endedToday', 'reverted', 'paidAtLast')
  another.realm.close()
  const restarted = await openDevice('1202', { path: another.realm.path })
  void realm.subscribe(restaurantSubscriptions('1202', restaurants['1202']))
  for (const each of [restarted.realm, realm]) await waitFor(() => expect(shown(each)).toEqual(left))
})

test('a till that starts knows what guests of days ago still get back', async () => {
  const overpaid = { order_status: 4, paid: 40, balance: -8 }
  const deleted = { order_status: 9, paid: 40, balance: 0 }
  const given_back = [{ amount: 40, kind: 'cash' }]
  // Only the first two are still owed something: `overpaid` has a balance of -8, and `deleted` has
  // 40 paid and nothing given back. `given` has had its 40 back, `paid` is even, and `longAgo` is
  // 40 days old, too old to be sent.
  const past = {
    overpaid,
    deleted,
    given: { ...deleted, given_back },
    paid: { ...overpaid, balance: 0 },
    longAgo: { ...overpaid, days: 40 },
  }
  await writeAsServer(postgres.pool, '1202', (edit) => {
    for (const [id, { order_status, days = 5, ...bill }] of Object.entries<typeof overpaid & { days?: number }>(past)) {
      const record = {
        _id: newObjectId(Date.now() - days * 86_400_000),
        order_id: `${id} days ago`,
        restaurant_id: '1202',
      }
      edit.create(order_detail, { ...record, order_status, finished_at: 5 })
      edit.create(order_billing, { ...record, bill_total: 32, ...bill })
    }
  })
  const { realm, ready } = await openDevice('1202')
  await ready
  for (const type of [order_detail, order_billing]) {
    // Other tests leave orders in this restaurant, so only names with this ending count; `flatMap`
    // leaves out the rest by returning an empty list.
    const ids = realm.objects(type).records.flatMap(({ order_id }) => (/ days ago/.test(order_id!) ? order_id : []))
    expect(ids.sort()).toEqual(['deleted days ago', 'overpaid days ago'])
  }
})

test('a till that starts knows who forgot to clock out days ago, unless they have come back since', async () => {
  const forgotten = await writeAsServer(postgres.pool, '1202', (edit) => {
    const clock = (user_id: string, daysAgo: number, clock_out: number) => {
      const time = Date.now() - daysAgo * 86_400_000
      const stay = { hq_id: '120', user_id, type: 1, clock_in: 1, clock_out, start_epoch: Math.floor(time / 1000) }
      return edit.create(staff_attendance, { _id: newObjectId(time), ...stay })._id
    }
    // The stay of six days ago was never ended, but the same person has a later one, so it is no
    // longer reported. Of the two stays of `forgot`, the one 40 days back is too old, which leaves
    // the one from five days ago.
    clock('came back', 6, 0)
    clock('came back', 5, 1)
    clock('forgot', 40, 0)
    return clock('forgot', 5, 0)
  })
  const { realm, ready } = await openDevice('1202')
  await ready
  const where = { user_id: ['came back', 'forgot'] }
  expect(realm.objects(staff_attendance, { where }).records).toMatchObject([{ _id: forgotten }])
})

test('carts that pages have left behind go with the days', async () => {
  const young = await writeAsServer(postgres.pool, '1202', (edit) => {
    // The cart carries no date of its own, so its age can only be read from the id.
    edit.create(oc, { _id: newObjectId(Date.now() - 3 * 86_400_000) })
    return edit.create(oc, {})._id
  })
  await cleanUp(postgres.pool)
  expect(await readAsServer(postgres.pool, '1202', oc)).toMatchObject([{ _id: young }])
})

test('a record from before a field was declared has that field, and is found by it', async () => {
  const { pool } = postgres
  const id = await writeAsServer(pool, '1202', (edit) => edit.create(order_billing, { order_id: 'former' })._id)
  // Takes the two fields out of the stored text, as in a record written before they were declared.
  // Searching for `paid: null` must still find it, and `payments` must read as an empty list
  // rather than as nothing.
  await pool.query(`update sync_records set body = (body::jsonb - 'payments' - 'paid')::json where id = $1`, [id])
  const found = await writeAsServer(pool, '1202', (edit) => {
    const [bill] = edit.objects(order_billing, { order_id: 'former', paid: null })
    return [bill.paid, bill.payments.length]
  })
  expect(found).toEqual([null, 0])
})

test('a write that makes no sense is refused and kept aside, and holds nothing up', async () => {
  const { realm, events, ready } = await openDevice('1201')
  await ready
  const [id] = createOrder(realm, 'sound')
  const unsent = unsentOf(realm)
  // This one adds a number to a list. The next has a text of 18,000 random digits, which Postgres
  // cannot shrink to a few bytes as it could one repeated letter. Both are refused one by one, and
  // the order behind them still arrives.
  unsent.push({ id: 'broken', changes: [{ type: 'order_detail', id, patch: { items: { add: 5 } } }] })
  unsent.push({
    id: 'endless',
    changes: [{ type: 'order_detail', id, patch: { order_id: randomBytes(9000).toString('hex') } }],
  })
  // Half of a surrogate pair has no valid form in UTF-8. The service drops it and keeps the rest,
  // so the order is found by the same text up to and including the last space.
  createOrder(realm, 'after it, with half an emoji \ud83d')
  await waitFor(async () => {
    expect(
      await readAsServer(postgres.pool, '1201', order_detail, { order_id: 'after it, with half an emoji ' }),
    ).toHaveLength(1)
  })
  expect(events.onError).toHaveBeenCalledTimes(2)
  const file = await (await copyRecordFile(realm.path)).text()
  expect(['broken', 'endless'].filter((unit) => !file.includes(`refused/${unit}`))).toEqual([])
})

test('a write that is sent twice counts once', async () => {
  const { realm, ready } = await openDevice('1201')
  await ready
  const drawerId = realm.write((edit) => edit.create(cash_mgt, { restaurant_id: '1201', cash_in_drawer: 0 })._id)
  const unsent = unsentOf(realm)
  // The same unit, with the same id, is sent again after the first was answered. A change to the
  // drawer is added to what is there, so counting it twice would give 10.
  const unit = { id: 'twice', changes: [{ type: 'cash_mgt', id: drawerId, patch: { cash_in_drawer: 5 } }] }
  const inDrawer = async () =>
    (await readAsServer(postgres.pool, '1201', cash_mgt, { _id: drawerId }))[0]?.cash_in_drawer
  for (let time = 0; time < 2; time++) {
    unsent.push(unit)
    realm.write((edit) => void edit.create(order_detail, { restaurant_id: '1201' }))
    await waitFor(() => expect(unsent).toEqual([]))
    expect(await inDrawer()).toBe(5)
  }
})

test('devices survive what the service may do to them', async () => {
  const { realm, events, ready } = await openDevice('1201')
  await ready
  const { sync } = services[0]
  sync.setAway(true)
  const [id] = createOrder(realm, 'while away')
  // Gives the device time to notice the cut, so that the order really waits for a new connection.
  await pause(50)
  sync.setAway(false)
  const arrived = () => readAsServer(postgres.pool, '1201', order_detail, { _id: id })
  await waitFor(async () => expect(await arrived()).toHaveLength(1))

  sync.sendError('a passing error')
  await waitFor(() => expect(events.onError).toHaveBeenCalledWith(new Error('a passing error')))
  const kept = realm.objects(order_detail).records
  sync.resetClients({ recovers: true })
  await waitFor(() => expect(events.onAfterReset).toHaveBeenCalledOnce())
  expect(realm.objects(order_detail).records).toEqual(kept)
  sync.resetClients({ recovers: false })
  await waitFor(() => expect(events.onResetFailed).toHaveBeenCalledOnce())

  // The device gives up its database and sends what it has.
  const drawerId = realm.write((edit) => edit.create(cash_mgt, { restaurant_id: '1201', cash_in_drawer: 5 })._id)
  // After a failed reset the device no longer sends by itself, so its file is handed in as a
  // backup. Doing so twice must leave the drawer at 5, as somebody may well hand in the same file
  // again.
  for (let time = 0; time < 2; time++) {
    const file = await (await copyRecordFile(realm.path)).text()
    await takeInBackup(postgres.pool, { restaurant_id: '1201', hq_id: '120' }, file)
  }
  expect(await readAsServer(postgres.pool, '1201', cash_mgt, { _id: drawerId })).toMatchObject([{ cash_in_drawer: 5 }])
})

test('a write whose commit fails, or whose database dies in the middle of it, fails and nothing else does', async () => {
  const refused = transaction(postgres.pool, async (client) => {
    // A deferred constraint lets both equal rows in and complains only at the commit. The error
    // reaches the caller only if the outcome of the commit is awaited and passed on.
    await client.query('create temp table once (number int unique deferrable initially deferred)')
    await client.query('insert into once values (1), (1)')
  })
  await expect(refused).rejects.toThrow('duplicate key')
  // The transaction ends its own database connection. `isDatabaseAway` must recognise the
  // resulting error, and the read below shows that the pool goes on with another connection.
  const dying = transaction(postgres.pool, (client) => client.query('select pg_terminate_backend(pg_backend_pid())'))
  expect(await dying.catch(isDatabaseAway)).toBe(true)
  expect(await readAsServer(postgres.pool, '1201', rd)).toHaveLength(1)
})

test('more devices than are served at once all get their download, also behind lines that have closed', async () => {
  const all = await Promise.all(Array.from({ length: 12 }, () => openDevice('1202')))
  await pause(10)
  // Closes half of the devices after 10 milliseconds, when some may still be waiting for their
  // turn. If a closed line kept its place, the six that remain might never be served.
  for (const { realm } of all.splice(0, 6)) realm.close()
  await Promise.all(all.map(({ ready }) => ready))
  expect(all.map(({ realm }) => realm.objects(rd).records.length)).toEqual([1, 1, 1, 1, 1, 1])
})

test('a database that is away for a while is asked at a steady pace', async () => {
  const pool = new pg.Pool({ connectionString: postgres.pool.options.connectionString })
  // Ending the connection from outside makes the pool emit `error`, which would stop the process
  // if nobody listened.
  pool.on('error', () => {})
  const sync = await attachSync(createServer(), pool)
  let attempts = 0
  const away = createTcpServer((socket) => {
    attempts++
    socket.destroy()
  })
  await new Promise<void>((resolve) => away.listen(0, '127.0.0.1', resolve))
  // New connections of this pool now go to a listener that counts them and hangs up at once, while
  // the connections already open still lead to Postgres. The query below ends each one that waits
  // for sync news, so this service has to connect again and keeps failing.
  pool.options.connectionString = `postgres://127.0.0.1:${(away.address() as AddressInfo).port}/postgres`
  await postgres.pool.query(`select pg_terminate_backend(pid) from pg_stat_activity where query = 'listen sync'`)
  await pause(2800)
  await sync.close()
  away.close()
  await pool.end()
  // At least one attempt shows that the service does try again, and at most six in 2.8 seconds
  // show that it waits between attempts instead of asking in a tight loop.
  expect(attempts).toBeGreaterThan(0)
  expect(attempts).toBeLessThan(7)
})
