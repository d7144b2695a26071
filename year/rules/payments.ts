import { amountOf } from '../../backend/payments/charges'
import { sum } from '../../src/billing/amounts'
import { refundOf } from '../../src/billing/refunds'
import { coinOf } from '../../src/billing/roundOff'
import { givenBack } from '../../src/billing/splits'
import { roundUptoN } from '../../src/common/money'
import { paymentRefusal } from '../../src/common/orderEnding'
import { isReceived } from '../../src/common/orderStatus'
import { goesBackByHand } from '../../src/database/awaitedRefund'
import { getObjectIdFromDate } from '../../src/database/restaurantSubscriptions'
import { owedOn } from '../../src/payments/settlement'
import { selectRefundsToTell } from '../../src/shared/refundsToTell'
import type { Till } from '../page/app'
import type { Books } from './books'

/** No answer of a bank, and no voucher, pays twice for an order, however often it comes. */
export function paysOnce({ order_billing: bills }: Books): string[] {
  return bills.flatMap(({ order_id, payments }) => {
    const received = payments.filter(isReceived)
    const names = received.flatMap(({ payment_id, code }) => (code ? [payment_id, code] : payment_id))
    const doubled = names.filter((name, place) => names.indexOf(name) < place)
    return doubled.map((name) => `${name} pays twice for order ${order_id}`)
  })
}

/** The card terminal asks for what is due. */
export function chargesWhatIsDue({ order_detail: orders, order_billing: bills, charges }: Books): string[] {
  const dueOf = (order_id: string) => {
    const order = orders.find((each) => each.order_id === order_id)
    const bill = bills.find((each) => each.order_id === order_id)
    return bill && !paymentRefusal(order) ? owedOn(bill) : 0
  }
  return charges.flatMap((charge) => {
    const due = roundUptoN(sum(charge.shares, ({ order_id }) => dueOf(order_id)))
    const ids = charge.shares.map(({ order_id }) => order_id).join(', ')
    return due === amountOf(charge) ? [] : `the terminal asks for ${amountOf(charge)}, ${due} is due on ${ids}`
  })
}

type PaidBooks = Pick<Books, 'order_detail' | 'order_billing' | 'rd' | 'tills'>

/** What has come in too much is told on every till, until somebody gives it back or puts it off. */
export function tellsWhatGoesBack(books: PaidBooks): string[] {
  const { order_detail: orders, order_billing: bills, rd: restaurants, tills } = books
  return orders.flatMap((order) => {
    const bill = bills.find(({ order_id }) => order_id === order.order_id)
    // Guests have a month. What was ordered while the server's clock was years behind is of that time.
    const isRecent = order._id > getObjectIdFromDate(28, Date.now())
    if (!bill || !isRecent || !goesBackByHand(order, bill)) return []
    const tooMuch = roundUptoN(bill.paid! - bill.bill_total! - givenBack(bill))
    // Where a card has paid less than a coin, the rest is rounded, and what is left over is nobody's.
    if (tooMuch <= coinOf(restaurants[0], order.order_type)) return []
    const isToldAt = ({ state }: Till) =>
      selectRefundsToTell(state).some(({ bill: told }) => told.order_id === order.order_id)
    const isTold = tills.every(isToldAt)
    const isPutOff = refundOf(order, bill)?.amount === bill.put_off
    return isTold || isPutOff ? [] : `nobody knows that ${tooMuch} too much was paid for order ${order.order_seq}`
  })
}
