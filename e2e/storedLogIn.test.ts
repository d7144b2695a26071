import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { expect, inject, onTestFinished, test } from 'vitest'
import { openRestaurant } from './restaurant'
import { atDrawer, button, dapurPandan, managerAllows, openTable, tablet, unlock, voidDish } from './staff'
import { lookFirst } from './staff/pace'

const { address } = await openRestaurant()

test('a browser that keeps the log-in fills in the log-in, and nothing that staff type after it', async () => {
  const profile = await mkdtemp(join(tmpdir(), 'corvana-profile-'))
  const browser = await chromium.launchPersistentContext(profile, {
    ...tablet,
    executablePath: inject('browserPath'),
    args: ['--no-sandbox'],
    // A browser that is driven by a program otherwise keeps no passwords.
    ignoreDefaultArgs: ['--enable-automation'],
  })
  onTestFinished(async () => {
    await browser.close()
    await rm(profile, { recursive: true, force: true })
  })
  const page = await browser.newPage()
  lookFirst(page)
  await page.goto('chrome://password-manager/passwords')
  const { email: username, password } = dapurPandan
  const login = { url: new URL(address).origin, username, password, note: '', useAccountStore: false }
  await page.evaluate(`chrome.passwordsPrivate.addPassword(${JSON.stringify(login)})`)

  await page.goto(address)
  await expect.poll(() => page.getByPlaceholder(/email/).inputValue()).toBe(username)
  await page.getByRole('textbox', { name: 'Password' }).press('Enter')
  await unlock(page, dapurPandan.pins.cashier)

  await openTable(page, '7')
  await voidDish(page, 'Char Kuey Teow Telur Itik', 'Dish Out Of Stock', managerAllows)
  await atDrawer(page, 'Close Cashier')
  await managerAllows(page)
  await button(page, 'Continue').waitFor()
  expect(await page.getByPlaceholder('Enter Invoice Number').inputValue()).toBe('')
})
