import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { oc, order_detail, rd } from '../src/database/schema'
import { bundle } from './bundle'
import { openPhone, openTablet } from './harness'
import { openRestaurant } from './restaurant'
import {
  addDishes,
  beginOrder,
  button,
  dapurPandan,
  logIn,
  openTable,
  panel,
  popup,
  sendToKitchen,
  showCart,
  takeOrder,
  tapPin,
  textOf,
  unlock,
} from './staff'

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
  await page.keyboard.type('56567')
  await page.getByText('Hi, Jason Lim').waitFor()

  await button(page, 'Clock In').click()
  await button(page, 'Clock In Now').dblclick()
  await page.getByText('Jason Lim! You are Clocked In').waitFor()
  await page.keyboard.press('Escape')
  await popup(page).waitFor({ state: 'detached' })
  expect(await button(page, 'Sign In').count()).toBe(0)
  await tapPin(page, '9999')
  await page.getByText('Invalid Pin').waitFor()
  expect(await button(page, 'Sign In').count()).toBe(0)
  await page.waitForTimeout(500)
  await tapPin(page, '1212')
  await page.getByText('Hi, Hafiz Osman').waitFor()
  await button(page, 'Clock Out').click()
  await popup(page).getByText('Last Clocked In:').waitFor()
  await page.keyboard.press('Escape')
  await tapPin(page, '5656')
  await button(page, 'Clock Out').click()
  await button(page.getByRole('dialog'), 'Clock Out').click()
  await page.getByText('Jason Lim! You are Clocked Out').waitFor()
  await page.keyboard.press('Escape')
  await tapPin(page, '1212')
  await page.getByText('Hi, Hafiz Osman').waitFor()
  // Hafiz has left, and his PIN still stands there.
  await page.waitForTimeout(500)
  await tapPin(page, '5656')
  await page.getByText('Hi, Jason Lim').waitFor()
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

test('after an automatic lock staff find their work as it was, and a colleague nothing of it', async () => {
  const setIdleSeconds = (lock_screen_idle: number) =>
    restaurant.change((edit) => {
      Object.assign(edit.objects(rd)[0].settings!.global!, { lock_screen_idle, lock_screen_timeout: 1 })
    })
  const page = await restaurant.phoneOf('waiter')
  const lockItself = async () => {
    await setIdleSeconds(1)
    await button(page, 'Logout').waitFor({ timeout: 60_000 })
    await setIdleSeconds(300)
  }
  const { waiter, cashier } = dapurPandan.pins

  await beginOrder(page)
  await addDishes(page, ['Sirap Bandung', 'Nasi Putih'])
  await showCart(page)
  await button(page, /Customer$/).tap()
  await page.getByLabel('Customer Name').fill('Mei')
  await lockItself()
  await unlock(page, waiter)
  expect(await page.getByLabel('Customer Name').inputValue()).toBe('Mei')
  await button(page, 'Save').tap()
  await sendToKitchen(page, { table: 'V2', guests: 2 })

  for (const place of [0, 1]) await page.getByRole('checkbox').nth(place).tap()
  await button(page, 'Merge Bill').waitFor()
  await openTable(page, 'V2')
  await button(panel(page), 'Add Item').tap()
  await addDishes(page, ['Nasi Putih'])
  await lockItself()
  await unlock(page, cashier)
  await button(page, 'Create Order').tap()
  await popup(page).getByText('Select Order Type').waitFor()
  await lockItself()
  await unlock(page, waiter)
  await button(page, /^1 Item /).waitFor()
  expect(await popup(page).count()).toBe(0)

  // After a day of rest the device has dropped the cart.
  await lockItself()
  await restaurant.change((edit) => edit.objects(oc).forEach(({ _id }) => edit.delete(oc, _id)))
  await unlock(page, waiter)
  await button(page, 'Create Order').waitFor()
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
  await button(page, 'Catat Datang').tap()
  await button(page, 'Catat Datang Sekarang').tap()
  await popup(page).getByText('Putri Lestari! Anda Tercatat Datang').waitFor()
  await button(popup(page), 'Tutup').tap()
  await tapPin(page, '1212')
  await page.getByText('Hai, Agus Santoso').waitFor()
  await button(page, 'Catat Pulang').tap()
  await button(popup(page), 'Catat Pulang').tap()
  await popup(page).getByText('Agus Santoso! Anda Tercatat Pulang').waitFor()
  await button(popup(page), 'Tutup').tap()
  await tapPin(page, '3434')
  await page.getByText('Hai, Putri Lestari').waitFor()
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
  const typed = () => boxes.evaluateAll((inputs: HTMLInputElement[]) => inputs.map(({ value }) => value).join(''))
  expect(await typed()).toBe('')
  await boxes.first().focus()
  await page.keyboard.type('23456')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.getByText('1 voided').waitFor()
  await button(page, 'Void a dish').click()
  await page.getByRole('dialog').waitFor()
  expect(await page.getByText('1 voided').count()).toBe(1)
  await page.keyboard.type('1111')
  await page.getByText('Wrong Pin Entered. Try Again !').waitFor()
  await page.keyboard.type('23')
  await expect.poll(typed).toBe('23')
  await page.keyboard.type('45')
  await page.getByText('2 voided').waitFor()

  // One key was pressed twice. What is left of that spoils nothing.
  await button(page, 'Void a dish').click()
  await page.getByRole('dialog').waitFor()
  await page.keyboard.type('23345')
  await expect.poll(typed).toBe('5')
  await page.keyboard.type('2345')
  await page.getByText('3 voided').waitFor()

  // A keyboard that composes says the digit of the last box once more before the next one.
  await button(page, 'Void a dish').click()
  await page.getByRole('dialog').waitFor()
  await page.keyboard.type('234')
  const keyboard = await page.context().newCDPSession(page)
  for (const text of ['4', '42']) {
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  }
  await expect.poll(typed).toBe('2')
  // Some keys are taken back in a box, others from the empty one after it.
  await page.keyboard.type('34')
  await page.keyboard.press('Backspace')
  await page.keyboard.type('46')
  await page.keyboard.press('Backspace')
  await page.keyboard.type('5')
  await page.getByText('4 voided').waitFor()
})
