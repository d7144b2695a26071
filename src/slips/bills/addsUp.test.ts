/*
 * Draws random tables, bills them with repriceOrder, prints them and reads the amounts back from
 * the text of the slips. The dishes have to sum to the sub-total, and the rows above the total to
 * the total. serve makes an order and its bill, sometimes paid in full and then reduced by a
 * piece, and amountsOn does the reading. Tables of one history share the restaurant with its
 * charges and rounding, so that they can also be printed as one bill.
 */
import fc from 'fast-check'
import { expect, test } from 'vitest'
import { sum } from '../../billing/amounts'
import { fixedCharge, percentCharge } from '../../billing/fixtures'
import { paidWith } from '../../billing/splits'
import { repriceOrder } from '../../billing/storedBill'
import { roundUptoN } from '../../common/money'
import { convertToDecimal } from '../../common/typedAmount'
import {
  order_billing,
  order_detail,
  rd,
  type Bill,
  type Order,
  type Payment,
  type Restaurant,
} from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { print, restaurant, textOf } from '../fixtures'

/**
 * Drawn prices are whole numbers, multiplied by `smallest`: 1 to 4999 becomes 0.01 to 49.99 for
 * MY, and 100 to 499,900 for ID.
 */
const countries = [
  { country_code: 'MY', country: 'Malaysia', smallest: 0.01, base_roundoff: 0.05 },
  { country_code: 'ID', country: 'Indonesia', smallest: 100, base_roundoff: 100 },
]

const setting = fc.record({
  at: fc.constantFrom(...countries),
  service: fc.constantFrom(0, 5, 7.5, 10),
  tax: fc.constantFrom(0, 6, 10),
  round_off_close: fc.constantFrom(0, 7),
})

/** Those by weight cost fractions of a cent a gram. */
const dish = fc.record({
  price: fc.integer({ min: 1, max: 4999 }),
  count: fc.integer({ min: 1, max: 5 }),
  grams: fc.option(fc.integer({ min: 1, max: 900 })),
  off: fc.constantFrom(0, 0, 15, 50, 100),
  guest: fc.nat(2),
})

const table = fc.record({
  dishes: fc.array(dish, { minLength: 1, maxLength: 6 }),
  dvalue: fc.constantFrom(0, 12.5, 33),
  /** A piece of the first dish is taken off after all of it was paid. */
  isVoided: fc.boolean(),
})

test('the lines of every slip come to its total, for a table, for its guests and for tables that pay together', () => {
  const history = fc.record({ setting, tables: fc.array(table, { minLength: 1, maxLength: 3 }) })
  // The seed is 1 unless SEED is set, so a plain run repeats the same histories and a failure can
  // be reproduced.
  fc.assert(
    fc.property(history, ({ setting: { at, service, tax, round_off_close }, tables }) => {
      const charges = [
        percentCharge('service_tax', service),
        percentCharge('sst_tax', tax),
        fixedCharge('bag', at.smallest),
      ]
      const house = newRecord(rd, { ...restaurant, ...at, round_off_close, fees: charges } as object)
      const served = tables.map((each, place) => serve(each, at, house, `table ${place}`))
      const orders = served.map(({ order }) => order)
      const bills = served.map(({ bill }) => bill)
      // Asks for each table's whole bill, then for one slip per guest who had something, and for a
      // merged bill when there is more than one table.
      const asked = [
        ...served.map(({ order, bill }) => ({ order, bills: [bill] })),
        ...served.flatMap(({ order, bill }) =>
          order.guests.map(({ guest_id }) => ({ order, bills: [bill], guestId: guest_id! })),
        ),
        ...(orders.length > 1 ? [{ order: orders, bills }] : []),
      ]
      for (const request of asked) {
        const [slip] = print({ ...restaurant, ...at }, 1, request)
        const text = textOf(slip)
        const { dishes, subTotal, lines, total } = amountsOn(text, at.country_code)
        // Passing the text as the message shows the whole slip when the sums differ.
        expect([dishes, lines], text).toEqual([subTotal, total])
      }
    }),
    { seed: Number(process.env.SEED ?? 1), numRuns: Number(process.env.HISTORIES ?? 150) },
  )
})

type Table = typeof table extends fc.Arbitrary<infer Value> ? Value : never

function serve(
  { dishes, dvalue, isVoided }: Table,
  { smallest, country_code }: (typeof countries)[number],
  house: Restaurant,
  id: string,
) {
  // With grams the quantity is the weight and the price is per gram: a drawn price of 250 is 2.50
  // a piece in MY, but 0.025 a gram.
  const items = dishes.map(({ price, count, grams, off }, place) => ({
    order_item_id: `${id} ${place}`,
    item_name: `${id} ${place}`,
    item_quantity: grams ?? count,
    item_price: (price * smallest) / (grams ? 100 : 1),
    item_status: 1,
    unit: grams ? 'gm' : 'number',
    item_discount: off ? { type: 'percent', value: off, qty: count } : null,
  }))
  // `items` keeps the order of `dishes`, so the same index tells which seat had a dish. A dish
  // belongs whole to one seat.
  const guests = [0, 1, 2].map((seat) => ({
    guest_id: `${id} guest ${seat}`,
    items: items.filter((_, place) => dishes[place].guest === seat),
  }))
  const discount = { coupon_id: dvalue ? 'mm_discount' : '', dtype: 'per', dvalue }
  const order: Order = newRecord(order_detail, {
    ...discount,
    order_id: id,
    order_type: 0,
    platform: 'corvana',
    country_code,
    items,
    guests: guests.filter((guest) => guest.items.length),
  })
  const empty = newRecord(order_billing, { order_id: id, paid: 0, savings: 0, earnings: 0, tax: 0 })
  const bill: Bill = { ...empty, ...repriceOrder(order, empty, house, null).bill }
  // A first dish with a quantity of 1 stays, as taking one off would leave a line with a quantity
  // of zero.
  if (!isVoided || items[0].item_quantity === 1) return { order, bill }
  // The shares are paid before the dish shrinks, and the second repricing starts from this paid
  // bill instead of the empty one.
  const paid = { ...bill, guests: bill.guests.map((share) => paidWith(share, { payment_id: 'card' } as Payment)) }
  const left = withFewer(order)
  return { order: left, bill: { ...paid, ...repriceOrder(left, paid, house, null).bill } }
}

function withFewer(order: Order): Order {
  // Matches by id, so that the order's own list and the guest's list lose the same piece. If they
  // differed, the table's slip and the guest's slip would disagree.
  const fewer = <Line extends { order_item_id: string | null; item_quantity: number | null }>(lines: Line[]) =>
    lines.map((line) =>
      line.order_item_id === order.items[0].order_item_id ? { ...line, item_quantity: line.item_quantity! - 1 } : line,
    )
  const guests = order.guests.map((guest) => ({ ...guest, items: fewer(guest.items) }))
  return { ...order, items: fewer(order.items), guests }
}

/** What a guest reads: the dishes and their sub-total, then all lines above the total. */
function amountsOn(text: string, country: string) {
  // Takes the amount at the end of a line, with its minus sign and before a style tag such as
  // `<mnl>`. The country tells which separator marks decimals.
  const amountIn = (line: string) => convertToDecimal(/(-?[\d.,]+)( <\w+>)?$/.exec(line)![1], country) as number
  // Dish lines start with their quantity, as in `2|` or `300 gm|`.
  const lines = text.split('\n').filter((line) => /^\d+( gm)?\|/.test(line))
  const rows = text.split('\n').filter((line) => /: \|(RM|Rp) /.test(line))
  // `SUB-TOTAL` doesn't start with `TOTAL`, so it stays among the rows that are summed. Without a
  // total the index is -1, and amountIn throws on the missing row.
  const end = rows.findIndex((line) => line.startsWith('TOTAL'))
  return {
    dishes: roundUptoN(sum(lines, amountIn)),
    subTotal: amountIn(rows[0]),
    lines: roundUptoN(sum(rows.slice(0, end), amountIn)),
    total: amountIn(rows[end]),
  }
}
