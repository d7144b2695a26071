import type { Locator, Page } from 'playwright-core'
import { button, choose, popup } from './screen'

/** The card of the order that runs at a table. */
export const tableCard = (page: Page, table: string): Locator =>
  button(page, new RegExp(`'s Order (Item Added )?${table} `))

export const orderCard = (page: Page, number: string): Locator => button(page, new RegExp(`^#${number} `))

/** The selected order, beside the lists. */
export const panel = (page: Page): Locator => page.getByRole('region', { name: /'s Order$/ })

/** Selects the order at a table, and tells its number. */
export async function openTable(page: Page, table: string): Promise<string> {
  const number = /#(\S+)/.exec(await tableCard(page, table).innerText())![1]
  await openOrder(page, number)
  return number
}

export async function openOrder(page: Page, number: string): Promise<void> {
  await orderCard(page, number).tap()
  await page.getByRole('region', { name: `#${number} ` }).waitFor()
}

/** Leaves one order on the list. While it does, orders that come in don't take the selection away. */
export async function findInvoice(page: Page, invoice: string): Promise<void> {
  await backToList(page)
  await page.getByPlaceholder('Enter Invoice Number').fill(invoice)
}

/** On a phone an open order lies over the list. */
export async function backToList(page: Page): Promise<void> {
  const back = button(panel(page), 'Back')
  if (await back.isVisible()) await back.tap()
}

/** Ticks the tables' orders and goes on to pay them as one. */
export async function mergeTables(page: Page, tables: string[]): Promise<void> {
  for (const table of tables) {
    await page
      .getByRole('listitem')
      .filter({ has: tableCard(page, table) })
      .getByRole('checkbox')
      .tap()
  }
  await button(page, /^Merge Bill/).tap()
}

export async function moveToTable(page: Page, table: string): Promise<void> {
  await chooseTable(page, table)
  await button(panel(page), `Table ${table}`).waitFor()
}

export async function chooseTable(page: Page, table: string): Promise<void> {
  await button(panel(page), /^Table /).tap()
  await button(popup(page), table).tap()
}

type Allow = (page: Page) => Promise<void>

/** Takes one portion off the selected order. `allow` fetches a manager for those who need one. */
export async function voidDish(page: Page, dish: string, reason: string, allow?: Allow): Promise<void> {
  await pressVoidDish(page, dish, reason, allow)
  await button(page, `Unvoid Dish: ${dish}`).waitFor()
}

export async function pressVoidDish(page: Page, dish: string, reason: string, allow?: Allow): Promise<void> {
  await button(page, `Void Dish: ${dish}`).tap()
  await allow?.(page)
  await choose(page, reason)
  await button(page, 'Void Dish').tap()
}

/** The kitchen's steps, up to the end of a paid order. */
export async function cookAndComplete(page: Page): Promise<void> {
  for (const step of ['Start Preparing', 'Mark Prepared', 'Complete Order']) await button(panel(page), step).tap()
}
