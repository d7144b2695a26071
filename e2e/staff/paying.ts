import type { Locator, Page } from 'playwright-core'
import { panel } from './desk'
import { button, popup, startingWith } from './screen'

/** From the selected order to the payment screen. */
export const settle = (page: Page): Promise<void> => button(panel(page), 'Settle').tap()

export const cashField = (page: Page): Locator => page.getByRole('textbox', { name: 'Cash' })

/** Takes the guest's notes, and tells the change that the screen asks for. */
export async function payCash(page: Page, handedOver: string): Promise<string> {
  await cashField(page).fill(handedOver)
  await button(page, 'Done').tap()
  const change = await page.getByRole('dialog', { name: 'Return Balance Amount' }).getByText(/^RM /).innerText()
  await button(page, 'Save and Next').tap()
  return change
}

/** All that is due, by a card or wallet that is read at the counter. */
export async function payBy(page: Page, method: string): Promise<void> {
  await button(page, method).tap()
  await button(page, /^Pay RM/).tap()
}

export async function redeemVoucher(page: Page, title: string, code: string): Promise<void> {
  await button(page, 'Voucher').tap()
  await button(page, startingWith(title)).tap()
  await page.getByPlaceholder('Enter Code').fill(code)
  await button(page, 'Apply').tap()
  await page.getByPlaceholder('Enter Code').waitFor({ state: 'detached' })
}

export const paidPopup = (page: Page): Locator => popup(page).filter({ hasText: 'Paid Successful by' })

export const backToDesk = (page: Page): Promise<void> => button(page, 'Go back to Order Dashboard').tap()

export const guest = (page: Page, number: number): Locator => page.getByRole('group', { name: `Guest ${number}` })

/** Hands one portion on to the next guest. The dish is told by its price, which stands on that half of its row. */
export const passOn = (page: Page, from: number, price: string): Promise<void> =>
  guest(page, from)
    .getByRole('button', { name: `RM ${price}` })
    .tap()

export const settleGuest = (page: Page, number: number): Promise<void> =>
  button(guest(page, number), 'settle bill').tap()
