import { chromium } from 'playwright-core'
import { expect, inject, onTestFinished, test } from 'vitest'
import { order_detail, type Order } from '../src/database/schema'
import { openRestaurant } from './restaurant'
import {
  addDishes,
  backToList,
  beginOrder,
  button,
  dapurPandan,
  openTable,
  panel,
  phone,
  pressVoidDish,
  seatGuests,
  pressCreateOrder,
  showCart,
  startWork,
  unlock,
} from './staff'
import { openWifi } from './wifi'

const restaurant = await openRestaurant()

/** A phone in the garden, where each answer takes 0.3 s more. */
async function openPhone() {
  const wifi = await openWifi(restaurant.address, 300)
  const browser = await chromium.launch({ executablePath: inject('browserPath'), args: ['--no-sandbox', ...wifi.args] })
  const page = await (await browser.newContext(phone)).newPage()
  const signal = async (name: NodeJS.Signals) => {
    const { processInfo } = await (await browser.newBrowserCDPSession()).send('SystemInfo.getProcessInfo')
    for (const { type, id } of processInfo) if (type === 'renderer') process.kill(id, name)
  }
  onTestFinished(async () => {
    await signal('SIGCONT')
    await browser.close()
    wifi.close()
  })
  await page.goto(restaurant.address)
  await startWork(page, dapurPandan.pins.manager)
  return {
    page,
    /** It is in a pocket before anything has answered: nothing runs on it any more, not even its workers. */
    async lockAfter(press: Promise<unknown>) {
      await Promise.all([wifi.hears('/host/call/printDockets'), press])
      await signal('SIGSTOP')
    },
    wake: () => signal('SIGCONT'),
  }
}

const latestOrder = async (): Promise<Order> =>
  (await restaurant.records(order_detail)).toSorted((one, other) => other.created_at! - one.created_at!)[0]

/** On how many slips of the latest order each dish stands. */
async function slipsWith(dishes: string[], kind = ''): Promise<number[]> {
  const { order_seq } = await latestOrder()
  const slips = (await restaurant.paperLeft()).filter((slip) => slip.includes(`ORDER NO: #${order_seq}\n`))
  return dishes.map((dish) => slips.filter((slip) => slip.startsWith(kind) && slip.includes(dish.toUpperCase())).length)
}

const dishes = ['Rendang Daging Tok', 'Sirap Bandung', 'Kuih Nyonya (5)']
const furtherRound = ['Kangkung Belacan', 'Limau Asam Boi']

test.skipIf(process.platform === 'win32')(
  'what staff have sent is in the kitchen while their phone sleeps',
  async () => {
    const { page, lockAfter, wake } = await openPhone()
    const begin = async () => {
      await beginOrder(page)
      await addDishes(page, dishes)
      await showCart(page)
    }
    await begin()
    await lockAfter(pressCreateOrder(page, { table: 'V2', guests: 2 }))
    await expect.poll(() => slipsWith(dishes)).toEqual([1, 1, 1])
    await wake()

    await openTable(page, 'V2')
    await button(panel(page), 'Add Item').tap()
    await addDishes(page, furtherRound)
    await showCart(page)
    await lockAfter(pressCreateOrder(page))
    await expect.poll(() => slipsWith(furtherRound)).toEqual([1, 1])
    await wake()
    await page.getByPlaceholder('Search Item').waitFor({ state: 'detached' })
    await backToList(page)

    await restaurant.tryOut('order')
    const guests = await latestOrder()
    const wishes = guests.items.map(({ item_name }) => item_name!)
    await openTable(page, guests.table_no!)
    await lockAfter(button(panel(page), 'Accept').tap())
    await expect.poll(() => slipsWith(wishes)).toEqual(wishes.map(() => 1))
    await wake()
    await backToList(page)

    await begin()
    await button(page, 'Settle').tap()
    await lockAfter(seatGuests(page, { table: 'V3', guests: 2 }))
    await expect.poll(() => slipsWith(dishes)).toEqual([1, 1, 1])
    await wake()
    // The phone has thrown the page away.
    await page.goto(restaurant.address)
    await unlock(page, dapurPandan.pins.manager)
    await openTable(page, 'V3')
    await lockAfter(pressVoidDish(page, dishes[0], 'Dish Out Of Stock'))
    await expect.poll(() => slipsWith(dishes, 'VOID')).toEqual([1, 0, 0])
    expect(await slipsWith(dishes)).toEqual([2, 1, 1])
    await wake()
  },
)
