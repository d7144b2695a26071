import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import fc from 'fast-check'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { PaperFeeder } from '../../../backend/printers/paper'
import { Dockets } from '../../../host/printers/dockets'
import type { Lane } from '../../../host/printers/lane'
import type { DocketTag, HostCalls, SlipToPrint } from '../../common/hostCalls'
import { isDeclined, isDeletedOrder, isOff, OrderStatus } from '../../common/orderStatus'
import { isUnanswered, mendStatus, newRecord, owePrint, Realm, writeStep } from '../../database'
import { Editor } from '../../database/engine/editor'
import { changesOf, Replica } from '../../database/engine/replica'
import { touchedBy, type Unit } from '../../database/engine/sync/protocol'
import { workAt } from '../../database/jobs/counter.fixture'
import { openFor } from '../../database/restaurantRealm'
import * as schema from '../../database/schema'
import { newObjectId } from '../../database/schema/objectId'
import { strict } from '../../database/schema/records'
import { settleBills } from '../../database/settleBills'
import { lookForLost } from '../../print/lostDockets'
import { openNotices } from '../../print/notices'
import { printOwed } from '../../print/printOwed'
import { writeDecline } from '../decline/writeDecline'
import { tellOfUnheardChanges } from './unheardChanges'
import { unvoidAndTell, voidAndTell } from './voidAndTell'
import { lineOf, voidDish } from './voidDish'

/** The device at which somebody works, and the way to the host. */
const here = vi.hoisted(() => ({ device: '', host: (_name: string, _args: object): unknown => null }))
vi.mock('../../platform/device', () => ({
  device: {
    get uniqueId() {
      return here.device
    },
  },
}))
vi.mock('../../platform/host', () => ({
  hostTime: () => Date.now(),
  callHost: async (name: string, args: object) => here.host(name, args),
}))
vi.mock('../../platform/storage')
vi.mock('../../platform/timers')
vi.mock('../../platform/protectedStore')
vi.mock('../../platform/toast')
/** The test's clock leaves this module alone. */
vi.mock('node:timers/promises', () => ({
  setTimeout: (time: number) => new Promise((resolve) => setTimeout(resolve, time)),
}))

beforeEach(() => void vi.useFakeTimers({ now: 1_800_000_000_000 }))
afterEach(() => void vi.useRealTimers())
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)

/** What all tills have written, in one order. */
class Server {
  readonly units: { till: string; unit: Unit }[] = []
  private readonly replica = new Replica(schema.SyncedSchemas, strict)

  takeIn(till: string, seen: number, units: readonly Unit[]) {
    const theirs = this.units.slice(seen).filter((each) => each.till !== till)
    this.store(till, units)
    const edit = new Editor(this.replica, strict)
    const touched = (all: readonly Unit[]) => touchedBy(all.flatMap(({ changes }) => changes))
    settleBills(edit, touched(units), touched(theirs.map(({ unit }) => unit)))
    const changes = changesOf(edit.commit())
    if (changes.length) this.store('', [{ id: newObjectId(Date.now()), changes }])
  }

  deleteOrder(deleted_at = Math.floor(Date.now() / 1000)) {
    const edit = new Editor(this.replica, strict)
    Object.assign(edit.objects(schema.order_detail)[0], { order_status: OrderStatus.Deleted, deleted_at })
    this.store('', [{ id: newObjectId(Date.now()), changes: changesOf(edit.commit()) }])
  }

  private store(till: string, units: readonly Unit[]) {
    const changes = units.flatMap((unit) => unit.changes)
    this.replica.receive(changes, new Set(), () => true)
    this.units.push(...units.map((unit) => ({ till, unit })))
  }
}

/** The host and its only printer. */
class Kitchen {
  hasPaper = true
  readonly unreachableFor = new Set<string>()
  readonly paper: { id: string; tag: DocketTag; text: string }[] = []
  private readonly onTheirWay: SlipToPrint[] = []
  private readonly tags = new Map<string, DocketTag>()
  private readonly done = new Set<string>()
  private readonly lane = {
    trouble: null,
    print: async (bytes, wish) => {
      if (!this.hasPaper || !wish!.begin()) return 'paper'
      const [text, id] = textOf(bytes).split('id: ')
      this.paper.push({ id, tag: this.tags.get(id)!, text })
      return null
    },
  } as Partial<Lane> as Lane
  private readonly dockets = new Dockets(
    mkdtempSync(join(tmpdir(), 'kitchen-')),
    () => this.lane,
    (id) => this.done.add(id),
  )

  private readonly answers: Partial<{ [Name in keyof HostCalls]: (args: HostCalls[Name]['args']) => unknown }> = {
    printSlip: (slip) => {
      const { id, address, bytes, docket, until } = slip
      // The till goes on asking.
      if (this.unreachableFor.has(docket!.device)) return this.onTheirWay.push(slip) && { printed: true }
      this.tags.set(id, docket!)
      if (!this.done.has(id)) this.dockets.take(id, address, btoa(`${atob(bytes)}\nid: ${id}\n`), docket!, until)
      return this.dockets.stateOf(id) ?? { printed: true }
    },
    printDockets: ({ dockets }) => dockets.map((docket) => this.call('printSlip', docket)),
    slipOutcome: ({ id }) => this.dockets.stateOf(id) ?? { printed: true },
    lostDockets: () => this.dockets.lost,
    printAgain: ({ id }) => this.dockets.printAgain(id),
    callOff: ({ ids }) => this.dockets.callOff(ids),
  }
  findsHost(till: string) {
    this.unreachableFor.delete(till)
    for (const slip of this.onTheirWay.splice(0)) this.call('printSlip', slip)
  }

  readonly call = (name: string, args: object) => this.answers[name as keyof HostCalls]?.(args as never)

  /** How many a cook makes who adds up all slips, and goes by what is printed again in place of what it repeats. */
  cooked(dish: string): number {
    return this.paper.reduce((sum, { id, tag, text }, place) => {
      const rows = [...text.matchAll(new RegExp(`${dish} +(\\d+)`, 'gi'))]
      const units = rows.reduce((all, row) => all + Number(row[1]), 0)
      const later = this.paper.slice(place + 1)
      if (!units || later.some((other) => other.id === id && other.text.includes('REPRINTED'))) return sum
      if (tag.changes === undefined && text.includes('REPRINTED')) return units
      return Math.max(0, sum + (tag.dishes ? units : -units))
    }, 0)
  }
}

function textOf(bytes: Uint8Array): string {
  const lines: string[] = []
  const keep = (print: { kind: string; runs?: readonly { text: string }[] }) =>
    lines.push((print.runs ?? []).map(({ text }) => text).join(''))
  new PaperFeeder(keep, () => {}).feed(bytes)
  return lines.join('\n')
}

const [firstRound, furtherRound] = [['Satay', 'Laksa'], ['Rojak']]
const dishes = [...firstRound, ...furtherRound]
const lineFor = (id: string, itr: number) => {
  return { order_item_id: `${id}-1`, item_id: id, item_name: id, item_quantity: 3, item_status: 0, itr }
}

/** Three tills on which an order of guests waits. */
async function openRestaurant(printsSingly: boolean) {
  const [server, kitchen] = [new Server(), new Kitchen()]
  here.host = kitchen.call
  const tills = ['1', '2', '3'].map((name) => {
    const replica = new Replica(schema.SyncedSchemas, strict)
    const till = workAt(new Realm(name, schema.SyncedSchemas, replica), { restaurant_id: '12', user_id: '9' }, name)
    till.realm.payDebts((debt) => printOwed(till.store, debt))
    openFor.set(till.store, { realm: till.realm } as NonNullable<ReturnType<typeof openFor.get>>)
    return Object.assign(till, { name, replica, seen: 0, isOnline: true })
  })
  type Till = (typeof tills)[number]
  const sync = async (till: Till) => {
    if (!till.isOnline) return
    here.device = till.name
    if (till.replica.unsent.length) server.takeIn(till.name, till.seen, [...till.replica.unsent])
    const news = server.units.slice(till.seen)
    till.seen = server.units.length
    const own = new Set(news.filter((each) => each.till === till.name).map(({ unit }) => unit.id))
    const changes = news.flatMap(({ unit }) => unit.changes)
    till.realm.announce(till.replica.receive(changes, own, () => true).commit)
    await pass(0.02)
  }
  tills[0].realm.write((edit) => {
    const at = { restaurant_id: '12', status: 1, kitchen_counter_id: 'hot' }
    const print = { on_accept_new_order: 2, on_accept_new_itr: 2, on_void_accepted: 2, void_enabled: 1 }
    const custom_print = printsSingly ? dishes.map((item_id) => ({ item_id, count: 1 })) : []
    edit.create(schema.rd, { id: '12', country_code: 'MY', language: 'en-US', settings: { print }, custom_print })
    edit.create(schema.kitchen_counter, { ...at, counter_name: 'Hot', printer_name: '10.0.0.1:9100' })
    for (const id of dishes) edit.create(schema.menu_items, { ...at, id })
    const items = firstRound.map((id) => lineFor(id, 1))
    const order = { order_id: 'o', restaurant_id: '12' }
    edit.create(schema.order_detail, { ...order, order_status: 1, items, created_at: Math.ceil(Date.now() / 1000) + 1 })
    edit.create(schema.order_billing, order)
  })
  for (const till of tills) {
    await sync(till)
    tellOfUnheardChanges(till.realm)
  }
  return { tills, kitchen, server, sync }
}
type Restaurant = Awaited<ReturnType<typeof openRestaurant>>
type Till = Restaurant['tills'][number]

const orderOf = ({ realm }: Till) => realm.objects(schema.order_detail).records[0]
const change = (till: Till, write: (...draft: [Editor, schema.Order, schema.Bill]) => void) =>
  till.realm.write((edit) => write(edit, edit.objects(schema.order_detail)[0], edit.objects(schema.order_billing)[0]))
const by = { user_id: '1', user_name: 'Aisyah' }

const acts = {
  accept: (till: Till) => void change(till, (edit, { _id }) => writeStep(edit, _id, 'accept', null)),
  void: (till: Till, orderItemId: string, quantity: number) =>
    change(till, (edit, order, bill) => {
      if (!isOff(order)) voidAndTell(edit, order, bill, { orderItemId, quantity, reason: '', by }, till.state)
    }),
  putBack: (till: Till, orderItemId: string, quantity: number) =>
    change(till, (edit, order) => {
      if (!isOff(order)) unvoidAndTell(edit, order, { orderItemId, quantity }, till.state)
    }),
  orderMore: (_till: Till, _dish: string, _units: number, { tills: [till] }: Restaurant) =>
    change(till, (_edit, order) => {
      const [dish] = furtherRound
      if (isOff(order) || lineOf([...order.items, ...order.void_items], `${dish}-1`)) return
      const created_at = Math.ceil(Date.now() / 1000)
      order.items.push(newRecord(schema.order_detail_itemsSchema, { ...lineFor(dish, 2), created_at }))
      mendStatus(order, created_at)
    }),
  decline: (till: Till) => void writeDecline(till.store, till.realm, orderOf(till), { option: 'fakeOrder', text: '' }),
  delete: (till: Till, _dish: string, _units: number, { server }: Restaurant) => {
    if (till.isOnline) server.deleteOrder()
  },
  printByHand: (till: Till) => {
    const { items } = orderOf(till)
    if (items.some(isUnanswered) || items.every(isDeclined)) return
    change(till, (edit, order) => owePrint(edit, order, { kind: 'counterReceipt', itr: 1, counterId: 'hot' }))
  },
  loseServer: (till: Till) => void (till.isOnline = false),
  loseHost: (till: Till, _dish: string, _units: number, { kitchen }: Restaurant) =>
    void kitchen.unreachableFor.add(till.name),
  findBoth: (till: Till, _dish: string, _units: number, { kitchen }: Restaurant) => {
    till.isOnline = true
    kitchen.findsHost(till.name)
  },
  turnPaper: (_till: Till, _dish: string, _units: number, { kitchen }: Restaurant) =>
    void (kitchen.hasPaper = !kitchen.hasPaper),
}

const deeds = {
  ...acts,
  /** By a page from before an update, which notes nothing. */
  voidUnnoted: (till: Till, orderItemId: string, quantity: number) =>
    change(till, (edit, order, bill) => {
      voidDish(order, bill, { orderItemId, quantity, reason: '', by })
      owePrint(edit, order, { kind: 'voidItem', orderItemId, quantity })
    }),
  addUp: (till: Till, _dish: string, _units: number, { kitchen }: Restaurant) => cooksWhatIsLeft(kitchen, till),
  eat: () => pass(1200),
}

const often = ['accept', 'void', 'void', 'putBack', 'loseServer', 'loseHost', 'findBoth'] as const
const step = fc.record({
  at: fc.nat(2),
  act: fc.constantFrom(...often, ...(Object.keys(acts) as (keyof typeof acts)[])),
  dish: fc.constantFrom(...dishes),
  units: fc.integer({ min: 1, max: 3 }),
})
type Step = Omit<typeof step extends fc.Arbitrary<infer S> ? S : never, 'act'> & { act: keyof typeof deeds }

async function cooksWhatIsWanted(steps: readonly Step[], printsSingly = false): Promise<void> {
  const restaurant = await openRestaurant(printsSingly)
  const { tills, kitchen, sync } = restaurant
  for (const { at, act, dish, units } of steps) {
    here.device = tills[at].name
    await deeds[act](tills[at], `${dish}-1`, units, restaurant)
    await pass(3)
    for (const till of tills) await sync(till)
  }
  kitchen.hasPaper = true
  for (const till of tills) acts.findBoth(till, '', 0, restaurant)
  for (let round = 0; round < 12; round++) {
    for (const till of tills) await sync(till)
    await pass(10)
    await lookForLost(tills[0].store)
    for (const notice of openNotices()) notice.printAgain()
  }
  cooksWhatIsLeft(kitchen, tills[0])
  for (const till of tills) till.close()
}

function cooksWhatIsLeft(kitchen: Kitchen, till: Till) {
  for (const dish of dishes) {
    const order = orderOf(till)
    const line = lineOf(order.items, `${dish}-1`)
    const isWanted = line && !isDeclined(line) && !isUnanswered(line) && !isDeletedOrder(order)
    expect(kitchen.cooked(dish), dish).toBe(isWanted ? line.item_quantity : 0)
  }
}

type Deed = readonly [at: number, act: Step['act'], units?: number, dish?: string]
const stepsOf = (deeds: readonly Deed[]): Step[] =>
  deeds.map(([at, act, units = 1, dish = dishes[0]]) => ({ at, act, dish, units }))

test.each<[string, Deed[]]>([
  [
    'staff print by hand what a till without its line accepts',
    [
      [0, 'loseHost'],
      [0, 'accept'],
      [1, 'printByHand'],
    ],
  ],
  [
    'a void comes before its docket',
    [
      [0, 'loseHost'],
      [0, 'accept'],
      [1, 'void'],
    ],
  ],
  [
    'one voids a dish and puts it back, and another voids it',
    [
      [0, 'accept'],
      [1, 'loseServer'],
      [1, 'void'],
      [1, 'putBack'],
      [0, 'void', 3],
    ],
  ],
  [
    'two put back the same',
    [
      [0, 'accept'],
      [0, 'void', 2],
      [1, 'loseServer'],
      [0, 'putBack'],
      [1, 'putBack', 2],
    ],
  ],
  [
    'both accept, one after a void',
    [
      [1, 'loseServer'],
      [0, 'void'],
      [0, 'accept'],
      [1, 'accept'],
    ],
  ],
  [
    'one declines what another accepts',
    [
      [0, 'loseServer'],
      [1, 'decline'],
      [0, 'accept'],
    ],
  ],
  [
    'one declines further dishes that another accepts, and voids them',
    [
      [0, 'accept'],
      [0, 'orderMore'],
      [0, 'loseServer'],
      [1, 'accept'],
      [0, 'decline'],
      [0, 'void', 3, 'Rojak'],
    ],
  ],
  [
    'one voids what another has put back without its line',
    [
      [0, 'accept'],
      [0, 'void', 2],
      [0, 'loseHost'],
      [0, 'putBack', 2],
      [1, 'void'],
      [1, 'addUp'],
      [1, 'void', 2],
    ],
  ],
  [
    'both accept, one of them a dish that the other takes for voided',
    [
      [0, 'void', 3],
      [1, 'loseServer'],
      [1, 'putBack', 3],
      [0, 'accept'],
      [1, 'accept'],
    ],
  ],
  [
    'one who lacks news of a void prints the docket by hand',
    [
      [0, 'accept'],
      [1, 'loseServer'],
      [0, 'void'],
      [1, 'printByHand'],
    ],
  ],
  [
    'two void the same before it is on paper, and staff print the rest by hand',
    [
      [0, 'turnPaper'],
      [0, 'accept'],
      [1, 'void'],
      [0, 'void', 3],
      [0, 'printByHand'],
    ],
  ],
  [
    'a docket by hand was asked for before a void',
    [
      [0, 'turnPaper'],
      [0, 'accept'],
      [1, 'loseHost'],
      [1, 'printByHand'],
      [0, 'void'],
      [1, 'findBoth'],
    ],
  ],
  [
    'their order is deleted, and back as guests have ordered more meanwhile',
    [
      [0, 'accept'],
      [0, 'loseServer'],
      [1, 'delete'],
      [1, 'addUp'],
      [0, 'orderMore'],
      [0, 'findBoth'],
    ],
  ],
  [
    'their order is deleted 20 minutes later',
    [
      [0, 'accept'],
      [0, 'eat'],
      [1, 'delete'],
    ],
  ],
  [
    'a page from before an update voids another of the dish',
    [
      [0, 'accept'],
      [0, 'void'],
      [0, 'voidUnnoted'],
    ],
  ],
])('who adds up all slips cooks what is wanted although %s', (_, deeds) => cooksWhatIsWanted(stepsOf(deeds)))

test.each([0, 1])('so it is with dishes that print one by one, if till %i accepts them after a void', async (first) => {
  const deeds: Deed[] = [
    [first, 'loseServer'],
    [first, 'void', 2],
    [first, 'accept'],
  ]
  const other: Deed = [1 - first, 'accept']
  await cooksWhatIsWanted(stepsOf([...deeds, other]), true)
  await cooksWhatIsWanted(stepsOf([deeds[0], other, ...deeds.slice(1)]), true)
})

test.each<[string, object, string[]]>([
  ['its printer of lists', { on_void_accepted: 14, master_docket: 1 }, ['hot', 'master', 'master']],
  ['a printer of lists alone', { on_void_accepted: 12, master_docket: 1 }, ['master', 'master']],
  ['a kitchen that gets no dockets', { on_accept_new_order: 0 }, ['hot']],
])('%s reads at once that a dish is off, and each of a deleted order', async (_, print, printed) => {
  const restaurant = await openRestaurant(false)
  const { tills, kitchen, server, sync } = restaurant
  change(tills[0], (edit) => void Object.assign(edit.objects(schema.rd)[0].settings!.print!, print))
  acts.accept(tills[0])
  await pass(1)
  kitchen.paper.length = 0
  acts.void(tills[0], 'Satay-1', 1)
  await pass(2)
  expect(kitchen.paper.map(({ tag }) => tag.printsAt)).toEqual(printed)
  await sync(tills[0])
  const unsaid = 0
  server.deleteOrder(unsaid)
  await sync(tills[0])
  await pass(2)
  // Printers don't wait for one another.
  const all = kitchen.paper.map(({ tag }) => tag.printsAt).toSorted()
  expect(all).toEqual([...printed, ...printed, ...printed].toSorted())
  for (const till of tills) till.close()
})

test.each([0, 1])(
  'what has no paper yet when its order is deleted never prints, if voids do: %i',
  async (void_enabled) => {
    const restaurant = await openRestaurant(false)
    const { tills, kitchen, server, sync } = restaurant
    change(tills[0], (edit) => void (edit.objects(schema.rd)[0].settings!.print!.void_enabled = void_enabled))
    kitchen.hasPaper = false
    acts.accept(tills[0])
    await pass(1)
    acts.void(tills[0], 'Satay-1', 1)
    await sync(tills[0])
    server.deleteOrder()
    await sync(tills[0])
    kitchen.hasPaper = true
    await pass(600)
    await lookForLost(tills[0].store)
    expect([kitchen.paper, openNotices()]).toEqual([[], []])
    for (const till of tills) till.close()
  },
)

test('so it is whatever tills do to an order apart', async () => {
  const beginnings = fc.subarray<Deed>([
    [0, 'accept'],
    [0, 'voidUnnoted'],
    [0, 'orderMore'],
  ])
  const histories = fc.array(step, { maxLength: 10, size: 'max' })
  await fc.assert(
    fc.asyncProperty(beginnings, histories, (first, steps) => cooksWhatIsWanted([...stepsOf(first), ...steps])),
    {
      seed: Number(process.env.SEED ?? 1),
      numRuns: Number(process.env.HISTORIES ?? 150),
    },
  )
}, 120_000)
