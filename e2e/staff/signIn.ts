import type { Page } from 'playwright-core'
import { lookFirst } from './pace'
import { button, isPhone, popup } from './screen'

/** Who logs a device in, and the PINs of those who work there. */
export const dapurPandan = {
  id: '1201',
  email: 'aisyah@dapurpandan.example',
  password: 'nasi-lemak',
  pins: { owner: '2468', manager: '1357', cashier: '3690', waiter: '1212' },
}

export const warungKemangi = {
  ...dapurPandan,
  id: '6201',
  email: 'ratna@warungkemangi.example',
  password: 'nasi-goreng',
}

export type Role = keyof typeof dapurPandan.pins

/** From the log-in screen to the order desk. */
export async function startWork(page: Page, pin = dapurPandan.pins.owner, account = dapurPandan): Promise<void> {
  await logIn(page, account.email, account.password)
  await unlock(page, pin)
}

export async function logIn(page: Page, email: string, password: string): Promise<void> {
  lookFirst(page)
  await page.getByPlaceholder(/email/).fill(email)
  await page.locator('input[type=password]').fill(password)
  await page.keyboard.press('Enter')
}

export async function unlock(page: Page, pin: string): Promise<void> {
  await button(page, '0').waitFor({ timeout: 60_000 })
  await tapPin(page, pin)
  await button(page, /^(Sign In|Masuk)$/).click()
}

/** Locks the device, and a colleague signs in. */
export async function handOver(page: Page, role: Role): Promise<void> {
  if (isPhone(page)) await button(page, 'Open menu').tap()
  await button(page, 'Lock Screen').tap()
  await unlock(page, dapurPandan.pins[role])
}

export async function tapPin(page: Page, pin: string): Promise<void> {
  for (const digit of pin) await button(page, digit).click()
}

/** Somebody has asked for more than they may do alone. */
export async function managerAllows(page: Page): Promise<void> {
  const question = popup(page).getByText('Enter Your 4 Digit PIN')
  await question.waitFor()
  await page.keyboard.type(dapurPandan.pins.manager)
  await question.waitFor({ state: 'detached' })
}

/** Waits until the hidden back office listens for news: what guests do before that rings no bell. */
export async function followsGuests(page: Page): Promise<void> {
  const office = await (await page.locator('iframe').elementHandle())!.contentFrame()
  await office!.waitForFunction(() => sessionStorage.getItem('news'), null, { polling: 100 })
}
