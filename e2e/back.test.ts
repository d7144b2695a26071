/*
 * Plays a user on a phone who goes back by swiping, through ordering, the cash drawer, an incoming
 * order and bill splitting. Where something has been entered, two swipes must leave it on the
 * screen; where nothing has, one must close the popup. The steps share one page and build on each
 * other, so a popup that stays open or closes wrongly makes a later tap fail.
 */
import type { Locator, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { openRestaurant } from './restaurant'
import {
  atDrawer,
  backToList,
  beginOrder,
  button,
  cashField,
  countCash,
  guest,
  openTable,
  popup,
  settle,
  showCart,
} from './staff'

const restaurant = await openRestaurant()

test('on a phone two swipes from the edge leave what has been entered; where nothing was, one closes', async () => {
  const page = await restaurant.phoneOf('owner')
  const field = (name: string) => page.getByRole('textbox', { name })
  // The wait comes first because isVisible doesn't wait: it tells what is there right after the
  // second swipe. The locator's text is the message, so that a failure names the entry that got
  // lost.
  const holds = async (entered: Locator) => {
    await entered.waitFor()
    await swipeBack(page)
    await swipeBack(page)
    expect(await entered.isVisible(), String(entered)).toBe(true)
  }
  const type = async (into: Locator, text: string) => {
    await into.fill(text)
    await holds(into)
  }
  const close = () => button(page, 'Close').last().tap()

  await beginOrder(page)
  await page.getByPlaceholder('Search Item').fill('Teh Tarik')
  await button(page, /^Teh Tarik/).tap()
  await page.getByRole('checkbox', { name: 'Ais' }).tap()
  await holds(page.getByRole('checkbox', { name: 'Ais', checked: true }))
  await close()
  await swipeBack(page)
  await button(page, 'Open Item').tap()
  await button(page, /^Nasi Tambah Separuh/).tap()
  await holds(field('Price'))
  await button(page, /^Nasi Tambah Separuh/).tap()
  await type(field('Price'), '12')
  await close()
  await showCart(page)
  await button(page, /Customer$/).tap()
  await type(field('Customer Name'), 'Daniel')
  await button(page, 'Save').tap()
  await button(page, /^Daniel/).waitFor()
  // The customer has been saved, so one swipe is enough to close the popup. The cart itself then
  // holds, though it has 0 items, because it has a customer.
  await swipeBack(page)
  await popup(page).waitFor({ state: 'detached' })
  await holds(button(page, /^0 Items/))
  await page.getByText('To leave, press "Exit" in the cart').waitFor()
  await showCart(page)
  await button(page, 'Exit').tap()

  await button(page, 'Generate Dynamic QR').tap()
  await button(popup(page), '9').tap()
  await holds(page.getByRole('button', { name: '9', exact: true, pressed: true }))
  await close()

  await atDrawer(page, 'Cash In')
  await swipeBack(page)
  await button(page, 'Cash In').tap()
  await type(field('Amount in RM'), '30')
  await close()
  await button(page, 'Close Cashier').tap()
  await button(page, 'Continue').tap()
  await page.getByRole('switch').tap()
  // Two notes of 50.00 make 100. One swipe closes this count, yet the status must show 100 again
  // once the count is reopened.
  await countCash(page, { '50.00': 2 })
  await swipeBack(page)
  await popup(page).waitFor({ state: 'detached' })
  await atDrawer(page, 'Close Cashier')
  await button(page, 'Continue').tap()
  await page.getByRole('status').getByText('100').waitFor()
  await close()

  await openTable(page, '8')
  await button(page, 'Decline').tap()
  await type(field('Other Reason'), 'No prawns')
  await button(page, 'Exit').tap()
  await backToList(page)
  await openTable(page, '4')
  await settle(page)
  await button(page, 'Split Bill').tap()
  await button(guest(page, 1), /^X \d/).first().tap()
  await holds(guest(page, 2))
  await button(page, 'Back').tap()
  await type(cashField(page), '5')
})

/** Each swipe from the edge of an Android phone is the browser's Back. The app then goes forward again. */
const swipeBack = (page: Page): Promise<void> =>
  page.evaluate(
    () =>
      new Promise((resolve) => {
        // The swipe is over when a popstate brings back the state from before it. The first
        // popstate, from going back, has another state and is passed over.
        const place = history.state
        const follow = () => history.state === place && resolve()
        window.addEventListener('popstate', follow)
        history.back()
      }),
  )
