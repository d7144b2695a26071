import { expect, test } from 'vitest'
import { recordedAs } from '../backend/payments/charges'
import { recordPayment } from '../backend/payments/recordPayment'
import { OrderStatus } from '../src/common/orderStatus'
import { order_billing, order_detail } from '../src/database/schema'
import { readPaper } from './paper'
import { openRestaurant } from './restaurant'
import {
  answerRefund,
  backToDesk,
  button,
  cashField,
  mergeTables,
  openTable,
  paidPopup,
  panel,
  redeemVoucher,
  settle,
  warungKemangi,
} from './staff'

const restaurant = await openRestaurant()

const billsPaidBy = (method: string) => async () =>
  (await readPaper(restaurant.address)).Cashier.filter((slip) => slip.includes(method)).length

test('a voucher pays a part, DuitNow fails, and the card terminal takes the rest', async () => {
  const page = await restaurant.tabletOf('owner')
  const order_seq = await openTable(page, '7')
  await settle(page)
  await redeemVoucher(page, 'Birthday', ' BIRTHDAY10 ')

  await button(page, 'DuitNow').click()
  await page.getByRole('img', { name: 'QR code' }).waitFor()
  const [{ amount: asked }] = await restaurant.charges()
  await restaurant.change((edit) => {
    const [{ order_id }] = edit.objects(order_detail, { order_seq })
    recordPayment(edit, edit.objects(order_billing, { order_id })[0], { payment_id: 'another till', amount: 1 })
  })
  // The guest gets a code for what is left.
  await expect.poll(async () => (await restaurant.charges())[0]?.amount).not.toBe(asked)
  await restaurant.bank('fail')
  await button(page.getByRole('dialog'), 'Close').click()

  const due = await cashField(page).inputValue()
  await button(page, 'Corvana Credit Card Terminal').click()
  await button(page, 'Cancel Payment').waitFor()
  // As long as the server is away, nobody here hears whether the guest has paid in time.
  await restaurant.tryOut('go-away')
  await page.getByRole('status').filter({ hasText: 'Please check' }).waitFor()
  await page.evaluate((began) => (Date.now = () => began + 240_000 + performance.now()), Date.now())
  const doubt = page.getByRole('dialog').getByText('Look at the terminal first')
  await doubt.waitFor()
  await restaurant.tryOut('come-back')
  await doubt.waitFor({ state: 'detached' })
  await button(page, 'Retry').click()
  await button(page, 'Cancel Payment').waitFor()
  await restaurant.bank('fail')
  await page.getByRole('dialog', { name: 'Payment Failed' }).waitFor()
  await button(page, 'Retry').click()
  await button(page, 'Cancel Payment').click()
  await restaurant.bank('pay')
  await page.getByText(`RM ${due} Received in your account successfully.`).waitFor()
  await paidPopup(page).waitFor()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(1)
  await expect.poll(billsPaidBy('Card Terminal')).toBe(1)
  expect(await billsPaidBy('DuitNow')()).toBe(0)
})

test("the terminal's countdown comes back over merged bills and ends when they are paid; a deleted order's money is told", async () => {
  const page = await restaurant.tabletOf('owner')
  const orders = [await openTable(page, '1'), await openTable(page, '6')]
  await settle(page)
  await button(page, 'Corvana Credit Card Terminal').click()
  await button(page, 'Minimize').click()
  await mergeTables(page, ['1', '6'])
  await button(page, 'Cancel Payment').waitFor()

  await restaurant.change((edit) => {
    for (const { order_id } of edit.objects(order_detail, { order_seq: orders })) {
      const [bill] = edit.objects(order_billing, { order_id })
      Object.assign(bill, { paid: bill.bill_total, balance: 0 })
    }
  })
  await paidPopup(page).waitFor()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(1)
  await expect.poll(restaurant.charges).toEqual([])

  await backToDesk(page)
  const order_seq = await openTable(page, '5')
  const startAndMinimise = async () => {
    await settle(page)
    await button(page, 'Corvana Credit Card Terminal').click()
    await button(page, 'Minimize').click()
    await panel(page).getByText('Payment Processing').waitFor()
  }
  /** Another till takes off what is due, or gives it back. */
  const owe = (isOwed: boolean) =>
    restaurant.change((edit) => {
      const [{ order_id }] = edit.objects(order_detail, { order_seq })
      const [bill] = edit.objects(order_billing, { order_id })
      bill.balance = isOwed ? bill.bill_total : 0
    })
  for (let times = 0; times < 2; times++) {
    await startAndMinimise()
    await owe(false)
    await panel(page).getByText('Payment Processing').waitFor({ state: 'detached' })
    await expect.poll(restaurant.charges).toEqual([])
    await owe(true)
    await button(panel(page), 'Settle').waitFor()
  }

  await startAndMinimise()
  const [{ invoice }] = await restaurant.charges()
  await restaurant.change((edit) => {
    const [order] = edit.objects(order_detail, { order_seq })
    const [bill] = edit.objects(order_billing, { order_id: order.order_id })
    order.order_status = OrderStatus.Deleted
    recordPayment(edit, bill, {
      ...recordedAs.terminal,
      payment_id: invoice,
      transaction_id: invoice,
      amount: bill.balance!,
    })
  })
  await answerRefund(page, 'without cash')

  const deleted = await openTable(page, '4')
  await settle(page)
  await button(page, 'Corvana Credit Card Terminal').click()
  await button(page, 'Cancel Payment').waitFor()
  await restaurant.change((edit) => {
    edit.objects(order_detail, { order_seq: deleted })[0].order_status = OrderStatus.Deleted
  })
  await backToDesk(page)
  await expect.poll(restaurant.charges).toMatchObject([{ invoice }])
})

test('the QRIS page closes when its invoice is paid, and the bill is printed', async () => {
  const page = await restaurant.tabletOf('owner', warungKemangi)
  await openTable(page, '7')
  await settle(page)
  await button(page, 'Online QRIS').click()
  await page.getByRole('region', { name: 'Online QRIS' }).frameLocator('iframe').getByRole('heading').waitFor()
  await restaurant.bank('pay')
  await paidPopup(page).waitFor()
  await page.getByRole('region', { name: 'Online QRIS' }).waitFor({ state: 'detached' })
  await expect.poll(billsPaidBy('QRIS')).toBe(1)
})
