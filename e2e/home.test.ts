import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openPostgres, type Postgres } from '../backend/postgres'
import { writeAsServer } from '../backend/sync'
import { rd } from '../src/database/schema'
import { openPhone, openTablet } from './harness'
import { button, startWork } from './staff'
import { startSystem, type System } from './system'

// A restaurant of its own, as its settings change.
const dataDir = mkdtempSync(join(tmpdir(), 'corvana-home-'))
let system: System
let postgres: Postgres

beforeAll(async () => {
  system = await startSystem({ DATA_DIR: dataDir })
  postgres = await openPostgres({ dataDir, port: 0 })
}, 120_000)

afterAll(async () => {
  await postgres?.close()
  await system?.close()
  rmSync(dataDir, { recursive: true, force: true })
})

test('on a phone Back closes the side menu, and leads from a section to the desk', async () => {
  const page = await openPhone(system.address)
  await startWork(page)
  const back = () => page.evaluate(() => history.back())

  await button(page, 'Open menu').tap()
  await button(page, 'Reports').tap()
  await button(page, 'Open menu').tap()
  await page.getByRole('navigation').waitFor()
  await back()
  await page.getByRole('navigation').waitFor({ state: 'hidden' })
  await page.getByRole('heading', { name: 'Reports' }).waitFor()
  await back()
  await button(page, 'Create Order').waitFor()
})

test('heartbeats redraw nothing, while a changed setting does', async () => {
  const page = await openTablet(system.address)
  const redraws = await countRedraws(page)
  await startWork(page)
  await button(page, 'Add Item').or(button(page, 'Accept')).first().waitFor()

  const before = await redraws()
  const beats = 40
  for (let beat = 1; beat <= beats; beat++) {
    await writeAsServer(postgres.pool, '1201', (edit) => void (edit.objects(rd)[0].last_active_time = beat))
    await page.evaluate(() => new Promise(requestAnimationFrame))
  }
  await writeAsServer(postgres.pool, '1201', (edit) => void (edit.objects(rd)[0].settings!.global!.lock_screen = 0))
  await button(page, 'Logout').waitFor()
  // The clock and the printers may each have had news meanwhile.
  const drawn = (await redraws()) - before
  expect(drawn).toBeGreaterThan(0)
  expect(drawn).toBeLessThan(beats / 4)
})

/** React tells its developer tools of every redraw, if they are there before it starts. */
async function countRedraws(page: Page): Promise<() => Promise<number>> {
  await page.addInitScript(() => {
    const onCommitFiberRoot = () => performance.mark('redraw')
    const tools = { supportsFiber: true, inject: () => 1, onCommitFiberRoot }
    Object.assign(window, { __REACT_DEVTOOLS_GLOBAL_HOOK__: tools })
  })
  await page.reload()
  return () => page.evaluate(() => performance.getEntriesByName('redraw').length)
}
