/*
 * Runs `repriceOrder` on stored orders and bills and checks the totals, guests' shares, balance
 * and discounts that come out. The tests share one restaurant, order and set of totals, and spread
 * their own changes over copies, so none sees what another has changed. A `Repriced` holds only
 * the fields that a calculation changes: tests that price an order again, or look for refunds,
 * first spread it over the earlier bill or order. Where a preset is passed as `null`, the discount
 * has to come from what the order and its bill have kept.
 */
import { expect, test } from 'vitest'
import { discount, order_billing, order_detail, order_detail_itemsSchema, rd, type Order } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { sum } from './amounts'
import { givenPreset, presetFields } from './presets'
import { refundsOfGuests } from './refunds'
import { paidAmount, repriceOrder, type Repriced } from './storedBill'

/**
 * Coins of 0.05 without a forced direction: totals go to the nearest 0.05, and the guests' shares
 * are in the same coin.
 */
const restaurant = newRecord(rd, { country_code: 'MY', base_roundoff: 0.05 })
/**
 * Two dishes at 15 and one at 20 make 50. Guest `one` has the first line for 30, guest `two` the
 * other for 20.
 */
const order = newRecord(order_detail, {
  order_type: 0,
  platform: 'corvana',
  country_code: 'MY',
  items: [
    { order_item_id: 'a', item_quantity: 2, item_price: 15, item_status: 1 },
    { order_item_id: 'b', item_quantity: 1, item_price: 20, item_status: 1 },
  ],
  guests: [
    { guest_id: 'one', items: [{ order_item_id: 'a', item_quantity: 2 }] },
    { guest_id: 'two', items: [{ order_item_id: 'b', item_quantity: 1 }] },
  ],
})
const totals = { item_total: 50, bill_total: 50, savings: 0, earnings: 0, tax: 0 }
const paidByX = { payment_ids: ['x'] }
/**
 * `guest_amounts` is what makes this a guest's own payment. Without it, `payerOf` finds nobody and
 * the payment counts as one for the whole table.
 */
const paymentOf = (guest_id: string, amount: number) => ({
  payment_id: 'x',
  amount,
  status: 1,
  guest_amounts: [{ guest_id, amount }],
})

test('what is paid is the sum of the payments that stand, and the balance follows', () => {
  const payments = [
    { payment_id: 'x', amount: 30, status: 1 },
    { payment_id: 'y', amount: 50, status: 1 },
    { payment_id: 'z', amount: 9, status: 4 },
  ]
  const bill = newRecord(order_billing, { ...totals, payments, paid: 50 })
  // 30 and 50 stand, while the payment with status 4 isn't received, so its 9 is left out. The
  // result has to be put on the bill before pricing: `repriceOrder` reads `paid` as it is and
  // would still find the 50 here.
  const paid = paidAmount(bill)
  expect(paid).toBe(80)
  expect(repriceOrder(order, { ...bill, paid }, restaurant, null).bill).toMatchObject({ bill_total: 50, balance: -30 })
})

test('guests share what is new, without declined dishes; whoever has paid keeps their share', () => {
  // The share is 28 although the dishes now come to 30. It must stay at 28, which leaves 50 - 28 =
  // 22 for guest `two`, on dishes for 20.
  const paid = { guest_id: 'one', bill_total: 28, balance: 0, paid: 28, payment_ids: ['x'] }
  // This guest is no longer on the order and has paid nothing, so the share has to disappear from
  // the result.
  const gone = { guest_id: 'gone', bill_total: 9, balance: 9 }
  // Status 5 makes the tea a declined dish. Both guests hold it, yet its 5 may show up in nobody's
  // share.
  const tea = { order_item_id: 'c', item_quantity: 1, item_price: 5, item_status: 5 }
  const split = newRecord(order_detail, {
    ...order,
    items: [...order.items, tea],
    guests: order.guests.map((guest) => ({ ...guest, items: [...guest.items, tea] })),
  })
  const stored = { ...totals, paid: 28, payments: [paymentOf('one', 28)], guests: [gone, paid] }
  const { bill } = repriceOrder(split, newRecord(order_billing, stored), restaurant, null)
  expect(bill.guests).toMatchObject([paid, { guest_id: 'two', item_total: 20, bill_total: 22, balance: 22, paid: 0 }])
})

/**
 * One coin's worth, and in no guest's list of dishes: it raises the total to 50.05 while the
 * guests' dishes stay at 50.
 */
const mint = { order_item_id: 'c', item_quantity: 1, item_price: 0.05, item_status: 1 }

test.each([
  ['of a further dish is due', { items: [...order.items, newRecord(order_detail_itemsSchema, mint)] }, 0.05, 0],
  ['of a top-up is due', { topup_id: 'mm_topup', tvalue: 0.05 }, 0.05, 0],
  ['of a discount goes back', { coupon_id: 'mm_discount', dtype: 'fixed', dvalue: 0.05 }, -0.05, 0.05],
])('once each guest has paid, a coin %s', (_, changes, balance, back) => {
  const payments = [paymentOf('one', 30), { ...paymentOf('two', 20), payment_id: 'y' }]
  // Each share equals its payment and has nothing open, so the table is settled at 50 and any
  // balance comes from the change alone.
  const guests = payments.map(({ amount, guest_amounts: [{ guest_id }] }) => ({
    guest_id,
    item_total: amount,
    bill_total: amount,
    balance: 0,
    ...paidByX,
  }))
  const stored = newRecord(order_billing, { ...totals, paid: 50, payments, guests })
  const { bill } = repriceOrder({ ...order, ...changes }, stored, restaurant, null)
  // The new bill goes over the stored one because it brings no `payments` of its own, and refunds
  // are worked out from those.
  const refunds = refundsOfGuests({ ...stored, ...bill }).map(({ open }) => open)
  // With the mint 50.05 - 50 leaves 0.05 due; with the discount 49.95 - 50 gives -0.05, and the
  // guests' open refunds add up to that coin. Had it been taken for mere rounding, the balance
  // would be 0.
  expect([bill.balance, sum(refunds, Number)]).toEqual([balance, back])
})

const half = { type: 'percent', value: 50, qty: 1 }

// Of dishes for 15, 15 and 20 the first guest has paid theirs.
test.each([
  ['as it was', {}, [15, 15, 20], 35],
  ['with a discount', { coupon_id: 'mm_discount', dtype: 'per', dvalue: 20 }, [15, 10.7, 14.3], 25],
  ['with a top-up', { topup_id: 'mm_topup', tvalue: 7 }, [15, 18, 24], 42],
  ['that is less than was paid', { coupon_id: 'mm_discount', dtype: 'per', dvalue: 80 }, [3, 3, 4], 7],
  ['with the paid dish at half price', { discounts: [half] }, [7.5, 15, 20], 35],
  ['with an unpaid dish at half price', { discounts: [null, null, half] }, [15, 15, 10], 25],
  ['without the paid dish', { taken: 0 }, [15, 20], 35],
  ['without the last dish', { taken: 2 }, [15, 15], 15],
])('what guests have of a bill %s', (_, { discounts = [], taken, ...terms }: Changes, shares, due) => {
  const dishes = [15, 15, 20].map((item_price, place) => ({
    order_item_id: `${place}`,
    item_price,
    item_quantity: 1,
    item_status: 1,
    item_discount: discounts[place],
  }))
  // `taken` is compared with the place, so 0 removes the first dish, and leaving it out removes
  // none.
  const left = dishes.filter((_, place) => place !== taken)
  // Guests hold the very objects from `dishes`, which is why `left.includes` below can find them
  // by identity.
  const guests = ['first', 'one', 'two'].map((guest_id, place) => ({ guest_id, items: [dishes[place]] }))
  const changed = newRecord(order_detail, {
    ...order,
    ...terms,
    items: left,
    guests: guests.filter(({ items }) => left.includes(items[0])),
  })
  const paid = { guest_id: 'first', item_total: 15, bill_total: 15, balance: 0, paid: 15, ...paidByX }
  // A share that an earlier discount had brought to nothing isn't paid.
  const stored = {
    ...totals,
    paid: 15,
    payments: [paymentOf('first', 15)],
    guests: [paid, { guest_id: 'one', balance: 0 }],
  }
  const { bill } = repriceOrder(changed, newRecord(order_billing, stored), restaurant, null)
  // With a fifth off, 40 - 15 leaves 25, split 15 to 20 as 10.71 and 14.29, in coins 10.70 and
  // 14.30. At 80 percent off the total is 10 and the first guest's share 3: the 12 they overpaid
  // helps nobody else, so 10 - 15 + 12 = 7 is still due, the other two shares.
  expect([bill.guests.map(({ bill_total }) => bill_total), bill.balance]).toEqual([shares, due])
})

interface Changes extends Partial<Order> {
  /**
   * By the place of the dish. `null` leaves a dish at full price, and so does a list that ends
   * before it.
   */
  discounts?: (typeof half | null)[]
  /** The dish that is voided. */
  taken?: number
}

test.each([
  ['a tenth off all dishes', { discount_type: 'percentage', value: 10 }, 5, 7],
  ['a tenth off one dish', { discount_type: 'percentage', value: 10, applicable_type: 3, applicable_on: ['b'] }, 2, 2],
  ['an amount', { discount_type: 'fixed', value: 8 }, 8, 8],
  ['one that the order is too small for', { discount_type: 'fixed', value: 8, min_amount: 60 }, 0, 0],
])('a promotion that is edited or deleted later, of %s, stays as it was given', (_, terms, given, afterwards) => {
  // The last case has a minimum of 60, which the order for 50 misses. The larger order for 70
  // would reach it, but the promotion has to stay at 0 as first given.
  const preset = newRecord(discount, { coupon_id: 'tea', code: 'TEA', order_type: [0], applicable_type: 0, ...terms })
  const dtype = terms.discount_type === 'fixed' ? 'fixed' : 'per'
  // `applicable_on` names dishes by `item_id`, so the lines need one for the case that is limited
  // to `b`.
  const items = order.items.map((line) => ({ ...line, item_id: line.order_item_id }))
  const asked = { ...order, items, coupon_id: 'tea', coupon_name: 'TEA', dtype, dvalue: terms.value }
  // The discount is a negative fee, turned positive here. The line has to exist even when it gives
  // nothing, or the lookup throws.
  const off = ({ bill }: Repriced) => -bill.fees.find(({ id }) => id === 'coupon_discount')!.fee!
  const first = repriceOrder(asked, newRecord(order_billing, totals), restaurant, preset)
  expect(off(first)).toBeCloseTo(given)

  const more = { ...items[1], order_item_id: 'c', item_id: 'c' }
  // `items` comes last, so the further dish for 20 is added while the `item_info` of the first
  // pricing is kept. A tenth of all dishes grows from 5 to 7; a tenth of `b` stays 2.
  const larger = { ...asked, ...first.order, items: [...items, more] }
  const bill = { ...newRecord(order_billing, totals), ...first.bill }
  const second = repriceOrder(larger, bill, restaurant, null)
  // Pricing the second result once more shows that the terms outlast a calculation made without
  // the preset.
  const third = repriceOrder({ ...larger, ...second.order }, { ...bill, ...second.bill }, restaurant, null)
  const edited = repriceOrder(larger, bill, restaurant, { ...preset, value: 1 })
  // Each dish's part is rounded.
  for (const priced of [second, third, edited]) expect(off(priced)).toBeCloseTo(afterwards, 1)
})

test.each([
  ['in place of another', 'cake'],
  ['anew', 'tea'],
])('a promotion that an older app puts on an order %s counts as it is now', (_, coupon_id) => {
  const terms = { discount_type: 'fixed', value: 5, order_type: [0], applicable_type: 0 }
  const tea = newRecord(discount, { coupon_id: 'tea', ...terms })
  const now = { ...tea, coupon_id, value: 6 }
  // The order still carries what was kept of the old preset. The fields of the new one are spread
  // after it, so they win wherever both set the same field.
  const changed = { ...order, ...givenPreset(tea), ...presetFields(now) }
  // 50 - 6 = 44; the old terms would have given 45.
  expect(repriceOrder(changed, newRecord(order_billing, totals), restaurant, now).bill.bill_total).toBe(44)
})

test('what a deleted promotion has given is the same however often the order is priced', () => {
  const items = [19.6, 69.78, 11.17, 45.48, 3.32, 6.24, 33.19].map((item_price, place) =>
    newRecord(order_detail_itemsSchema, { order_item_id: `${place}`, item_quantity: 1, item_price, item_status: 1 }),
  )
  // 7 percent of 188.78 is about 13.21, so the maximum of 6 decides and has to be spread over
  // seven uneven prices.
  const terms = { discount_type: 'percentage', value: 7, max_amount: 6 }
  const preset = newRecord(discount, { coupon_id: 'tea', order_type: [0], applicable_type: 0, ...terms })
  const asked = { ...order, items, coupon_id: 'tea', dtype: 'per', dvalue: 7 }
  const bill = newRecord(order_billing, totals)
  let priced = repriceOrder(asked, bill, restaurant, preset)
  const { fees } = priced.bill
  for (let time = 0; time < 10; time++) {
    // Each round starts from the result of the last, so even a cent lost to rounding would add up
    // and show in the comparison.
    priced = repriceOrder({ ...asked, ...priced.order }, { ...bill, ...priced.bill }, restaurant, null)
  }
  expect(priced.bill.fees.map(({ fee }) => fee)).toEqual(fees.map(({ fee }) => fee))
})

test('what staff will give back later is forgotten once it is another sum', () => {
  const bill = newRecord(order_billing, { ...totals, paid: 60, balance: -10, put_off: 10 })
  const again = (changed: Order) => repriceOrder(changed, bill, restaurant, null).bill
  expect(again(order)).toMatchObject({ balance: -10, put_off: 10 })
  // A top-up of 10 lifts the total to the 60 already paid. Nothing goes back any more, so the sum
  // put off is cleared.
  expect(again({ ...order, topup_id: 'mm_topup', tvalue: 10 })).toMatchObject({ balance: 0, put_off: null })
})

test('a cancelled order owes no top-up, and has it again once it runs', () => {
  const topUp = { topup_id: 'mm_topup', tvalue: 7 }
  const bill = newRecord(order_billing, totals)
  const dueOf = (changes: Partial<Order>) =>
    repriceOrder({ ...order, ...topUp, ...changes }, bill, restaurant, null).bill
  expect(dueOf({ items: [], guests: [], order_status: 6 })).toMatchObject({ bill_total: 0, balance: 0 })
  // The same top-up counts again, 50 + 7, because cancelling leaves it out of the calculation only
  // and not off the order.
  expect(dueOf({ order_status: 3 }).balance).toBe(57)
})

test('of an order that cash-back has paid in part, no more goes back than came in', () => {
  const fees = [{ id: 'loyalty_cashback', fee: -5 }]
  const bill = newRecord(order_billing, { ...totals, paid: 45, fees })
  const cancelled = { ...order, loyalty: { amount: 5 }, items: [], guests: [], order_status: 6 }
  // Without dishes, the cash-back of 5 must not pull the total below 0: 0 - 45 gives back the
  // money received, where -5 - 45 would give back 50.
  expect(repriceOrder(newRecord(order_detail, cancelled), bill, restaurant, null).bill.balance).toBe(-45)
})
