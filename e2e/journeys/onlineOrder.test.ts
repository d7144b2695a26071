import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { order_billing, order_detail, rd, type Order } from '../../src/database/schema'
import { openRestaurant } from '../restaurant'
import { button, choose, followsGuests, openOrder, openTab, orderCard, panel, textOf } from '../staff'

const restaurant = await openRestaurant()

test("a guest's order rings until it is accepted; the next one is declined", async () => {
  // Only staff can end the ringing, however long they take.
  await restaurant.change((edit) => void (edit.objects(rd)[0].settings!.sounds!.timeout = 3_600_000))
  const manager = await restaurant.tabletOf('manager')
  const isRinging = await listenTo(manager)

  const first = await guestOrders()
  await expect.poll(isRinging).toBe(true)
  await openOrder(manager, first.order_seq!)
  const [{ bill_total }] = await restaurant.records(order_billing, { order_id: first.order_id })
  expect(await textOf(panel(manager))).toContain(`Balance Amount Unpaid RM ${bill_total!.toFixed(2)}`)
  expect(await restaurant.paperLeft()).toEqual([])

  await button(panel(manager), 'Accept').tap()
  await expect.poll(isRinging).toBe(false)
  await expectEachDishOnce(first, [])
  await expect.poll(() => textOf(orderCard(manager, first.order_seq!))).toContain('Confirmed')

  const second = await guestOrders()
  await expect.poll(isRinging).toBe(true)
  await openOrder(manager, second.order_seq!)
  await button(panel(manager), 'Decline').tap()
  await choose(manager, 'Fake Order')
  await button(manager, 'Decline Order').tap()
  await expect.poll(isRinging).toBe(false)
  await expectEachDishOnce(second, ['REASON: FAKE ORDER', 'THIS ITEM IS DECLINED FROM THIS ORDER'])
  await openTab(manager, 'Past')
  await expect.poll(() => textOf(orderCard(manager, second.order_seq!))).toContain('Cancelled')

  const stored = (type: typeof order_detail | typeof order_billing, { order_id }: Order) => () =>
    restaurant.records(type, { order_id })
  await expect.poll(stored(order_detail, first)).toMatchObject([{ order_status: 2 }])
  await expect.poll(stored(order_billing, first)).toMatchObject([{ bill_total, balance: bill_total }])
  await expect.poll(stored(order_billing, second)).toMatchObject([{ bill_total: 0, balance: 0 }])
  expect(await restaurant.paperLeft()).toEqual([])
})

async function guestOrders(): Promise<Order> {
  const known = (await restaurant.records(order_detail)).map(({ order_id }) => order_id)
  await restaurant.tryOut('order')
  return (await restaurant.records(order_detail)).find(({ order_id }) => !known.includes(order_id))!
}

/** Guests choose freely, so which counters have work is read from the order. */
async function expectEachDishOnce({ order_seq, table_no, items }: Order, closingLines: string[]): Promise<void> {
  for (const printer of new Set(items.map(({ item_code }) => printerOf(item_code!)))) {
    const slip = await restaurant.prints(printer, [`ORDER NO: #${order_seq}`, `TABLE NO: ${table_no}`, ...closingLines])
    const codes = items.map(({ item_code }) => item_code!).filter((code) => printerOf(code) === printer)
    expect(slip.flatMap((line) => /^\((\w\d\d)\)/.exec(line)?.[1] ?? []).sort()).toEqual(codes.sort())
  }
}

/** By the sample menu's codes: B and R0 are grilled, D drinks, P desserts. */
function printerOf(code: string): string {
  return /^(B|R0)/.test(code) ? 'Grill' : ({ D: 'Bar', P: 'Desserts' }[code[0]] ?? 'Kitchen')
}

/** Tells whether the device plays a sound over and over. */
async function listenTo(page: Page): Promise<() => Promise<boolean>> {
  await followsGuests(page)
  const ringing = await page.evaluateHandle(() => {
    const players = new Set<AudioBufferSourceNode>()
    const { start } = AudioBufferSourceNode.prototype
    AudioBufferSourceNode.prototype.start = function () {
      if (this.loop) players.add(this)
      this.addEventListener('ended', () => players.delete(this))
      start.call(this)
    }
    return players
  })
  return () => ringing.evaluate((players) => players.size > 0)
}
