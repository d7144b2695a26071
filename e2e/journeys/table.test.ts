import { expect, test } from 'vitest'
import { cash_mgt, order_detail } from '../../src/database/schema'
import { openRestaurant } from '../restaurant'
import { cookAndComplete, moveToTable, openTable, panel, voidDish } from '../staff/desk'
import { addDishes, addNote, beginOrder, sendToKitchen } from '../staff/ordering'
import { backToDesk, paidPopup, payCash, settle } from '../staff/paying'
import { button, choose, textOf } from '../staff/screen'
import { managerAllows } from '../staff/signIn'

const restaurant = await openRestaurant()

test("a waiter's table, from the first dish to the receipt", async () => {
  const [{ cash_in_drawer: inDrawer }] = await restaurant.records(cash_mgt)
  const waiter = await restaurant.tabletOf('waiter')

  // Two guests sit down at table 3.
  await beginOrder(waiter)
  await addDishes(waiter, [
    { dish: 'Nasi Lemak Ayam Berempah', options: ['Pedas Sikit'], addOns: ['Telur Mata'] },
    { dish: 'Satay Ayam (6)' },
    'Sirap Bandung',
    'Sirap Bandung',
  ])
  await addNote(waiter, 'Nasi Lemak Ayam Berempah', 'No peanuts')
  await sendToKitchen(waiter, { table: '3', guests: 2 })
  const number = await openTable(waiter, '3')
  const heading = [`ORDER NO: #${number}`, 'TABLE NO: 3']
  await restaurant.prints('Kitchen', [
    ...heading,
    '(N01) NASI LEMAK AYAM BEREMPAH 1',
    'ADDON: 1X TELUR MATA',
    'VARIANT: PEDAS SIKIT',
    'NOTE: NO PEANUTS',
  ])
  await restaurant.prints('Grill', [...heading, '(B01) SATAY AYAM (6) 1'])
  await restaurant.prints('Bar', [...heading, '(D07) SIRAP BANDUNG 2'])

  // A second round: the kitchen hears of the new dish alone.
  await button(panel(waiter), 'Add Item').tap()
  await addDishes(waiter, ['Rendang Daging Tok'])
  await sendToKitchen(waiter)
  await restaurant.prints('Kitchen', [...heading, 'NUMBER OF ITEMS: 1', '(L01) RENDANG DAGING TOK 1'])

  // The bar has only one glass of bandung left.
  await openTable(waiter, '3')
  await voidDish(waiter, 'Sirap Bandung', 'Dish Out Of Stock', managerAllows)
  await restaurant.prints('Bar', [...heading, '(D07) SIRAP BANDUNG 1', 'REASON: DISH OUT OF STOCK'])

  await moveToTable(waiter, '10')
  for (const counter of ['Kitchen', 'Grill', 'Bar']) await restaurant.prints(counter, ['OLD: 3 ----> NEW: 10'])

  // They ask for the bill, and get their satay cheaper.
  await button(panel(waiter), 'Add Discount').tap()
  await managerAllows(waiter)
  await choose(waiter, 'SATAY RM3 OFF')
  await button(waiter, 'Apply').tap()
  await expect.poll(() => textOf(panel(waiter))).toContain('Balance Amount Unpaid RM 74.80')
  await button(panel(waiter), 'Print').tap()
  await button(waiter, 'Print Final Bill').tap()
  const bill = [
    'TABLE NO: 10',
    '1 NASI LEMAK AYAM BEREMPAH 18.90',
    '1 SATAY AYAM (6) 13.80',
    '1 SIRAP BANDUNG 4.90',
    '1 RENDANG DAGING TOK 29.90',
    'SUB-TOTAL: RM 67.50',
    'DISCOUNT(SATAY RM3 OFF): RM -3.00',
    'SERVICE CHARGE @10%: RM 6.45',
    'SST @6%: RM 3.87',
    'ROUND OFF: RM -0.02',
    'TOTAL: RM 74.80',
  ]
  await restaurant.prints('Cashier', ['* UNPAID *', ...bill, 'AMOUNT TO BE PAID: RM 74.80'])
  await waiter.keyboard.press('Escape')

  await settle(waiter)
  await managerAllows(waiter)
  expect(await payCash(waiter, '100')).toBe('RM 25.20')
  expect(await textOf(paidPopup(waiter))).toContain('Cash RM 74.80')
  await restaurant.opensDrawer()
  await restaurant.prints('Cashier', ['* PAID *', ...bill, 'CASH RECEIVED: RM 100.00', 'CASH RETURNED: RM 25.20'])
  await backToDesk(waiter)
  await cookAndComplete(waiter)

  await expect
    .poll(() => restaurant.records(order_detail, { order_seq: number }))
    .toMatchObject([{ order_status: 4, table_no: '10', pax: 2 }])
  expect(await restaurant.billOf(number)).toMatchObject({
    bill_total: 74.8,
    paid: 74.8,
    balance: 0,
    payments: [{ amount: 74.8, returned_amt: 25.2 }],
  })
  expect((await restaurant.records(cash_mgt))[0].cash_in_drawer).toBeCloseTo(inDrawer! + 74.8)
  expect(await restaurant.paperLeft()).toEqual([])
})
