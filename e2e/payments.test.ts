/*
 * Plays the payment screen on a tablet against a whole running restaurant, while
 * `restaurant.change` writes to the server's records as another till would. Each test takes an
 * order from the desk to payment, changes the bill or the orders halfway, and expects the screen
 * to follow. The tests share one restaurant, so each uses tables of its own: 7, then 4, then 5 and
 * 1. The first one compares the complete list of the Cashier's slips, so it relies on nothing
 * having been printed there before.
 */
import { expect, test } from 'vitest'
import { recordPayment } from '../backend/payments/recordPayment'
import { repriceOrder } from '../src/billing/storedBill'
import { OrderStatus } from '../src/common/orderStatus'
import { order_billing, order_billing_given_backSchema, order_detail, rd } from '../src/database/schema'
import { newRecord } from '../src/database/schema/records'
import { readPaper } from './paper'
import { openRestaurant } from './restaurant'
import {
  backToDesk,
  button,
  cashField,
  guest,
  mergeTables,
  openTable,
  paidPopup,
  panel,
  payBy,
  popup,
  settle,
  settleGuest,
} from './staff'

const restaurant = await openRestaurant()

test('cash opens the drawer, tells the change and prints the bill; deleting it reopens the bill', async () => {
  const page = await restaurant.tabletOf('owner')
  const order_seq = await openTable(page, '7')
  await settle(page)
  const cash = cashField(page)
  const due = Number(await cash.inputValue())
  // On a busy till the first digit follows the finger at once.
  await cash.evaluate((field: HTMLInputElement) => {
    // Focus and first digit share one call into the page, so that nothing the page does later can
    // come between them.
    field.focus()
    document.execCommand('insertText', false, '2')
  })
  await page.keyboard.type('000')
  await button(page, 'Done').click()
  // What is left of 2000, written with a comma as on the screen: a sum of 24 gives 1,976.00.
  const changeFor = (sum: number) => (2000 - sum).toLocaleString('en', { minimumFractionDigits: 2 })
  await popup(page).getByText(changeFor(due)).waitFor()
  // Another till takes a part of it meanwhile.
  await restaurant.change((edit) => {
    const [{ order_id }] = edit.objects(order_detail, { order_seq })
    recordPayment(edit, edit.objects(order_billing, { order_id })[0], { payment_id: 'theirs', amount: 5 })
  })
  // With 5 paid elsewhere, 5 more goes back: for a due of 24, 1,976.00 becomes 1,981.00. The open
  // popup has to correct itself before anything is saved.
  const change = changeFor(due - 5)
  await popup(page).getByText(change).waitFor()
  // The second press must not count as another payment: the list of exactly two slips below would
  // show a further opening of the drawer or a second bill.
  await button(page, 'Save and Next').dblclick()

  const success = paidPopup(page)
  await success.getByText(`RM ${change}`).waitFor()
  await expect
    .poll(async () => (await readPaper(restaurant.address)).Cashier)
    .toEqual(['[drawer]', expect.stringContaining(change)])

  await backToDesk(page)
  await button(panel(page), 'Change').click()
  await success.waitFor()
  expect(await success.getByText('Return Balance Amount').count()).toBe(0)
  // The other till's 5 is on this bill too and has to survive the deletion. That is why the field
  // ends at 19.00 for a first due of 24, not at 24.00.
  await button(success, 'Delete').last().click()
  await button(page.getByRole('dialog').filter({ hasText: 'Delete Payment' }), 'Delete').click()
  await success.waitFor({ state: 'detached' })
  await expect.poll(() => cash.inputValue()).toBe((due - 5).toFixed(2))
})

test('a bill is split and paid guest by guest, while another till adds to it', async () => {
  const page = await restaurant.tabletOf('owner')
  const order_seq = await openTable(page, '4')
  await settle(page)
  await button(page, 'Split Bill').click()
  await button(guest(page, 1), /^X \d/).first().click()
  await button(page, 'Save').click()

  const isPaid = (number: number) => guest(page, number).getByText('Paid', { exact: true }).waitFor()
  await settleGuest(page, 2)
  // `payBy` would choose the method and pay in one go. Here the two are apart, so that the bill
  // changes in between.
  await button(page, 'MyDebit').tap()
  await restaurant.change((edit) => {
    const [order] = edit.objects(order_detail, { order_seq })
    const [bill] = edit.objects(order_billing, { order_id: order.order_id })
    // The order has to change first, because the new bill is worked out from it.
    Object.assign(order, { topup_id: 'mm_topup', tvalue: 10 })
    Object.assign(bill, repriceOrder(order, bill, edit.objects(rd)[0], null).bill)
  })
  await popup(page).getByText('The bill has changed').waitFor()
  await button(page, /^Pay RM/).tap()
  await isPaid(2)
  await settleGuest(page, 1)
  await payBy(page, 'MyDebit')
  await isPaid(1)
  await button(page, 'Continue').click()
  await backToDesk(page)
  await button(page, 'Create Order').waitFor()
})

test('orders that another till deletes leave what is being paid, one by one', async () => {
  const page = await restaurant.tabletOf('owner')
  const [first, second] = [await openTable(page, '5'), await openTable(page, '1')]
  const deleteOrder = (order_seq: string) =>
    restaurant.change((edit) => void (edit.objects(order_detail, { order_seq })[0].order_status = OrderStatus.Deleted))
  await mergeTables(page, ['5', '1'])
  await button(page, 'Done').click()
  // The payment is halfway, waiting to be saved, when the orders begin to disappear.
  await button(page, 'Save and Next').waitFor()

  await deleteOrder(first)
  await page.getByRole('heading', { name: `Paying for #${second}` }).waitFor()
  // With the first order gone, the second one's own balance is all that may be asked for.
  const due = (await restaurant.billOf(second))!.balance!.toFixed(2)
  await expect.poll(() => cashField(page).inputValue()).toBe(due)
  await restaurant.change((edit) => {
    const [{ order_id }] = edit.objects(order_detail, { order_seq: second })
    const [bill] = edit.objects(order_billing, { order_id })
    recordPayment(edit, bill, { payment_id: 'theirs', amount: 5 })
    // 5 paid less 2 already given back leaves the RM 3.00 that the popup has to name.
    bill.given_back.push(newRecord(order_billing_given_backSchema, { id: 'part', amount: 2 }))
  })
  await deleteOrder(second)
  const ended = popup(page).filter({ hasText: 'Order Deleted' })
  await ended.getByText(`#${second}`).waitFor()
  await ended.getByText('Give back RM 3.00').waitFor()
  await expect.poll(() => popup(page).count()).toBe(1)
  await backToDesk(page)
})
