import { expect, test } from 'vitest'
import { OrderStatus } from '../src/common/orderStatus'
import { order_detail } from '../src/database/schema'
import { readPaper } from './paper'
import { openRestaurant } from './restaurant'
import { button, moveToTable, openTable } from './staff'

const restaurant = await openRestaurant()

test('an order from a platform comes in by its id; one at a table is moved, counted, discounted and deleted', async () => {
  const page = await restaurant.tabletOf('owner')
  const popup = page.getByRole('dialog')

  await button(page, 'Create Order').click()
  await button(popup, 'Foodpanda').click()
  await popup.getByRole('textbox').fill('none')
  await popup.getByText('Order id not found. Please try again.').waitFor()
  await popup.getByRole('textbox').fill('4711')
  await button(page, / FP Action Required/)
    .first()
    .waitFor()
  await popup.waitFor({ state: 'hidden' })

  const order_seq = await openTable(page, '7')
  await moveToTable(page, '10')
  const slips = async () =>
    Object.values(await readPaper(restaurant.address))
      .flat()
      .join()
  await expect.poll(slips).toContain('OLD: 7 ----> NEW: 10')

  await button(page, 'Edit').click()
  await popup.getByRole('textbox').fill('12')
  // Another till counts them too.
  await restaurant.change((edit) => {
    edit.objects(order_detail, { order_seq })[0].pax = 9
  })
  await page.getByText('9 PAX').waitFor()
  await button(popup, 'Save').click()
  await page.getByText('12 PAX').waitFor()

  await button(page, 'Add Discount').click()
  await popup.getByRole('tab', { name: 'Flat Cash Discount' }).click()
  await popup.getByPlaceholder('Enter Discount Values').fill('12,50')
  expect(await button(popup, 'Apply').isDisabled()).toBe(true)
  await popup.getByPlaceholder('Enter Discount Values').fill('12.50')
  await button(popup, 'Apply').click()
  await page.getByText(/FLAT RM 12.50/).waitFor()

  await button(page, 'Sirap Bandung').click()
  await button(popup, 'Apply').waitFor()
  await restaurant.change((edit) => {
    const [order] = edit.objects(order_detail, { order_seq })
    order.items = order.items.filter(({ item_name }) => item_name !== 'Sirap Bandung')
  })
  expect(await button(popup, 'Dish Voided').isDisabled()).toBe(true)

  await page.keyboard.press('Escape')
  await button(page, 'Delete Order').click()
  await button(popup, 'Delete').waitFor()
  await restaurant.change((edit) => {
    edit.objects(order_detail, { order_seq })[0].order_status = OrderStatus.Deleted
  })
  expect(await button(popup, 'Order Deleted').isDisabled()).toBe(true)
})
