import type { Locator, Page } from 'playwright-core'
import { button, choose } from './screen'

export async function atDrawer(page: Page, action: string): Promise<void> {
  await button(page, 'Cash Drawer').tap()
  await button(page, action).tap()
}

export async function openCashier(page: Page, float: string): Promise<void> {
  await atDrawer(page, 'Open Cashier')
  await button(page, 'Continue').tap()
  await page.getByLabel(/Opening Amount/).fill(float)
  await button(page, 'Done').tap()
}

/** Fills in the form of Cash In or Cash Out. */
export async function enterCash(page: Page, amount: string, reason: string): Promise<void> {
  await page.getByLabel('Amount in RM').fill(amount)
  await choose(page, reason)
  await button(page, 'Done').tap()
}

/** Closes with an amount that is typed in, not counted out. */
export async function closeCashier(page: Page, inDrawer: number): Promise<void> {
  await atDrawer(page, 'Close Cashier')
  await button(page, 'Continue').tap()
  await page.getByLabel(/Closing Amount/).fill(inDrawer.toFixed(2))
  await button(page, 'Done').tap()
}

/** Enters how many there are of each note and coin. */
export async function countCash(page: Page, counts: Record<string, number>): Promise<void> {
  for (const [name, count] of Object.entries(counts)) {
    await page.getByRole('textbox', { name, exact: true }).fill(`${count}`)
  }
}

export const cashierReport = (page: Page): Locator => page.getByRole('dialog', { name: 'Cashier Report' })
