import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openPhone, openTablet } from './harness'
import { backendOf, readPaper } from './paper'
import { button, dapurPandan, startWork } from './staff'
import { startSystem, type System } from './system'

// A restaurant of its own: these tests finish and refund what others may count on.
let system: System
beforeAll(async () => void (system = await startSystem()), 120_000)
afterAll(() => system.close())

const rows = (page: Page) => page.getByRole('list', { name: /^(Running|Past)$/ }).getByRole('button')
const selectedRow = (page: Page) => page.locator('[role=listitem] [aria-current=true]')
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const guestOrders = () => fetch(`${backendOf(system.address)}/trials/order`, { method: 'POST' })

async function allow(page: Page): Promise<void> {
  await page.getByText('Enter Your 4 Digit PIN').waitFor()
  await page.keyboard.type(dapurPandan.pins.manager)
}

test('a dish is voided and put back on the order that it was opened for, while a new one comes in', async () => {
  const page = await openTablet(system.address)
  await startWork(page, dapurPandan.pins.waiter)
  await button(page, 'Invoice').tap()
  await page.getByRole('radio', { name: 'Table' }).tap()
  await page.getByPlaceholder('Enter Table Number').fill('7')
  await expect.poll(() => rows(page).count()).toBe(1)
  const [title] = (await selectedRow(page).innerText()).split('\n')
  await button(page, 'Remove').tap()

  await button(page, /^Void Dish: /).first().tap()
  await allow(page)
  await page.getByRole('radio', { name: 'Variant Out Of Stock' }).tap()
  const running = await page.locator('[aria-label=Running] button').count()
  await guestOrders()
  await page.getByRole('dialog').getByText(title).waitFor()
  await expect.poll(() => page.locator('[aria-label=Running] button').count()).toBeGreaterThan(running)
  await button(page, 'Void Dish').dblclick()
  const slips = async () => Object.values(await readPaper(system.address)).flat()
  await expect.poll(slips, { timeout: 10_000 }).toContainEqual(expect.stringMatching(/Variant Out Of Stock/i))

  await button(page, /^Unvoid Dish: /).tap()
  expect(await selectedRow(page).textContent()).toContain(title)
  await allow(page)
  await button(page, 'Unvoid Dish').tap()
  await button(page, /^Unvoid Dish: /).waitFor({ state: 'detached' })
})

test('on a phone an order opens over the list; a reverted one runs again', async () => {
  const page = await openPhone(system.address)
  await startWork(page)
  await tab(page, 'Past').tap()
  const [title] = (await rows(page).first().innerText()).split('\n')
  await rows(page).first().tap()
  await button(page, 'Revert Order').tap()
  await button(page, 'Yes, Revert').tap()
  await allow(page)
  await page.getByText('Order reverted successfully').waitFor()

  await tab(page, 'Running').tap()
  await button(page, 'Invoice').tap()
  await page.getByRole('radio', { name: 'Order' }).tap()
  await page.getByPlaceholder('Enter Order Number').fill(/#(\S+)/.exec(title)![1])
  await rows(page).filter({ hasText: title }).tap()
  await button(page, 'Back').tap()
  await button(page, 'Create Order').waitFor()
})
