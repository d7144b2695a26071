import { afterAll, beforeAll, expect, test } from 'vitest'
import { openTablet } from './harness'
import { readPaper } from './paper'
import { button, startWork } from './staff'
import { startSystem, type System } from './system'

// The other files count on the sample's orders as they are.
let system: System
beforeAll(async () => void (system = await startSystem()))
afterAll(() => system.close())

test('an order from a platform comes in by its id; one at a table is moved, counted and given a discount', async () => {
  const page = await openTablet(system.address)
  await startWork(page)
  const popup = page.getByRole('dialog')

  await button(page, 'Create Order').click()
  await button(popup, 'Foodpanda').click()
  await popup.getByRole('textbox').fill('none')
  await popup.getByText('Order id not found. Please try again.').waitFor()
  await popup.getByRole('textbox').fill('4711')
  await button(page, / FP Action Required/).first().waitFor()
  await popup.waitFor({ state: 'hidden' })

  await button(page, /Order 7 Confirmed/).click()
  await button(page, 'Table 7').click()
  await button(popup, '10').click()
  const slips = async () => Object.values(await readPaper(system.address)).flat().join()
  await expect.poll(slips, { timeout: 20_000 }).toContain('OLD: 7 ----> NEW: 10')

  await button(page, 'Edit').click()
  await popup.getByRole('textbox').fill('12')
  await button(popup, 'Save').click()
  await page.getByText('12 PAX').waitFor()

  await button(page, 'Add Discount').click()
  await popup.getByRole('tab', { name: 'Flat Cash Discount' }).click()
  await popup.getByPlaceholder('Enter Discount Values').fill('12,50')
  expect(await button(popup, 'Apply').isDisabled()).toBe(true)
  await popup.getByPlaceholder('Enter Discount Values').fill('12.50')
  await button(popup, 'Apply').click()
  await page.getByText(/FLAT RM 12.50/).waitFor()
})
