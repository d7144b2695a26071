import type { Locator, Page } from 'playwright-core'
import { button } from './screen'

/** The line at the top of every screen, when what it tells of begins like this. */
export const noticeLine = (page: Page, text: string): Locator => page.getByRole('alert').filter({ hasText: text })

/** What tells of money that has come in too much. */
export const refundNotice = (page: Page): Locator => noticeLine(page, 'Give back RM')

/** The dockets that aren't on paper, as the list names them. */
export const lostDockets = (page: Page): Locator => page.getByRole('listitem').filter({ hasText: 'Not printed: ' })

export async function unfoldNotices(page: Page): Promise<void> {
  await page.getByRole('alert').getByRole('button', { expanded: false }).tap()
  // Nobody can have read them sooner.
  await page.waitForTimeout(500)
}

export async function answerRefund(page: Page, answer: 'in cash' | 'without cash' | 'Later'): Promise<void> {
  await refundNotice(page).waitFor()
  await unfoldNotices(page)
  await button(page, answer === 'Later' ? answer : new RegExp(`^Give back RM [\\d.]+ ${answer}$`)).tap()
  await page.getByRole('alert').waitFor({ state: 'detached' })
}

/** What staff are told of dockets that aren't on paper; it stays as it is. */
export async function readLostDockets(page: Page): Promise<string[]> {
  if (!(await noticeLine(page, 'Not printed').isVisible())) return []
  await unfoldNotices(page)
  const texts = await lostDockets(page).allInnerTexts()
  await page.keyboard.press('Escape')
  return texts
}
