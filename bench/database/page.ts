/*
 * Runs inside the browser page and offers its benchmarks on window, where the bench calls them by
 * name. They open the real database engine but choose its socket: a real one, a made-up service
 * that plays back prepared news, or one that stays silent. fill must come first for a given number
 * of orders, since wear, opening and prepareChanges reopen the database it leaves, and opening and
 * putBare use the bare copy beside it. prepareChanges in turn leaves an open device for change.
 */
import { openSocket } from '../../e2e/database/openSocket'
import { openRealm } from '../../src/database/engine/openRealm'
import type { Realm } from '../../src/database/engine/realm'
import type { Change, News } from '../../src/database/engine/sync/protocol'
import { mirrorRealm } from '../../src/database/mirror'
import { restaurantSubscriptions } from '../../src/database/restaurantSubscriptions'
import {
  cash_mgt_entry,
  menu_items,
  order_billing,
  order_detail,
  rd,
  SyncedSchemas,
  type RecordType,
} from '../../src/database/schema'
import { newObjectId } from '../../src/database/schema/objectId'
import { newRecord } from '../../src/database/schema/records'
import { settleBills } from '../../src/database/settleBills'
import { openRecordFile } from '../../src/platform/recordFiles'
import type { SocketListener, SyncSocket } from '../../src/platform/syncSocket'
import { configureStore } from '../../src/store'

declare global {
  interface Window {
    isLoaded: true
    benchmark: typeof benchmark
  }
}

/** Each figure in milliseconds, the median of many unless it is a list. */
const benchmark = { fill, wear, opening, catchUp, writeMeanwhile, prepareChanges, change, putBare, arriving }
window.benchmark = benchmark
// Set last, so that whoever sees it finds the benchmarks in place.
window.isLoaded = true

const restaurant = '1201'
/**
 * Sorts the list it is given in place. Of an even number it takes the upper middle one: the value
 * at index 100 of 200.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** Puts a restaurant with so many orders on the device, as a first download; and the same records bare beside it. */
async function fill(orders: number): Promise<{ records: number; megabytes: number }> {
  const records = samples([
    [rd, 1],
    [menu_items, 2000],
    [order_detail, orders],
    [order_billing, orders],
  ])
  const realm = await open(`orders-${orders}`, serviceWith(records))
  realm.close()

  const bare = await openBare(orders)
  const transaction = bare.transaction('records', 'readwrite')
  // All types share one object store, so the type is part of the key.
  for (const { type, record } of records) transaction.objectStore('records').put(record, `${type}/${record._id}`)
  await done(transaction)
  bare.close()
  return { records: records.length, megabytes: JSON.stringify(records).length / 1e6 }
}

/** Changes almost a quarter of the orders and bills, here and there: as many as ever lie beside the others on the disk. */
async function wear(orders: number): Promise<void> {
  // Caught when the realm opens its socket, so that the news below can be handed in as if a
  // service had sent it.
  let listener: SocketListener
  const realm = await open(`orders-${orders}`, (given) => {
    listener = given
    return offline()
  })
  // Takes 24 of every 100 records, spread evenly: 600 orders and 600 bills give 144 of each, so
  // 288 units with one change apiece.
  const units = [order_detail, order_billing].flatMap((type) =>
    realm
      .objects(type)
      .records.filter((_, place) => place % 100 < 24)
      .map(({ _id: id }) => ({ id: '', changes: [{ type: type.name, id, patch: { order_id: `${id} again` } }] })),
  )
  const news: News = { kind: 'news', cursor: '2', time: Date.now(), confirmed: [], complete: {}, progress: 1, units }
  listener!.onMessage(JSON.stringify({ kind: 'clock', time: Date.now() }))
  listener!.onMessage(JSON.stringify(news))
  // Half of the units are bills, so this waits until every changed bill shows its new order_id.
  while (
    realm.objects(order_billing).records.filter(({ order_id }) => order_id!.endsWith('again')).length <
    units.length / 2
  )
    await pause(100)
  await pause(3000)
  realm.close()
}

/** From nothing to all lists in the store, against reading the same records and doing nothing with them. */
async function opening(orders: number): Promise<{ ours: number; bare: number }> {
  const ours: number[] = []
  const bare: number[] = []
  // Both ways are measured in turn within each round, so that a slow spell of the machine touches
  // both.
  for (let round = 0; round < 9; round++) {
    const start = performance.now()
    const realm = await open(`orders-${orders}`, offline)
    const store = configureStore()
    const stop = mirrorRealm(realm, store, restaurant)
    // This yields to promise callbacks only, not to timers or events, so no timer's delay enters
    // the figure. It also means that the lists must arrive through promises alone: if they waited
    // for an event, this loop would never let it in.
    while (store.getState().realmReducer.orderBillingList.length < orders) await Promise.resolve()
    ours.push(performance.now() - start)
    stop()
    realm.close()

    const started = performance.now()
    const database = await openBare(orders)
    await answer(database.transaction('records').objectStore('records').getAll())
    bare.push(performance.now() - started)
    database.close()
    await pause(200)
  }
  return { ours: median(ours), bare: median(bare) }
}

/** The longest that the window stands still while so many orders arrive and are kept. */
async function catchUp(orders: number): Promise<number> {
  const realm = await openBehind(`behind-${orders}`, orders)
  const store = configureStore()
  mirrorRealm(realm, store, restaurant)
  await pause(500)
  let longest = 0
  let until = Infinity
  // Each lap asks for the next free moment and measures how long that took: a task that holds the
  // thread for 70 ms shows up as a lap of at least 70. Laps go on for three seconds after the last
  // bill is in the store, so that work done afterwards counts too; Math.min keeps the first such
  // deadline.
  for (let last = performance.now(); last < until; last = performance.now()) {
    await pause(0)
    longest = Math.max(longest, performance.now() - last)
    if (store.getState().realmReducer.orderBillingList.length === orders) until = Math.min(until, last + 3000)
  }
  realm.close()
  return longest
}

/** The longest that a write waits for the disk while so many orders arrive and are kept. */
async function writeMeanwhile(orders: number): Promise<number> {
  const realm = await openBehind(`busy-${orders}`, orders)
  const waits: Promise<number>[] = []
  // Writes a small record about every 20 ms without waiting for the one before, so a slow write
  // doesn't hold back the next. It ends as in catchUp, three seconds after the last bill has come.
  for (let until = Infinity; performance.now() < until; await pause(20)) {
    const start = performance.now()
    realm.write((edit) => edit.create(cash_mgt_entry, { restaurant_id: restaurant }))
    waits.push(realm.announced().then(() => performance.now() - start))
    if (realm.objects(order_billing).records.length === orders) until = Math.min(until, start + 3000)
  }
  const longest = Math.max(...(await Promise.all(waits)))
  realm.close()
  return longest
}

/** Opens a device that a second later hears of so many orders and bills. */
async function openBehind(path: string, orders: number): Promise<Realm> {
  ;(await open(path, serviceWith([]))).close()
  const records = samples([
    [order_detail, orders],
    [order_billing, orders],
  ])
  // The path was opened and closed once above with an empty service, so this opening finds a
  // device that has already subscribed. The second's delay gives the caller time to attach its
  // store before the orders come.
  return open(path, serviceWith(records, 1000))
}

/**
 * Left by prepareChanges for change, which fails without it. Only one such device is open at a
 * time.
 */
let changed: { realm: Realm; change(round: number): Promise<number> }

/** Opens a device whose orders are then changed, one field at a time. */
async function prepareChanges(orders: number): Promise<void> {
  changed?.realm.close()
  const realm = await open(`orders-${orders}`, offline)
  mirrorRealm(realm, configureStore(), restaurant)
  // The same order is changed in every round, so the database must hold at least one.
  const [{ _id }] = realm.objects(order_detail).records
  await pause(1000)
  changed = {
    realm,
    change: (round) =>
      new Promise((resolve) => {
        const start = performance.now()
        // Registered after the store's listeners, so called when the store has its lists.
        const remove = realm.addRecordListener(order_detail, _id, () => {
          // Without this, each round would leave a listener behind that is called in all later
          // ones and adds to their time.
          remove()
          resolve(performance.now() - start)
        })
        realm.write((edit) => {
          edit.objectForPrimaryKey(order_detail, _id)!.pax = round
        })
      }),
  }
}

/** How long each change takes until it is kept and in the store. */
async function change(rounds: number): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    // The time plus the round differs from the value before, also across calls, so no write leaves
    // pax as it was.
    times.push(await changed.change(Date.now() + round))
    await pause(5)
  }
  return median(times)
}

/**
 * The yardstick for change: the same number of rounds with the same rest, each putting one tiny
 * record under one key, so the store doesn't grow.
 */
async function putBare(orders: number, rounds: number): Promise<number> {
  const database = await openBare(orders)
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    const start = performance.now()
    // With strict durability the browser reports completion only after it has asked for the data
    // to be flushed to disk.
    const transaction = database.transaction('records', 'readwrite', { durability: 'strict' })
    transaction.objectStore('records').put({ round }, 'one')
    await done(transaction)
    times.push(performance.now() - start)
    await pause(5)
  }
  database.close()
  return median(times)
}

/** How long each write on one device takes until another one has it, through the service and its database. */
async function arriving(
  { url, token, group }: { url: string; token: string; group: string },
  rounds: number,
  rest: number,
): Promise<number[]> {
  // Binds the address, so that open can treat the real service like the made-up ones.
  const connect = (listener: SocketListener) => openSocket(url, listener)
  const [first, second] = await Promise.all(['first', 'second'].map((name) => open(name, connect, token, group)))
  const id = first.write((edit) => edit.create(order_detail, { restaurant_id: restaurant, order_id: 'bench' })._id)
  // The second device must have the order before the rounds start, as their listener is for a
  // record it already knows.
  while (!second.objectForPrimaryKey(order_detail, id)) await pause(10)
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    const start = performance.now()
    // Listening starts before the write, so that even a very quick arrival isn't missed.
    const arrival = new Promise<void>((resolve) => {
      const remove = second.addRecordListener(order_detail, id, () => {
        remove()
        resolve()
      })
    })
    first.write((edit) => {
      edit.objectForPrimaryKey(order_detail, id)!.pax = round + 1
    })
    await arrival
    times.push(performance.now() - start)
    await pause(rest)
  }
  first.close()
  second.close()
  return times
}

/**
 * Opens a realm at the path and resolves once its subscriptions have been accepted by subscribe.
 * The parameter openSocket hides the imported function of that name: here the caller decides what
 * the realm talks to. Of the events only errors are logged.
 */
async function open(
  path: string,
  openSocket: (listener: SocketListener) => SyncSocket,
  token = '',
  group = '120',
): Promise<Realm> {
  const realm = await openRealm({
    path,
    schema: SyncedSchemas,
    token,
    settle: settleBills,
    openFile: openRecordFile,
    openSocket,
    events: () => ({
      onError: (error) => console.error(String(error)),
      onLoggedOut() {},
      onDiskFailure() {},
      onBeforeReset() {},
      onAfterReset() {},
      onResetFailed() {},
      onProgress() {},
    }),
  })
  await realm.subscribe(restaurantSubscriptions(restaurant, group))
  return realm
}

/**
 * Swallows what is sent and never calls a listener, so the realm has just what is on the device.
 */
const offline = (): SyncSocket => ({ send() {}, close() {} })

const samples = (counts: [RecordType, number][]) =>
  counts.flatMap(([type, count]) =>
    Array.from({ length: count }, (_, index) => {
      const record = newRecord(type, sample(type, index)) as { _id: string }
      return { type: type.name, id: record._id, record }
    }),
  )

/** A service that has just these records, and sends them in parts of the usual length. */
function serviceWith(changes: Change[], delay = 0): (listener: SocketListener) => SyncSocket {
  const complete = Object.fromEntries(SyncedSchemas.map(({ name }) => [name, '']))
  // About 150,000 characters a part: 400,000 make three. An empty list is still two characters of
  // JSON, so it gives one part without units, and its progress is 1.
  const count = Math.ceil(JSON.stringify(changes).length / 150_000)
  // Rounding down at both ends leaves no gap and no overlap: ten changes in three parts are cut at
  // 0, 3, 6 and 10.
  const cut = (part: number) => Math.floor((part * changes.length) / count)
  // Turned into text beforehand, so that making the messages doesn't weigh on the window while it
  // is measured.
  const parts = Array.from({ length: count }, (_, part) =>
    JSON.stringify({
      kind: 'news',
      cursor: '1',
      time: Date.now(),
      confirmed: [],
      complete,
      progress: (part + 1) / count,
      units: changes.slice(cut(part), cut(part + 1)).map((change) => ({ id: '', changes: [change] })),
    } satisfies News),
  )
  return (listener) => {
    // Even without a delay the first message waits for a timer, so the realm has its socket before
    // anything arrives on it.
    void (async () => {
      await pause(delay)
      for (const text of [JSON.stringify({ kind: 'clock', time: Date.now() }), ...parts]) {
        listener.onMessage(text)
        // Gives the window a turn between messages, as they would come from a network one event at
        // a time.
        await pause(0)
      }
    })()
    return offline()
  }
}

function openBare(orders: number): Promise<IDBDatabase> {
  const request = indexedDB.open(`bare-${orders}`, 1)
  // Called only when the database is first made, which is in fill; later openings find the store
  // with its records.
  request.onupgradeneeded = () => void request.result.createObjectStore('records')
  return answer(request)
}

const answer = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

const done = (transaction: IDBTransaction) =>
  new Promise<void>((resolve, reject) => {
    // A put that succeeds may still be undone, so only completion counts as kept; a failed commit
    // ends in onabort.
    transaction.oncomplete = () => resolve()
    transaction.onabort = () => reject(transaction.error)
  })

/** A record like a real one: half of its fields set, an order with five dishes. */
function sample(type: RecordType, index: number): object {
  const record: { [field: string]: unknown } = {}
  // The place in the schema decides which plain fields are set, so records of one type all have
  // the same shape.
  Object.entries(type.fields).forEach(([field, kind], place) => {
    if (field === '_id') record[field] = newObjectId(Date.now())
    else if (field === 'restaurant_id' || (field === 'id' && type === rd)) record[field] = restaurant
    else if (typeof kind === 'object' && 'list' in kind && typeof kind.list === 'object' && kind.key) {
      // Five nested records for items, numbered from 0; other keyed lists stay empty.
      record[field] =
        field === 'items' ? Array.from({ length: 5 }, (_, line) => sample(kind.list as RecordType, line)) : []
    } else if (place % 2 === 0 && typeof kind === 'string') {
      // Values follow the index: for record 7 an order_id would be "order_id 7", an int 7 and a
      // double 7.5.
      record[field] = {
        string: `${field} ${index}`,
        bool: true,
        int: index,
        double: index + 0.5,
        date: '2026-01-01T00:00:00.000Z',
        objectId: null,
      }[kind]
    }
  })
  return type === menu_items ? { ...record, status: 1 } : record
}
