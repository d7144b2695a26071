/*
 * Runs the page's benchmarks in a real browser, first against records on the device alone and then
 * between two devices through a service with its own PostgreSQL. The steps for each number of
 * orders build on each other: fill creates the database that opening, wear and the changes then
 * use. Most figures are reported beside a bare operation or a limit, so that they can be judged on
 * machines of different speed.
 */
import type { Pool } from 'pg'
import { DeviceBrowser, servePage } from '../e2e/database/devices'
import { startService } from './database/service'
import { median } from './median'
import { threadTime } from './threadTime'

export const name = 'The database on the device and between devices'

const rounds = 200

export default async function run(report: (line: string) => void): Promise<void> {
  const served = await servePage(new URL('./database/page.ts', import.meta.url))
  const browser = new DeviceBrowser(served.address)
  const service = await startService()
  const page = await browser.open()
  try {
    for (const orders of [600, 6000]) {
      // The callback runs in the page and can't see this scope, so the count is handed over as an
      // argument.
      const { records, megabytes } = await page.evaluate((count) => window.benchmark.fill(count), orders)
      report(`2,000 dishes, ${orders} orders and bills (${records} records, ${megabytes.toFixed(0)} MB of JSON):`)
      const opened = await page.evaluate((count) => window.benchmark.opening(count), orders)
      report(
        `  opened, lists in the store: ${opened.ours.toFixed(0)} ms, ${ratio(opened)} times a bare getAll (at most 1.3)`,
      )
      // Changes the database that was just measured, so the second opening reads the same records
      // in their worn state.
      await page.evaluate((count) => window.benchmark.wear(count), orders)
      const worn = await page.evaluate((count) => window.benchmark.opening(count), orders)
      report(`  ... after almost a quarter of them have changed: ${ratio(worn)} times`)
      const freeze = await page.evaluate((count) => window.benchmark.catchUp(count), orders)
      report(`  catching up with them: the window stands still for ${freeze.toFixed(0)} ms at most (under 50)`)
      const wait = await page.evaluate((count) => window.benchmark.writeMeanwhile(count), orders)
      report(`  ... and what staff write meanwhile is kept after ${wait.toFixed(0)} ms at most (under 50)`)
      // Has to come before change, which works on the device that this opens.
      await page.evaluate((count) => window.benchmark.prepareChanges(count), orders)
      // Fifty changes to warm up, whose times are thrown away.
      await page.evaluate(() => window.benchmark.change(50))
      const change = await threadTime(page, () => page.evaluate((times) => window.benchmark.change(times), rounds))
      const put = await threadTime(page, () =>
        page.evaluate(([count, times]) => window.benchmark.putBare(count, times), [orders, rounds]),
      )
      // Both runs do 200 rounds with the same rests, so subtracting leaves what a change costs
      // beyond its put: 300 ms against 200 ms would give 0.50 ms each.
      const thread = ((change.thread - put.thread) / rounds).toFixed(2)
      report(`  one field changed, lists in the store: ${thread} ms of the window's thread besides the put (under 0.5)`)
      report(
        `  ... and kept: ${change.result.toFixed(1)} ms, ${ratio({ ours: change.result, bare: put.result })} times a bare strict put (at most 2)`,
      )
    }
    const arrived = median(await page.evaluate((line) => window.benchmark.arriving(line, 200, 5), service.line))
    const insert = await timeInsert(service.pool)
    const figures = `${arrived.toFixed(1)} ms (under 10; a bare insert takes ${insert.toFixed(1)})`
    report(`from one device to another, on the server's disk first: ${figures}`)
  } finally {
    await browser.remove()
    served.close()
    await service.close()
  }
}

const ratio = ({ ours, bare }: { ours: number; bare: number }) => (ours / bare).toFixed(2)

/**
 * Each insert is a transaction of its own, as every write between the devices has to reach the
 * server's database by itself.
 */
async function timeInsert(pool: Pool): Promise<number> {
  await pool.query('create table bare (number int)')
  const times: number[] = []
  for (let round = 0; round < 200; round++) {
    const start = performance.now()
    await pool.query('insert into bare values ($1)', [round])
    times.push(performance.now() - start)
  }
  return median(times)
}
