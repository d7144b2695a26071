import { roundUptoN } from '../common/money'
import { isDeletedOrder } from '../common/orderStatus'
import type { Bill, InputOf, order_billing, order_detail } from '../database/schema'
import { billAmount } from './amounts'
import { givenBack, givenTooMuch, overpaidByGuests, payersOf, type PaidBill } from './splits'

/** What goes back to an order's guests. */
export interface Refund {
  amount: number
  isGiven: boolean
}

/**
 * What staff still have to give back or, once nothing is left, what they have given. Every screen, slip and journal asks
 * this. Null for an order of which nobody has paid too much.
 */
export function refundOf(order: AnyOrder, bill: AnyBill): Refund | null {
  const given = givenBack(bill)
  const left = isDeletedOrder(order) ? billAmount((bill.paid ?? 0) - given) : refundDue(bill)
  // Servers that don't keep `given_back` mark the order alone.
  const isMarked = Boolean(order.is_refunded) && !given
  if (left > 0 && !isMarked) return { amount: left, isGiven: false }
  const amount = given || left
  return amount > 0 ? { amount, isGiven: true } : null
}

/** What the guests of an order have got back, and what they still get. */
export function refundsOf(order: AnyOrder, bill: AnyBill): { given: number; open: number } {
  const refund = refundOf(order, bill)
  if (!refund || refund.isGiven) return { given: refund?.amount ?? 0, open: 0 }
  return { given: givenBack(bill), open: refund.amount }
}

type AnyOrder = Pick<InputOf<typeof order_detail>, 'order_status' | 'is_refunded'>
type AnyBill = PaidBill & Pick<InputOf<typeof order_billing>, 'paid'>

/** What guests have paid too much and not got back, also while others still owe their shares. */
export function refundDue(bill: PaidBill): number {
  const balance = roundUptoN(bill.balance)
  return balance > 0 ? overpaidByGuests(bill) : -balance
}

/** What staff have put off was one sum. Another one is other money, and so is the same if it comes up once more. */
export const stillPutOff = (bill: PaidBill & { put_off: number | null }): number | null =>
  refundDue(bill) === bill.put_off ? bill.put_off : null

/** What of `refundsOf` is whose. What is left of it is the table's. */
export function refundsOfGuests(bill: PaidBill): GuestRefund[] {
  const unnamed = givenTooMuch(bill)
  let left = refundDue(bill)
  // What went back before guests were named has most likely been for those who had paid first.
  return payersOf(bill)
    .reverse()
    .map(({ guest_id, given, overpaid }) => {
      const open = Math.min(overpaid, left)
      left = billAmount(left - open)
      return { guest_id, open, given: billAmount(given + Math.min(overpaid - open, unnamed)) }
    })
}

export function refundsOfGuest(guestId: string | null, bill: PaidBill): Omit<GuestRefund, 'guest_id'> {
  const share = bill.guests?.find(({ guest_id }) => guest_id === guestId)
  const refund = refundsOfGuests(bill).find(({ guest_id }) => guest_id === guestId) ?? { given: 0, open: 0 }
  if (!share?.balance) return refund
  // Once the payment of the whole table is deleted, each owes their part of what has gone back of it.
  const { kept = 0, given = 0 } = payersOf(bill).find(({ guest_id }) => guest_id === guestId) ?? {}
  return { open: 0, given: Math.max(billAmount(share.balance - (share.bill_total ?? 0) + kept + given), 0) }
}

/** Whoever gets money back has settled anew: with the share that is left to them. */
export const settledBy = (refundId: string, bill: Bill): Bill['paid_guests'] =>
  refundsOfGuests(bill).flatMap(({ guest_id, open }) => {
    const share = bill.guests.find((each) => each.guest_id === guest_id)
    return open && share ? { payment_id: `${refundId} ${guest_id}`, guest: null, share } : []
  })

interface GuestRefund {
  guest_id: string | null
  given: number
  open: number
}
