import type { Page } from 'playwright-core'
import { openTable } from './desk'
import { button, isPhone, openTab, popup, startingWith } from './screen'

/** A dish by its name; one that has options or add-ons comes with those that the guest wants, or with none. */
export type Wish = string | { dish: string; options?: string[]; addOns?: string[]; portions?: number }

/** Takes a table's order from the first dish to the kitchen, selects it on the desk, and tells its number. */
export async function takeOrder(page: Page, table: string, wishes: Wish[]): Promise<string> {
  await beginOrder(page)
  await addDishes(page, wishes)
  await sendToKitchen(page, { table, guests: 2 })
  return openTable(page, table)
}

export async function beginOrder(page: Page): Promise<void> {
  await button(page, 'Create Order').tap()
  await button(page, 'Dine In').tap()
}

export async function addDishes(page: Page, wishes: Wish[]): Promise<void> {
  for (const wish of wishes) {
    const dish = typeof wish === 'string' ? wish : wish.dish
    await page.getByPlaceholder('Search Item').fill(dish)
    await button(page, startingWith(dish, '.* RM ')).tap()
    if (typeof wish === 'string') continue
    for (const name of wish.options ?? []) await page.getByRole('checkbox', { name: startingWith(name, ' •') }).tap()
    for (const addOn of wish.addOns ?? []) await button(page, `Add ${addOn}`).tap()
    for (let more = 1; more < (wish.portions ?? 1); more++) await button(page, 'One more').tap()
    await button(page, /^Add Item \|/).tap()
  }
}

/** A tablet has the cart in sight all the time. */
export async function showCart(page: Page): Promise<void> {
  if (isPhone(page)) await button(page, /^\d+ Items? RM/).tap()
}

export async function addNote(page: Page, dish: string, note: string): Promise<void> {
  await button(page, 'ADD INSTRUCTIONS').tap()
  await page.getByRole('checkbox', { name: dish }).tap()
  await popup(page).getByRole('textbox').fill(note)
  await button(page, 'Add Instructions to Order').tap()
}

interface Seating {
  table: string
  guests: number
}

export async function sendToKitchen(page: Page, seating?: Seating): Promise<void> {
  await pressCreateOrder(page, seating)
  await page.getByPlaceholder('Search Item').waitFor({ state: 'detached' })
}

/** Up to the last tap. A further round knows its table already. */
export async function pressCreateOrder(page: Page, seating?: Seating): Promise<void> {
  await button(page, 'Create Order').tap()
  if (seating) await seatGuests(page, seating)
}

/** Answers what a new order asks for. */
export async function seatGuests(page: Page, { table, guests }: Seating): Promise<void> {
  await page.getByRole('textbox', { name: 'PAX' }).fill(`${guests}`)
  await button(page, 'Save').tap()
  await openTab(page, table.startsWith('V') ? 'Verandah' : 'Ground Floor')
  await button(popup(page), table).tap()
}
