/*
 * Runs a whole realm against the mocked record file and a server that each test plays by hand.
 * `open` builds the realm, catches the socket listener that it hands over and subscribes to a
 * window of days; `say` then feeds that listener messages as JSON text. The file is deleted before
 * each test and not between two calls of `open`, so a realm opened later in a test finds what the
 * earlier one stored. Timers are faked and move when a test advances them. `listener` belongs to
 * the latest socket, while the `socket` and `onProgress` mocks are shared by all realms, so tests
 * that count calls clear them first.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { deleteRecordFile, openRecordFile } from '../../platform/recordFiles'
import type { SocketListener } from '../../platform/syncSocket'
import { objectIdAt } from '../schema/objectId'
import type { Payer } from './debt'
import type { Source } from './editor'
import { openRealm } from './openRealm'
import type { Row } from './query'
import type { Realm } from './realm'
import type { Settle } from './settle'
import type { News, ServerMessage, Unit } from './sync/protocol'
import { bill, everything, order, price, settle, smallRestaurant } from './sync/restaurant.fixture'

// Vitest lifts these calls above the imports, so the engine already gets the mocks when it loads.
vi.mock('../../platform/recordFiles')
vi.mock('../../platform/timers')
vi.mock('../../platform/host', () => ({}))

const day = 24 * 3600_000
const today = Date.parse('2026-12-21T20:00:00Z')
beforeEach(async () => {
  vi.useFakeTimers()
  // Without this a test would start with the records, debts and device name that the previous one
  // left under the same path.
  await deleteRecordFile('device')
  return () => void vi.useRealTimers()
})

let listener: SocketListener
const socket = { send: vi.fn(), close: vi.fn() }
const onProgress = vi.fn()
const say = (message: ServerMessage) => listener.onMessage(JSON.stringify(message))
/**
 * By default a finished download without records, heard at `today`. Tests override what they need;
 * most later messages pass an empty `complete`.
 */
const news = (more: Partial<News> = {}): News => ({
  kind: 'news',
  cursor: '1',
  time: today,
  units: [],
  confirmed: [],
  progress: 1,
  complete: Object.fromEntries(smallRestaurant.map(({ name }) => [name, ''])),
  ...more,
})

/** A device that holds the records of one day, and hears one thing from the service, or nothing. */
async function open(heard?: News, openFile = openRecordFile, settle: Settle = () => {}) {
  const realm = await openRealm({
    path: 'device',
    schema: smallRestaurant,
    token: '',
    settle,
    openFile,
    // Keeps the listener and returns the shared socket. Nothing calls `onOpen` by itself, so a
    // test that wants the line to open without a message does that itself.
    openSocket: (given) => ((listener = given), socket),
    events: () => ({
      onError() {},
      onLoggedOut() {},
      onDiskFailure() {},
      onBeforeReset() {},
      onAfterReset() {},
      onResetFailed() {},
      onProgress,
    }),
  })
  // A function of the time, not a fixed id, so that the window can move with the clock that the
  // realm goes by: its lower end is the id of one day earlier.
  const since = (time: number) => objectIdAt(time - day)
  void realm.subscribe(everything.map((each) => ({ ...each, since, tiedBy: each.type === bill ? 'order' : 'table' })))
  if (heard) [{ kind: 'clock', time: heard.time } as const, heard].forEach(say)
  // A test may have closed the realm before; the second `close` returns at once.
  onTestFinished(() => realm.close())
  return realm
}

const write = (realm: Realm) => realm.write((edit) => edit.create(order, {})._id)
/**
 * Ids compare as text in the order of their times, so two made-up ids can bound a period, here
 * from a second before `today` to a day after it.
 */
const isOfToday = (id: string) => id > objectIdAt(today - 1000) && id < objectIdAt(today + day)

test.each([
  ['was days ahead and is set right', 3 * day, 0],
  ['is days behind', -3 * day, -3 * day],
  ['falls back with an empty battery', 0, -700 * day],
])('writes into today when the clock %s, also before it hears the server again', async (_, first, later) => {
  // In the first row the device shows `today` plus three days when the news says `today`. Then its
  // clock is set right. A correction of minus three days that was simply kept would date the
  // second id three days too early, outside the window.
  vi.setSystemTime(today + first)
  const realm = await open(news())
  const ids = [write(realm)]
  vi.setSystemTime(today + later)
  await vi.advanceTimersByTimeAsync(1000)
  ids.push(write(realm))
  realm.close()

  // This realm hears nothing, so the third id has to come out right from the notes that the closed
  // realm left on the disk.
  ids.push(write(await open()))
  expect(ids.map(isOfToday)).toEqual([true, true, true])
})

test("what a device holds follows the server's clock, and nothing leaves before that is known", async () => {
  vi.setSystemTime(today)
  const id = objectIdAt(today)
  const first = await open(news({ units: [{ id: '', changes: [{ type: 'order', id, record: { _id: id } }] }] }))
  await vi.advanceTimersByTimeAsync(1)
  first.close()

  vi.setSystemTime(today + 3 * day)
  // Each row gives the time that the server tells, the number of orders left and the time that the
  // wanted window is reckoned from. In the first row the server falls back 2000 days, yet the
  // window stays at `today`. In the last it starts at `today` plus two days, past the order's id,
  // so the order goes.
  for (const [time, left, latest = time] of [
    [today - 2000 * day, 1, today],
    [today, 1],
    [today + 3 * day, 0],
  ]) {
    const realm = await open()
    // The device's own clock is three days ahead here, but that alone must not remove the order.
    expect(realm.objects(order).records).toHaveLength(1)
    say({ kind: 'clock', time })
    expect(JSON.parse(socket.send.mock.lastCall![0])).toMatchObject({ wanted: { order: objectIdAt(latest - day) } })
    say(news({ time, complete: {} }))
    expect(realm.objects(order).records).toHaveLength(left)
    realm.close()
  }
})

test('an open page lets go of what has ended when it wakes after a night, and of nothing after a short break', async () => {
  vi.setSystemTime(today)
  // One millisecond inside the window at `today`. After 20 seconds a window that moved at once
  // would already have passed this id, but the order must stay; after half a day it must be gone.
  const id = objectIdAt(today - day + 1)
  const realm = await open(news({ units: [{ id: '', changes: [{ type: 'order', id, record: { _id: id } }] }] }))
  for (const [away, left] of [
    [20_000, 1],
    [day / 2, 0],
  ]) {
    listener.onClose()
    vi.setSystemTime(today + away)
    await vi.advanceTimersByTimeAsync(1000)
    say({ kind: 'clock', time: today + away })
    say(news({ time: today + away, complete: {} }))
    expect(realm.objects(order).records).toHaveLength(left)
  }
})

// The three rows differ in what came before the silence: nothing, half a download, or half a
// download in one message of over 150,000 characters, for which the cursor is merely padded.
test.each([
  ['is never answered', undefined],
  ['falls silent in the middle of a download', news({ progress: 0.5 })],
  ['falls silent after a long part', news({ progress: 0.5, cursor: '1'.repeat(150_000) })],
])('a line that %s is given up after 15 seconds', async (_, heard) => {
  await open(heard)
  if (!heard) listener.onOpen()
  socket.close.mockClear()
  await vi.advanceTimersByTimeAsync(15_000)
  expect(socket.close).toHaveBeenCalled()
})

test('what a write owes is stored with it, as the write left it, until its payer is through', async () => {
  const paid: object[] = []
  const startPaying = async (realm: Realm, pay: Payer) => {
    realm.payDebts((debt) => {
      const { isLeftToStaff } = debt
      // Copies the mark at the moment of payment, because `leaveDebtsToStaff` changes the same
      // debt object later. Where it is undefined, `toEqual` treats it as absent.
      paid.push({ ...debt.what, table: (debt.record as Row<typeof order>).table, isLeftToStaff })
      return pay(debt)
    })
    await vi.advanceTimersByTimeAsync(1)
  }
  const changeTable = (realm: Realm, table: string) =>
    realm.write((edit) => {
      edit.objectForPrimaryKey(order, id)!.table = table
      edit.owe(order, id, { slip: table })
    })
  const first = await open(news())
  const id = write(first)
  // The block owes something and then throws. `write` reads `owed` only after the block has
  // returned, so this slip must never reach a payer.
  const unfit = () =>
    first.write((edit) => {
      edit.owe(order, id, { slip: 'never' })
      throw new Error('Unfit')
    })
  expect(unfit).toThrow('Unfit')
  changeTable(first, '4')
  await vi.advanceTimersByTimeAsync(1)
  first.close()

  // The next window ends while the slip prints.
  const second = await open()
  // The order moves on to table 9 before anyone pays, but the debt carries the record as its own
  // write left it, so the payer still sees table 4.
  second.write((edit) => void (edit.objectForPrimaryKey(order, id)!.table = '9'))
  // A payment that never ends keeps the debt among those in payment. It is not struck off, and
  // `leaveDebtsToStaff` can still mark it and store it again for the next realm.
  await startPaying(second, () => new Promise(() => {}))
  second.leaveDebtsToStaff()
  second.close()
  const third = await open()
  await startPaying(third, async () => {})
  changeTable(third, '5')
  await vi.advanceTimersByTimeAsync(1)
  third.close()
  // Both debts were paid and struck off in the third realm, so this payer gets nothing and `paid`
  // stays at three entries.
  await startPaying(await open(), async () => {})
  expect(paid).toEqual([
    { slip: '4', table: '4' },
    { slip: '4', table: '4', isLeftToStaff: true },
    { slip: '5', table: '5' },
  ])
})

test('the server knows a device by the same name, also if its first page ends before the download is stored', async () => {
  const busyFile: typeof openRecordFile = async (path) => {
    const file = await openRecordFile(path)
    let saves = 0
    // The counter is 0 at the first save, which goes through; later ones never end. `openRealm`
    // waits for the notes of a new device to be stored before it returns, so the name is on the
    // disk even so.
    return { ...file, save: (...changes) => (saves++ ? new Promise(() => {}) : file.save(...changes)) }
  }
  socket.send.mockClear()
  for (const openFile of [busyFile, openRecordFile]) await open(news(), openFile)
  const [first, next] = socket.send.mock.calls.map(([text]) => JSON.parse(text).device)
  expect(next).toBe(first)
})

test('the server hears of a write once it is on the disk, and of none after one that is not', async () => {
  const saves: (() => void)[] = []
  const slowFile: typeof openRecordFile = async (path) => {
    const file = await openRecordFile(path)
    const save = () => new Promise<void>((resolve) => saves.push(resolve))
    // Holds back urgent saves until the test resolves them one by one; the others go straight to
    // the file.
    return { ...file, save: (rows, options) => (options.urgent ? save() : file.save(rows, options)) }
  }
  const pushed = () =>
    socket.send.mock.calls.flatMap(([text]) => (JSON.parse(text).units ?? []).map((unit: Unit) => unit.changes[0].id))
  const realm = await open(news(), slowFile)
  socket.send.mockClear()
  const first = write(realm)
  await vi.advanceTimersByTimeAsync(1)
  const second = write(realm)
  await vi.advanceTimersByTimeAsync(50)
  expect(pushed()).toEqual([])
  // Lets the first write's save through and leaves the second hanging, so the server may hear of
  // the first alone.
  saves.shift()!()
  await vi.advanceTimersByTimeAsync(1)
  expect(pushed()).toEqual([first])
  expect(second).not.toBe(first)
})

test('nobody sees what others have ordered on a bill that has yet to be worked out again', async () => {
  let disk: Promise<unknown> = Promise.resolve()
  const slowFile: typeof openRecordFile = async (path) => {
    const file = await openRecordFile(path)
    // Reads `disk` anew at each save, so that the test can slow the file down later by assigning
    // another promise.
    return { ...file, save: (...changes) => disk.then(() => file.save(...changes)) }
  }
  const id = objectIdAt(today)
  const dish = (name: string) => ({ id: name, price: 5, quantity: 1, status: 1 })
  const changes = [
    { type: 'order', id, record: { _id: id, dishes: [dish('rice')] } },
    { type: 'bill', id, record: { _id: id, order: id, total: 5 } },
  ]
  const realm = await open(news({ units: [{ id: '', changes }] }), slowFile, settle)
  realm.write((edit) => {
    edit.objectForPrimaryKey(order, id)!.dishes.push(dish('fish'))
    price(edit, id)
  })
  const seen = { dishes: 0, total: 0 as number | null }
  realm.objects(order).addListener(([{ dishes }]) => void (seen.dishes = dishes.length))
  realm.objects(bill).addListener(([{ total }]) => void (seen.total = total))
  await vi.advanceTimersByTimeAsync(50)

  // From here on a save takes 100 milliseconds. The tea arrives without a new bill, so after 50
  // milliseconds listeners must still see two dishes for 10. Once the save is through they see
  // three dishes at 5 each and a total of 15, both together.
  disk = new Promise((resolve) => setTimeout(resolve, 100))
  const theirs = { type: 'order', id, patch: { dishes: { add: [dish('tea')] } } }
  say(news({ complete: {}, units: [{ id: '', changes: [theirs] }] }))
  await vi.advanceTimersByTimeAsync(50)
  expect(seen).toEqual({ dishes: 2, total: 10 })
  await vi.advanceTimersByTimeAsync(100)
  expect(seen).toEqual({ dishes: 3, total: 15 })
})

test('a first download that breaks off counts as not begun, so that staff can turn back', async () => {
  await open(news({ complete: {}, progress: 0.5 }))
  expect(onProgress).toHaveBeenLastCalledWith(0.5)
  listener.onClose()
  expect(onProgress).toHaveBeenLastCalledWith(0)
})

test.each([
  ['idle', () => {}],
  ['with something to send', write],
])('a line that has fallen silent %s is given up within seconds, or nobody would hear of guests', async (_, act) => {
  const realm = await open(news())
  socket.close.mockClear()
  act(realm)
  await vi.advanceTimersByTimeAsync(5500)
  expect(socket.close).toHaveBeenCalledOnce()
})

test('a flood of records is shown in portions; what follows it waits, and a restart finds all or none', async () => {
  const ids = Array.from({ length: 600 }, (_, index) => objectIdAt(today + index * 1000))
  const flood = news({
    cursor: '2',
    complete: {},
    units: ids.map((id) => ({ id: '', changes: [{ type: 'order', id, record: { _id: id } }] })),
  })
  const broken = await open(news())
  say(flood)
  // Runs a single timer and then closes, so the flood is cut off in the middle. The next realm
  // starts with 0 orders, which shows that no part of it was stored.
  await vi.advanceTimersToNextTimerAsync()
  broken.close()

  const realm = await open(news({ complete: {} }))
  const lengths: number[] = []
  realm.objects(order).addListener(({ length }) => lengths.push(length))
  say(flood)
  // A change with neither record nor patch deletes. It must wait for the whole flood: applied
  // early, it would find no such order, and the list would end at 600 instead of 599.
  say(news({ cursor: '3', complete: {}, units: [{ id: '', changes: [{ type: 'order', id: ids[599] }] }] }))
  socket.close.mockClear()
  await vi.advanceTimersByTimeAsync(1900)
  expect(lengths).toEqual([0, 100, 200, 300, 400, 500, 600, 599])
  expect(socket.close).not.toHaveBeenCalled()
  realm.close()
  expect((await open()).objects(order).records).toHaveLength(599)
})

test('so is a flood of changes, an order always with its bill, and last what has unsent writes', async () => {
  const ids = Array.from({ length: 200 }, (_, index) => objectIdAt(today + index * 1000))
  const all = (total: number) =>
    news({
      complete: {},
      units: [
        {
          id: '',
          changes: [
            ...ids.map((id) => ({ type: 'order', id, record: { _id: id, table: id, notes: [String(total)] } })),
            ...ids.map((id) => ({ type: 'bill', id, record: { _id: id, order: id, total } })),
          ],
        },
      ],
    })
  const realm = await open(all(1))
  await vi.advanceTimersByTimeAsync(100)
  // The server never confirms this write, so the first bill and its order count as unsent and come
  // last: 100 pairs, then 99 more, then the one held back. The balance must survive the server's
  // record.
  realm.write((edit) => void (edit.objectForPrimaryKey(bill, ids[0])!.balance = 7))

  const changed: number[][] = []
  realm
    .objects(order)
    .addListener((orders) =>
      changed.push([
        orders.filter(({ notes }) => notes[0] === '2').length,
        realm.objects(bill, { where: { total: 2 } }).records.length,
      ]),
    )
  await vi.advanceTimersByTimeAsync(100)
  say(all(2))
  await vi.advanceTimersByTimeAsync(100)
  expect(changed).toEqual([
    [0, 0],
    [100, 100],
    [199, 199],
    [200, 200],
  ])
  expect(realm.objectForPrimaryKey(bill, ids[0])).toMatchObject({ total: 2, balance: 7 })
})

test('long parts are read one a turn; their order holds, ties reach across them, their time is not taken', async () => {
  const ids = Array.from({ length: 200 }, (_, index) => objectIdAt(today + index * 1000))
  const part = (progress: number, type: string, record: (id: string) => object) =>
    news({
      progress,
      time: today - day,
      complete: {},
      units: ids.map((id) => ({ id: '', changes: [{ type, id, record: { _id: id, ...record(id) } }] })),
    })
  const longOrders = (note: string) => (id: string) => ({ table: id, notes: [note.repeat(1000)] })
  // The bills come first and name orders that are not here yet. They stay out of sight until those
  // arrive, so the first call of the listener counts no bills.
  const realm = await open({ ...part(0.2, 'bill', (id) => ({ order: id })), time: today })
  const shown: number[][] = []
  realm.objects(order).addListener(({ length }) => shown.push([length, realm.objects(bill).records.length]))
  say(part(0.5, 'order', longOrders('a')))
  // Has the same ids as the part before it, so the notes tell which was applied last.
  say(part(1, 'order', longOrders('b')))
  // Both parts have been received but not read yet, so progress still stands where the first part
  // left it.
  expect(onProgress).toHaveBeenLastCalledWith(0.2)
  await vi.advanceTimersByTimeAsync(100)
  expect(shown).toEqual([
    [0, 0],
    [100, 100],
    [200, 200],
  ])
  expect(realm.objects(order).records.every(({ notes }) => notes[0].startsWith('b'))).toBe(true)
  // The later parts carry a time one day back. Had the clock followed them, this id would fall
  // before `today`.
  expect(isOfToday(write(realm))).toBe(true)
})

test('an old order that was ended here is gone once the server has that and sends it no more', async () => {
  vi.setSystemTime(today)
  const id = objectIdAt(today - 5 * day)
  const realm = await open(news())
  // The order is five days old and the window one day long, so its table being taken is all that
  // keeps it. Once the table is free, nothing does except the unsent write.
  const lasting = (records: Source) => records.findAll(order, { table: 'taken' })
  const since = () => objectIdAt(today - day)
  void realm.subscribe(everything.map((each) => ({ ...each, since, ...(each.type === order && { lasting }) })))
  say(news({ units: [{ id: '', changes: [{ type: 'order', id, record: { _id: id, table: 'taken' } }] }] }))
  realm.write((edit) => void (edit.objectForPrimaryKey(order, id)!.table = 'free'))
  await vi.advanceTimersByTimeAsync(1)
  // The server confirms a write by the name of its unit, so the test has to read that name from
  // what was sent.
  const [{ id: ending }]: Unit[] = JSON.parse(socket.send.mock.lastCall![0]).units

  // The line breaks before the server's answer, and the next download has only what lasts.
  listener.onClose()
  await vi.advanceTimersByTimeAsync(1000)
  say({ kind: 'clock', time: today })
  say(news({ confirmed: [ending], complete: { order: since() } }))
  expect(realm.objects(order).records).toEqual([])
})
