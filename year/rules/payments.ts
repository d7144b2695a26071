import { amountOf } from '../../backend/payments/charges'
import { sum } from '../../src/billing/amounts'
import { roundUptoN } from '../../src/common/money'
import { paymentRefusal } from '../../src/common/orderEnding'
import { isDeclined, isReceived } from '../../src/common/orderStatus'
import { owedOn } from '../../src/payments/settlement'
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

/** The card terminal asks for what is due, and whoever has paid for nothing gets their money back. */
export function chargesWhatIsDue({ order_detail: orders, order_billing: bills, charges, told }: Books): string[] {
  const dueOf = (order_id: string) => {
    const order = orders.find((each) => each.order_id === order_id)
    const bill = bills.find((each) => each.order_id === order_id)
    return bill && !paymentRefusal(order) ? owedOn(bill) : 0
  }
  const wrong = charges.flatMap((charge) => {
    const due = roundUptoN(sum(charge.shares, ({ order_id }) => dueOf(order_id)))
    const ids = charge.shares.map(({ order_id }) => order_id).join(', ')
    return due === amountOf(charge) ? [] : `the terminal asks for ${amountOf(charge)}, ${due} is due on ${ids}`
  })
  const untold = orders.flatMap((order) => {
    const bill = bills.find(({ order_id }) => order_id === order.order_id)
    const received = bill?.payments.filter(isReceived) ?? []
    const inVain = received.length > 1 && bill!.paid! - received.at(-1)!.amount! >= bill!.bill_total!
    // Staff who take something off a paid bill know what they do.
    const isLess = order.items.some((dish) => isDeclined(dish) || dish.item_discount)
    const isAsPaid = !order.void_items.length && !isLess && !order.coupon_id && !order.canceled_at
    const isTold = told.some((text) => text.startsWith('Give back') && text.includes(`#${order.order_seq} `))
    return inVain && isAsPaid && !isTold ? `nobody knows that order ${order.order_seq} was paid twice` : []
  })
  return [...wrong, ...untold]
}
