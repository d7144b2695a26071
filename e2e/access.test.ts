import { expect, test } from 'vitest'
import { bundle } from './bundle'
import { openPhone, openTablet } from './harness'
import { openRestaurant } from './restaurant'
import { button, logIn, tapPin } from './staff'

const { address } = await openRestaurant()

test('a morning at the counter: log in, first sync, PIN, clock in, home; then the network goes', async () => {
  const page = await openTablet(address)
  await page.evaluate(() => navigator.serviceWorker.ready)
  await logIn(page, ' aisyah@dapurpandan.example ', 'wrong')
  await page.getByText('Your login details are invalid.').waitFor()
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
  await button(page, 'Clock Out').waitFor()
  await button(page, 'Sign In').click()
  await page.getByRole('tab', { name: /^Running\s*[1-9]/ }).waitFor()

  await page.context().setOffline(true)
  await page.reload()
  await button(page, '1').waitFor()
  await page.keyboard.type('2468')
  await page.keyboard.press('Enter')
  await page
    .getByRole('status')
    .filter({ hasText: /offline/i })
    .waitFor()
  await page.getByRole('tab', { name: /^Running\s*[1-9]/ }).waitFor()
})

test('on a phone in Indonesian, and out again', async () => {
  const page = await openPhone(address)
  await page.getByText('Country & Language').click()
  await page.getByRole('radio', { name: 'Indonesia' }).click()
  await page.getByRole('radio', { name: 'Bahasa' }).click()
  await button(page, 'Update').click()
  await logIn(page, 'ratna@warungkemangi.example', 'nasi-goreng')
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
  for (let digit = 0; digit < 4; digit++) await page.keyboard.press('Backspace')
  await page.getByText('Wrong Pin Entered. Try Again !').waitFor({ state: 'detached' })
  await page.keyboard.type('2222')
  await page.getByRole('dialog').waitFor({ state: 'detached' })
  await page.getByText('1 voided').waitFor()
  await button(page, 'Void a dish').click()
  await page.getByRole('dialog').waitFor()
  expect(await page.getByText('1 voided').count()).toBe(1)
})
