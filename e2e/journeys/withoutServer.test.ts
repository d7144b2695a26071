import { expect, test } from 'vitest'
import { getLocaleNumber } from '../../src/common/money'
import { cash_mgt, cash_mgt_entry, cash_report, order_detail } from '../../src/database/schema'
import { openRestaurant } from '../restaurant'
import { openTable, panel, tableCard } from '../staff/desk'
import { cashierReport, closeCashier, openCashier } from '../staff/drawer'
import { takeOrder } from '../staff/ordering'
import { backToDesk, passOn, payBy, payCash, settle, settleGuest } from '../staff/paying'
import { button, textOf } from '../staff/screen'
import { dapurPandan, unlock } from '../staff/signIn'

const restaurant = await openRestaurant()

test('an evening without the server: afterwards a second device shows the same money, and nothing twice', async () => {
  const [{ cash_in_drawer }] = await restaurant.records(cash_mgt)
  const [orders, entries] = [await restaurant.records(order_detail), await restaurant.records(cash_mgt_entry)]
  const till = await restaurant.tabletOf('manager')
  const second = await restaurant.tabletOf('cashier')
  await till.evaluate(() => navigator.serviceWorker.ready)

  await restaurant.tryOut('go-away')

  const paidAtOnce = await takeOrder(till, '3', ['Rendang Daging Tok', 'Sirap Bandung'])
  await restaurant.prints('Kitchen', ['TABLE NO: 3', '(L01) RENDANG DAGING TOK 1'])
  await restaurant.prints('Bar', ['TABLE NO: 3', '(D07) SIRAP BANDUNG 1'])
  await settle(till)
  expect(await payCash(till, '50')).toBe('RM 9.65')
  await restaurant.opensDrawer()
  await restaurant.prints('Cashier', ['* PAID *', 'TABLE NO: 3', 'TOTAL: RM 40.35'])
  await backToDesk(till)

  const split = await takeOrder(till, '10', ['Kari Kepala Ikan', 'Kangkung Belacan'])
  await restaurant.prints('Kitchen', ['TABLE NO: 10', '(L11) KARI KEPALA IKAN 1', '(S01) KANGKUNG BELACAN 1'])

  // The till is started anew with all of this unsent.
  await till.reload()
  await unlock(till, dapurPandan.pins.manager)
  await openTable(till, '10')
  await settle(till)
  await button(till, 'Split Bill').tap()
  await passOn(till, 1, '13.90')
  await button(till, 'Save').tap()
  await settleGuest(till, 1)
  await payBy(till, 'MyDebit')
  await settleGuest(till, 2)
  expect(await payCash(till, '20')).toBe('RM 3.85')
  await restaurant.opensDrawer()
  await button(till, 'Continue').tap()
  await backToDesk(till)

  const inDrawer = cash_in_drawer! + 40.35 + 16.15
  const counted = `RM ${getLocaleNumber('MY', inDrawer)}`
  await closeCashier(till, inDrawer)
  await restaurant.opensDrawer()
  await restaurant.opensDrawer()
  await restaurant.prints('Cashier', ['CLOSE CASHIER', `AMOUNT: ${counted}`])
  await button(cashierReport(till), 'Print').tap()
  await restaurant.prints('Cashier', [`EXPECTED CASH IN DRAWER: ${counted}`, 'EXCESS/SHORT: RM 0.00'])
  await button(cashierReport(till), 'Done').tap()
  expect(await restaurant.records(order_detail)).toHaveLength(orders.length)
  expect(await tableCard(second, '3').count()).toBe(0)

  await restaurant.tryOut('come-back')
  await expect.poll(() => restaurant.records(cash_report)).toMatchObject([{ excess_short_cash: '0' }])
  for (const device of [second, till]) {
    const shown = () => expect.poll(() => textOf(panel(device)))
    expect(await openTable(device, '3')).toBe(paidAtOnce)
    await shown().toMatch(/Bill Total RM 40.35 Paid RM 40.35 Payment Method Change Cash \(RM 40.35\) Want/)
    expect(await openTable(device, '10')).toBe(split)
    await shown().toMatch(/Bill Total RM 88.05 Paid RM 88.05 .*MyDebit \(RM 71.90\) Cash \(RM 16.15\) Want/)
  }
  expect(await restaurant.records(order_detail)).toHaveLength(orders.length + 2)
  const added = (await restaurant.records(cash_mgt_entry)).filter(({ _id }) => !entries.some((old) => old._id === _id))
  expect(added.map(({ type, amount }) => `${type} ${amount!.toFixed(2)}`).sort()).toEqual([
    'cash-in 16.15',
    'cash-in 40.35',
    `close-cashier ${inDrawer.toFixed(2)}`,
    'drawer-kick 0.00',
  ])

  // The second device finds the drawer closed, and its slip is the first since the report.
  await openCashier(second, '150')
  await restaurant.opensDrawer()
  await restaurant.prints('Cashier', ['OPEN CASHIER', 'AMOUNT: RM 150.00'])
  await expect.poll(() => restaurant.records(cash_mgt)).toMatchObject([{ cash_in_drawer: 150 }])
  expect(await restaurant.paperLeft()).toEqual([])
})
