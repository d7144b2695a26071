/*
 * Checks that dockets which a page could not hand to the host are printed after it starts again,
 * and none of them twice. The test holds back each print call, makes changes that call for paper,
 * ends the page, and then opens the app two times on the same browser data. Each time the paper
 * has to match one fixed list.
 */
import { expect, test } from 'vitest'
import { openRestaurant } from './restaurant'
import {
  addDishes,
  button,
  choose,
  dapurPandan,
  moveToTable,
  openTable,
  panel,
  popup,
  sendToKitchen,
  takeOrder,
  unlock,
  voidDish,
} from './staff'

const restaurant = await openRestaurant()

test('what a page owes the kitchen when it ends is on paper after its restart, each docket once', async () => {
  const page = await restaurant.tabletOf('manager')
  // Whatever is written now, the page will have ended before the host hears of its dockets.
  await page.route('**/host/call/printDockets', () => {})

  await takeOrder(page, '3', ['Rendang Daging Tok', 'Sirap Bandung'])
  await button(panel(page), 'Add Item').tap()
  await addDishes(page, ['Kangkung Belacan'])
  await sendToKitchen(page)
  await openTable(page, '3')
  await voidDish(page, 'Sirap Bandung', 'Dish Out Of Stock')
  await moveToTable(page, '10')
  await openTable(page, '8')
  await button(panel(page), 'Accept').tap()
  await openTable(page, '2')
  await button(panel(page), 'Decline').tap()
  await choose(page, 'Fake Order')
  await button(page, 'Decline Order').tap()
  await popup(page).waitFor({ state: 'detached' })
  // Nothing may be on paper yet, else the dockets found later would not prove that the restart
  // printed them.
  expect(await restaurant.paperLeft()).toEqual([])

  const news = /CANCELED|DECLINED|OLD: 3 -+> NEW: 10/
  // Reduces each slip to the one thing that tells it apart. News comes first: a slip with both
  // "CANCELED" and "TABLE NO: 3" counts as "CANCELED", and the table is used only when there is no
  // news. Sorting makes the order of printing irrelevant, so the list below must be sorted as
  // well.
  const dockets = async () =>
    (await restaurant.paperLeft()).map((slip) => (news.exec(slip) ?? /TABLE NO: \w+/.exec(slip))?.[0]).sort()
  const due = [
    'CANCELED',
    'DECLINED',
    'OLD: 3 ----> NEW: 10',
    'TABLE NO: 3',
    'TABLE NO: 3',
    'TABLE NO: 3',
    'TABLE NO: 8',
    'TABLE NO: 8',
  ]
  // The page must be gone before the route is lifted, so that it cannot deliver its dockets while
  // it is still the old one.
  await page.goto('about:blank')
  await page.unrouteAll({ behavior: 'ignoreErrors' })
  for (let restarts = 0; restarts < 2; restarts++) {
    await page.goto(restaurant.address)
    await unlock(page, dapurPandan.pins.manager)
    // Orders are listed once the database runs, which is when debts are seen to.
    await openTable(page, '10')
    await expect.poll(dockets).toEqual(due)
  }
  const calledOff = (await restaurant.paperLeft()).filter((slip) => /CANCELED|DECLINED/.test(slip))
  // Both the cancellation and the refusal must carry this name; the filter leaves the slips that
  // do not.
  expect(calledOff.filter((slip) => !slip.includes('TAN WEI MING'))).toEqual([])
  expect(await page.getByRole('alert').filter({ hasText: 'Not printed' }).count()).toBe(0)
})
