/*
 * Tests the discounts through the billing functions, from a raw cart or order to the finished bill
 * or coupon check. The coupon table builds on the few terms defined at the top; the other tests
 * cover tiers, limits, rounding and how the kinds of discount follow on each other.
 */
import { describe, expect, test } from 'vitest'
import { cartLine, couponOf, linesOf, orderLine, restaurant } from '../fixtures'
import { calculateOfflineCartBill2, calculateOfflineOrderBill2, checkCouponApplicable } from '../index'
import type { CartLine, Coupon } from '../inputs'

/**
 * Type 2 compares `applicable_on` with a line's sub-category, so the fixtures must file b1 and b2
 * under b.
 */
const anyA = { applicable_type: 2, applicable_on: ['a'] }
const oneA = [{ type: 2, on: ['a'], qty: 1 }]
const oneFreeB = { applicable_type: 2, applicable_on: ['b'], applicable_qty: 1, required_list: oneA }
/**
 * Half off the two cheapest b: once an a at 9 is bought, 8 and 4 are worth 12 and lose 6, split 4
 * and 2.
 */
const cheaper = { ...oneFreeB, applicable_qty: 2, applicable_dvalue: 50, applicable_dtype: 'percent' }
/**
 * With its full price taken off, the line has no piece that pricedUnits would list, so it can't
 * count as bought.
 */
const nothingLeft = { item_discount: { type: 'percent', value: 100, qty: 9 } }

describe('coupons', () => {
  // The columns are name, kind, terms, lines, discount and message. At the minimum itself a fixed
  // coupon passes (30 of 30) but a bxgy one fails (14 of 14). By weight, 600 at 0.15 is one piece
  // of 90 and counts as bought, so the 400 are given: 60 less 10% is 54. The line of 95,560,017
  // pieces stays cheap to test because pricedUnits lists no more than the coupon needs.
  test.each<[string, string, Coupon, CartLine[], number, string]>([
    ['an amount', 'fixed', { value: 10 }, [cartLine('a', 20)], 10, 'Coupon applied'],
    ['an amount with a cap', 'fixed', { value: 10, max_amount: 4 }, [cartLine('a', 20)], 4, 'Coupon applied'],
    [
      'no more than there is',
      'fixed',
      { value: 10, ...anyA },
      [cartLine('a', 6), cartLine('b', 9)],
      6,
      'Coupon applied',
    ],
    [
      'a percentage with a cap',
      'percentage',
      { value: 10, max_amount: 5 },
      [cartLine('a', 40, 2)],
      5,
      'Coupon applied',
    ],
    ['just enough', 'fixed', { value: 10, min_amount: 30 }, [cartLine('a', 30)], 10, 'Coupon applied'],
    ['too little', 'fixed', { value: 10, min_amount: 30 }, [cartLine('a', 29)], 0, 'Minimum item total required is 30'],
    [
      'nothing applicable',
      'percentage',
      { value: 10, ...anyA },
      [cartLine('b', 29)],
      0,
      'Applicable items for this coupon are not present',
    ],
    ['other order types', 'fixed', { value: 10, order_type: [1, 2] }, [cartLine('a', 20)], 0, ''],
    ['no order types', 'fixed', { value: 10, order_type: [] }, [cartLine('a', 20)], 0, ''],
    ['an unknown kind', 'constructor', { value: 10 }, [cartLine('a', 20)], 0, ''],

    [
      'the cheapest b for the dearest a',
      'bxgy',
      oneFreeB,
      [cartLine('a', 9), cartLine('b1', 5), cartLine('b2', 4)],
      4,
      'Coupon applied',
    ],
    [
      'the minimum itself is too little',
      'bxgy',
      { ...oneFreeB, min_amount: 14 },
      [cartLine('a', 9), cartLine('b', 5)],
      0,
      'Minimum item total required is 14',
    ],
    ['none bought', 'bxgy', oneFreeB, [cartLine('b', 5)], 0, 'Minimum item quantity required for this coupon 1'],
    ['nothing to give', 'bxgy', oneFreeB, [cartLine('a', 9)], 0, 'No item of applicable list present'],
    ['the one a is already bought', 'bxgy', { ...oneFreeB, ...anyA }, [cartLine('a', 9)], 0, ''],
    ['the second a is free', 'bxgy', { ...oneFreeB, ...anyA }, [cartLine('a', 9, 2)], 9, 'Coupon applied'],
    ['one of very many', 'bxgy', { ...oneFreeB, ...anyA }, [cartLine('a', 9, 95_560_017)], 9, 'Coupon applied'],
    [
      'a fish by weight is one dish',
      'bxgy',
      { ...oneFreeB, ...anyA },
      [cartLine('a', 0.15, 600, { unit: 'gm' })],
      0,
      '',
    ],
    [
      'the lighter fish is free, less what staff took off it',
      'bxgy',
      { ...oneFreeB, ...anyA },
      [
        cartLine('a1', 0.15, 600, { unit: 'gm' }),
        cartLine('a2', 0.15, 400, { unit: 'gm', item_discount: { type: 'percent', value: 10, qty: 400 } }),
      ],
      54,
      'Coupon applied',
    ],
    [
      'free dishes are no purchase',
      'bxgy',
      oneFreeB,
      [cartLine('a', 9, 1, nothingLeft), cartLine('b', 5)],
      0,
      'Minimum item quantity required for this coupon 1',
    ],
    ['half price', 'bxgyoz', cheaper, [cartLine('a', 9), cartLine('b1', 8), cartLine('b2', 4)], 6, 'Coupon applied'],
    [
      'an amount off',
      'bxgyoz',
      { ...cheaper, applicable_dtype: 'flat', max_amount: 3 },
      [cartLine('a', 9), cartLine('b', 8)],
      3,
      'Coupon applied',
    ],
  ])('%s (%s)', (_, kind, more, cart_items, discountAmount, message) => {
    // The coupon has to list order type 0; the two cases that override `order_type` leave it out,
    // so no coupon is applied at all.
    const check = checkCouponApplicable({ order_type: 0, cart_items }, couponOf(kind, more))
    expect(check).toEqual({ status: discountAmount > 0 ? 1 : 0, message, discountAmount })
  })

  test.each([
    [40, 5],
    [50, 5],
    [80, 12],
    [150, 20],
  ])('in tiers: for %s the guest gets %s', (price, discount) => {
    // Bounds are inclusive: 50 still gets 5, 80 gets 12, and 150 is past the last bound, so
    // `value` applies.
    const coupon = couponOf('fixed', { value: 20, value_ranges: [50, 100], values: [5, 12] })
    const cart = { order_type: 0, cart_items: [cartLine('a', price)] }
    expect(calculateOfflineCartBill2(cart, restaurant, coupon).bill_total).toBe(price - discount)
  })
})

test('of two lines with one id the first gets the discount', () => {
  // The discount is meant for one piece, so matching both lines by their id would give it twice.
  const items = [orderLine('a', 12, 1, { item_discount: { type: 'fixed', value: 5, qty: 1 } }), orderLine('a', 8)]
  const bill = calculateOfflineOrderBill2({ order_type: 0, items }, restaurant)
  expect(bill.item_info.map((item) => item.effectivePrice)).toEqual([7, 8])
})

test('staff, coupon and restaurant discount one after the other, each on what is left', () => {
  // Staff's 15 is held to the 12 that one piece costs, leaving 12 and 8. The coupon's 10% makes
  // that 10.8 and 7.2, the restaurant's 50% makes it 5.4 and 3.6, and 12 + 2 + 9 is the 23.
  const items = [orderLine('a', 12, 2, { item_discount: { type: 'fixed', value: 15, qty: 1 } }), orderLine('b', 8)]
  const order = { order_type: 0, items, coupon_id: 'mm_discount', dtype: 'per', dvalue: 50, reason: 'Birthday' }
  const bill = calculateOfflineOrderBill2(order, restaurant, couponOf('percentage', { value: 10 }))
  expect(linesOf(bill)).toEqual(['Item Total 32', 'Discount(Item Level, LUNCH, Birthday) -23'])
  expect(bill.item_info.map((item) => item.effectivePrice)).toEqual([5.4, 3.6])
})

// Neither an amount above the total nor a percentage over 100 takes more than the 60 there is. On
// a cart a `dtype` other than fixed or per takes nothing, while an order reads it as a percentage.
test.each([
  ['fixed', 100, 60],
  ['per', 150, 60],
  ['per', 10, 6],
  ['', 10, 0],
])('a restaurant discount "%s" of %s takes %s', (dtype, dvalue, taken) => {
  const cart = { order_type: 0, cart_items: [cartLine('a', 60)], coupon_id: 'mm_discount', dtype, dvalue }
  expect(calculateOfflineCartBill2(cart, restaurant).bill_total).toBe(60 - taken)
})

test('a discount is rounded line by line, so 10 off three equal lines is 9.99', () => {
  // Each line's third is rounded to 3.33, and three of those make 9.99.
  const cart_items = [cartLine('a', 10), cartLine('b', 10), cartLine('c', 10)]
  const cart = { order_type: 0, cart_items, coupon_id: 'mm_discount', dtype: 'fixed', dvalue: 10 }
  expect(linesOf(calculateOfflineCartBill2(cart, restaurant))[1]).toBe('Discount(By Restaurant) -9.99')
})
