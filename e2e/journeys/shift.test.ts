import { expect, test } from 'vitest'
import { cash_mgt, cash_report } from '../../src/database/schema'
import { openRestaurant } from '../restaurant'
import { cookAndComplete, openOrder, panel, voidDish } from '../staff/desk'
import { atDrawer, cashierReport, countCash, enterCash, openCashier } from '../staff/drawer'
import { takeOrder } from '../staff/ordering'
import { backToDesk, payCash, settle } from '../staff/paying'
import { button, openTab, popup, textOf } from '../staff/screen'
import { managerAllows } from '../staff/signIn'

const restaurant = await openRestaurant()

test("a cashier's shift, from the float to a report that adds up", async () => {
  // The shift before has ended.
  const closed = { active_epoch: null, cash_in_drawer: 0 }
  await restaurant.change((edit) => void Object.assign(edit.objects(cash_mgt)[0], closed))
  const inDrawer = () => expect.poll(async () => (await restaurant.records(cash_mgt))[0].cash_in_drawer)
  const cashier = await restaurant.tabletOf('cashier')

  await openCashier(cashier, '150')
  await restaurant.opensDrawer()
  await restaurant.prints('Cashier', ['OPEN CASHIER', 'STAFF NAME: PRIYA NAIR', 'AMOUNT: RM 150.00'])

  await atDrawer(cashier, 'Cash In')
  await enterCash(cashier, '20', 'Tip')
  await restaurant.opensDrawer()
  await restaurant.prints('Cashier', ['CASH-IN', 'AMOUNT: RM 20.00', 'REASON: TIP'])

  await atDrawer(cashier, 'Cash Out')
  await managerAllows(cashier)
  await enterCash(cashier, '30.50', 'Purchases')
  await restaurant.opensDrawer()
  await restaurant.prints('Cashier', ['CASH-OUT', 'AMOUNT: RM 30.50', 'REASON: PURCHASES'])
  await inDrawer().toBeCloseTo(139.5)

  // A guest pays in advance for a dish that has run out, and gets its price back.
  const number = await takeOrder(cashier, '3', ['Rendang Daging Tok', 'Kangkung Belacan'])
  await restaurant.prints('Kitchen', ['TABLE NO: 3', 'NUMBER OF ITEMS: 2'])
  await settle(cashier)
  expect(await payCash(cashier, '60')).toBe('RM 9.20')
  await restaurant.opensDrawer()
  await restaurant.prints('Cashier', ['* PAID *', 'TOTAL: RM 50.80'])
  await backToDesk(cashier)
  await voidDish(cashier, 'Kangkung Belacan', 'Dish Out Of Stock', managerAllows)
  await restaurant.prints('Kitchen', ['(S01) KANGKUNG BELACAN 1', 'THIS ITEM IS CANCELED FROM THIS ORDER'])
  await cookAndComplete(cashier)
  await openTab(cashier, 'Past')
  await openOrder(cashier, number)
  await button(panel(cashier), 'Give Refund').tap()
  await managerAllows(cashier)
  await button(cashier.getByRole('dialog', { name: 'Refund RM 16.10' }), 'Give Refund').tap()
  await restaurant.opensDrawer()
  await panel(cashier).getByText('Refund Given').waitFor()
  await inDrawer().toBeCloseTo(174.2)

  // At the count a ringgit is missing, which takes a manager.
  await atDrawer(cashier, 'Close Cashier')
  await managerAllows(cashier)
  await button(cashier, 'Continue').tap()
  await restaurant.opensDrawer()
  await cashier.getByRole('switch').tap()
  await countCash(cashier, { '100.00': 1, '50.00': 1, '10.00': 2, '1.00': 3, '0.20': 1 })
  await popup(cashier).getByRole('status').getByText('173.20').waitFor()
  await button(cashier, 'Done').tap()
  await button(cashier, 'Call Manager').tap()
  await managerAllows(cashier)
  await restaurant.opensDrawer()
  await restaurant.prints('Cashier', ['CLOSE CASHIER', 'AMOUNT: RM 173.20'])

  await expect.poll(() => textOf(cashierReport(cashier))).toMatch(/Expected Cash in Drawer : RM 174.2.*Cash : RM -1\b/)
  await button(cashierReport(cashier), 'Print').tap()
  await restaurant.prints('Cashier', [
    'CASHIER REPORT',
    'STAFF NAME: PRIYA NAIR',
    'OPENING CASH FLOAT: RM 150.00',
    'TOTAL CASH IN: RM 70.80',
    'CASH IN SALES: RM 50.80',
    'CASH IN OTHERS: RM 20.00',
    'TOTAL CASH OUT: RM 46.60',
    'NET CASH BALANCE: RM 24.20',
    'EXPECTED CASH IN DRAWER: RM 174.20',
    'ACTUAL CASH IN DRAWER: RM 173.20',
    'EXCESS/SHORT: RM -1.00',
  ])
  await expect
    .poll(() => restaurant.records(cash_report))
    .toMatchObject([{ expected_cash_in_drawer: '174.2', actual_cash_in_drawer: '173.2', cash_count_enabled: 1 }])
  expect(await restaurant.paperLeft()).toEqual([])
})
