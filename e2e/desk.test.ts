/*
 * Drives the order desk in a real browser, on tablets and phones of one restaurant that all the
 * tests share. The locators rows and selectedRow find order cards by their accessible roles and
 * states, and the tests compare a card's first line, its title, with what the panel or a dialog
 * shows. Paper slips and database edits let a test check or cause effects beyond the page. Changes
 * arrive asynchronously, so most checks poll. Orders that one test alters stay altered for the
 * tests after it.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { order_detail } from '../src/database/schema'
import { readPaper } from './paper'
import { openRestaurant } from './restaurant'
import { button, choose, dapurPandan, managerAllows, openTab, unlock, warungKemangi } from './staff'

const restaurant = await openRestaurant()

/**
 * Matches whichever of the two lists is exposed to accessibility, so the same locator serves both
 * tabs. Cards hidden from the accessibility tree are not counted.
 */
const rows = (page: Page) => page.getByRole('list', { name: /^(Running|Past)$/ }).getByRole('button')
const selectedRow = (page: Page) => page.locator('[role=listitem] [aria-current=true]')

test('a dish is voided and put back on the order that it was opened for, while a new one comes in', async () => {
  const page = await restaurant.tabletOf('waiter')
  await button(page, 'Invoice').tap()
  await page.getByRole('radio', { name: 'Table' }).tap()
  await page.getByPlaceholder('Enter Table Number').fill('7')
  await expect.poll(() => rows(page).count()).toBe(1)
  // The first line of a card is its title. It is kept from here on to prove that the dialogs and
  // the selection still belong to this order after another one has come in.
  const [title] = (await selectedRow(page).innerText()).split('\n')
  await button(page, 'Remove').tap()

  await button(page, /^Void Dish: /)
    .first()
    .tap()
  await managerAllows(page)
  await choose(page, 'Variant Out Of Stock')
  // A CSS locator also counts cards that are hidden from the accessibility tree, which rows()
  // would skip. The count is taken before the new order is sent, so that a higher one proves its
  // arrival while the dialog is still open.
  const running = await page.locator('[aria-label=Running] button').count()
  await restaurant.tryOut('order')
  await page.getByRole('dialog').getByText(title).waitFor()
  await expect.poll(() => page.locator('[aria-label=Running] button').count()).toBeGreaterThan(running)
  // Two quick clicks on the confirmation, as an impatient hand gives them.
  await button(page, 'Void Dish').dblclick()
  const slips = async () => Object.values(await readPaper(restaurant.address)).flat()
  await expect.poll(slips).toContainEqual(expect.stringMatching(/Variant Out Of Stock/i))

  const unvoid = button(page, /^Unvoid Dish: /)
  const dish = (await unvoid.getAttribute('aria-label'))!.replace('Unvoid Dish: ', '').toUpperCase()
  // Slips are printed in capitals, hence toUpperCase above. A slip that names the dish but also
  // says VOID calls it off, so it does not count as a request to cook.
  const asksForIt = (slip: string) => slip.includes(dish) && !slip.includes('VOID')
  // Counted before the dish is put back, since the same dish may already be on earlier slips. With
  // 2 of them before, the last check waits for exactly 3.
  const before = (await slips()).filter(asksForIt).length
  await unvoid.tap()
  expect(await selectedRow(page).textContent()).toContain(title)
  await managerAllows(page)
  await button(page, 'Unvoid Dish').tap()
  await unvoid.waitFor({ state: 'detached' })
  await expect.poll(async () => (await slips()).filter(asksForIt).length).toBe(before + 1)
})

test('the bell over "Item Added" is in sight again after another screen', async () => {
  const page = await restaurant.tabletOf('waiter')
  // The bell has no name of its own to look for, so it is reached as the element before the text
  // in the same parent.
  const bell = page.getByText('Item Added').first().locator('xpath=preceding-sibling::*')
  await bell.waitFor()
  await button(page, 'Lock Screen').tap()
  // The browser forgets what no longer moves.
  await page.requestGC()
  await unlock(page, dapurPandan.pins.waiter)
  await button(page, 'Lock Screen').waitFor()
  expect(await bell.evaluate((picture) => getComputedStyle(picture).visibility)).toBe('visible')
})

test('on a phone an order opens over the list; a reverted one runs again', async () => {
  const page = await restaurant.phoneOf('owner')
  await openTab(page, 'Past')
  const [title] = (await rows(page).first().innerText()).split('\n')
  await rows(page).first().tap()
  await button(page, 'Revert Order').tap()
  await button(page, 'Yes, Revert').tap()
  await managerAllows(page)
  await page.getByText('Order reverted successfully').waitFor()

  await openTab(page, 'Running')
  await button(page, 'Invoice').tap()
  await page.getByRole('radio', { name: 'Order' }).tap()
  // Takes what follows the # up to the next space: a title with "#A12 " in it gives "A12". The
  // search has to find the order under Running, now that it has been reverted.
  await page.getByPlaceholder('Enter Order Number').fill(/#(\S+)/.exec(title)![1])
  await rows(page).filter({ hasText: title }).tap()
  await button(page, 'Back').tap()
  await button(page, 'Create Order').waitFor()
})

test('a tablet that is turned upright keeps all tabs in sight, and each capsule on one line', async () => {
  const page = await restaurant.tabletOf('waiter')
  await page.setViewportSize({ width: 800, height: 1280 })
  // Right edges are rounded to whole pixels, so that fractions from the layout do not decide. If
  // the last tab ends at 790 and its list at 800, the difference is -10 and the tab is within its
  // list; 810 would give 10 and fail.
  const rightEdge = (role: 'tab' | 'tablist') =>
    page
      .getByRole(role)
      .last()
      .evaluate((part) => Math.round(part.getBoundingClientRect().right))
  await expect.poll(async () => (await rightEdge('tab')) - (await rightEdge('tablist'))).toBeLessThanOrEqual(0)
  await expectSameHeight(rows(page), ['Action Required', 'Unpaid'])
})

test('in Indonesian on a phone each capsule keeps to one line, and a long table name can be read whole', async () => {
  const page = await restaurant.phoneOf('owner')
  await restaurant.change((edit) => {
    // The long name is written to the database, so it reaches the open page the way any change by
    // another device does.
    for (const order of edit.objects(order_detail)) if (order.table_no === '5') order.table_no = 'Outdoor 12'
  })
  const table = rows(page).getByText('Outdoor 12', { exact: true })
  await table.waitFor()
  // Text that is cut off still counts in scrollWidth, so a name wider than its box would make
  // scrollWidth exceed clientWidth.
  expect(await table.evaluate((name) => name.scrollWidth <= name.clientWidth)).toBe(true)

  const abroad = await restaurant.phoneOf('owner', warungKemangi)
  await button(abroad, 'Open menu').tap()
  await button(abroad, 'Lock Screen').tap()
  await button(abroad, 'Bahasa').tap()
  await unlock(abroad, warungKemangi.pins.owner)
  const cards = abroad.getByRole('list', { name: 'Berjalan' })
  await expectSameHeight(cards, ['Perlu Tindakan', 'Belum Lunas', 'Siap'])
})

/**
 * A capsule that wraps becomes taller than the others. The heights go into a set, so 24, 24 and 24
 * leave one entry, while 24, 24 and 44 leave two and fail. This compares the capsules with each
 * other, so it needs at least two texts to mean anything.
 */
async function expectSameHeight(cards: Locator, capsules: string[]): Promise<void> {
  const heightOf = async (text: string) => (await cards.getByText(text).first().boundingBox())!.height
  const heights = async () => new Set(await Promise.all(capsules.map(heightOf))).size
  await expect.poll(heights).toBe(1)
}

test('whatever is searched for, the selected card is in sight', async () => {
  const page = await restaurant.tabletOf('owner')
  // False also when no card is selected, because some() on an empty list is false. A card that is
  // only partly within the window does not count as in sight.
  const isInSight = () =>
    selectedRow(page).evaluateAll((cards) =>
      cards.some((card) => {
        const { top, bottom } = card.getBoundingClientRect()
        return top >= 0 && bottom <= innerHeight
      }),
    )
  await openTab(page, 'Past')
  await expect.poll(isInSight).toBe(true)
  // The wheel scrolls whatever lies under the mouse, so the pointer must be over the list first.
  await rows(page).first().hover()
  await page.mouse.wheel(0, 2000)
  await expect.poll(isInSight).toBe(false)
  await page.getByPlaceholder('Enter Invoice Number').fill('DPK')
  await expect.poll(isInSight).toBe(true)
})

test('a finger that comes down on a card and slides away leaves the panel to the selected order', async () => {
  const page = await restaurant.tabletOf('waiter')
  const titleOf = async (row: number) => (await rows(page).nth(row).innerText()).split('\n')[0]
  // Only headings exposed to accessibility are returned. A panel that is prepared but still hidden
  // does not show up here, unlike in madeAhead below, which includes hidden ones.
  const panels = () => page.getByRole('region', { name: /^#/ }).getByRole('heading').allInnerTexts()
  await rows(page).nth(0).click()

  await rows(page).nth(1).hover()
  // Pressing alone already builds the panel of the second order, out of sight. Releasing over the
  // third card makes no click on the second, so the prepared panel must go and the first order
  // stay.
  await page.mouse.down()
  const madeAhead = page.getByRole('heading', { name: await titleOf(1), includeHidden: true })
  await madeAhead.waitFor({ state: 'attached' })
  await rows(page).nth(2).hover()
  await page.mouse.up()
  await madeAhead.waitFor({ state: 'detached' })
  expect(await panels()).toEqual([await titleOf(0)])

  // The button stays down for 100 ms, so the panel is prepared during the press and shown by the
  // click that completes it.
  await rows(page).nth(1).click({ delay: 100 })
  await expect.poll(panels).toEqual([await titleOf(1)])
  await page.getByText(/^Bill Total RM/).waitFor()
})
