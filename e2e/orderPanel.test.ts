import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { openTablet } from './harness'
import { readPaper } from './paper'
import { button, dapurPandan, startWork } from './staff'
import { startSystem } from './system'

// A restaurant of its own: these orders are used up.
const system = await startSystem()
afterAll(() => system.close())

const panelOf = (page: Page) => page.getByRole('region', { name: /'s Order$/ })
const slipCount = async () => Object.values(await readPaper(system.address)).flat().length

test('a waiter accepts and cooks an order, a second till sees it, and its bill takes a manager', async () => {
  const [waiter, owner] = [await openTablet(system.address), await openTablet(system.address)]
  await startWork(waiter, dapurPandan.pins.waiter)
  await startWork(owner)
  const title = (await panelOf(waiter).getAttribute('aria-label'))!
  const slips = await slipCount()

  await button(waiter, 'Accept').click()
  await expect.poll(slipCount, { timeout: 15_000 }).toBeGreaterThan(slips)
  await button(waiter, 'Start Preparing').click()
  await button(waiter, 'Mark Prepared').click()
  await owner.getByRole('region', { name: title }).getByText('Prepared', { exact: true }).waitFor()

  await button(waiter, 'Complete Order').click()
  await waiter.getByText('Enter Your 4 Digit PIN').waitFor()
  await waiter.keyboard.type(dapurPandan.pins.manager)
  await button(waiter, 'View Order Details').click()
  await waiter.getByRole('dialog').getByRole('heading', { name: title }).waitFor()
})

test('declining added dishes leaves the order with its earlier ones and a smaller bill', async () => {
  const page = await openTablet(system.address)
  await startWork(page)
  await page.getByRole('listitem').filter({ hasText: 'Action Required' }).last().click()
  const total = panelOf(page).getByText(/^Bill Total RM/)
  await panelOf(page).getByText(/items and billing are updated/).waitFor()
  const before = await total.innerText()

  await button(page, 'Decline').click()
  await button(page, 'Decline Order').click()
  await page.getByText('Please select decline reason').waitFor()
  await page.getByRole('radio', { name: 'Fake Order' }).click()
  await button(page, 'Decline Order').click()

  await panelOf(page).getByText('(Declined)').first().waitFor()
  await expect.poll(() => total.innerText()).not.toBe(before)
})
