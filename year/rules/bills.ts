/*
 * Holds each bill against its order, its payments, its lines and a fresh calculation. A check that
 * fails gives a sentence with the amounts in it, and a bill without an order gives one sentence
 * and goes through no further checks. An empty list means that all bills add up.
 */
import { sum } from '../../src/billing/amounts'
import { refundDue } from '../../src/billing/refunds'
import { coinOf } from '../../src/billing/roundOff'
import { givenBack } from '../../src/billing/splits'
import { openBalance, repriceOrder } from '../../src/billing/storedBill'
import { roundUptoN } from '../../src/common/money'
import { isRunningOrder, PaymentStatus } from '../../src/common/orderStatus'
import type { Bill, Order } from '../../src/database/schema'
import type { Books } from './books'

/** What is due plus what is paid is the bill's total, its lines come to it, and worked out afresh it is the same. */
export function billsAddUp({
  order_detail: orders,
  order_billing: bills,
  discount: promotions,
  rd: [restaurant],
}: Books): string[] {
  const orderOf = new Map(orders.map((order) => [order.order_id, order]))
  return bills.flatMap((bill) => {
    const order = orderOf.get(bill.order_id)
    if (!order) return [`bill ${bill.bill_id} has no order`]
    const { bill_total, paid, balance } = bill
    const coin = coinOf(restaurant, order.order_type)
    // Below zero the balance counts as nothing, and what guests get back makes this negative. With
    // a balance of 70 and no refund it is 70; with a balance of 0 and a refund of 20 it is -20.
    const left = Math.max(balance!, 0) - refundDue(bill)
    // A total of 100 with 120 paid and nothing given back leaves -20, which matches a refund of
    // 20. Rounding may move the two apart by as much as one coin.
    const isWhatIsLeft = Math.abs(left - (bill_total! - paid! + givenBack(bill))) < coin + 0.005
    const promotion = promotions.find(({ coupon_id }) => coupon_id === order.coupon_id) ?? null
    // An order that no longer runs isn't priced again: its bill is compared with itself.
    const fresh = isRunningOrder(order) ? repriceOrder(order, bill, restaurant, promotion).bill : bill
    // Each key is the middle of the sentence that is reported when its value is false.
    const holds = {
      'is paid by other sums than its payments': paid === receivedOn(bill),
      'owes something else than is left': balance === openBalance(bill, coin),
      'owes and gets back other sums than are left': isWhatIsLeft,
      'has lines that come to another total': !isOurs(order) || Math.abs(linesOf(bill) - bill_total!) < 0.02,
      'is worked out differently afresh': fresh.bill_total === bill_total && fresh.balance === balance,
    }
    return Object.entries(holds).flatMap(([fault, isFine]) =>
      isFine
        ? []
        : `the bill of ${order.order_seq} (${order.order_id}) ${fault}: ${bill_total} in all, ${paid} paid, ${balance} due, afresh ${fresh.bill_total} and ${fresh.balance}, lines ${JSON.stringify(bill.fees.map(({ id, fee }) => [id, fee]))}`,
    )
  })
}

/** A delivery platform has told guests a total of its own. */
const isOurs = ({ items, order_by }: Order) => items.length > 0 && order_by !== 'auto'

/** What has failed, was deleted or waits has paid for nothing. */
const receivedOn = ({ payments }: Bill) =>
  payments
    .filter(({ status }) => status === PaymentStatus.Successful)
    .reduce((total, { amount }) => roundUptoN(total + amount!), 0)

/**
 * A line without a fee counts as zero.
 */
const linesOf = ({ fees }: Bill) => sum(fees, ({ fee }) => fee ?? 0)
