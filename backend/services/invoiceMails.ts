/*
 * Writes an order's invoice as plain text and puts it into the `outbox` table. The address is
 * checked first, then restaurant, order and bill are read together, and only if both order and
 * bill are found is a mail stored. The account's restaurant limits the reads, so an order id of
 * another restaurant finds nothing.
 */
import { refundsOf } from '../../src/billing/refunds'
import { emailValidation } from '../../src/common/fieldMessages'
import { getLocaleNumber } from '../../src/common/money'
import { order_billing, order_detail, rd, type Bill, type Order, type Restaurant } from '../../src/database/schema'
import { done, refused, type Route } from '../router'
import { readAsServer } from '../sync'

/** This server has no mail relay: its mails stay in this outbox. */
export const mailTables = `
  create table if not exists outbox (
    id serial primary key,
    restaurant_id text not null,
    address text not null,
    subject text not null,
    body text not null,
    written_at timestamptz not null default now()
  )`

export const routes: Route[] = [
  {
    method: 'POST',
    path: 'api/orders/email-invoice',
    async handle({ account: { restaurant_id }, body, pool }) {
      const address = String(body.email ?? '').trim()
      if (!isAddress(address)) return refused('This is no e-mail address')
      const ofOrder = { order_id: String(body.order_id ?? '') }
      const [[restaurant], [order], [bill]] = await Promise.all([
        readAsServer(pool, restaurant_id, rd),
        readAsServer(pool, restaurant_id, order_detail, ofOrder),
        readAsServer(pool, restaurant_id, order_billing, ofOrder),
      ])
      // An order can be known before its bill is; the invoice needs both, for the dishes and for
      // the totals.
      if (!order || !bill) return refused('This order is not known yet. Please try again.')
      await pool.query('insert into outbox (restaurant_id, address, subject, body) values ($1, $2, $3, $4)', [
        restaurant_id,
        address,
        `${restaurant.name}: invoice #${order.order_no}`,
        invoice(restaurant, order, bill),
      ])
      return done({ statusCode: 201, data: { message: `The invoice for ${address} is in the outbox` } })
    },
  },
]

/**
 * `emailValidation` reports through a callback, where null means no problem. The result is read
 * right after the call, so this works only while the callback runs synchronously. A text over 254
 * characters is refused without asking it.
 */
function isAddress(text: string): boolean {
  let isValid = false
  if (text.length <= 254) emailValidation(text, (problem) => (isValid = problem === null))
  return isValid
}

function invoice({ curr_sym, country_code }: Restaurant, order: Order, bill: Bill): string {
  const line = (name: string | null, amount: number | null) =>
    `${name}: ${curr_sym} ${getLocaleNumber(country_code, amount)}`
  // `given` is what has been paid back and `open` what is still owed to the guest. Each gets a
  // line only if it isn't zero, so an invoice without refunds ends with the paid amount. Fees of
  // zero or null are left out in the same way.
  const { given, open } = refundsOf(order, bill)
  return [
    ...order.items.map((dish) => line(`${dish.item_quantity} x ${dish.item_name}`, dish.item_price)),
    ...bill.fees.filter(({ fee }) => fee).map(({ fee_name, fee }) => line(fee_name, fee)),
    line('Total', bill.bill_total),
    line('Paid', bill.paid),
    ...(given ? [line('Refund Given', given)] : []),
    ...(open ? [line('Amount To Refund', open)] : []),
  ].join('\n')
}
