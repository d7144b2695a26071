/*
 * Follows money that has to go back to a guest, from the moment it is owed until it is settled, on
 * several devices at once. The first test pays a bill in cash and then records a late terminal
 * payment for it; the second voids a dish that was already paid for. In both, the notice must
 * appear on every device used, and an answer on one device takes it off the others or leaves the
 * debt open for later.
 */
import { expect, test } from 'vitest'
import { recordedAs } from '../backend/payments/charges'
import { recordPayment } from '../backend/payments/recordPayment'
import { OrderStatus } from '../src/common/orderStatus'
import { cash_mgt, order_billing, order_detail } from '../src/database/schema'
import { openRestaurant } from './restaurant'
import {
  answerRefund,
  backToDesk,
  beginOrder,
  button,
  cookAndComplete,
  dapurPandan,
  openOrder,
  openTab,
  paidPopup,
  panel,
  payCash,
  popup,
  refundNotice,
  settle,
  takeOrder,
  unfoldNotices,
  unlock,
  voidDish,
} from './staff'

const restaurant = await openRestaurant()

test('money that came in twice is told on every device until somebody has given it back', async () => {
  const counter = await restaurant.tabletOf('owner')
  const bar = await restaurant.tabletOf('cashier')
  const phone = await restaurant.phoneOf('waiter')
  // Reads the database rather than a screen, so the same function shows the drawer before, between
  // and after.
  const inDrawer = async () => (await restaurant.records(cash_mgt))[0].cash_in_drawer!
  const before = await inDrawer()

  const order_seq = await takeOrder(counter, '3', ['Rendang Daging Tok'])
  await settle(counter)
  await payCash(counter, '50')
  await backToDesk(counter)
  const { bill_total: total } = (await restaurant.billOf(order_seq))!
  await beginOrder(bar)
  const search = bar.getByPlaceholder('Search Item')
  await search.focus()
  // The name is typed in two halves with the payment arriving between them. The notice that pops
  // up must neither take the focus nor lose letters, or the field would not hold the whole name.
  await bar.keyboard.type('nasi ')
  await restaurant.change((edit) => {
    const [{ order_id }] = edit.objects(order_detail, { order_seq })
    const [bill] = edit.objects(order_billing, { order_id })
    // The bill is already covered by the cash, so a second payment of the full total makes it paid
    // twice.
    recordPayment(edit, bill, { ...recordedAs.terminal, payment_id: 'late', amount: total! })
  })
  await bar.keyboard.type('goreng kampung', { delay: 60 })
  await refundNotice(bar).waitFor()
  expect(await search.inputValue()).toBe('nasi goreng kampung')

  // A page that starts only after the payment must tell of it too, not just those that saw it come
  // in.
  await phone.reload()
  await unlock(phone, dapurPandan.pins.waiter)
  for (const page of [counter, bar, phone]) await refundNotice(page).getByText(`#${order_seq}, Table 3`).waitFor()
  // Only the cash payment goes into the drawer; the terminal payment leaves it alone. With 200
  // before and a total of 30, this is 230, and the refund in cash below brings it back to 200. The
  // amounts are fractions, hence the comparison by closeness.
  expect(await inDrawer()).toBeCloseTo(before + total!)

  await unfoldNotices(phone)
  const sum = `RM ${total!.toFixed(2)}`
  await phone.getByText(`Paid: Cash ${sum}, ${recordedAs.terminal.payment_method} ${sum}`).waitFor()
  await phone.keyboard.press('Escape')
  await answerRefund(counter, 'Later')
  for (const page of [bar, phone]) await refundNotice(page).waitFor({ state: 'detached' })
  // The guest comes back for it while the order still runs.
  await openOrder(counter, order_seq)
  await button(panel(counter), 'Change').tap()
  // The balance is negative, as more has been paid than the bill asks for.
  await paidPopup(counter).getByText(/^RM -/).waitFor()
  await backToDesk(counter)
  await button(panel(counter), 'Give Refund').tap()
  await answerRefund(counter, 'in cash')
  for (const page of [bar, phone]) await refundNotice(page).waitFor({ state: 'detached' })
  await expect.poll(inDrawer).toBeCloseTo(before)

  await cookAndComplete(counter)
  await openTab(counter, 'Past')
  await openOrder(counter, order_seq)
  await panel(counter).getByText('Refund Given').waitFor()
  // Once the refund is given it must not be offered again, or the money could go out twice.
  expect(await button(panel(counter), 'Give Refund').count()).toBe(0)
})

test('what a guest gets back who ordered by themselves is told on every tablet, after a void and once the order is deleted', async () => {
  const tablets = [await restaurant.tabletOf('owner'), await restaurant.tabletOf('manager')]
  const [counter] = tablets
  await restaurant.tryOut('accepted-order')
  const ofGuest = { order_by: 'user', order_status: OrderStatus.Confirmed }
  const [{ order_seq, items }] = await restaurant.records(order_detail, ofGuest)
  await openOrder(counter, order_seq!)
  await settle(counter)
  await button(counter, 'Corvana Credit Card Terminal').tap()
  // The amount charged is kept as text, because after the order is deleted the notice must name
  // this whole sum and not just the price of the voided dish.
  const charged = await restaurant.bank('pay')
  await paidPopup(counter).waitFor()
  await backToDesk(counter)

  await voidDish(counter, items[0].item_name!, 'Dish Out Of Stock')
  for (const tablet of tablets) await refundNotice(tablet).waitFor()
  // "Later" only puts the notice off. Deleting the order has to bring it back on both tablets.
  await answerRefund(counter, 'Later')
  await button(panel(counter), 'Delete Order').tap()
  await button(popup(counter), 'Delete').tap()
  await counter.getByText('Order deleted successfully').waitFor()
  for (const tablet of tablets) await refundNotice(tablet).getByText(`Give back ${charged}`).waitFor()
})
