import { billAmount, sum } from '../billing/amounts'
import { refundOf, refundsOfGuests } from '../billing/refunds'
import { amountFor } from '../billing/splits'
import { AppConstants } from '../common/appConstants'
import { isDeletedOrder, isReceived } from '../common/orderStatus'
import { guestName } from '../common/orderTexts'
import type { Bill, Order } from '../database/schema'
import { string } from '../i18n'
import type { Money } from './useMoney'

/**
 * How the money came in of which some goes back: nobody takes out of the drawer what was paid with a voucher. If it is
 * the money of some guests of a split bill, each has a line.
 */
export function howPaid(order: Order, bill: Bill, money: Money): string {
  const amount = refundOf(order, bill)?.amount ?? 0
  // Of a deleted order each gets back all that they have paid.
  const refunds = refundsOfGuests(isDeletedOrder(order) ? { ...bill, balance: -amount, guests: [] } : bill)
  const guests = order.guests.flatMap((guest, position) => {
    const open = refunds.find(({ guest_id }) => guest_id === guest.guest_id)?.open
    return open ? { id: guest.guest_id, name: guestName(guest, position), open } : []
  })
  if (guests.length === 0) return waysOf(bill, money, null)
  const ofOthers = { id: null, name: string('theOthers'), open: billAmount(amount - sum(guests, ({ open }) => open)) }
  return [...guests, ofOthers]
    .filter(({ open }) => open > 0)
    .map(({ id, name, open }) => `${string('refundFor', { amount: money(open), name })}. ${waysOf(bill, money, id)}`)
    .join('\n')
}

/**
 * "Paid: Voucher RM 10.00, Cash RM 30.35", and what has gone back of it before: of a guest's own money or, without one,
 * of what was paid for the whole table.
 */
function waysOf({ payments, given_back }: Bill, money: Money, guestId: string | null): string {
  const partOf = ({ amount, guest_amounts }: Part) =>
    guestId ? amountFor(guestId, guest_amounts) : (amount ?? 0) - sum(guest_amounts, (own) => own.amount ?? 0)
  const paid = payments.filter(isReceived).map((payment): Way => [nameOf(payment), partOf(payment)])
  const given = given_back.map((entry): Way => [string(isCash(entry.kind) ? 'cash' : 'withoutCash'), partOf(entry)])
  return [listed('paidBy', paid, money), listed('givenBackBy', given, money)].filter(Boolean).join('. ')
}

type Part = Pick<Bill['given_back'][number], 'amount' | 'guest_amounts'>
type Way = [name: string, amount: number]

const isCash = (way: string | null) => way === AppConstants.cash

const nameOf = ({ payment_channel, payment_method }: Bill['payments'][number]) =>
  isCash(payment_channel) ? string('cash') : (payment_method ?? '')

function listed(text: 'paidBy' | 'givenBackBy', entries: readonly Way[], money: Money): string {
  const ways = [...new Set(entries.map(([name]) => name))].flatMap((way) => {
    const amount = billAmount(sum(entries, ([name, part]) => (name === way ? part : 0)))
    // No line ends between a currency and its figure.
    return amount > 0 ? `${way} ${money(amount).replace(' ', '\u00A0')}` : []
  })
  return ways.length > 0 ? string(text, { ways: ways.join(', ') }) : ''
}
