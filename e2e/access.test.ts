import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { order_detail } from '../src/database/schema'
import { bundle } from './bundle'
import { openPhone, openTablet } from './harness'
import { openRestaurant } from './restaurant'
import { button, logIn, popup, takeOrder, tapPin, textOf } from './staff'

const restaurant = await openRestaurant()
const { address } = restaurant

test('a morning at the counter: log in, first sync, PIN, clock in, home; then the network goes', async () => {
  const page = await openTablet(address)
  await page.evaluate(() => navigator.serviceWorker.ready)
  await logIn(page, ' aisyah@dapurpandan.example ', 'wrong')
  await page.getByText('Your login details are invalid.').waitFor()
  const place = await button(page, 'Login').boundingBox()
  await page.locator('input[type=password]').fill('nasi-lema')
  await page.getByText('Your login details are invalid.').waitFor({ state: 'detached' })
  expect(await button(page, 'Login').boundingBox(), 'where staff are about to tap').toEqual(place)
  await logIn(page, ' aisyah@dapurpandan.example ', 'nasi-lemak')

  await page.getByRole('progressbar').waitFor()
  await tapPin(page, '9999')
  await page.getByText('Invalid Pin').waitFor()
  await page.keyboard.press('Escape')
  await page.goBack({ waitUntil: 'commit' }).catch(() => {})
  for (let digit = 0; digit < 4; digit++) await button(page, 'Delete').click()
  await tapPin(page, '56567')
  await page.getByText('Hi, Jason Lim').waitFor()

  await button(page, 'Clock In').click()
  await button(page, 'Clock In Now').dblclick()
  await page.getByText('Jason Lim! You are Clocked In').waitFor()
  await page.keyboard.press('Escape')
  await button(page, 'Clock Out').click()
  await button(page.getByRole('dialog'), 'Clock Out').click()
  await page.getByText('Jason Lim! You are Clocked Out').waitFor()
  await page.keyboard.press('Escape')
  expect(await button(page, 'Sign In').count()).toBe(0)
  await tapPin(page, '5656')
  await button(page, 'Sign In').click()
  await page.getByRole('tab', { name: /^Running\s*[1-9]/ }).waitFor()

  await page.context().setOffline(true)
  await page.reload()
  await button(page, '1').waitFor()
  await page.keyboard.type('2468')
  await page.keyboard.press('Enter')
  await offlineLine(page).waitFor()
  await page.getByRole('tab', { name: /^Running\s*[1-9]/ }).waitFor()
})

test('a log-out first sends what was done without the server, and asks only if it cannot', async () => {
  const page = await restaurant.tabletOf('owner')
  await restaurant.tryOut('go-away')
  const number = await takeOrder(page, '3', ['Sirap Bandung'])
  await button(page, 'Lock Screen').tap()
  await button(page, 'Logout').tap()
  const question = popup(page).filter({ hasText: 'Not at the server yet' })
  expect(await textOf(question)).toContain(`orders #${number}.`)
  await button(question, 'Go Back').tap()

  await restaurant.tryOut('come-back')
  await offlineLine(page).waitFor({ state: 'detached' })
  await button(page, 'Logout').tap()
  await page.getByPlaceholder(/email/).waitFor()
  expect(await restaurant.records(order_detail, { order_seq: number })).toHaveLength(1)
})

const offlineLine = (page: Page) => page.getByRole('status').filter({ hasText: 'Please check' })

test('on a phone in Indonesian, and out again', async () => {
  const page = await openPhone(address)
  await page.getByText('Country & Language').click()
  await page.getByRole('radio', { name: 'Indonesia' }).click()
  await page.getByRole('radio', { name: 'Bahasa' }).click()
  await button(page, 'Update').click()
  await logIn(page, 'ratna@warungkemangi.example', 'nasi-goreng')
  await tapPin(page, '3434')
  await page.getByText('Hai, Putri Lestari').waitFor()
  expect(await page.locator('html').getAttribute('lang')).toBe('id')
  await button(page, 'Masuk').click()

  await button(page, 'Buka menu').click()
  await button(page, 'Kunci Layar').click()
  await button(page, '1').waitFor()
  expect(await page.getByText('Hai, Putri Lestari').count()).toBe(0)
  await button(page, 'Keluar').click()
  await page.getByPlaceholder('Masukkan alamat email Anda').waitFor()
  await page.reload()
  await page.getByPlaceholder('Masukkan alamat email Anda').waitFor()
})

test('a refused action waits for the PIN of somebody who may allow it, and goes on once', async () => {
  const page = await openTablet(address)
  await page.getByPlaceholder(/email/).waitFor()
  await page.addScriptTag({ content: await bundle('e2e/pages/guardedAction.tsx'), type: 'module' })
  await button(page, 'Void a dish').dblclick()
  await page.keyboard.type('1111')
  await page.getByText('Wrong Pin Entered. Try Again !').waitFor()
  await page.evaluate(() => window.screens.push('order', { name: 'Lock', id: 'lock' }))
  await page.getByText('Wrong Pin Entered. Try Again !').waitFor({ state: 'detached' })
  await page.evaluate(() => window.screens.pop('lock'))
  await page.getByRole('dialog').waitFor()
  const boxes = page.getByRole('dialog').locator('input')
  expect(await boxes.evaluateAll((inputs: HTMLInputElement[]) => inputs.map(({ value }) => value).join(''))).toBe('')
  await boxes.first().focus()
  await page.keyboard.type('2222')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.getByText('1 voided').waitFor()
  await button(page, 'Void a dish').click()
  await page.getByRole('dialog').waitFor()
  expect(await page.getByText('1 voided').count()).toBe(1)
})
