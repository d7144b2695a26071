import { amountOf } from '../../backend/payments/charges'
import { sum } from '../../src/billing/amounts'
import { refundOf } from '../../src/billing/refunds'
import { roundUptoN } from '../../src/common/money'
import { paymentRefusal } from '../../src/common/orderEnding'
import { isReceived } from '../../src/common/orderStatus'
import { owedOn } from '../../src/payments/settlement'
import { selectRefundsToTell } from '../../src/shared/refundsToTell'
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
export function chargesWhatIsDue({ order_detail: orders, order_billing: bills, charges, tills }: Books): string[] {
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
    if (!inVain) return []
    const refund = refundOf(order, bill!)
    // Orders of earlier days have left the tills.
    const isTold = tills.every(
      (till) =>
        !till.billOf(order) ||
        selectRefundsToTell(till.state).some(({ bill: told }) => told.order_id === order.order_id),
    )
    const isKnown = refund?.isGiven || (refund && refund.amount === bill!.put_off) || isTold
    return isKnown ? [] : `nobody knows that order ${order.order_seq} was paid twice`
  })
  return [...wrong, ...untold]
}
