import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { HostCalls, SlipToPrint } from '../common/hostCalls'
import { OrderStatus } from '../common/orderStatus'
import type { Debt, OwedPrint } from '../database'
import { openCounter } from '../database/jobs/counter.fixture'
import { openFor } from '../database/restaurantRealm'
import { kitchen_counter, order_detail, type InputOf, type Order } from '../database/schema'
import { objectIdAt } from '../database/schema/objectId'
import { device } from '../platform/device'
import { ActionTypes } from '../store'
import { lookForLost } from './lostDockets'
import { openNotices } from './notices'
import { printOwed } from './printOwed'

type Slip = SlipToPrint

/** The host, which prints each slip once and keeps what its printers refuse. */
const host = vi.hoisted(() => ({
  isAway: false,
  breaksOff: false,
  dead: new Set<string>(),
  lost: new Map<string, Slip>(),
  lostAt: 0,
  done: new Set<string>(),
  paper: [] as Slip[],
  told: [] as HostCalls['strikeOff']['args']['docket'][],
}))

function printAtHost(slip: Slip): void {
  host.lost.delete(slip.id)
  host.lostAt = Date.now()
  if (host.dead.has(slip.address) || slip.until! < Date.now()) return void host.lost.set(slip.id, slip)
  host.done.add(slip.id)
  host.paper.push(slip)
}

const answers: Partial<{ [Name in keyof HostCalls]: (args: HostCalls[Name]['args']) => HostCalls[Name]['reply'] }> = {
  printSlip(slip) {
    if (host.lost.has(slip.id)) host.lost.set(slip.id, slip)
    else if (!host.done.has(slip.id)) printAtHost(slip)
    return host.lost.has(slip.id) ? { printed: false, trouble: 'paper' } : { printed: true }
  },
  printDockets: ({ dockets }) => dockets.map(answers.printSlip!),
  lostDockets: () =>
    [...host.lost.values()].map(({ id, docket }) => {
      return { ...docket!, source: docket!.source!, id, trouble: 'paper', lostFor: Date.now() - host.lostAt }
    }),
  printAgain: ({ id }) => (printAtHost({ ...host.lost.get(id)!, until: Infinity }), null),
  strikeOff: ({ id, docket }) => (host.lost.delete(id), host.told.push(docket), null),
}
vi.mock('../platform/host', () => ({
  hostTime: () => Date.now(),
  lineIsOpen: async () => true,
  async callHost(name: 'printSlip', args: Slip) {
    if (host.isAway) throw Object.assign(new Error('No line'), { code: 'host-away' })
    const reply = answers[name]!(args)
    if (!host.breaksOff) return reply
    host.breaksOff = false
    throw new Error('The host broke off')
  },
}))
/** What the server has yet to have printed. */
const atServer = vi.hoisted(() => [] as object[])
vi.mock('../net', async (original) => ({
  ...(await original<object>()),
  apisRequest: async () => ({ data: { success: true, data: atServer.splice(0) } }),
  apisRequestPut: async () => ({ data: { success: true } }),
}))
vi.mock('../platform/device')
vi.mock('../platform/storage')
vi.mock('../platform/timers')
vi.mock('../platform/protectedStore')
vi.mock('../platform/toast')
vi.spyOn(console, 'error').mockImplementation(() => {})

const settle = () => vi.advanceTimersByTimeAsync(1000)
const [grill, bar] = ['10.0.0.1:9100', '10.0.0.2:9100']
const dish = (id: string) => {
  return { order_item_id: `${id} line`, item_id: id, item_name: id, item_quantity: 2, item_status: 1, itr: 1 }
}

async function openKitchen(order: InputOf<typeof order_detail> = {}) {
  const { store, realm, addDish } = openCounter({
    settings: { print: { on_accept_new_order: 2, on_void_accepted: 2, sname: 1 } },
  })
  addDish({ id: 'Satay', kitchen_counter_id: 'grill' })
  addDish({ id: 'Laksa', kitchen_counter_id: 'grill' })
  addDish({ id: 'Tea', kitchen_counter_id: 'bar' })
  const ids = realm.write((edit) => {
    const place = { restaurant_id: '12', status: 1 }
    const counterAt = (id: string, printer_name: string) =>
      edit.create(kitchen_counter, { ...place, kitchen_counter_id: id, counter_name: id, printer_name })._id
    const items = [dish('Satay'), dish('Laksa'), dish('Tea')]
    const taken = { order_id: 'o', order_seq: '3-1', restaurant_id: '12', order_status: 2, items, ...order }
    return { grill: counterAt('grill', grill), bar: counterAt('bar', bar), order: edit.create(order_detail, taken)._id }
  })
  store.dispatch({ type: ActionTypes.SET_KEYCHAIN_UNIQUE_ID, keyChainUniqueId: 'tablet-1' })
  await settle()

  openFor.set(store, { realm } as NonNullable<ReturnType<typeof openFor.get>>)
  return {
    realm,
    change: async (edit: (order: Order) => void) => {
      realm.write((editor) => edit(editor.objectForPrimaryKey(order_detail, ids.order)!))
      await settle()
    },
    look: () => lookForLost(store),
    moveCounter: async (printer_name: string) => {
      realm.write(
        (editor) => void (editor.objectForPrimaryKey(kitchen_counter, ids.grill)!.printer_name = printer_name),
      )
      await settle()
    },
    /** Hands the debt over as the database does at the write and at each start. It is settled once the host has it. */
    pay: async (what: OwedPrint = { kind: 'acceptOrderPrint', itr: 1 }, minutesAgo = 0, name = '') => {
      const id = `${objectIdAt(Date.now() - minutesAgo * 60_000)}-${name}`
      const record = realm.objectForPrimaryKey(order_detail, ids.order)!
      const debt: Debt = { id, type: 'order_detail', record, what }
      let isSettled = false
      void printOwed(store, debt).then(() => (isSettled = true))
      await settle()
      await lookForLost(store)
      return { debt, isSettled: () => isSettled }
    },
  }
}

const textOf = ({ bytes }: Slip) => atob(bytes).replace(/[^\x20-\x7e]+/g, ' ')
const paperAt = (address: string) => host.paper.filter((slip) => slip.address === address).map(textOf)
const titles = () => openNotices().map(({ title }) => title)
const lostAtGrill = 'Not printed: order #3-1 for grill'

beforeEach(() => {
  vi.useFakeTimers()
  host.isAway = false
  for (const list of [host.dead, host.lost, host.done]) list.clear()
  host.paper.length = host.told.length = 0
})
afterEach(() => {
  for (const { strikeOff } of openNotices()) strikeOff()
  vi.useRealTimers()
})

test.each([
  ['prints', 'although it has been moved on', 9, OrderStatus.Served],
  ['is left to staff', 'when it comes too late', 11, OrderStatus.Confirmed],
  ['is no longer due', 'when its order was called off meanwhile', 11, OrderStatus.Cancelled],
])('a docket owed from before a restart %s %s', async (fate, _, minutes, order_status) => {
  const kitchen = await openKitchen()
  await kitchen.change((order) => void (order.order_status = order_status))
  const { isSettled } = await kitchen.pay(undefined, minutes)
  expect(host.paper).toHaveLength(fate === 'prints' ? 2 : 0)
  expect(titles()).toEqual(fate === 'is left to staff' ? [lostAtGrill, lostAtGrill.replace('grill', 'bar')] : [])
  expect(isSettled()).toBe(true)
})

test('a lost docket that is printed again has what is still due, where it is due now', async () => {
  host.dead.add(grill)
  const kitchen = await openKitchen()
  await kitchen.pay()
  expect(titles()).toEqual([lostAtGrill])
  expect(paperAt(bar)).toEqual([expect.stringContaining('TEA')])

  await kitchen.change(voidDish('Satay'))
  for (let look = 0; look < 2; look++) await kitchen.look()
  await settle()
  expect(host.lost.size).toBe(1)
  await kitchen.moveCounter('10.0.0.3:9100')
  openNotices()[0].printAgain()
  expect(titles()).toEqual([])
  await settle()
  const [again] = paperAt('10.0.0.3:9100')
  expect(again).toContain('LAKSA')
  expect(again).not.toContain('SATAY')
  expect(host.paper).toHaveLength(2)
  await kitchen.look()
  expect(titles()).toEqual([])
})

test('what staff have printed by hand is the same print when it is lost and printed again, or it replaced its other slips', async () => {
  host.dead.add(grill)
  const kitchen = await openKitchen()
  await kitchen.pay({ kind: 'counterReceipt', itr: 1, counterId: 'grill' })
  const [lost] = host.lost.values()
  host.dead.clear()
  openNotices()[0].printAgain()
  await settle()
  expect(host.paper.map(({ docket }) => docket?.printId)).toEqual([lost.docket?.printId])
})

test('what staff print by hand comes after the docket that the server has of it, so that the host knows it for a repeat', async () => {
  const kitchen = await openKitchen()
  const print_data = [{ type: 'counter', ptr_id: 'grill', ptr_name: grill, data: [], dishes: ['Satay line'] }]
  atServer.push({ event_data: { printing_id: 'e', order_id: 'o', itr: 1 }, print_data })
  await kitchen.pay({ kind: 'counterReceipt', itr: 1, counterId: 'grill' })
  expect(host.paper.map(({ docket }) => docket?.isByHand)).toEqual([false, true])
})

const voidDish = (id: string) => (order: Order) => {
  const isMeant = ({ item_id }: Order['items'][number]) => item_id === id
  Object.assign(order, { void_items: [dish(id)], items: order.items.filter((item) => !isMeant(item)) })
}

test.each([
  ['its dishes have been voided', voidDish('Satay')],
  ['its order was deleted', (order: Order) => void (order.order_status = OrderStatus.Deleted)],
])('the question about a lost docket goes by itself once %s', async (_, change) => {
  host.dead.add(grill)
  const kitchen = await openKitchen({ items: [dish('Satay')] })
  await kitchen.pay()
  expect(titles()).toEqual([lostAtGrill])
  await kitchen.change(change)
  await kitchen.look()
  expect([titles(), host.lost.size]).toEqual([[], 1])
  await kitchen.look()
  await settle()
  expect(host.lost.size).toBe(0)
})

test('a device that lacks news from the server calls off no docket of another: the dish may have been put back there', async () => {
  host.dead.add(grill)
  const kitchen = await openKitchen({ items: [dish('Satay')] })
  await kitchen.pay()
  await kitchen.change(voidDish('Satay'))
  const other = vi.spyOn(device, 'uniqueId', 'get').mockReturnValue('tablet-2')
  const isSent = vi.spyOn(kitchen.realm, 'isSent', 'get').mockReturnValue(false)
  const lostAfterLooks = async () => {
    for (let look = 0; look < 2; look++) await kitchen.look()
    await settle()
    return host.lost.size
  }
  expect(await lostAfterLooks()).toBe(1)
  isSent.mockReturnValue(true)
  expect(await lostAfterLooks()).toBe(0)
  other.mockRestore()
})

test('while the line to the host is cut dockets wait in their order, and staff hear of it if that takes long', async () => {
  const kitchen = await openKitchen({ items: [dish('Satay')] })
  host.isAway = true
  await kitchen.pay()
  await kitchen.change(voidDish('Satay'))
  await kitchen.pay({ kind: 'voidItem', orderItemId: 'Satay line', quantity: 2 }, 0, 'void')
  await vi.advanceTimersByTimeAsync(50_000)
  expect(titles()).toEqual([])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(titles()).toEqual(Array(2).fill('Not printed: order #3-1'))
  host.isAway = false
  await vi.advanceTimersByTimeAsync(4000)
  expect(titles()).toEqual([])
  expect(paperAt(grill).map((text) => text.includes('CANCELED'))).toEqual([false, true])
})

test('the host hears of a docket that the kitchen may have been told of while it waited for the line', async () => {
  const kitchen = await openKitchen({ items: [dish('Satay')] })
  host.isAway = true
  const { debt } = await kitchen.pay()
  debt.isLeftToStaff = true
  host.isAway = false
  await vi.advanceTimersByTimeAsync(4000)
  expect(host.paper.map(({ docket }) => docket?.isTold)).toEqual([true])
})

test('the host hears later of a docket that staff have told the kitchen of, because it was away', async () => {
  const kitchen = await openKitchen({ items: [dish('Satay')] })
  host.isAway = true
  const { isSettled } = await kitchen.pay()
  await vi.advanceTimersByTimeAsync(60_000)
  openNotices()[0].strikeOff()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(isSettled()).toBe(true)
  host.isAway = false
  await vi.advanceTimersByTimeAsync(4000)
  expect([host.paper, host.told]).toMatchObject([[], [{ printsAt: 'grill', dishes: ['Satay line'] }]])
})

test('other devices tell of a lost docket after a minute, as the one that handed it over may be asleep', async () => {
  host.dead.add(grill)
  const kitchen = await openKitchen()
  await kitchen.pay()
  const other = vi.spyOn(device, 'uniqueId', 'get').mockReturnValue('tablet-2')
  const toldAfter = async (seconds: number) => {
    vi.setSystemTime(host.lostAt + seconds * 1000)
    await kitchen.look()
    return titles()
  }
  expect([await toldAfter(59), await toldAfter(61)]).toEqual([[], [lostAtGrill]])
  other.mockRestore()
})

test('a dish that is put back is asked for anew, by exactly those units, at the counter that has its docket', async () => {
  const kitchen = await openKitchen({
    items: [{ ...dish('Satay'), kitchen_counter_id: 'bar', special_note: 'no nuts' }, dish('Laksa')],
    special_notes: [{ itr: 1, note: 'Birthday' }],
  })
  await kitchen.pay({ kind: 'unvoidItem', orderItemId: 'Satay line', quantity: 1 })
  expect(host.paper).toHaveLength(1)
  const [docket] = paperAt(bar)
  expect(docket).toMatch(/SATAY +1 .*NO NUTS.*BIRTHDAY/)
  expect(docket).not.toContain('LAKSA')
})

test('the rest of a dish is off because its order was deleted, not for the reason of an earlier void', async () => {
  const decline_reason = { decline_item_code: 5, decline_reason: 'Burnt' }
  const kitchen = await openKitchen({ items: [dish('Satay')], void_items: [{ ...dish('Satay'), decline_reason }] })
  const off = { kind: 'voidItem', orderItemId: 'Satay line', quantity: 2 } as const
  await kitchen.pay(off)
  await kitchen.change((order) => void (order.order_status = OrderStatus.Deleted))
  await kitchen.pay(off, 0, 'deleted')
  expect(paperAt(grill).map((text) => text.includes('BURNT'))).toEqual([true, false])
})

test('the slip of an earlier void names who did it, also when it comes with the deletion of the order', async () => {
  const changed_at = Math.floor(Date.now() / 1000)
  const ofDish = { order_item_id: 'Satay line', item_quantity: -1, is_told: 1, changed_at }
  const kitchen = await openKitchen({
    order_status: OrderStatus.Deleted,
    items: [dish('Satay')],
    void_items: [{ ...dish('Satay'), voided_by: { user_name: 'Hafiz' } }],
    dish_changes: ['void', 'deleted'].map((id) => ({ ...ofDish, id })),
  })
  const change = { id: 'deleted', changed_at }
  await kitchen.pay({ kind: 'voidItem', orderItemId: 'Satay line', quantity: 1, staffName: 'Priya', change })
  expect(paperAt(grill).map((text) => /STAFF NAME: (\w+)/.exec(text)?.[1])).toEqual(['HAFIZ', 'PRIYA'])
})

test('what has happened to a dish while its printer was dead adds up on paper, and staff answer once for all', async () => {
  host.dead.add(grill)
  const kitchen = await openKitchen({ items: [{ ...dish('Satay'), item_quantity: 3 }] })
  await kitchen.pay()
  const [asked] = openNotices()
  const changes = [
    ['voidItem', 2, 1],
    ['unvoidItem', 1, 2],
    ['voidItem', 1, 1],
  ] as const
  for (const [kind, quantity, left] of changes) {
    await kitchen.change((order) => {
      const [items, void_items] = [left, 3 - left].map((units) => [{ ...dish('Satay'), item_quantity: units }])
      Object.assign(order, { items, void_items })
    })
    await kitchen.pay({ kind, orderItemId: 'Satay line', quantity }, 0, `${kind} ${left}`)
  }
  expect(titles()).toEqual([lostAtGrill])
  host.dead.clear()
  // A finger may be quicker than the next look.
  asked.printAgain()
  await settle()
  const units = paperAt(grill).map(
    (text) => (text.includes('VOID ITEM') ? -1 : 1) * Number(/SATAY\D+(\d)/.exec(text)?.[1]),
  )
  expect(units).toEqual([3, -2, 1, -1])
})

test('dishes that two tills accept are cooked once, and those of a declined order that is accepted again anew', async () => {
  const kitchen = await openKitchen({ items: [dish('Satay')] })
  await Promise.all([kitchen.pay(undefined, 0, 'one till'), kitchen.pay(undefined, 0, 'other till')])
  expect(paperAt(grill)).toHaveLength(1)
  await kitchen.change((order) => void (order.is_reverted = 1))
  await kitchen.pay(undefined, 0, 'after the decline')
  expect(paperAt(grill)).toHaveLength(2)
  expect(host.paper.map(({ docket }) => docket?.isAskedFor)).toEqual([true, false])
})

test('dishes that a till added without a network, and guests by phone, may be one batch: each prints once', async () => {
  const kitchen = await openKitchen()
  await kitchen.pay({ kind: 'acceptOrderPrint', itr: 1, dishes: ['Satay line'] }, 0, 'staff')
  await kitchen.pay({ kind: 'acceptOrderPrint', itr: 1, dishes: ['Laksa line'] }, 0, 'guests')
  expect(paperAt(grill).map((text) => [text.includes('SATAY'), text.includes('LAKSA')])).toEqual([
    [true, false],
    [false, true],
  ])
})

test('a dish that was voided since brings the others of its docket to the kitchen no second time', async () => {
  const kitchen = await openKitchen()
  await kitchen.pay(undefined, 0, 'one till')
  await kitchen.change((order) => {
    Object.assign(order, { items: order.items.slice(1), void_items: [dish('Satay')] })
  })
  await kitchen.pay(undefined, 0, 'other till')
  expect(paperAt(grill)).toHaveLength(1)
})

test('a round whose docket came out unnoticed prints no second time when a void from before is taken back', async () => {
  const isNew = { item_status: 0 }
  const kitchen = await openKitchen({ items: [dish('Laksa')], void_items: [{ ...dish('Satay'), ...isNew }] })
  host.breaksOff = true
  await kitchen.pay({ kind: 'acceptOrderPrint', itr: 1, dishes: ['Laksa line'] })
  expect(titles()).toEqual(['Not printed: order #3-1'])
  await kitchen.change((order) => {
    Object.assign(order, { items: [dish('Laksa'), { ...dish('Satay'), ...isNew, itr: 2 }], void_items: [] })
  })
  openNotices()[0].printAgain()
  await settle()
  expect([titles(), host.paper.length]).toEqual([[], 1])
})

test('an order whose slips cannot be made up is told of by its name, and prints once its record is sound', async () => {
  const kitchen = await openKitchen({ created_at: 9e15, items: [dish('Satay')] })
  const { isSettled } = await kitchen.pay()
  expect(titles()).toEqual(['Not printed: order #3-1'])
  await kitchen.change((order) => void (order.created_at = 1_700_000_000))
  openNotices()[0].printAgain()
  await settle()
  expect(paperAt(grill)).toHaveLength(1)
  expect(isSettled()).toBe(true)
})
