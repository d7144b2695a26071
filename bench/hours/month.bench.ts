/*
 * Measures whether a page that a month of orders has passed through is slower than one just
 * opened. The first page opens before the orders are written and the second after them, and timing
 * starts only when both hold equally many. They then take turns at marking orders prepared, timed
 * inside the page, and the means of their longest waits are compared. A script put into both pages
 * shortens the app's hourly timers, so that nobody has to wait for them.
 */
import { setTimeout as pause } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { readAsServer } from '../../backend/sync'
import { button, findInvoice, openOrder, panel, startWork, tablet } from '../../e2e/staff'
import { sum } from '../../src/billing/amounts'
import { OrderStatus } from '../../src/common/orderStatus'
import { order_detail, type Order } from '../../src/database/schema'
import { fillDay, house, inRestaurant, namingHelper, type Restaurant } from '../atDesk'
import { booksOfDevice } from '../books'
import { until } from './until'

export const name = 'A tablet that has been open for a month, beside a new one'

const days = 30
const ordersADay = 200
/** More than it takes until a device writes long rows of orders and bills anew. */
const steps = 40

export default (report: (line: string) => void) =>
  inRestaurant(async (restaurant) => {
    const { pool } = restaurant
    const used = await open(restaurant)
    const held = async (page: Page) => (await booksOfDevice(page)).orders.length
    // Runs from 30 down to 2, which is 29 days. The call after the loop adds the thirtieth, so the
    // report's 30 * 200 comes to 6000.
    for (let daysAgo = days; daysAgo > 1; daysAgo--) {
      await fillDay(pool, ordersADay, { daysAgo, cooksEvery: ordersADay })
    }
    await fillDay(pool, ordersADay, { cooksEvery: 2 })
    const fresh = await open(restaurant)
    // Until both hold equally many orders, a difference in speed could come from the amount of
    // data instead of the page's age.
    await until('the last quiet hour', async () => (await held(used)) === (await held(fresh)))
    report(`${days * ordersADay} orders have passed through it, and it holds ${await held(used)}`)

    const orders = await readAsServer(pool, house.id, order_detail, { order_status: OrderStatus.Preparing })
    // The map keeps this order, and two things rest on it: on a tie the stable sort picks the used
    // page, and the result below reads the used page's times first.
    const waits = new Map([used, fresh].map((page) => [page, [] as number[]]))
    // At most 80 orders, 40 for each page. An order serves for one measurement, since its step is
    // then done.
    for (const order of orders.slice(0, 2 * steps)) {
      // In turns, so that what else the machine does slows both alike.
      const [page] = [...waits.keys()].sort((one, other) => waits.get(one)!.length - waits.get(other)!.length)
      waits.get(page)!.push(await timeStep(page, order))
    }
    const [old, young] = [...waits.values()].map(longest)
    report(
      `its longest waits at a step: ${old.toFixed(0)} ms, ${(old / young).toFixed(2)} times a new one's (at most 1.5)`,
    )
  })

/** The mean of the five longest: a single one tells more of what else the machine does. */
function longest(times: number[]): number {
  // Sorts the given list itself. Waits of 90, 80, 70, 60, 50 and 20 give 70; with fewer than five,
  // the mean is of those there are.
  const five = times.sort((one, other) => other - one).slice(0, 5)
  return sum(five, (time) => time) / five.length
}

async function open({ browser, address }: Restaurant): Promise<Page> {
  const page = await browser.newPage(tablet)
  await page.addInitScript(namingHelper)
  // Has to be registered before the page is opened, as init scripts run ahead of the page's own
  // and the app's first timers must already pass through it.
  await page.addInitScript(shortenQuietHours)
  await page.goto(address)
  await startWork(page)
  return page
}

/** The app's timers tick in a worker. */
function shortenQuietHours(): void {
  // The original is kept first, or the replacement would call itself. All of this runs in the
  // page, where nothing from this module can be reached.
  const { postMessage } = Worker.prototype
  Worker.prototype.postMessage = function (this: Worker, timer: { ms?: number }) {
    // Just the timers of exactly one hour shrink, to two seconds and in a copy. Other messages
    // pass unchanged.
    postMessage.call(this, timer.ms === 3_600_000 ? { ...timer, ms: 2000 } : timer)
  }
}

/** From the tap on an order's next step until its panel shows the one after that. */
async function timeStep(page: Page, { order_no, order_seq }: Order): Promise<number> {
  await findInvoice(page, order_no!)
  await openOrder(page, order_seq!)
  // The listener must be in place before the tap below, or the tap would go unseen.
  const watch = await page.evaluateHandle(() => {
    const isOffered = () => [...document.querySelectorAll('button')].some((one) => one.innerText === 'Mark Prepared')
    // Listening in the capture phase hears the tap before the button's own handlers do, and once
    // limits it to this tap.
    const time = new Promise<number>((resolve) =>
      addEventListener(
        'pointerup',
        async ({ timeStamp }) => {
          do await new Promise(requestAnimationFrame)
          while (isOffered())
          // Both times count from the page's own start. A tap at 1000 whose button is gone at 1048
          // took 48 ms, including any wait before the handler ran.
          resolve(performance.now() - timeStamp)
        },
        { capture: true, once: true },
      ),
    )
    // Wrapped in an object, because a bare promise would be awaited right here, before the tap
    // that settles it.
    return { time }
  })
  await button(panel(page), 'Mark Prepared').tap()
  const time = await watch.evaluate((seen) => seen.time)
  await pause(100)
  return time
}
