import { expect, test } from 'vitest'
import { cash_mgt } from '../../src/database/schema'
import { openRestaurant } from '../restaurant'
import { mergeTables, openTable, tableCard } from '../staff/desk'
import { takeOrder } from '../staff/ordering'
import { backToDesk, cashField, guest, paidPopup, passOn, payBy, payCash, settle, settleGuest } from '../staff/paying'
import { button, textOf } from '../staff/screen'

const restaurant = await openRestaurant()
const { billOf } = restaurant
const totalOf = async (number: string) => (await billOf(number)).bill_total!

test('three guests split their table; two tables pay as one on the card terminal, a third by QR', async () => {
  const [{ cash_in_drawer: inDrawer }] = await restaurant.records(cash_mgt)
  const cashier = await restaurant.tabletOf('cashier')
  const split = await takeOrder(cashier, '3', ['Kari Kepala Ikan', 'Ayam Masak Merah', 'Kangkung Belacan'])
  await restaurant.prints('Kitchen', ['TABLE NO: 3', 'NUMBER OF ITEMS: 3'])

  // The fish stays with the first guest, the chicken goes to the second, the greens to the third.
  await settle(cashier)
  await expect.poll(() => cashField(cashier).inputValue()).toBe('114.60')
  await button(cashier, 'Split Bill').tap()
  await button(cashier, 'Add New Guest').tap()
  await passOn(cashier, 1, '22.90')
  await passOn(cashier, 1, '13.90')
  await passOn(cashier, 2, '13.90')
  await button(cashier, 'Save').tap()
  const owes = (number: number) => expect.poll(() => textOf(guest(cashier, number)))
  await owes(1).toMatch(/Unpaid RM 71.90/)
  await owes(2).toMatch(/Unpaid RM 26.55/)
  await owes(3).toMatch(/Unpaid RM 16.15/)

  await settleGuest(cashier, 1)
  expect(await payCash(cashier, '100')).toBe('RM 28.10')
  await restaurant.opensDrawer()
  await button(guest(cashier, 1), 'Print').tap()
  const receipt = await restaurant.prints('Cashier', ['* PAID *', '1 KARI KEPALA IKAN 62.00', 'TOTAL: RM 71.90'])
  expect(receipt.join()).not.toMatch(/AYAM|KANGKUNG/)
  await settleGuest(cashier, 2)
  await payBy(cashier, 'Credit Card')
  await settleGuest(cashier, 3)
  await payBy(cashier, "Touch 'n Go eWallet")
  await button(cashier, 'Continue').tap()
  expect(await textOf(paidPopup(cashier))).toMatch(
    /RM 114.60 Paid.*Cash RM 71.90.*Credit Card RM 26.55.*Touch 'n Go eWallet RM 16.15/,
  )
  await backToDesk(cashier)
  await expect
    .poll(() => billOf(split))
    .toMatchObject({ paid: 114.6, balance: 0, payments: [{ amount: 71.9 }, { amount: 26.55 }, { amount: 16.15 }] })

  // The host of table 4 pays for table 7 too.
  const merged = [await openTable(cashier, '4'), await openTable(cashier, '7')]
  const totals = await Promise.all(merged.map(totalOf))
  const together = `RM ${(totals[0] + totals[1]).toFixed(2)}`
  await mergeTables(cashier, ['4', '7'])
  await button(cashier, 'Corvana Credit Card Terminal').tap()
  expect(await restaurant.bank('pay')).toBe(together)
  expect(await textOf(paidPopup(cashier))).toContain(together)
  await restaurant.prints('Cashier', ['* PAID *', 'TABLE NO: 4, 7', `TOTAL: ${together}`, `AMOUNT PAID: ${together}`])
  await backToDesk(cashier)
  expect(await Promise.all(merged.map(billOf))).toMatchObject(
    totals.map((amount) => ({ paid: amount, balance: 0, payments: [{ amount }] })),
  )

  const scanned = await openTable(cashier, '5')
  const amount = await totalOf(scanned)
  const due = `RM ${amount.toFixed(2)}`
  await settle(cashier)
  await button(cashier, 'DuitNow').tap()
  await cashier.getByRole('img', { name: 'QR code' }).waitFor()
  expect(await restaurant.bank('pay')).toBe(due)
  await restaurant.prints('Cashier', ['* PAID *', 'TABLE NO: 5', 'PAYMENT MODE: DuitNow', `AMOUNT PAID: ${due}`])
  await backToDesk(cashier)
  expect(await billOf(scanned)).toMatchObject({ balance: 0, payments: [{ amount }] })

  for (const table of ['3', '4', '7', '5']) {
    await expect.poll(() => textOf(tableCard(cashier, table))).toMatch(/ed Paid/)
  }
  expect((await restaurant.records(cash_mgt))[0].cash_in_drawer).toBeCloseTo(inDrawer! + 71.9)
  expect(await restaurant.paperLeft()).toEqual([])
})
