import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openPhone, openTablet } from './harness'
import { readPaper } from './paper'
import { onTheNetwork, openRestaurant } from './restaurant'
import { button, followsGuests, logIn, startWork } from './staff'

const restaurant = await openRestaurant(onTheNetwork)

const officeOf = (page: Page) => page.frameLocator('iframe').locator('body')
const pressBack = (page: Page) => page.evaluate(() => history.back())

test('the embedded back office notifies while hidden, prints, downloads, goes back and logs out', async () => {
  const page = await openTablet(restaurant.address)
  const office = officeOf(page)
  const notes: string[] = []
  await page.context().grantPermissions(['notifications'])
  await page.exposeFunction('note', (text: string) => notes.push(text))
  await page.evaluate('ServiceWorkerRegistration.prototype.showNotification = (_, { body }) => note(body); 0')
  await startWork(page)
  await office.getByText('Latest orders').waitFor({ state: 'attached' })
  await followsGuests(page)
  await restaurant.tryOut('call')
  await expect.poll(() => notes).toContain('New Service request on Table No 3')

  await page.getByRole('navigation').getByLabel('Reports').click()
  await office.getByRole('link', { name: 'Messages' }).click()
  await office.getByRole('log').getByText('user_permissions').waitFor()
  await button(office, 'End of day').click()
  const slips = async () => (await readPaper(restaurant.address)).Cashier.join()
  await expect.poll(slips).toContain('End of Day Report')
  const [download] = await Promise.all([page.waitForEvent('download'), button(office, 'Dishes').click()])
  expect(download.suggestedFilename()).toMatch(/^dish_report_[\d-]+\.csv$/)

  await pressBack(page)
  await office.getByText('Sales by day').waitFor()
  await office.getByRole('link', { name: 'Messages' }).click()
  await button(office, 'Log out').click()
  await page.getByPlaceholder(/email/).waitFor()
})

test("a phone in the restaurant's network works in web mode", async () => {
  const counter = await openTablet(restaurant.address)
  await counter.goto(new URL('/devices', counter.url()).href)
  const address = await counter.getByText(/^http:/).textContent()
  const phone = await openPhone(`${address}/#${await counter.locator('.code').textContent()}`)
  const office = officeOf(phone)
  await logIn(phone, 'express@dapurpandan.example', 'roti-canai')
  await office.getByRole('link', { name: 'Messages' }).click()
  await office.getByRole('log').getByText('"printer_status":1').first().waitFor()
  await button(office, 'Bahasa').click()
  await button(office, 'Log out').click()
  await phone.getByPlaceholder('Masukkan alamat email Anda').waitFor()
})
