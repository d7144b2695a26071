import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { beforeAll, describe, expect, test, vi } from 'vitest'
import {
  apart,
  backend,
  billOf,
  copiesOf,
  inStep,
  openDevice,
  orderOf,
  pay,
  split,
  takeOrder,
  type Device,
} from '../database/jobs/tills.fixture'

import { takeGuestOrder } from '../../backend/sample/guestOrder'
import { dapurPandan } from '../../backend/sample/houses/dapurPandan'
import { releaseScheduledOrders } from '../../backend/services/scheduledOrders'
import { writeAsServer } from '../../backend/sync'
import { Dockets } from '../../host/printers/dockets'
import type { Lane } from '../../host/printers/lane'
import { refundDue, refundsOfGuest } from '../billing/refunds'
import { AppConstants } from '../common/appConstants'
import { isDeletedOrder, ItemStatus } from '../common/orderStatus'
import { newUuid } from '../common/randomText'
import { giveBack, moveOrder, newCashEntry, nextStep, writeStep, type Step } from '../database'
import { paidCopy, splitCopies, splitOf, withoutPayment, type Copies } from '../database/jobs/bills.fixture'
import { settled } from '../database/jobs/counter.fixture'
import { cash_mgt, cash_mgt_entry, discount as discounts, order_detail, type StaffAccount } from '../database/schema'
import { apiClient, apisRequestGet } from '../net'
import { showToast } from '../platform/toast'
import { composeOrderSlips } from '../print/orderSlips'
import { initiatePineLabPaymentInfoAPI } from '../shared/cardTerminalPayments'
import { ActionTypes } from '../store'
import * as command from '../store/commands'
import { declineDishes } from './decline/declineDishes'
import { tellOfUnheardChanges } from './void/unheardChanges'
import { unvoidAndTell, voidAndTell } from './void/voidAndTell'

describe('two tills, one table', () => {
  let one: Device
  let two: Device
  beforeAll(async () => {
    one = await openDevice('1')
    two = await openDevice('10')
  })

  async function seated(...dishes: string[]): Promise<string> {
    const id = await takeOrder(one, dishes)
    await inStep()
    return id
  }
  function agreed(id: string) {
    expect(copiesOf(two, id)).toEqual(copiesOf(one, id))
    return copiesOf(one, id)
  }
  /** Voids units of an order's line; less than none gives them back. */
  async function voidUnits(till: Device, id: string, orderItemId: string | null, quantity: number): Promise<void> {
    till.realm.write((edit) => {
      const [order] = edit.objects(order_detail, { order_id: id })
      const by = { user_id: '1', user_name: 'Aisyah' }
      if (quantity < 0) unvoidAndTell(edit, order, { orderItemId, quantity: -quantity }, till.state)
      else voidAndTell(edit, order, billOf(till, id), { orderItemId, quantity, reason: '', by }, till.state)
    })
    await till.ask(command.repriceAfterVoid, { order: orderOf(till, id) })
  }
  async function placedByGuest(): Promise<string> {
    const { order_id } = await takeGuestOrder(backend.pool, dapurPandan, false)
    await inStep()
    return order_id!
  }
  async function decline(till: Device, id: string): Promise<void> {
    till.realm.write((edit) => {
      const [order] = edit.objects(order_detail, { order_id: id })
      Object.assign(order, declineDishes(order, { option: 'fakeOrder', text: '' }, 1000))
    })
    await till.ask(command.repriceAfterDecline, { order: orderOf(till, id) })
  }
  const linesOf = (id: string) => orderOf(one, id).items.map(({ order_item_id }) => order_item_id)
  const eitherWay = [
    ['first', () => [one, two]],
    ['last', () => [two, one]],
  ] as const

  test('a payment that both delete leaves the bill once', async () => {
    const id = await seated('N01')
    await pay(one, id, id)
    await one.ask(command.deletePayment, withoutPayment(copiesOf(one, id), id))
    await inStep()
    await two.ask(command.deletePayment, withoutPayment(copiesOf(two, id), id))
    expect(two.state.dashboard.selectedOrderBill).toBe(billOf(two, id))
    const { bill } = agreed(id)
    expect(bill).toMatchObject({ paid: 0, balance: bill.bill_total })
  })

  test.each(eitherWay)('a round keeps an order running when the void of its last dish arrives %s', async (_, tills) => {
    const id = await seated('N01')
    await apart(async () => {
      await voidUnits(one, id, linesOf(id)[0], 2)
      await takeOrder(two, ['N02'], orderOf(two, id))
    }, tills())
    const { order, bill } = agreed(id)
    expect(order).toMatchObject({ order_status: 2, cancel_code: 0, finished_at: 0, completed_at: 0, items: [{}] })
    expect(bill.item_total).toBe(order.items[0].item_price! * 2)
  })

  test.each(eitherWay)('a void that arrives %s leaves the prepared dishes that were given back', async (_, tills) => {
    const id = await seated('N01', 'N02')
    const [first, second] = linesOf(id)
    one.realm.write((edit) => {
      for (const dish of edit.objects(order_detail, { order_id: id })[0].items) dish.item_status = ItemStatus.Prepared
    })
    await voidUnits(one, id, second, 1)
    await inStep()
    await apart(() => Promise.all([voidUnits(one, id, first, 2), voidUnits(two, id, second, -1)]), tills())
    const { order, bill } = agreed(id)
    expect(order).toMatchObject({ order_status: 3, cancel_code: 0, finished_at: 0, items: [{ order_item_id: second }] })
    expect(bill.item_total).toBe(order.items[0].item_price)
  })

  const take = (till: Device, id: string, ...steps: Step[]) => {
    for (const step of steps) till.realm.write((edit) => writeStep(edit, orderOf(till, id)._id, step, null))
  }

  test.each(eitherWay)('a round keeps an order running when its completion arrives %s', async (_, tills) => {
    const id = await seated('N01')
    await pay(one, id, id)
    await inStep()
    await apart(async () => {
      take(one, id, 'startPreparing', 'markPrepared', 'complete')
      await takeOrder(two, ['N02'], orderOf(two, id))
    }, tills())
    const { order, bill } = agreed(id)
    expect(order).toMatchObject({ order_status: 2, finished_at: 0, items: [{ item_status: 4 }, { item_status: 1 }] })
    expect(bill.balance).toBeGreaterThan(0)
  })

  test.each(eitherWay)('a completed order stays so when an older step arrives %s', async (_, tills) => {
    const id = await seated('N01')
    await pay(one, id, id)
    await inStep()
    await apart(() => {
      take(one, id, 'startPreparing')
      take(two, id, 'startPreparing', 'markPrepared', 'complete')
    }, tills())
    expect(agreed(id).order).toMatchObject({ order_status: 4, items: [{ item_status: 4 }] })
  })

  test.each(eitherWay)('a decline that arrives %s holds against an acceptance, not a meal', async (_, tills) => {
    const [accepted, eaten] = [await placedByGuest(), await placedByGuest()]
    await apart(async () => {
      for (const id of [accepted, eaten]) await decline(one, id)
      take(two, accepted, 'accept')
      await pay(two, eaten, eaten)
      take(two, eaten, 'accept', 'startPreparing', 'markPrepared', 'complete')
    }, tills())
    expect(agreed(accepted)).toMatchObject({ order: { order_status: 6 }, bill: { bill_total: 0 } })
    expect(agreed(eaten)).toMatchObject({ order: { order_status: 4, canceled_at: 0 }, bill: { balance: 0 } })
  })

  const deleteOrder = (order_id: string) => apiClient.post(AppConstants.orderUpdate, { order_id, order_status: 9 })

  describe('the kitchen hears of what staff change on a dish while others accept it', () => {
    type Deed = (id: string, line: string) => unknown
    const accept =
      (till: () => Device): Deed =>
      (id) =>
        take(till(), id, 'accept')
    const change =
      (till: () => Device, units: number): Deed =>
      (id, line) =>
        voidUnits(till(), id, line, -units)
    const [first, second] = [() => one, () => two]
    const declineAndRevert: Deed = async (id) => {
      await decline(one, id)
      await inStep()
      await apiClient.patch(AppConstants.revertOrder, { order_id: id, status: 3 })
    }
    const voidAccepted: Deed = async (id, line) => {
      await accept(first)(id, line)
      await change(first, -3)(id, line)
    }
    const serve: Deed = async (id) => {
      take(one, id, 'accept')
      await pay(one, id, id)
      take(one, id, 'startPreparing', 'markPrepared', 'complete')
    }
    const unitsOn = (ask: Device['owedPrints'][number], line: string): number =>
      'quantity' in ask
        ? ask.quantity * (ask.kind === 'voidItem' ? -1 : 1)
        : ask.order.items.find(({ order_item_id }) => order_item_id === line)!.item_quantity!

    /** How many a cook makes who adds up all slips. They go through the host's own hands, to printers that never fail. */
    function openKitchen(line: string) {
      const cooked = new Map<string, number>()
      const handed = new Set<object>()
      const done = new Set<string>()
      const laneTo = (counter: string) => {
        const print: Lane['print'] = async (bytes, wish) => {
          wish!.begin!()
          cooked.set(counter, Math.max(0, (cooked.get(counter) ?? 0) + Number(bytes)))
          return null
        }
        return { trouble: null, print } as Lane
      }
      const folder = mkdtempSync(join(tmpdir(), 'kitchen-'))
      const dockets = new Dockets(folder, laneTo, (id) => done.add(id))
      return {
        cooked: () => [...new Set(cooked.values())],
        async hear(tills: readonly Device[], order_id: string) {
          for (const { realm } of tills) await realm.announced()
          await settled()
          const asks = tills.flatMap(({ store, owedPrints }) => owedPrints.map((ask) => ({ store, ask })))
          const fresh = asks.filter(({ ask }) => ask.order.order_id === order_id && !handed.has(ask))
          // Who has accepted a dish hands its docket over before telling of a change.
          const isChange = ({ ask }: (typeof asks)[number]) => Number('quantity' in ask)
          for (const { store, ask } of fresh.toSorted((a, b) => isChange(a) - isChange(b))) {
            handed.add(ask)
            const name = ('change' in ask && ask.change?.id) || newUuid()
            for (const { slip_id, docket, ptr_id } of composeOrderSlips(store, ask, name).records) {
              if (!docket || done.has(slip_id!)) continue
              if (docket.changes !== line && !docket.dishes?.includes(line)) continue
              dockets.take(slip_id!, ptr_id!, btoa(String(unitsOn(ask, line))), docket)
              await settled()
            }
          }
        },
      }
    }

    test.each<{ what: string; hasHost?: true; before?: Deed; deeds: Deed[] }>([
      { what: 'a void', deeds: [change(first, -1), accept(second)] },
      { what: 'a void of all', deeds: [change(first, -3), accept(second)] },
      { what: 'a void that the other has on its docket', deeds: [change(second, -1), accept(second)] },
      { what: 'voids at both', deeds: [accept(second), change(second, -1), change(first, -1)] },
      { what: 'a dish put back', before: change(first, -1), deeds: [change(first, 1), accept(second)] },
      { what: 'a void before both accept', deeds: [change(first, -1), accept(first), accept(second)] },
      { what: 'a void before both accept', hasHost: true, deeds: [change(first, -1), accept(first), accept(second)] },
      {
        what: 'a void after a decline that was taken back',
        before: declineAndRevert,
        deeds: [change(first, -1), accept(second)],
      },
      { what: 'both, after such a decline', before: declineAndRevert, deeds: [accept(first), accept(second)] },
      { what: 'all of a dish put back at each', before: voidAccepted, deeds: [change(first, 3), change(second, 3)] },
      { what: 'some of a dish put back at each', before: voidAccepted, deeds: [change(first, 1), change(second, 2)] },
      { what: 'a deletion', before: accept(first), deeds: [deleteOrder] },
      { what: 'a deletion after the meal', before: serve, deeds: [deleteOrder] },
      { what: 'a deletion after a void', hasHost: true, deeds: [accept(first), change(second, -1), deleteOrder] },
      { what: 'a void at each', hasHost: true, deeds: [first, second].flatMap((at) => [change(at, -1), accept(at)]) },
    ])('$what, with the host: $hasHost', async ({ hasHost, before, deeds }) => {
      const stops = [one, two].map(({ realm }) => tellOfUnheardChanges(realm))
      for (const [, inOrder] of eitherWay) {
        const tills = inOrder()
        const id = await placedByGuest()
        const line = linesOf(id)[0]!
        await writeAsServer(backend.pool, '1201', (edit) => {
          edit.objects(order_detail, { order_id: id })[0].items[0].item_quantity = 3
        })
        await inStep()
        const kitchen = openKitchen(line)
        await before?.(id, line)
        await inStep()
        await kitchen.hear(tills, id)
        await apart(async () => {
          for (const deed of deeds) {
            await deed(id, line)
            if (hasHost) await kitchen.hear(tills, id)
          }
        }, tills)
        await kitchen.hear(tills, id)
        const { order } = agreed(id)
        const left = order.items.find((dish) => dish.order_item_id === line)
        const isOff = isDeletedOrder(order) && left?.item_status !== ItemStatus.Served
        expect(kitchen.cooked()).toEqual([isOff ? 0 : (left?.item_quantity ?? 0)])
      }
      for (const stop of stops) stop()
    })
  })

  test('an order whose last dish is voided is cancelled, also when its completion arrives later', async () => {
    const id = await seated('N01')
    await pay(one, id, id)
    await inStep()
    await apart(async () => {
      await voidUnits(one, id, linesOf(id)[0], 2)
      take(two, id, 'startPreparing', 'markPrepared', 'complete')
    })
    expect(agreed(id).order).toMatchObject({ order_status: 6, items: [] })
  })

  const complete = (id: string) => take(two, id, 'startPreparing', 'markPrepared', 'complete')

  test.each([
    ['Deleted', 9, deleteOrder],
    ['Cancelled', 6, (id: string) => voidUnits(two, id, linesOf(id)[0], 2)],
    ['Completed', 4, (id: string) => pay(two, id, id).then(() => complete(id))],
  ])('%s at one till, an order takes nothing from screens that another still has open', async (word, status, end) => {
    const id = await seated('N01')
    const shown = copiesOf(one, id)
    const { order } = shown
    await end(id)
    await inStep()
    const ended = agreed(id)
    const drawer = one.realm.objects(cash_mgt).records
    expect(ended.order.order_status).toBe(status)

    const tenth = { id: 'mm_discount', name: 'By Restaurant', type: 'per', value: 10, reason: '' }
    const half = { type: 'percent', value: 50, qty: 1, reason: '' }
    const attempts = [
      () => one.ask(command.setOrderDiscount, { order, discount: tenth }),
      () => one.ask(command.setOrderTopup, { order, topup: { ...tenth, id: 'mm_topup', type: 'fixed' } }),
      () => one.ask(command.setDishDiscount, { order, dish: order.items[0], discount: half }),
      () => one.ask(command.setOrderCharges, { order, skipServiceCharge: 1, skipPackagingCharge: 0 }),
      // Guests who have paid may change how, and those who are left without a dish may order another.
      ...(status === 4 ? [] : [() => payOn(shown), () => one.ask(command.saveSplit, splitCopies(shown, { a: [2] }))]),
      ...(status === 9 ? [() => takeOrder(one, ['N02'], order)] : []),
    ]
    for (const attempt of attempts) {
      vi.mocked(showToast).mockClear()
      await attempt()
      expect.soft(showToast, String(attempt)).toHaveBeenCalledExactlyOnceWith(`#${order.order_seq}: Order ${word}`)
    }
    expect(await initiatePineLabPaymentInfoAPI({ order_id: id })).toBeUndefined()
    expect(copiesOf(one, id)).toEqual(ended)
    expect(one.realm.objects(cash_mgt).records).toEqual(drawer)
  })
  const payOn = ({ order, bill }: Copies) =>
    one.ask(command.addPayment, { order, bill: paidCopy(bill, `late${order.order_id}`), isCash: true })

  test('a deleted order stays so when an older step arrives', async () => {
    const id = await seated('N01')
    await apart(async () => {
      take(one, id, 'startPreparing')
      await deleteOrder(id)
    })
    expect(agreed(id).order.order_status).toBe(9)
  })

  describe.each([
    ['a deleted payment', (id: string) => one.ask(command.deletePayment, withoutPayment(copiesOf(one, id), id))],
    ['a dish that is given back', (id: string) => voidUnits(one, id, linesOf(id)[0], -1)],
  ])('%s makes a completed order run again', (_, raiseBalance) => {
    test.each([...eitherWay, ['on an order that has ended', null] as const])('arriving %s', async (_, tills) => {
      const id = await seated('N01')
      await voidUnits(one, id, linesOf(id)[0], 1)
      await pay(one, id, id)
      await inStep()
      if (!tills) complete(id)
      await inStep()
      await apart(() => Promise.all([raiseBalance(id), tills && complete(id)]), tills?.())
      const { order, bill } = agreed(id)
      expect([nextStep(order), order.finished_at, bill.balance! > 0]).toEqual(['complete', 0, true])
    })
  })

  test('what guests add while a till without a network moves the order on must still be accepted', async () => {
    const id = await seated('N01')
    await apart(async () => {
      take(one, id, 'startPreparing')
      await writeAsServer(backend.pool, '1201', (edit) => {
        const [order] = edit.objects(order_detail, { order_id: id })
        const added = { ...orderOf(two, id).items[0], order_item_id: 'added', itr: 2, item_status: 0, confirmed_at: 0 }
        Object.assign(order, { order_status: 5, items: [...order.items, added] })
      })
    })
    expect(nextStep(agreed(id).order)).toBe('accept')
  })

  test('a declined order that is reverted waits to be accepted, with its bill as it was', async () => {
    const id = await placedByGuest()
    const { bill_total } = billOf(one, id)
    await decline(one, id)
    await inStep()
    await apiClient.patch(AppConstants.revertOrder, { order_id: id, status: 3 })
    await inStep()
    expect(nextStep(agreed(id).order)).toBe('accept')
    expect(billOf(one, id)).toMatchObject({ bill_total, balance: bill_total })
  })

  test('an accepted order for later runs when its time nears', async () => {
    const [ahead] = one.realm.objects(order_detail, { where: { order_status: 12 } }).records
    for (const [minutesBefore, step] of [
      [31, null],
      [30, 'startPreparing'],
    ] as const) {
      await releaseScheduledOrders(backend.pool, ahead.time_epoch! - minutesBefore * 60)
      await inStep()
      expect(nextStep(orderOf(one, ahead.order_id!))).toBe(step)
    }
  })

  test('an order of which each voids a half is cancelled', async () => {
    const id = await seated('N01', 'N02')
    const [first, second] = linesOf(id)
    await apart(() => Promise.all([voidUnits(one, id, first, 2), voidUnits(two, id, second, 1)]))
    expect(agreed(id)).toMatchObject({ order: { order_status: 6, cancel_code: 2, items: [] }, bill: { bill_total: 0 } })
  })

  test('voids add up, and so does giving them back, but never to more than was ordered', async () => {
    const id = await seated('N01', 'N02')
    const [line] = linesOf(id)
    one.realm.write((edit) => void (edit.objects(order_detail, { order_id: id })[0].items[0].item_quantity = 4))
    await inStep()
    for (const [ofOne, ofTwo, left, voided] of [
      [2, 1, 1, 3],
      [1, 1, 0, 4],
      [-1, -1, 2, 2],
      [-2, -1, 4, 0],
    ]) {
      await apart(() => Promise.all([voidUnits(one, id, line, ofOne), voidUnits(two, id, line, ofTwo)]))
      const { items, void_items } = agreed(id).order
      const units = [items, void_items].map((list) => list.find((dish) => dish.order_item_id === line)?.item_quantity)
      expect(units).toEqual([left || undefined, voided || undefined])
    }
  })

  test('the later of two splits holds', async () => {
    const id = await seated('N01', 'N02')
    await apart(() => Promise.all([split(one, id, { a: [2], b: [0, 1] }), split(two, id, { c: [1], d: [1, 1] })]))
    const { order, bill } = agreed(id)
    expect(splitOf(order)).toEqual({ c: [1, 0], d: [1, 1] })
    expect(bill.guests[0].bill_total! + bill.guests[1].bill_total!).toBeCloseTo(bill.bill_total!, 1)
  })

  test.each(eitherWay)('a guest whose payment arrives %s keeps the dishes in a new split', async (_, tills) => {
    const id = await seated('N01', 'N02')
    await split(one, id, { a: [1], b: [1, 1] })
    await inStep()
    const [share] = billOf(one, id).guests
    await apart(() => Promise.all([pay(one, id, id, { guest: 'a' }), split(two, id, { c: [2], d: [0, 1] })]), tills())
    const { order, bill } = agreed(id)
    expect(splitOf(order)).toEqual({ a: [1, 0], c: [1, 0], d: [0, 1] })
    const owed = Object.fromEntries(bill.guests.map(({ guest_id, balance }) => [guest_id, balance]))
    expect([owed.a, owed.c, bill.paid]).toEqual([0, share.bill_total, share.bill_total])
  })

  test.each(eitherWay)('a payment of the whole bill that arrives %s pays the guests of a split', async (_, tills) => {
    const id = await seated('N01', 'N02')
    await apart(() => Promise.all([pay(one, id, id), split(two, id, { a: [2], b: [0, 1] })]), tills())
    const { order, bill } = agreed(id)
    expect(splitOf(order)).toEqual({ a: [2, 0], b: [0, 1] })
    expect(bill).toMatchObject({ balance: 0, paid: bill.bill_total, guests: [{ balance: 0 }, { balance: 0 }] })
  })

  test.each(eitherWay)('a move to another table that arrives %s survives a round', async (_, tills) => {
    const id = await seated('N01')
    const moved = { table_id: 'far', table_no: '12', pax: 5 }
    await apart(async () => {
      one.realm.write((edit) => void Object.assign(edit.objects(order_detail, { order_id: id })[0], moved))
      await takeOrder(two, ['N02'], orderOf(two, id))
    }, tills())
    expect(agreed(id).order).toMatchObject({ ...moved, items: [{}, {}] })
  })

  test.each(eitherWay)(
    'of what two tills choose for one order, one choice holds whole, arriving %s',
    async (_, tills) => {
      const id = await seated('N01')
      const seats = (table_no: string, floor: string) => {
        return { table_id: table_no, table_no, floor_id: floor, floor_name: floor }
      }
      const choose = async (till: Device, table: ReturnType<typeof seats>, type: string, value: number) => {
        till.realm.write((edit) => moveOrder(edit, edit.objects(order_detail, { order_id: id })[0], table))
        const terms = { name: 'By Restaurant', type, value, reason: type }
        await till.ask(command.setOrderDiscount, {
          order: orderOf(till, id),
          discount: { ...terms, id: 'mm_discount' },
        })
        await till.ask(command.setOrderTopup, { order: orderOf(till, id), topup: { ...terms, id: 'mm_topup' } })
        const [dish] = orderOf(till, id).items
        const discount = { type: type === 'per' ? 'percent' : type, value, qty: 1, reason: type }
        await till.ask(command.setDishDiscount, { order: orderOf(till, id), dish, discount })
      }
      await two.press({ type: ActionTypes.SET_STAFF_DETAILS, payload: { user_id: 'Budi' } as StaffAccount })
      await choose(one, seats('7', 'Garden'), 'per', 10)
      await inStep()
      await apart(async () => {
        await choose(one, seats('8', 'Garden'), 'per', 20)
        await choose(two, seats('3', 'Roof'), 'fixed', 10)
      }, tills())
      const { order } = agreed(id)
      expect([order.table_no, order.floor_name, order.dtype, order.dvalue, order.ttype, order.tvalue]).toEqual(
        tills()[0] === one ? ['3', 'Roof', 'fixed', 10, 'fixed', 10] : ['8', 'Garden', 'per', 20, 'per', 20],
      )
      expect(order.items[0].item_discount).toMatchObject(
        tills()[0] === one
          ? { type: 'fixed', value: 10, given_by: { user_id: 'Budi' } }
          : { type: 'percent', value: 20, given_by: { user_id: '' } },
      )
    },
  )

  test('a void and the payments of two guests all count', async () => {
    const id = await seated('N01', 'N02')
    await split(one, id, { a: [1], b: [0, 1], c: [1] })
    await inStep()
    await apart(async () => {
      await Promise.all([pay(one, id, `a${id}`, { guest: 'a' }), pay(two, id, `b${id}`, { guest: 'b' })])
      await voidUnits(two, id, linesOf(id)[0], 1)
    })
    const { order, bill } = agreed(id)
    expect([splitOf(order), bill.guests.map(({ balance }) => balance)]).toEqual([{ a: [1, 0], b: [0, 1] }, [0, 0]])
  })

  test('two guests who get the same sum back at tills that are apart each have it', async () => {
    // Two of these dishes cost the same.
    const id = await seated('N01', 'N12', 'N13')
    await split(one, id, { a: [0, 1], b: [0, 0, 1], c: [2] })
    for (const guest of ['a', 'b']) await pay(one, id, `${guest}${id}`, { guest })
    await inStep()
    const [, ofA, ofB] = linesOf(id)
    const refunds: number[] = []
    await apart(async () => {
      await Promise.all([voidUnits(one, id, ofA, 1), voidUnits(two, id, ofB, 1)])
      for (const till of [one, two]) {
        const amount = refundDue(billOf(till, id))
        refunds.push(amount)
        till.realm.write((edit) => giveBack(edit, till.state, id, { amount, kind: 'cash' }))
      }
    })
    const { bill } = agreed(id)
    expect(refunds[0]).toBe(refunds[1])
    expect(['a', 'b'].map((guest) => refundsOfGuest(guest, bill))).toMatchObject(
      refunds.map((given) => ({ given, open: 0 })),
    )
  })

  test('a guest who has got money back for a dish owes it once more when the dish comes back', async () => {
    const id = await seated('N01', 'N12')
    await split(one, id, { a: [1, 1], b: [1] })
    await pay(one, id, `a${id}`, { guest: 'a' })
    const [, dish] = linesOf(id)
    await voidUnits(one, id, dish, 1)
    const amount = refundDue(billOf(one, id))
    one.realm.write((edit) => giveBack(edit, one.state, id, { amount, kind: 'cash' }))
    await voidUnits(one, id, dish, -1)
    const [a, b] = billOf(one, id).guests
    expect([a.balance, billOf(one, id).balance]).toEqual([amount, expect.closeTo(amount + b.balance!)])

    await pay(one, id, `again ${id}`, { guest: 'a' })
    await inStep()
    expect(agreed(id).bill).toMatchObject({ balance: b.balance, guests: [{ balance: 0 }, { balance: b.balance }] })
  })

  test.each(['switched off', 'edited', 'deleted'])('an order keeps a preset that is %s', async (fate) => {
    const id = await seated('N01', 'N02')
    const coupon_id = await writeAsServer(
      backend.pool,
      '1201',
      (edit) =>
        edit.create(discounts, {
          coupon_id: `tea time, ${fate}`,
          code: 'TEA',
          restaurant_id: '1201',
          status: 1,
          discount_type: 'percentage',
          value: 10,
          applicable_type: 0,
          order_type: [0],
          coupon_limit: { enabled: 0 },
        }).coupon_id!,
    )
    await inStep()
    const preset = { id: coupon_id, name: 'TEA', type: 'per', value: 10, reason: '', isPreset: true }
    await one.ask(command.setOrderDiscount, { order: orderOf(one, id), discount: preset })
    await writeAsServer(backend.pool, '1201', (edit) => {
      const [record] = edit.objects(discounts, { coupon_id })
      if (fate === 'deleted') edit.delete(discounts, record._id)
      else Object.assign(record, fate === 'edited' ? { value: 5, min_amount: 999 } : { status: 0 })
    })
    await inStep()
    await takeOrder(two, ['N04'], orderOf(two, id))
    const { fees, item_total } = billOf(two, id)
    expect(fees.find((line) => line.id === 'coupon_discount')?.fee).toBeCloseTo(-item_total! / 10)
  })

  test('a drawer that both close is empty, and one that both open has one float and all takings', async () => {
    const drawerOf = ({ realm }: Device) => realm.objects(cash_mgt).records[0]
    const turn = (till: Device, type: string, float: number) =>
      till.realm.write((edit) => {
        const drawer = edit.objectForPrimaryKey(cash_mgt, drawerOf(till)._id)!
        const entry = newCashEntry(till.state, { type, amount: float, reason: 'Both' })
        edit.create(cash_mgt_entry, entry)
        edit.set(drawer, 'cash_in_drawer', float)
        drawer.active_epoch = type === AppConstants.kOpenCashier ? entry.created_at : null
      })
    const id = await seated('N01')
    await apart(() => [one, two].map((till) => turn(till, AppConstants.kCloseCashier, 0)))
    expect([one, two].map((till) => drawerOf(till).cash_in_drawer)).toEqual([0, 0])
    await apart(async () => {
      for (const till of [one, two]) turn(till, AppConstants.kOpenCashier, 150)
      await Promise.all([pay(one, id, `a${id}`, { amount: 2 }), pay(two, id, `b${id}`, { amount: 3 })])
    })
    expect([one, two].map((till) => drawerOf(till).cash_in_drawer)).toEqual([155, 155])
  })

  test('the server tells the numbers of device 1 from those of device 10', async () => {
    const ids = [await takeOrder(one, ['N01']), await takeOrder(two, ['N01'])]
    await inStep()
    const { ruid } = one.state.realmReducer.restaurantDetail!
    const lastOf = async (code: string) =>
      (await apisRequestGet<{ data: string }>(`${AppConstants.orderNoApi}1201/${ruid}${code}`)).data.data
    expect(await lastOf('10')).toBe(orderOf(one, ids[1]).order_no)
    expect(await lastOf('1')).toHaveLength(`${ruid}10000`.length)
  })
})
