/*
 * Makes changed copies of bills and orders for tests by spreading them into new objects.
 * `paidCopy` adds a payment and `withoutPayment` takes one back, both moving the amount between
 * `paid` and `balance`. `splitCopies` and `splitOf` translate between short tables of quantities
 * and the guests of an order.
 */
import { paidWith } from '../../billing/splits'
import { PaymentStatus } from '../../common/orderStatus'
import { order_billing_paymentsSchema, order_detail_guestsSchema, type Bill, type Order } from '../schema'
import { newRecord } from '../schema/records'

/** The copies that the payment screens hand over. */
export interface Copies {
  order: Order
  bill: Bill
}

export type PaymentTerms = { amount?: number; guest?: string }

/** With a cash payment for one guest, else for the whole bill. */
export function paidCopy(bill: Bill, payment_id: string, terms: PaymentTerms = {}): Bill {
  const share = bill.guests.find(({ guest_id }) => guest_id === terms.guest)
  // A given amount wins, even 0; else the whole open balance is paid. With 100 open on the bill
  // and 40 of it on the guest, naming the guest pays 40 and leaves 60 on the bill.
  const amount = terms.amount ?? (share ?? bill).balance!
  const guest_amounts = share ? [{ guest_id: share.guest_id, amount }] : []
  const payment = newRecord(order_billing_paymentsSchema, {
    payment_id,
    amount,
    status: PaymentStatus.Successful,
    payment_channel: 'cash',
    guest_amounts,
  })
  // Without a share, the payment is put to every guest through `paidWith`; with one, the others
  // stay as they are.
  return {
    ...bill,
    guests: bill.guests.map((each) => (!share || each === share ? paidWith(each, payment) : each)),
    payments: [...bill.payments, payment],
    paid: bill.paid! + amount,
    balance: bill.balance! - amount,
  }
}

/**
 * The payment stays in the list, marked as deleted, and only the totals go back. The id must be
 * one of the bill's payments.
 */
export function withoutPayment({ order, bill }: Copies, id: string) {
  const payment = bill.payments.find(({ payment_id }) => payment_id === id)!
  const payments = bill.payments.map((each) => (each === payment ? { ...each, status: PaymentStatus.Deleted } : each))
  const totals = { paid: bill.paid! - payment.amount!, balance: bill.balance! + payment.amount! }
  return { order, payment, bill: { ...bill, payments, ...totals } }
}

/** For each guest, how many they had of each of the order's dishes. */
export function splitCopies({ order, bill }: Copies, had: Record<string, number[]>): Copies {
  // Quantities go by the position of the dish in the order: `{ a: [2, 0] }` gives guest a two of
  // the first dish and no entry for the second. `splitOf` fills such gaps with 0 again.
  const guests = Object.entries(had).map(([guest_id, quantities]) => {
    const items = order.items.map(({ order_item_id }, line) => ({ order_item_id, item_quantity: quantities[line] }))
    return newRecord(order_detail_guestsSchema, { guest_id, items: items.filter(({ item_quantity }) => item_quantity) })
  })
  return { order: { ...order, guests }, bill }
}

/** The other way round. */
export const splitOf = ({ guests, items }: Order) =>
  Object.fromEntries(
    guests.map((guest) => [
      guest.guest_id,
      items.map((dish) => guest.items.find((own) => own.order_item_id === dish.order_item_id)?.item_quantity ?? 0),
    ]),
  )
