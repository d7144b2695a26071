/*
 * Checks the text that tells staff how money came in before they give some back, with one bill in
 * each row of a table. The rows cover whole and split bills, earlier refunds and payments that
 * don't count, and compare the full text, line breaks included.
 */
import { expect, test } from 'vitest'
import { order_billing, order_detail, type InputOf } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { howPaid } from './howPaid'

const money = (amount?: number | null) => `RM ${amount!.toFixed(2)}`
/**
 * With a guest the whole amount is that guest's own money; without one it was paid for the table.
 */
const by = (payment_method: string, amount: number, guest_id?: string) => ({
  payment_id: `${payment_method} ${guest_id}`,
  payment_method,
  payment_channel: payment_method.toLowerCase(),
  status: 1,
  amount,
  guest_amounts: guest_id ? [{ guest_id, amount }] : [],
})
const share = (guest_id: string, bill_total: number) => ({ guest_id, bill_total, balance: 0 })
const ofSplit = { payments: [by('Cash', 10, 'x'), by('Voucher', 5, 'y'), by('Card', 5, 'y')], paid: 20 }
/** One guest has left early, and another has paid for the rest of the table. */
const restByCard = [by('Cash', 10, 'x'), by('Card', 30)]

// In the second row Cash 30 and 10 join to 40, and the card payment with status 4 is left out. In
// the third Ali paid 5 + 5 for a share of 6, so 4 is his and no line is left for others. In the
// fifth the cash and the 0.80 given back belong wholly to guests, which leaves only the card for
// the table. In the rows with 9 each gets back all they paid: 10 for the first guest, and 40 − 10
// = 30 for the others.
test.each<[string, InputOf<typeof order_billing>, order_status?: number]>([
  ['Paid: Voucher RM 10.00, Cash RM 30.35', { balance: -34.65, payments: [by('Voucher', 10), by('Cash', 30.35)] }],
  [
    'Paid: Cash RM 40.00. Given back: Cash RM 5.00, Without cash RM 2.00',
    {
      balance: -8,
      payments: [by('Cash', 30), { ...by('Cash', 10), payment_id: 'second' }, { ...by('Card', 40), status: 4 }],
      given_back: [
        { id: 'a', kind: 'cash', amount: 5 },
        { id: 'b', kind: 'offline', amount: 2 },
      ],
    },
  ],
  [
    'RM 4.00 for Ali. Paid: Voucher RM 5.00, Card RM 5.00',
    { ...ofSplit, balance: -4, guests: [share('x', 10), share('y', 6)] },
  ],
  [
    'RM 10.00 for Guest 1. Paid: Cash RM 10.00\nRM 10.00 for Ali. Paid: Voucher RM 5.00, Card RM 5.00',
    { ...ofSplit, balance: 0, guests: [share('x', 10), share('y', 10)] },
    9,
  ],
  [
    'Paid: Card RM 30.00',
    {
      balance: -5,
      payments: restByCard,
      guests: [share('x', 9.9), share('y', 25)],
      given_back: [
        {
          id: 'a',
          kind: 'cash',
          amount: 0.8,
          guest_amounts: [
            { guest_id: 'x', amount: 0.1 },
            { guest_id: 'y', amount: 0.7 },
          ],
        },
      ],
    },
  ],
  [
    'RM 10.00 for Guest 1. Paid: Cash RM 10.00\nRM 30.00 for the others. Paid: Card RM 30.00',
    { balance: 0, paid: 40, payments: restByCard, guests: [share('x', 10), share('y', 30)] },
    9,
  ],
])('staff who give money back read: %s', (told, bill, order_status = 2) => {
  // The first guest has no name and is therefore called "Guest 1" after the position in the order.
  const guests = [{ guest_id: 'x' }, { guest_id: 'y', guest_name: 'Ali' }]
  const order = newRecord(order_detail, { order_status, guests })
  // howPaid puts a no-break space between currency and figure, which is turned into a plain one so
  // that the rows stay readable.
  expect(howPaid(order, newRecord(order_billing, bill), money).replaceAll('\u00A0', ' ')).toBe(told)
})
