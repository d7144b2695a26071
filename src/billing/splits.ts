/** What a split bill comes to when its payments, its dishes and its guests were changed apart from each other. */
import { isPaid, isPaidExactly, isReceived } from '../common/orderStatus'
import type { Bill, BillGuest, InputOf, Order, order_billing, OrderGuest, Payment } from '../database/schema'
import { billAmount, isInCoins, sum } from './amounts'

/** Who had what, and who owes what. */
export interface Split {
  guests: OrderGuest[]
  shares: BillGuest[]
}

/**
 * Whoever has paid is in the split with the dishes and the share that they paid for, and those dishes come off the
 * others. Nobody holds what the order no longer has, and what a deleted payment was for is owed again.
 */
export function soundSplit(order: Order, bill: Bill): Split {
  const withdrawn = bill.payments.filter((payment) => !isReceived(payment))
  const paidFor = bill.paid_guests.filter((paid) => withdrawn.every(({ payment_id }) => payment_id !== paid.payment_id))
  const settled = paidFor.flatMap(({ share }) => share ?? [])
  const shares = withGuests(bill.guests, settled).map((share) => withoutPayments(share, withdrawn))
  const payers = payersOf(bill)
  const isPayer = ({ guest_id }: OrderGuest) => payers.some((payer) => payer.guest_id === guest_id)
  const guestsOf = (entries: Bill['paid_guests']) => entries.flatMap(({ guest }) => guest ?? [])
  // Whoever was taken out of the split may still owe what they got back of a payment that was deleted since.
  const known = [...order.guests, ...guestsOf(bill.paid_guests).filter(isPayer)]
  const guests = withGuests(known, [...order.guests, ...guestsOf(paidFor)])
  return { guests: withinOrder(guests, order, isPayer), shares }
}

/** The guest whose share a payment is for; none for a payment of the whole bill. */
export const payerOf = ({ guest_amounts }: AnyPayment): string | null => guest_amounts?.[0]?.guest_id ?? null

export const hasPaid = (share: BillGuest): boolean => isPaidExactly(share) && share.payment_ids.length > 0

/** What guests have paid beyond their shares: it pays for nobody else, and goes back to them. */
export function overpaidByGuests(bill: PaidBill): number {
  const overpaid = sum(payersOf(bill), (guest) => guest.overpaid)
  return Math.max(billAmount(overpaid - givenTooMuch(bill)), 0)
}

/** A difference of one coin is only rounding. */
export const upTo = (coin: number): number => coin + 0.005

export interface Payer {
  guest_id: string
  given: number
  /** What they have paid and not got back. */
  kept: number
  /** What of it is too much for their own dishes. */
  overpaid: number
}

/** Guests who have paid for themselves, in the order in which they did. */
export function payersOf({ payments, guests, given_back }: PaidBill): Payer[] {
  const [paid, back] = [payments?.filter(isReceived), given_back].map(partsOf)
  return [...new Set([...paid, ...back].flatMap(({ guest_id }) => guest_id ?? []))].map((guest_id) => {
    const given = amountFor(guest_id, back)
    const due = guests?.find((share) => share.guest_id === guest_id)?.bill_total ?? 0
    const kept = billAmount(amountFor(guest_id, paid) - given)
    return { guest_id, given, kept, overpaid: Math.max(billAmount(kept - due), 0) }
  })
}

/**
 * Each guest has paid for what is on the bill, and only the total rounds another way than their shares: others have left
 * with all of their dishes.
 */
export function isPaidBarRounding(bill: Bill, coin: number): boolean {
  const { fees, guests } = bill
  const linesOf = (lines: Bill['fees']) => sum(lines, ({ id, fee }) => (id === 'round_off' ? 0 : (fee ?? 0)))
  return (
    Math.abs(sumOfTable(bill, coin)) <= upTo(coin) &&
    Math.abs(linesOf(fees) - sum(guests, (share) => linesOf(share.fees))) < Math.max(coin, 0.02) - 0.005 &&
    payersOf(bill).length > 0 &&
    guests.every(isPaidExactly) &&
    // Of a payment for the whole table a coin may really be missing, or too much.
    !isPaidAsWhole(bill) &&
    !overpaidByGuests(bill)
  )
}

/** What guests have got back already. */
export const givenBack = ({ given_back }: PaidBill): number =>
  billAmount(sum(given_back ?? [], ({ amount }) => amount ?? 0))

/**
 * What has gone back to the whole table beyond what was paid for all of it: once such a payment is deleted, guests have
 * it to pay. Refunds on older bills name no guest either.
 */
export function givenTooMuch(bill: PaidBill): number {
  const paid = sum(bill.payments?.filter(isForAll) ?? [], ({ amount }) => amount ?? 0)
  const given = givenBack(bill) - sum(partsOf(bill.given_back), ({ amount }) => amount ?? 0)
  return Math.max(billAmount(given - paid), 0)
}

type GuestAmounts = NonNullable<AnyPayment['guest_amounts']>

const partsOf = (entries: readonly Pick<AnyPayment, 'guest_amounts'>[] | null | undefined): GuestAmounts =>
  entries?.flatMap(({ guest_amounts }) => guest_amounts ?? []) ?? []

export const amountFor = (guestId: string | null, parts: GuestAmounts): number =>
  sum(parts, ({ guest_id, amount }) => (guest_id === guestId ? (amount ?? 0) : 0))

/** Slips have looser records. */
export type PaidBill = Pick<InputOf<typeof order_billing>, 'balance' | 'payments' | 'guests' | 'given_back'>
type AnyPayment = NonNullable<PaidBill['payments']>[number]

/**
 * A payment of the whole bill has ended the split, and didn't cover it: the guests' records say that they owe nothing,
 * although nobody has paid for them. What is left is settled as a whole.
 */
export const hasSplitEnded = (bill: Bill): boolean => bill.guests.some((share) => isLeftOpen(bill, share))

/** Whether a guest's own share, marked as paid, is among what nobody has paid. */
export const isLeftOpen = (bill: Pick<Bill, 'balance' | 'payments'>, share: BillGuest): boolean =>
  !isPaid(bill) &&
  hasPaid(share) &&
  !bill.payments.some((payment) => isReceived(payment) && payerOf(payment) === share.guest_id)

/** A payment of the whole bill is every guest's, also of those who were put into the split at another till. */
export function endedByWhole({ payments }: Bill, shares: readonly BillGuest[]): BillGuest[] {
  const ofWhole = payments.filter(isForAll)
  const isOn = (share: BillGuest, { payment_id }: Payment) => share.payment_ids.some((id) => id === payment_id)
  return shares.map((share) =>
    ofWhole.reduce((paid, payment) => (isOn(paid, payment) ? { ...paid, balance: 0 } : paidWith(paid, payment)), share),
  )
}

/** What the table owes or, below 0, gets back. */
export function sumOfTable(bill: Pick<Bill, 'bill_total' | 'paid' | 'given_back'>, coin = 0.01): number {
  const total = bill.bill_total ?? 0
  const unit = isInCoins(total, coin) ? coin : 0.01
  return billAmount(Math.round((total - (bill.paid ?? 0) + givenBack(bill)) / unit) * unit)
}

export const isPaidAsWhole = ({ payments }: Pick<Bill, 'payments'>): boolean => payments.some(isForAll)

const isForAll = (payment: AnyPayment): boolean => isReceived(payment) && !payerOf(payment)

/** Whatever its amount. What a guest has paid for dishes that were taken off since stays paid. */
export const paidWith = (share: BillGuest, { payment_id }: Payment): BillGuest => ({
  ...share,
  balance: 0,
  paid: Math.max(share.paid ?? 0, share.bill_total ?? 0),
  payment_ids: [...share.payment_ids, payment_id ?? ''],
})

/** The list with these guests in place of their earlier records; new ones go to its end. */
export function withGuests<G extends { guest_id: string | null }>(list: readonly G[], guests: readonly G[]): G[] {
  return [...new Map([...list, ...guests].map((guest) => [guest.guest_id, guest])).values()]
}

/** A share for which no payment is left is owed again. */
export function withoutPayments(share: BillGuest, withdrawn: readonly Payment[]): BillGuest {
  const payment_ids = share.payment_ids.filter((id) => !withdrawn.some(({ payment_id }) => payment_id === id))
  if (payment_ids.length === share.payment_ids.length) return share
  return payment_ids.length ? { ...share, payment_ids } : { ...share, payment_ids, paid: 0, balance: share.bill_total }
}

/** Hands the order's dishes out, first to those who have paid; anybody else who is left with none goes. */
function withinOrder(
  guests: readonly OrderGuest[],
  { items }: Order,
  isPayer: (guest: OrderGuest) => boolean,
): OrderGuest[] {
  const left = new Map(items.map(({ order_item_id, item_quantity }) => [order_item_id, item_quantity ?? 0]))
  const serve = (guest: OrderGuest): OrderGuest => ({
    ...guest,
    items: guest.items.flatMap(({ order_item_id, item_quantity: wanted }) => {
      const stock = left.get(order_item_id) ?? 0
      const item_quantity = Math.min(wanted ?? 0, stock)
      if (item_quantity <= 0) return []
      left.set(order_item_id, stock - item_quantity)
      return { order_item_id, item_quantity }
    }),
  })
  const served = [...guests.filter(isPayer), ...guests.filter((guest) => !isPayer(guest))].map(serve)
  return withGuests(guests, served).filter((guest) => guest.items.length > 0 || isPayer(guest))
}
