/*
 * Takes orders and payments on a tablet whose connection is cut at chosen moments, and judges the
 * outcome by the paper at the restaurant's printers. Each cut is timed against a press, so that it
 * falls while the request or its answer may be under way. Slips are counted exactly: a lost one
 * and a doubled one both fail.
 */
import { chromium } from 'playwright-core'
import { afterAll, expect, inject, test } from 'vitest'
import { readPaper } from './paper'
import { openRestaurant } from './restaurant'
import {
  addDishes,
  backToDesk,
  beginOrder,
  button,
  openTable,
  payCash,
  pressCreateOrder,
  settle,
  startWork,
  tablet,
} from './staff'
import { openWifi } from './wifi'

const restaurant = await openRestaurant()
const wifi = await openWifi(restaurant.address)
/**
 * The browser is launched here because it needs the arguments that lead its traffic over the
 * breakable line.
 */
const browser = await chromium.launch({ executablePath: inject('browserPath'), args: ['--no-sandbox', ...wifi.args] })
afterAll(async () => {
  await browser.close()
  wifi.close()
})

const dishes = ['Rendang Daging Tok', 'Sirap Bandung']
/** How long the line is away, what becomes of the bytes on it, and how long after the press it breaks. */
const breaks = [
  { table: '10', seconds: 2, kind: 'keeps', after: 100 },
  { table: 'V2', seconds: 8, kind: 'loses', after: 50 },
  { table: 'V3', seconds: 4, kind: 'loses', after: 0 },
] as const

const openTablet = async () => {
  const page = await (await browser.newContext(tablet)).newPage()
  await page.goto(restaurant.address)
  await startWork(page)
  return page
}

test('orders that are taken while the Wi-Fi drops out are on paper once, and nobody is asked', async () => {
  const page = await openTablet()
  for (const { table, seconds, kind, after } of breaks) {
    await beginOrder(page)
    await addDishes(page, dishes)
    await pressCreateOrder(page, { table, guests: 2 })
    await page.waitForTimeout(after)
    await wifi.breakFor(seconds, kind)
    await openTable(page, table)
  }
  // Slips are sorted because their order of printing doesn't matter. One without a table number
  // becomes undefined and fails the comparison too.
  const tables = async () => (await restaurant.paperLeft()).map((slip) => /TABLE NO: \w+/.exec(slip)?.[0]).toSorted()
  // With two dishes for each of three tables, six slips are due: "TABLE NO: 10" twice, then V2 and
  // V3 twice each.
  const due = breaks.flatMap(({ table }) => dishes.map(() => `TABLE NO: ${table}`)).toSorted()
  await expect.poll(tables, { timeout: 40_000 }).toEqual(due)
  expect(await page.getByRole('alert').filter({ hasText: 'Not printed' }).count()).toBe(0)

  const atCashier = async () => (await readPaper(restaurant.address)).Cashier.map((slip) => slip.includes('[drawer]'))
  await settle(page)
  // The payment isn't awaited yet: the break has to start while it is still going on.
  const paying = payCash(page, '100')
  await button(page, 'Save and Next').waitFor()
  await Promise.all([paying, wifi.breakFor(3)])
  // Exactly two slips are due at the cashier, one of which opens the drawer; false sorts before
  // true.
  await expect.poll(async () => (await atCashier()).toSorted(), { timeout: 10_000 }).toEqual([false, true])

  // The guest has gone by the time that the line is back.
  await backToDesk(page)
  await openTable(page, 'V2')
  await settle(page)
  const payingLater = payCash(page, '100')
  await button(page, 'Save and Next').waitFor()
  await Promise.all([payingLater, wifi.breakFor(14, 'keeps')])
  await page.waitForTimeout(3000)
  // Still the two slips of the first payment: a receipt or drawer opening that came late for V2
  // would make it three.
  expect(await atCashier()).toHaveLength(2)
})

test('a guest who pays by code gets it as soon as the line is back', async () => {
  const page = await openTablet()
  await openTable(page, '7')
  await settle(page)
  const duitNow = button(page, 'DuitNow')
  await duitNow.waitFor()
  // The tap and the break start together, so the code has to arrive without a second tap.
  await Promise.all([duitNow.tap(), wifi.breakFor(4)])
  await page.getByRole('img', { name: 'QR code' }).waitFor({ timeout: 10_000 })
})
