import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openTablet } from './harness'
import { backendOf, readPaper } from './paper'
import { button, dapurPandan, startWork } from './staff'
import { startSystem, type System } from './system'

// Paying uses up the sample restaurants' open orders, which other tests look at.
let system: System
beforeAll(async () => {
  system = await startSystem()
})
afterAll(() => system?.close())

async function settleAnOrder(account = dapurPandan): Promise<Page> {
  const page = await openTablet(system.address)
  await startWork(page, account.pins.owner, account)
  const open = page.getByRole('listitem').filter({ hasText: 'Confirmed' }).filter({ hasText: 'Unpaid' })
  await open.last().getByRole('button').click()
  await button(page, /^Settle/).click()
  return page
}

/** Answers for the bank to the payment that was started last. */
async function guest(outcome: 'pay' | 'fail'): Promise<void> {
  const trials = `${backendOf(system.address)}/trials`
  const waiting = async () => (await (await fetch(`${trials}/state`)).json()).charges[0]?.invoice
  await expect.poll(waiting).toBeDefined()
  await fetch(`${trials}/${outcome}/${await waiting()}`, { method: 'POST' })
}

const billsPaidBy = (method: string) => async () =>
  (await readPaper(system.address)).Cashier.filter((slip) => slip.includes(method)).length

test('a voucher pays a part, DuitNow fails, and the card terminal takes the rest', async () => {
  const page = await settleAnOrder()
  await button(page, 'Voucher').click()
  await button(page, /^Birthday/).click()
  await page.getByPlaceholder('Enter Code').fill(' BIRTHDAY10 ')
  await button(page, 'Apply').click()

  await button(page, 'DuitNow').click()
  await page.getByRole('img', { name: 'QR code' }).waitFor()
  await guest('fail')
  await button(page.getByRole('dialog'), 'Close').click()

  const due = await page.getByRole('textbox', { name: 'Cash' }).inputValue()
  await button(page, 'Corvana Credit Card Terminal').click()
  await button(page, 'Cancel Payment').click()
  await guest('pay')
  await page.getByText(`RM ${due} Received in your account successfully.`).waitFor()
  await page.getByText('Paid Successful by').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(1)
  await expect.poll(billsPaidBy('Card Terminal'), { timeout: 15_000 }).toBe(1)
  expect(await billsPaidBy('DuitNow')()).toBe(0)
})

test('the QRIS page closes when its invoice is paid, and the bill is printed', async () => {
  const page = await settleAnOrder({ ...dapurPandan, email: 'ratna@warungkemangi.example', password: 'nasi-goreng' })
  await button(page, 'Online QRIS').click()
  await page.getByRole('region', { name: 'Online QRIS' }).frameLocator('iframe').getByRole('heading').waitFor()
  await guest('pay')
  await page.getByText('Paid Successful by').waitFor()
  await page.getByRole('region', { name: 'Online QRIS' }).waitFor({ state: 'detached' })
  await expect.poll(billsPaidBy('QRIS'), { timeout: 15_000 }).toBe(1)
})
