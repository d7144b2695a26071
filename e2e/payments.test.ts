import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openTablet } from './harness'
import { readPaper } from './paper'
import { button, startWork } from './staff'
import { startSystem, type System } from './system'

// Paying uses up the sample restaurant's open orders, which other tests look at.
let system: System
beforeAll(async () => {
  system = await startSystem()
})
afterAll(() => system?.close())

async function settleAnOrder(): Promise<Page> {
  const page = await openTablet(system.address)
  await startWork(page)
  const open = page.getByRole('listitem').filter({ hasText: 'Confirmed' }).filter({ hasText: 'Unpaid' })
  await open.last().getByRole('button').click()
  await button(page, /^Settle/).click()
  return page
}

test('cash opens the drawer, tells the change and prints the bill; deleting it reopens the bill', async () => {
  const page = await settleAnOrder()
  const cash = page.getByRole('textbox', { name: 'Cash' })
  const due = await cash.inputValue()
  await cash.fill('2000')
  await button(page, 'Done').click()
  await button(page, 'Save and Next').dblclick()

  const success = page.getByRole('dialog').filter({ hasText: 'Paid Successful by' })
  const change = (2000 - Number(due)).toLocaleString('en', { minimumFractionDigits: 2 })
  await success.getByText(`RM ${change}`).waitFor()
  await expect.poll(async () => (await readPaper(system.address)).Cashier, { timeout: 15_000 })
    .toEqual(['[drawer]', expect.stringContaining(change)])

  await button(success, 'Delete').click()
  await button(page.getByRole('dialog').filter({ hasText: 'Delete Payment' }), 'Delete').click()
  await success.waitFor({ state: 'detached' })
  expect(await cash.inputValue()).toBe(due)
})

test('a bill is split and paid guest by guest', async () => {
  const page = await settleAnOrder()
  const guest = (number: number) => page.getByRole('group', { name: `Guest ${number}` })
  await button(page, 'Split Bill').click()
  await button(guest(1), /^X \d/).first().click()
  await button(page, 'Save').click()

  for (const number of [2, 1]) {
    await button(guest(number), 'settle bill').click()
    await button(page, 'MyDebit').click()
    await button(page, /^Pay RM/).click()
    await guest(number).getByText('Paid', { exact: true }).waitFor()
  }
  await button(page, 'Continue').click()
  await button(page, 'Go back to Order Dashboard').click()
  await button(page, 'Create Order').waitFor()
})
