/*
 * Follows the money in one cash drawer across two devices: a tablet takes some out, a phone counts
 * and closes with a manager's approval, and the tablet opens again. Amounts are checked in the
 * records, and after closing on the printed report as well. The steps depend on each other, since
 * the expected figure comes from the balance before the first one.
 */
import { expect, test } from 'vitest'
import { getLocaleNumber } from '../src/common/money'
import { cash_mgt, cash_report } from '../src/database/schema'
import { readPaper } from './paper'
import { openRestaurant } from './restaurant'
import { atDrawer, button, cashierReport, countCash, managerAllows, openCashier } from './staff'

const restaurant = await openRestaurant()

const inDrawer = async () => (await restaurant.records(cash_mgt))[0].cash_in_drawer!

test('what one device takes out, another misses in its count; a manager closes and the report is printed', async () => {
  const [tablet, phone] = [await restaurant.tabletOf('cashier'), await restaurant.phoneOf('owner')]
  // Read before anything is taken out. With 300 in the drawer, 269.50 would be expected.
  const expected = (await inDrawer()) - 30.5

  await atDrawer(tablet, 'Cash Out')
  await managerAllows(tablet)
  await tablet.getByLabel('Amount in RM').fill('30.5')
  // A double press must take the money out once; twice would leave the drawer 30.50 below the
  // expected amount.
  await button(tablet, 'Done').dblclick()
  await expect.poll(inDrawer).toBeCloseTo(expected)

  await atDrawer(phone, 'Close Cashier')
  await button(phone, 'Continue').tap()
  await phone.getByRole('switch').tap()
  await countCash(phone, { '50.00': 2 })
  await button(phone, 'Done').tap()
  await button(phone, 'Re-Tally Amount').tap()
  // The first count is 2 × 50.00 = 100; after the re-tally one more coin of 0.05 makes 100.05.
  await phone.getByRole('group', { name: '0.05' }).getByRole('button').last().tap()
  await phone.getByRole('status').getByText('100.05').waitFor()
  await button(phone, 'Done').tap()
  await button(phone, 'Call Manager').tap()
  await managerAllows(phone)
  await button(cashierReport(phone), 'Print').tap()

  const figures = [
    `EXPECTED CASH IN DRAWER: RM ${getLocaleNumber('MY', expected)}`,
    'ACTUAL CASH IN DRAWER: RM 100.05',
    `EXCESS/SHORT: RM ${getLocaleNumber('MY', 100.05 - expected)}`,
    'CLOSE CASHIER: APPROVED BY AISYAH RAHIM',
  ]
  // Spaces around line breaks are dropped, so that the padding on the paper doesn't matter and
  // whole lines can be compared.
  const lines = async () => (await readPaper(restaurant.address)).Cashier.join('').split(/ *\n */)
  await expect.poll(lines).toEqual(expect.arrayContaining(figures))
  await expect
    .poll(() => restaurant.records(cash_report))
    .toMatchObject([{ actual_cash_in_drawer: '100.05', cash_count_enabled: 1 }])

  await openCashier(tablet, '150')
  await expect.poll(inDrawer).toBe(150)
})
