/*
 * Runs random histories of writes, broken lines and crashes on three devices that share one server
 * held in memory, and checks that all copies end equal and the sums are right. Messages lie in the
 * queues of a `Line` until a step carries them, and time stands still until a step advances it, so
 * the steps decide what arrives and when. Writes that add dishes, payments or bills are also noted
 * in `expected`, with which the final records are compared. The network is then given time to
 * settle before anything is compared.
 */
import fc from 'fast-check'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { deleteRecordFile, openRecordFile } from '../../../platform/recordFiles'
import type { SocketListener, SyncSocket } from '../../../platform/syncSocket'
import { wait } from '../../../platform/timers'
import { newObjectId } from '../../schema/objectId'
import { strict } from '../../schema/records'
import { Editor } from '../editor'
import { openRealm } from '../openRealm'
import type { Realm } from '../realm'
import { changesOf, Replica } from '../replica'
import { ResultList } from '../results'
import {
  touchedBy,
  type Change,
  type DeviceMessage,
  type News,
  type ServerMessage,
  type Unit,
  type Wanted,
} from './protocol'
import { bill, drawer, everything, order, price, settle, smallRestaurant } from './restaurant.fixture'

// Vitest hoists these calls above the imports, so the modules under test get the replacements from
// the start.
vi.mock('../../../platform/recordFiles')
vi.mock('../../../platform/timers')
vi.mock('../../../platform/host', () => ({}))

/** The server without a database: one owner, the same rules. */
class Server {
  /**
   * A log that only grows. A cursor is an index into it written as a string: "5" means that the
   * first five units have been told.
   */
  readonly units: { device: string; unit: Unit }[] = []
  readonly replica = new Replica(smallRestaurant, strict)
  readonly lines = new Set<Line>()

  /**
   * An arrow function, because `openRealm` gets it as a bare function and calls it without the
   * server.
   */
  open = (listener: SocketListener): SyncSocket => {
    const line = new Line(this, listener)
    this.lines.add(line)
    return line
  }

  /** Carries messages both ways or only up, or loses the lines with everything that is on its way. */
  carry(): void {
    for (const line of this.lines) line.carry()
  }
  hear(): void {
    for (const line of this.lines) line.hear()
  }
  cut(): void {
    for (const line of this.lines) line.close()
  }
  reset(): void {
    for (const line of this.lines) line.reset()
  }

  /**
   * Stores the units that are new, then settles them against what other devices wrote since the
   * sender last looked. What that changes is logged as a unit of the device 'server', so that
   * every device, the sender included, is told of it.
   */
  takeIn(device: string, units: Unit[]): void {
    const fresh = units
      .filter(({ id }) => !this.has(device, id))
      .map((unit) => ({ ...unit, changes: unit.changes.map(this.asKept) }))
    if (!fresh.length) return
    // The oldest view among the units counts. With units that saw "3" and "4", everything from
    // index 3 on that came from other devices may have been unknown to the sender. The start unit
    // has no `seen`: that gives NaN, which `slice` takes as 0.
    const seen = Math.min(...fresh.map((unit) => Number(unit.seen)))
    const theirs = this.units
      .slice(seen)
      .filter((each) => each.device !== device)
      .flatMap(({ unit }) => unit.changes)
    this.store(device, fresh)
    const edit = new Editor(this.replica)
    settle(edit, touchedBy(fresh.flatMap(({ changes }) => changes)), touchedBy(theirs))
    const changes = changesOf(edit.commit())
    if (changes.length) this.store('server', [{ id: newObjectId(Date.now()), changes }])
  }

  /** This server never loses anything, so whatever a device brings back is here, and may be newer. */
  private asKept = (change: Change): Change => {
    const kept = this.replica.find(
      smallRestaurant.find(({ name }) => name === change.type)!,
      change.id,
    )
    // Only a change that carries a whole record gives way to the server's copy. Edits pass through
    // as they are.
    return change.record && kept ? { ...change, record: kept } : change
  }

  /**
   * The device is part of the key, so units are told apart even if two devices use the same id.
   * This makes a repeated push harmless: `takeIn` drops what is already logged.
   */
  has(device: string, id: string): boolean {
    return this.units.some((each) => each.device === device && each.unit.id === id)
  }

  private store(device: string, units: Unit[]): void {
    this.replica.receive(
      units.flatMap(({ changes }) => changes),
      new Set(),
      () => true,
    )
    this.units.push(...units.map((unit) => ({ device, unit })))
  }
}

const resetMessage = 'Begin anew'

/**
 * The server's end of one connection. Messages wait in two queues: `hear` empties only `up`,
 * `carry` empties both. So a history can let the server take in a write whose confirmation is then
 * lost with the line.
 */
class Line implements SyncSocket {
  private up: DeviceMessage[] = []
  private down: ServerMessage[] = []
  private device = ''
  private wanted: Wanted = {}
  /**
   * The index in `server.units` of the next unit to tell this device.
   */
  private position = 0
  private answers?: number
  private isOpen = false

  constructor(
    private readonly server: Server,
    private readonly listener: SocketListener,
  ) {}

  send(text: string): void {
    // Parsing gives the server objects of its own, so no later edit on the device can reach into
    // its log.
    this.up.push(JSON.parse(text))
  }

  close(): void {
    this.server.lines.delete(this)
    this.up = this.down = []
    this.listener.onClose()
  }

  reset(): void {
    // Before its first `follow` the device is not known here, and gets no reset. The message waits
    // in `down` until the next `carry`.
    if (this.device) this.down.push({ kind: 'reset', recovers: true, message: resetMessage })
  }

  hear(): void {
    // The greeting skips the queue `down`, so a mere `hear` is enough for the device to answer
    // with its `follow`.
    if (!this.isOpen) this.listener.onMessage(JSON.stringify({ kind: 'clock', time: Date.now() }))
    this.isOpen = true
    for (const message of this.up.splice(0)) this.answer(message)
    if (this.device && this.position < this.server.units.length) this.tell()
  }

  carry(): void {
    this.hear()
    // What the device sends in reaction goes into `up` and is heard in a later round, so one
    // exchange may take several rounds.
    for (const message of this.down.splice(0)) this.listener.onMessage(JSON.stringify(message))
  }

  /**
   * Messages of other kinds, such as a ping, get no answer, so a device gives up a line on which
   * nothing else arrives.
   */
  private answer(message: DeviceMessage): void {
    if (message.kind === 'follow') {
      const { number, cursor, missing, wanted } = message
      this.answers = number
      // After a reset the cursor is null, which becomes 0. Every collection is missing then, so
      // the position is set anew below.
      this.position = Number(cursor)
      this.device = message.device
      this.wanted = wanted
      // An answer goes out even if there is nothing new, because the device sends no units before
      // it has one.
      if (!missing.length) return this.tell()
      // A full copy doesn't say which units went into it, so those of the device that are already
      // here are named separately.
      const confirmed = message.unsent.filter((id) => this.server.has(this.device, id))
      const changes = smallRestaurant
        .flatMap((type) =>
          [...this.server.replica.all(type)].map((record) => ({ type: type.name, id: record._id, record })),
        )
        .filter(this.isWanted)
      // The copy contains the effect of every logged unit, so telling goes on from the end of the
      // log. This has to come before `news`, which makes the cursor from the position.
      this.position = this.server.units.length
      const complete = Object.fromEntries(missing.map((type) => [type, wanted[type]]))
      this.down.push(this.news({ units: [{ id: '', changes }], confirmed, complete }))
    } else if (message.kind === 'push') {
      this.server.takeIn(this.device, message.units)
    }
  }

  /**
   * The device's own units come back under their ids, by which it takes them off its unsent ones.
   * Those of others lose theirs.
   */
  private tell(): void {
    // Also of records too old for the device: it may still hold them.
    const units = this.server.units
      .slice(this.position)
      .map(({ device, unit }) => (device === this.device ? unit : { ...unit, id: '' }))
    this.position = this.server.units.length
    this.down.push(this.news({ units }))
  }

  /**
   * Compares strings. That is the order of the numbers too, as all ids in these histories have the
   * same length.
   */
  private isWanted = ({ type, id }: Change) => id >= this.wanted[type]

  /**
   * Fills in a message that is complete in one part, as `progress` is 1. `answers` lets the device
   * ignore news that belong to an earlier `follow`.
   */
  private news = (news: Partial<News>): News => ({
    kind: 'news',
    answers: this.answers,
    cursor: String(this.position),
    time: Date.now(),
    units: [],
    confirmed: [],
    complete: {},
    progress: 1,
    ...news,
  })
}

/** A page's way to its disk, where news take their time. What isn't there when the page ends never gets there. */
class PageDisk {
  private isOver = false

  open: typeof openRecordFile = async (path) => {
    const file = await openRecordFile(path)
    const save: typeof file.save = async (rows, options) => {
      if (!options.urgent) await wait(2)
      // Looked up after the wait, so a save that was on its way when the page ended is lost as
      // well. The promise never resolves, since nobody is left to hear of it.
      return this.isOver ? new Promise(() => {}) : file.save(rows, options)
    }
    return { ...file, save }
  }

  end(): void {
    this.isOver = true
  }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const paidWith = (payments: readonly { amount: number | null }[]) =>
  payments.reduce((sum, { amount }) => sum + amount!, 0)
/**
 * Padding to 24 hex digits keeps string order and number order the same: 11 ends in "0b" and sorts
 * before 16, which ends in "10".
 */
const newId = (number: number) => number.toString(16).padStart(24, '0')
/**
 * The numbers follow the order of types in `smallRestaurant`: the check before each step looks for
 * type `index` under `newId(index + 1)`.
 */
const [firstOrder, firstBill, till] = [newId(1), newId(2), newId(3)]
const devices = [0, 1, 2]

/** What a device does, or what happens to it. */
const step = fc.oneof(
  {
    weight: 4,
    arbitrary: fc.record({ device: fc.nat(2), act: fc.constantFrom('order', 'pay', 'mark', 'note', 'open') }),
  },
  {
    weight: 3,
    arbitrary: fc.record({ device: fc.constant(0), act: fc.constantFrom('carry', 'carry', 'hear', 'wait', 'cut') }),
  },
  {
    weight: 1,
    arbitrary: fc.record({ device: fc.nat(2), act: fc.constantFrom('crash', 'subscribe', 'move', 'reset') }),
  },
)

test('all devices end equal, with every write in them once and every bill right', async () => {
  await fc.assert(
    fc.asyncProperty(fc.array(step, { maxLength: 60, size: 'max' }), async (steps) => {
      const server = new Server()
      const start: Unit = {
        id: 'start',
        changes: [
          { type: 'order', id: firstOrder, record: { _id: firstOrder, table: '1', dishes: [], notes: [] } },
          {
            type: 'bill',
            id: firstBill,
            record: { _id: firstBill, order: firstOrder, total: 0, balance: 0, payments: [] },
          },
          { type: 'drawer', id: till, record: { _id: till, cash: 200 } },
        ],
      }
      server.takeIn('server', [start])

      const disks: PageDisk[] = []
      const open = async (device: number): Promise<Realm> => {
        disks[device] = new PageDisk()
        const opening = openRealm({
          path: `device ${device}`,
          schema: smallRestaurant,
          token: '',
          settle,
          openFile: disks[device].open,
          openSocket: server.open,
          events: () => ({
            // Any other error, such as a refused write or a failed settling, is thrown.
            onError: (error) => {
              if (error.message !== resetMessage) throw error
            },
            onLoggedOut() {},
            onDiskFailure() {},
            onBeforeReset() {},
            onAfterReset() {},
            onResetFailed() {},
            onProgress() {},
          }),
        })
        // The clock has to move before `opening` is awaited, or anything in it that waits for a
        // timer would never finish.
        await vi.advanceTimersByTimeAsync(2)
        const realm = await opening
        // Not awaited: it resolves when all records have arrived, and that takes a later `carry`.
        void realm.subscribe(everything)
        return realm
      }
      const meet = async (rounds: number) => {
        for (let round = 0; round < rounds; round++) {
          server.carry()
          // Shorter than the 2 ms for which `PageDisk` holds back news, so a crash right after a
          // round can still lose what that round brought.
          await vi.advanceTimersByTimeAsync(1)
        }
      }
      // The files outlast a single history, and the next one uses the same paths.
      for (const device of devices) await deleteRecordFile(`device ${device}`)
      const realms = await Promise.all(devices.map(open))
      await meet(3)

      // One counter for ids, prices and amounts. It starts above the three fixed ids, and as no
      // number comes twice, a lost write can't be hidden by another of the same amount.
      let count = 10
      const expected = { dishes: new Map<string, number>(), payments: new Map<string, number>(), bills: 1 }
      /** The payments that a device has to know of. */
      const taken = devices.map((): string[] => [])
      const acts: { [act: string]: (realm: Realm, device: number) => unknown } = {
        order: (realm) =>
          realm.write((edit) => {
            const id = `dish ${++count}`
            edit.objectForPrimaryKey(order, firstOrder)!.dishes.push({ id, price: count, quantity: 1, status: 0 })
            price(edit, firstBill)
            expected.dishes.set(id, 1)
          }),
        pay: (realm, device) =>
          realm.write((edit) => {
            const id = `payment ${++count}`
            edit.objectForPrimaryKey(bill, firstBill)!.payments.push({ id, amount: count })
            edit.objectForPrimaryKey(drawer, till)!.cash! += count
            price(edit, firstBill)
            expected.payments.set(id, count)
            taken[device].push(id)
          }),
        // The first dish is the one in this device's copy. Marks made apart have to add up: a dish
        // of quantity 1 that two devices mark offline must end at 3.
        mark: (realm) =>
          realm.write((edit) => {
            const [first] = edit.objectForPrimaryKey(order, firstOrder)!.dishes
            if (!first) return
            first.quantity! += 1
            expected.dishes.set(first.id!, expected.dishes.get(first.id!)! + 1)
            price(edit, firstBill)
          }),
        // Replaces the whole list, so one note displaces another. Nothing is expected of it but
        // that all copies end with the same one.
        note: (realm, device) =>
          realm.write((edit) => (edit.objectForPrimaryKey(order, firstOrder)!.notes = [`${device} ${++count}`])),
        open: (realm) =>
          realm.write((edit) => {
            const { _id } = edit.create(order, { _id: newId(++count), table: '2' })
            edit.create(bill, { _id: newId(++count), order: _id })
            expected.bills++
          }),
        subscribe: (realm) => void realm.subscribe(everything),
        // All that there is, made at the beginning of time, becomes too old for the device. That still keeps what the
        // server may not have.
        move: (realm) => {
          const { unsent } = Reflect.get(realm, 'replica') as Replica
          const isUnsent = ({ _id }: { _id: string }) =>
            unsent.some(({ changes }) => changes.some(({ id }) => id === _id))
          // Both lists are read before subscribing, which can take records away at once.
          // Afterwards the device must hold either just the bills with unsent writes or all that
          // it had.
          const kept = realm.objects(bill).records.filter(isUnsent)
          // Higher than every id so far, so all present records fall below it, while those opened
          // later are wanted again.
          const [held, first] = [realm.objects(bill).records, newId(++count)]
          void realm.subscribe(everything.map((each) => ({ ...each, since: (time: number) => (time ? first : '') })))
          // Nothing leaves a device that is offline.
          expect([kept, held]).toContainEqual(realm.objects(bill).records)
        },
        carry: () => meet(1),
        hear: () => server.hear(),
        // Longer than the interval between pings and the longest delay before a new connection.
        wait: () => vi.advanceTimersByTimeAsync(3000),
        cut: () => server.cut(),
        reset: () => server.reset(),
        crash: async (realm, device) => {
          // Time enough for what was written here, not for news that have just come.
          await vi.advanceTimersByTimeAsync(0)
          // The disk ends first, so that nothing the closing realm may still save gets there.
          disks[device].end()
          realm.close()
          const next = (realms[device] = await open(device))
          const [paidBill, inDrawer] = [
            next.objectForPrimaryKey(bill, firstBill),
            next.objectForPrimaryKey(drawer, till),
          ]
          if (!paidBill || !inDrawer) return
          // Nothing has been carried since the realm opened, so this is what the disk gave back.
          // Payments of other devices may be among them.
          expect(paidBill.payments.map(({ id }) => id)).toEqual(expect.arrayContaining(taken[device]))
          // Bill and drawer must be of the same moment: with payments of 11 and 14 on the bill,
          // the drawer holds 225.
          expect(inDrawer.cash).toBe(200 + paidWith(paidBill.payments))
        },
      }
      const needsAll = ['order', 'pay', 'mark', 'note']
      for (const { device, act } of steps) {
        // A device may lack the first records, after a move for instance, and the writes in
        // `needsAll` would fail on them. Such steps are skipped.
        const hasAll = smallRestaurant.every((type, index) =>
          realms[device].objectForPrimaryKey(type, newId(index + 1)),
        )
        if (hasAll || !needsAll.includes(act)) await acts[act](realms[device], device)
      }
      // Takes back every `move`, so that all devices want all records again.
      for (const realm of realms) void realm.subscribe(everything)
      // Time enough for whoever is off to connect again, and to be heard before it gives that line up too.
      for (let second = 0; second < 10; second++) {
        await vi.advanceTimersByTimeAsync(1000)
        server.carry()
      }
      await meet(30)

      const content = (realm: Realm) => smallRestaurant.map((type) => realm.objects(type).records)
      const onServer = smallRestaurant.map((type) => new ResultList({}, server.replica.all(type)).records)
      for (const realm of realms) expect(content(realm)).toEqual(onServer)

      const [realm] = realms
      const { dishes } = realm.objectForPrimaryKey(order, firstOrder)!
      const { payments, total, balance } = realm.objectForPrimaryKey(bill, firstBill)!
      expect(new Map(dishes.map(({ id, quantity }) => [id, quantity]))).toEqual(new Map(expected.dishes))
      expect(new Map(payments.map(({ id, amount }) => [id, amount]))).toEqual(new Map(expected.payments))
      const paid = [...expected.payments.values()].reduce((sum, amount) => sum + amount, 0)
      const worth = dishes.reduce((sum, each) => sum + each.price! * each.quantity!, 0)
      // With dishes at 11 twice and 13 once, and a payment of 12, the total is 35 and the balance
      // 23. What was paid comes from `expected`, not from the bill.
      expect([total, balance]).toEqual([worth, worth - paid])
      expect(realm.objectForPrimaryKey(drawer, till)!.cash).toBe(200 + paid)
      expect(realm.objects(bill).records).toHaveLength(expected.bills)
      // The histories share one fake clock, on which a realm left open could go on during the
      // next.
      for (const each of realms) each.close()
    }),
    { seed: Number(process.env.SEED ?? 1), numRuns: Number(process.env.HISTORIES ?? 200) },
  )
}, 120_000)
