/*
 * Lets two tablets send orders to the kitchen while their Wi-Fi keeps dropping out, then compares
 * the dockets that the server's orders call for with those that came out on paper. Serving and
 * dropping run side by side and share isOver, which ends the drops once the serving is over. The
 * paper is followed from before the first order, and orders already there are left out of the
 * count. A missing or doubled docket, or a notice to staff, makes the process end with an error
 * code.
 */
import { setTimeout as pause } from 'node:timers/promises'
import { chromium, type Page } from 'playwright-core'
import { Chance } from '../backend/sample/random'
import { readAsServer } from '../backend/sync'
import { findBrowser } from '../e2e/findBrowser'
import {
  addDishes,
  button,
  openTable,
  panel,
  readLostDockets,
  sendToKitchen,
  startWork,
  tablet,
  takeOrder,
} from '../e2e/staff'
import { openWifi } from '../e2e/wifi'
import { order_detail } from '../src/database/schema'
import { house, inRestaurant, namingHelper } from './atDesk'
import { count, nameOf, type Count } from './endings/audit'
import { docketsDue, readDocket } from './endings/dockets'
import { followPaper } from './endings/paper'
import { until } from './hours/until'

/**
 * One entry for each tablet, so the two never serve the same table.
 */
const tables = [
  ['3', 'V2', 'V3'],
  ['10', 'V4', 'V5'],
]
/** Each goes to the kitchen by itself. */
const rounds = Math.ceil(Number(process.env.ROUNDS ?? 60) / tables.flat().length)
/**
 * Tablet 0 draws from seed, tablet 1 from seed + 1 and the drops from seed - 1, so that none of
 * them shifts what another draws.
 */
const seed = Number(process.env.SEED ?? Math.floor(Math.random() * 1e6))

export const name = `${rounds * tables.flat().length} rounds from two tablets whose Wi-Fi drops out all evening`

export default (report: (line: string) => void) =>
  inRestaurant(async ({ address, pool }) => {
    report(`SEED=${seed} breaks it in the same way again`)
    const readSlips = followPaper(address)
    const ordersNow = () => readAsServer(pool, house.id, order_detail)
    // Taken before anyone serves: the house may start with orders whose dockets this run never saw
    // printed.
    const earlier = new Set((await ordersNow()).map(({ _id }) => _id))
    const wifi = await openWifi(address)
    const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox', ...wifi.args] })

    const start = async () => {
      const page = await (await browser.newContext(tablet)).newPage()
      page.setDefaultTimeout(15_000)
      await page.addInitScript(namingHelper)
      await page.goto(address)
      await startWork(page)
      return page
    }
    /** What staff have read of dockets that aren't printed. */
    const told = new Set<string>()
    const readNotices = async (page: Page) => {
      for (const text of await readLostDockets(page)) told.add(text.replaceAll('\n', ' '))
    }
    const serve = async (page: Page, place: number) => {
      const own = tables[place]
      const chance = new Chance(seed + place)
      const dishes = () => [chance.pick(['Kangkung Belacan', 'Rendang Daging Tok']), 'Sirap Bandung']
      // The order that opens a table is its first round, which is why the loop below starts at 1:
      // with 60 rounds and 6 tables, each table has one opening order and nine additions.
      for (const table of own) await takeOrder(page, table, dishes())
      for (let round = 1; round < rounds; round++) {
        for (const table of own) {
          const addItem = async () => {
            await openTable(page, table)
            await button(panel(page), 'Add Item').tap()
          }
          // A card that moves under the finger takes no tap, and a new order may take the panel: then staff tap again.
          await addItem().catch(addItem)
          await addDishes(page, dishes())
          await sendToKitchen(page)
          await readNotices(page)
        }
      }
    }

    let isOver = false
    const drops: number[] = []
    const drop = async () => {
      // The next drop comes 2 to 12 seconds after the last call to breakFor has resolved.
      for (const chance = new Chance(seed - 1); !isOver; await pause(2000 + chance.below(10_000))) {
        const seconds = 1 + chance.below(20)
        drops.push(seconds)
        await wifi.breakFor(seconds, chance.pick(['loses', 'keeps']))
      }
    }
    const pages = await Promise.all(tables.map(start))
    const dropping = drop()
    // Set even when a tablet fails, as otherwise the drops would go on for ever and the run would
    // never end.
    await Promise.all(pages.map(serve)).finally(() => (isOver = true))
    await dropping
    report(`the Wi-Fi dropped out ${drops.length} times, for ${Math.max(...drops)} s at most`)

    const audit = async () => {
      const orders = (await ordersNow()).filter(({ _id }) => !earlier.has(_id))
      // Slips that readDocket gives nothing for drop out here.
      const onPaper = readSlips().flatMap(([printer, slip]) => readDocket(printer, slip) ?? [])
      return count(orders.flatMap(docketsDue).map(nameOf), onPaper.map(nameOf))
    }
    // The server may hear of the last rounds after the kitchen.
    const isEven = ({ missing, doubled }: Count) => missing.length + doubled.length === 0
    // Running out of time is no error here: the audit that follows reports what is still uneven.
    await until('the last dockets', async () => isEven(await audit())).catch(() => {})
    const end = await audit()
    const { due, missing, doubled } = end
    // Read once more, for notices that came up after a tablet's last round.
    await Promise.all(pages.map(readNotices))
    report(
      `dockets: ${due} due, ${missing.length} missing, ${doubled.length} doubled, ${told.size} times staff were asked`,
    )
    for (const text of told) report(`  ASKED ${text}`)
    for (const one of missing) report(`  MISSING ${one}`)
    for (const one of doubled) report(`  DOUBLED ${one}`)
    if (!isEven(end) || told.size > 0) process.exitCode = 1
    await browser.close()
    wifi.close()
  })
