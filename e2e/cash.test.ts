import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openPostgres, type Postgres } from '../backend/postgres'
import { readAsServer } from '../backend/sync'
import { getLocaleNumber } from '../src/common/money'
import { cash_mgt, cash_report } from '../src/database/schema'
import { openPhone, openTablet } from './harness'
import { readPaper } from './paper'
import { button, dapurPandan, startWork } from './staff'
import { startSystem, type System } from './system'

// A restaurant of its own, as no cash can be taken while its cashier is closed.
const dataDir = mkdtempSync(join(tmpdir(), 'corvana-cash-'))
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

const inDrawer = async () => (await readAsServer(postgres.pool, '1201', cash_mgt))[0].cash_in_drawer!

async function choose(page: Page, action: string): Promise<void> {
  await button(page, 'Cash Drawer').tap()
  await button(page, action).tap()
}

async function allow(page: Page): Promise<void> {
  await page.getByText('Enter Your 4 Digit PIN').waitFor()
  await page.keyboard.type(dapurPandan.pins.manager)
}

test('what one device takes out, another misses in its count; a manager closes and the report is printed', async () => {
  const [tablet, phone] = [await openTablet(system.address), await openPhone(system.address)]
  await Promise.all([startWork(tablet, dapurPandan.pins.cashier), startWork(phone)])
  const expected = (await inDrawer()) - 30.5

  await choose(tablet, 'Cash Out')
  await allow(tablet)
  await tablet.getByLabel('Amount in RM').fill('30.5')
  await button(tablet, 'Done').dblclick()
  await expect.poll(inDrawer, { timeout: 10_000 }).toBeCloseTo(expected)

  await choose(phone, 'Close Cashier')
  await button(phone, 'Continue').tap()
  await phone.getByRole('switch').tap()
  await phone.getByRole('textbox', { name: '50.00', exact: true }).fill('2')
  await button(phone, 'Done').tap()
  await button(phone, 'Re-Tally Amount').tap()
  await phone.getByRole('group', { name: '0.05' }).getByRole('button').last().tap()
  await phone.getByRole('status').getByText('100.05').waitFor()
  await button(phone, 'Done').tap()
  await button(phone, 'Call Manager').tap()
  await allow(phone)
  await button(phone.getByRole('dialog', { name: 'Cashier Report' }), 'Print').tap()

  const figures = [
    `EXPECTED CASH IN DRAWER: RM ${getLocaleNumber('MY', expected)}`,
    'ACTUAL CASH IN DRAWER: RM 100.05',
    `EXCESS/SHORT: RM ${getLocaleNumber('MY', 100.05 - expected)}`,
    'CLOSE CASHIER: APPROVED BY AISYAH RAHIM',
  ]
  const lines = async () => (await readPaper(system.address)).Cashier.join('').split('\n').map((line) => line.trim())
  await expect.poll(lines, { timeout: 20_000 }).toEqual(expect.arrayContaining(figures))
  expect(await readAsServer(postgres.pool, '1201', cash_report))
    .toMatchObject([{ actual_cash_in_drawer: '100.05', cash_count_enabled: 1 }])

  await choose(tablet, 'Open Cashier')
  await button(tablet, 'Continue').tap()
  await tablet.getByLabel(/Opening Amount/).fill('150')
  await button(tablet, 'Done').tap()
  await expect.poll(inDrawer, { timeout: 10_000 }).toBe(150)
}, 90_000)
