import { expect, test } from 'vitest'
import { readPaper } from './paper'
import { openRestaurant } from './restaurant'
import { button, choose, managerAllows, openTable, panel, popup, voidDish } from './staff'

const restaurant = await openRestaurant()

const slipCount = async () => Object.values(await readPaper(restaurant.address)).flat().length

test('a waiter accepts and cooks an order, a second till sees it, and its bill takes a manager', async () => {
  const [waiter, owner] = [await restaurant.tabletOf('waiter'), await restaurant.tabletOf('owner')]
  const title = (await panel(waiter).getAttribute('aria-label'))!
  const slips = await slipCount()

  await button(waiter, 'Accept').click()
  await expect.poll(slipCount).toBeGreaterThan(slips)
  await button(waiter, 'Start Preparing').click()
  await button(waiter, 'Mark Prepared').click()
  await owner.getByRole('region', { name: title }).getByText('Prepared', { exact: true }).waitFor()

  await button(waiter, 'Complete Order').click()
  await managerAllows(waiter)
  await button(waiter, 'View Order Details').click()
  await waiter.getByRole('dialog').getByRole('heading', { name: title }).waitFor()
})

test('declining added dishes leaves the order with its earlier ones and a smaller bill', async () => {
  const page = await restaurant.tabletOf('owner')
  await openTable(page, '8')
  const total = panel(page).getByText(/^Bill Total RM/)
  await panel(page)
    .getByText(/items and billing are updated/)
    .waitFor()
  const before = await total.innerText()

  await button(page, 'Decline').click()
  await button(page, 'Decline Order').click()
  await page.getByText('Please select decline reason').waitFor()
  await choose(page, 'Fake Order')
  await button(page, 'Decline Order').click()

  await panel(page).getByText('(Declined)').first().waitFor()
  await expect.poll(() => total.innerText()).not.toBe(before)
})

test('a dish that a colleague has voided meanwhile is still named, and cannot be voided again', async () => {
  const [slow, quick] = await Promise.all([restaurant.tabletOf('owner'), restaurant.tabletOf('manager')])
  await Promise.all([openTable(slow, '6'), openTable(quick, '6')])
  const single = panel(slow).getByRole('listitem').filter({ hasText: /X 1RM/ }).first()
  const dish = await single.getByRole('button').first().innerText()

  await button(slow, `Void Dish: ${dish}`).tap()
  await voidDish(quick, dish, 'Dish Out Of Stock')

  await expect.poll(() => button(slow, 'Dish Voided').isDisabled()).toBe(true)
  expect(await popup(slow).innerText()).toContain(`void ${dish} from`)
})
