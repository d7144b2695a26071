/*
 * Sets up what the benchmarks measure: a temporary data directory, PostgreSQL on a free port, the
 * system on top of it and a browser. inRestaurant owns all of these and tears them down when the
 * work it was given ends or fails. atDesk builds on it, first filling the day and then signing in
 * on a tablet page that it hands to the measurement. fillDay writes straight into the server's
 * records through the pool, so it can also be called while a measurement is running.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Pool } from 'pg'
import { chromium, type Browser, type Page } from 'playwright-core'
import { openPostgres } from '../backend/postgres'
import { dayNumberOf } from '../backend/sample/day'
import { tablesOf } from '../backend/sample/floorPlan'
import { dapurPandan } from '../backend/sample/houses/dapurPandan'
import { addOrder } from '../backend/sample/orders'
import { Chance } from '../backend/sample/random'
import { Records } from '../backend/sample/records'
import { buildRestaurant } from '../backend/sample/restaurant'
import { staffId } from '../backend/sample/staff'
import { writeAsServer } from '../backend/sync'
import { findBrowser } from '../e2e/findBrowser'
import { startWork, tablet } from '../e2e/staff'
import { freePorts, startSystem } from '../e2e/system'
import { readSettings } from '../host/settings'
import { applySettings } from '../src/common/config'

export const house = dapurPandan

export interface Restaurant {
  browser: Browser
  pool: Pool
  address: string
  killHost(): void
}

/** Runs the whole system with so many orders, and a tablet on which somebody has signed in. */
export const atDesk = (orders: number, measure: (desk: Restaurant & { page: Page }) => Promise<void>): Promise<void> =>
  inRestaurant(async (restaurant) => {
    await fillDay(restaurant.pool, orders)
    const page = await restaurant.browser.newPage(tablet)
    // Has to be registered before goto, since an init script only runs in documents that are
    // loaded after it.
    await page.addInitScript(namingHelper)
    await page.goto(restaurant.address)
    await startWork(page)
    await measure({ ...restaurant, page })
  })

/** The loader of these files names their functions with a helper that a page lacks. */
export const namingHelper = 'window.__name = (named) => named'

/** Runs the whole system, with a way into its server's records and a browser without a page. */
export async function inRestaurant(work: (restaurant: Restaurant) => Promise<void>): Promise<void> {
  const dataDir = mkdtempSync(join(tmpdir(), 'corvana-bench-'))
  applySettings(readSettings({ dataDir, backendPort: 0 }))
  const postgres = await openPostgres({ dataDir, port: await freePorts(1) })
  const { pool } = postgres
  // The system gets the connection string of this very pool, so what a benchmark reads or writes
  // through the pool is what the server works with.
  const system = await startSystem({ DATABASE_URL: pool.options.connectionString })
  const browser = await chromium.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] })
  try {
    await work({ browser, pool, address: system.address, killHost: system.killHost })
  } finally {
    // Taken down from the outside in: the browser before the system it talks to, the system before
    // its database, and the directory only once PostgreSQL has let go of its files.
    await browser.close()
    await system.close()
    await postgres.close()
    rmSync(dataDir, { recursive: true, force: true })
  }
}

/** A very long day, today or some days ago, of which some orders are still in the kitchen. */
export async function fillDay(pool: Pool, count: number, { daysAgo = 0, cooksEvery = 20 } = {}): Promise<void> {
  const now = Math.floor(Date.now() / 1000) - daysAgo * 86_400
  const { setting } = buildRestaurant(house, 0, now)
  // A fixed seed, so that repeated runs draw the same tables, times and party sizes.
  const chance = new Chance(1)
  // Orders are written in whole batches of 200, each a write of its own: a count of 250 gives 400
  // orders, and 0 gives none.
  for (let first = 0; first < count; first += 200) {
    const records = new Records()
    const kitchen = { records, ...setting, owner: staffId(house, 0), chance, now }
    for (let number = first; number < first + 200; number++) {
      const { seats, ...table } = chance.pick(tablesOf(house))
      const plan = { minutesAgo: 5 + chance.below(600), orderType: 0, table, pax: 1 + chance.below(seats) } as const
      const fate =
        number % cooksEvery
          ? { state: 'served' as const, paid: [['cash', 1] as [string, number]] }
          : { state: 'cooking' as const }
      addOrder(kitchen, { ...plan, ...fate }, 100 + number, dayNumberOf(now))
    }
    await writeAsServer(pool, house.id, (edit) => records.createIn(edit))
  }
}
