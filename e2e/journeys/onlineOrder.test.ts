/*
 * Takes two guest orders through the desk of one restaurant, accepting the first and declining the
 * second. It follows the ringing, the paper at each counter, the cards and the bills. The sound is
 * observed inside the page by listenTo, which has to be set up before an order arrives.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { rd } from '../../src/database/schema'
import { openRestaurant } from '../restaurant'
import { button, choose, followsGuests, openTab, openTable, orderCard, panel, tableCard, textOf } from '../staff'

const restaurant = await openRestaurant()

test("a guest's order rings until it is accepted; the next one is declined", async () => {
  // Only staff can end the ringing, however long they take.
  await restaurant.change((edit) => void (edit.objects(rd)[0].settings!.sounds!.timeout = 3_600_000))
  const manager = await restaurant.tabletOf('manager')
  const isRinging = await listenTo(manager)

  await restaurant.tryOut('order')
  await expect.poll(isRinging).toBe(true)
  const accepted = await openTable(manager, '3')
  await expect.poll(() => textOf(panel(manager))).toContain('Balance Amount Unpaid RM 141.05')
  // Nothing may be printed before staff accept, so the kitchen does not start on an order that
  // could still be declined.
  expect(await restaurant.paperLeft()).toEqual([])

  // The parts of a set go to the counters that make them.
  await button(panel(manager), 'Accept').tap()
  await expect.poll(isRinging).toBe(false)
  const heading = [`ORDER NO: #${accepted}`, 'TABLE NO: 3']
  // Each counter gets its own slip and count: 6 items in the kitchen, 2 at the grill and 6 at the
  // bar. The check for leftover paper at the end means that every slip must be accounted for by
  // one of these calls.
  await restaurant.prints('Kitchen', [...heading, 'NUMBER OF ITEMS: 6', '(C02) SET SATAY BERDUA 1'])
  await restaurant.prints('Grill', [...heading, 'NUMBER OF ITEMS: 2', 'SATAY AYAM (6) 2'])
  await restaurant.prints('Bar', [...heading, 'NUMBER OF ITEMS: 6', '(D11) JUS MANGGA 2', 'SIRAP BANDUNG 2'])
  await expect.poll(() => textOf(tableCard(manager, '3'))).toContain('Confirmed')

  await restaurant.tryOut('order')
  await expect.poll(isRinging).toBe(true)
  const declined = await openTable(manager, 'V4')
  await button(panel(manager), 'Decline').tap()
  await choose(manager, 'Fake Order')
  await button(manager, 'Decline Order').tap()
  await expect.poll(isRinging).toBe(false)
  // Only the counter reads of it: the kitchen has never heard of these dishes.
  const refusal = ['REASON: FAKE ORDER', 'THIS ORDER HAS BEEN DECLINED']
  await restaurant.prints('Cashier', ['DECLINED ORDER', 'TABLE NO: V4', '(L13) SAMBAL UDANG PETAI 1', ...refusal])
  await openTab(manager, 'Past')
  await expect.poll(() => textOf(orderCard(manager, declined))).toContain('Cancelled')

  // Declining clears the second bill to 0, while the accepted one must keep its 141.05.
  await expect.poll(() => restaurant.billOf(declined)).toMatchObject({ bill_total: 0, balance: 0 })
  expect(await restaurant.billOf(accepted)).toMatchObject({ bill_total: 141.05, balance: 141.05 })
  expect(await restaurant.paperLeft()).toEqual([])
})

/** Tells whether the device plays a sound over and over. */
async function listenTo(page: Page): Promise<() => Promise<boolean>> {
  await followsGuests(page)
  // The set stays in the page and only a handle comes back, so each later call reads its current
  // size.
  const ringing = await page.evaluateHandle(() => {
    const players = new Set<AudioBufferSourceNode>()
    const { start } = AudioBufferSourceNode.prototype
    // A plain function is needed here, since an arrow function would not receive the source node
    // as this. Only sounds started after this point are seen. One-off sounds are ignored, and a
    // looping one leaves the set when it ends.
    AudioBufferSourceNode.prototype.start = function () {
      if (this.loop) players.add(this)
      this.addEventListener('ended', () => players.delete(this))
      start.call(this)
    }
    return players
  })
  return () => ringing.evaluate((players) => players.size > 0)
}
