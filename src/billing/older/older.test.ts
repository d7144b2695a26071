// Part of the older calculator, which the app itself doesn't use: see index.ts.

import { describe, expect, test } from 'vitest'
import { cartLine, couponOf, fixedCharge, linesOf, orderLine, percentCharge } from '../fixtures'
import { calculateBill, calculateOfflineCartBill, calculateOfflineOrderBill } from '../index'
import type { Coupon, Sale } from '../inputs'
import { getCartBill } from './cart'
import type { CartItemInfo } from './lines'
import { applyDiscountOnCart, type DiscountInterface } from './spreading'

/**
 * A step of one cent leaves sums in whole cents alone, where the default of 0.05 could add a
 * difference.
 */
const toTheCent = { base_roundoff: 0.01 }

/**
 * A top-up needs its own action as well as its category: `spread` takes the sign from the action,
 * while `bookDiscounts` chooses the pass by the category.
 */
function discountOf(discountCategory: DiscountInterface['discountCategory'], value: number): DiscountInterface {
  const reach = { discountApplicableType: 'overAll', applicableOn: [] } as const
  const discountAction = discountCategory === 'topUp' ? 'topUp' : 'normal'
  return {
    id: discountCategory,
    name: discountCategory,
    discountType: 'fixed',
    value,
    discountAction,
    discountCategory,
    ...reach,
  }
}

function lineInfo(price: number, quantity = 1) {
  return { orderItemId: `${price}`, itemId: 'dish', categoryId: 'c', subcategoryId: 's', price, quantity }
}

describe('coupons', () => {
  const lines = [cartLine('a', 8, 2), cartLine('b', 5)]
  const dishes = { applicable_type: 3, applicable_on: ['a', 'b'], applicable_qty: 1 }
  const twoA = { required_list: [{ type: 3, on: ['a'], qty: 2 }] }
  // The lines cost 2 × 8 + 5 = 21. That lies between 10 and 50, so the tiers give 7 and not the
  // plain 9. 20 is cut to 15 and then to the 5 that b costs; 150% would be 31.5 and stops at 21. A
  // minimum of 21 must be exceeded, not just reached. The free dish is b at 5. Four can't be given
  // from three units, and three of a can't be found among two. At half price, b and one a make (5
  // + 8) / 2 = 6.5.
  test.each<[string, string, Coupon, number]>([
    ['in tiers', 'fixed', { value: 9, value_ranges: [10, 50], values: [5, 7] }, 7],
    ['capped by amount and lines', 'fixed', { value: 20, max_amount: 15, applicable_type: 3, applicable_on: ['b'] }, 5],
    ['at most everything', 'percentage', { value: 150 }, 21],
    ['total at the minimum', 'fixed', { value: 5, min_amount: 21 }, 0],
    ['another order type', 'fixed', { value: 5, order_type: [1] }, 0],
    ['not the chosen coupon', 'fixed', { value: 5, coupon_id: 'c2' }, 0],
    ['the cheapest dish free', 'bxgy', { ...dishes, ...twoA }, 5],
    ['too few to give', 'bxgy', { ...dishes, ...twoA, applicable_qty: 4 }, 0],
    ['too few bought', 'bxgy', { ...dishes, required_list: [{ type: 3, on: ['a'], qty: 3 }] }, 0],
    [
      'the cheapest two at half price',
      'bxgyoz',
      { ...dishes, applicable_qty: 2, applicable_dtype: 'percent', applicable_dvalue: 50 },
      6.5,
    ],
  ])('%s (%s)', (_, kind, more, discount) => {
    // The cart names c1, which is why the row whose coupon is c2 comes to nothing.
    const cart = { order_type: 0, coupon_id: 'c1', cart_items: lines }
    const bill = calculateOfflineCartBill(cart, [], couponOf(kind, more), [], undefined, toTheCent)
    expect(linesOf(bill)).toEqual(['Item Total 21', ...(discount ? [`Discount(LUNCH) -${discount}`] : [])])
  })
})

test("staff's discounts share a line that lists their reasons, newest first in its own reason", () => {
  // The discount on a is for five units but only three were ordered, so it gives 3 × 3 = 9.
  const items = [
    orderLine('a', 4, 3, { item_discount: { type: 'fixed', value: 3, qty: 5, reason: 'Staff' } }),
    orderLine('b', 10, 2),
  ]
  const price = (sale: Sale) =>
    calculateOfflineOrderBill({ order_type: 0, items, ...sale }, [], null, null, [], toTheCent).fees
  // 10% is taken from the full 32, not from what the staff discount leaves: 9 + 3.2 = 12.2.
  expect(price({ coupon_id: 'mm_discount', dtype: 'per', dvalue: 10 })[1]).toMatchObject({
    id: 'coupon_discount',
    name: 'Discount("Staff","By Restaurant")',
    value: -12.2,
    reason: 'By Restaurant,Staff',
  })
  // A top-up adds to the bill, so the shared line is -9 + 2 = -7, and a single top-up is enough to
  // name the whole line after it.
  expect(price({ coupon_id: 'mm_topup', dtype: 'fixed', dvalue: 2, reason: 'Tip' })[1]).toMatchObject({
    name: 'TopUp("Staff","Tip")',
    value: -7,
  })
  // Here the quantity is below what was ordered: 10% of 10 for two of the three units.
  const percent = [orderLine('a', 10, 3, { item_discount: { type: 'percent', value: 10, qty: 2 } })]
  expect(calculateOfflineOrderBill({ items: percent }, [], null, null, []).fees[1].value).toBe(-2)
})

// Item-level discounts don't count, so the second row compares its two top-ups and the third its
// coupon with the merchant discount. The space at the end of the second message belongs to it.
test.each([
  [['coupon', 'coupon'], 'Duplicate coupon discount'],
  [['topUp', 'itemLevel', 'topUp'], 'Duplicate topUp discount '],
  [['itemLevel', 'coupon', 'merchant'], 'Cannot add coupon ,merchant and top up discounts on same order'],
] as const)('%s on one bill are refused', (categories, message) => {
  const discounts = categories.map((category) => discountOf(category, 1))
  expect(calculateBill([lineInfo(10)], discounts, [])).toEqual({ fees: [], bill_total: 0, status: 0, message })
})

// In the first row cash-back leaves 15 of 20, and the coupon of 18 is cut to that although it
// stands first in the list. In the second, 5 are left for an item-level discount of 8, which isn't
// cut: the total falls to -3 and the coupon is skipped.
test.each([
  ['cash-back first, the coupon gets the rest', 20, [discountOf('coupon', 18), discountOf('loyalty', 5)], [-5, -15], 0],
  [
    'nothing left for the coupon',
    10,
    [discountOf('loyalty', 5), discountOf('itemLevel', 8), discountOf('coupon', 1)],
    [-5, -8],
    -3,
  ],
])('%s', (_, price, discounts, values, total) => {
  const bill = calculateBill([lineInfo(price)], discounts, [])
  expect(bill.bill_total).toBe(total)
  // Leaves out the item total in front and the round-off at the end, which has its line even when
  // it is 0.
  expect(bill.fees.slice(1, -1).map((fee) => fee.value)).toEqual(values)
})

describe('round-off', () => {
  // The third row has no step of its own and rounds up by the default one, to 10.05.
  test.each([
    [{ base_roundoff: 0.05 }, -0.02, 10],
    [{ base_roundoff: 0 }, -0.02, 10],
    [{ roundup: true }, 0.03, 10.05],
    [{ round_off_close: 2 }, 0, 10.02],
    [{ round_off_close: 1 }, -0.02, 10],
  ])('%o of a delivery order of 10.02', (settings, difference, total) => {
    const order = { order_type: 1, items: [orderLine('a', 10.02)] }
    const bill = calculateOfflineOrderBill(order, [], null, null, [], settings)
    expect(bill.fees.at(-1)).toMatchObject({ id: 'round_off', value: difference })
    expect(bill.bill_total).toBeCloseTo(total, 9)
  })
})

test('Indonesia taxes the service charge, before or after discounts', () => {
  const fees = [percentCharge('sst_tax', 11), percentCharge('service_tax', 10)]
  const order = { order_type: 0, items: [orderLine('a', 100)], coupon_id: 'c1' }
  const price = (taxAfterDiscount: number, country: string) =>
    linesOf(
      calculateOfflineOrderBill(order, fees, couponOf('fixed', { value: 20 }), null, [], {}, taxAfterDiscount, country),
    ).slice(2)
  // The service charge is 10% of the full 100, and the tax is 11% of 110.
  expect(price(0, 'ID')).toEqual(['service_tax @10% 10', 'sst_tax @11% 12,1'])
  // With the coupon's 20 off first, it is 10% of 80 and then 11% of 88. The total of 97.68 goes up
  // to 97.70.
  expect(price(1, 'ID')).toEqual(['service_tax @10% 8', 'sst_tax @11% 9,68', 'Pembulatan 0,02'])
  // In Malaysia the tax leaves the service charge out, 11% of 80, and the charges keep the order
  // in which they were given.
  expect(price(1, 'MY')).toEqual(['sst_tax @11% 8.8', 'service_tax @10% 8'])
})

test('a delivery order takes delivery and cash-back from its stored bill; a coupon can pay the delivery', () => {
  const fees = [
    { id: 'delivery', fee_name: 'Rider', fee: 5 },
    { id: 'loyalty_cashback', fee_name: 'Stars', fee: -3 },
  ]
  // These flags take the service charge off the bill, while the fixed `tent` charge stays.
  const skip = { skip_service_charge_operation: 1, skip_packaging_charge_operation: 1 }
  const order = { order_type: 1, items: [orderLine('a', 20)], coupon_id: 'c1', ...skip }
  const charges = [percentCharge('service_tax', 10), fixedCharge('tent', 2)]
  const price = (order_type: number, value: number) =>
    linesOf(calculateOfflineOrderBill({ ...order, order_type }, charges, couponOf('sxgdo', { value }), { fees }, []))
  // The coupon of 9 pays no more than the delivery fee of 5; the rest isn't taken off the dishes.
  expect(price(1, 9)).toEqual(['Item Total 20', 'Discount(Stars) -3', 'Discount(LUNCH) -5', 'tent 2', 'Rider 5'])
  expect(price(1, 4)).toContain('Discount(LUNCH) -4')
  // Without delivery there is no fee for the coupon to pay, so its line is missing, but cash-back
  // counts for this order type too.
  expect(price(0, 9)).toEqual(['Item Total 20', 'Discount(Stars) -3', 'tent 2'])
})

test('a cart with options of its own: charges fall on what each line still costs', () => {
  // The subcategory is the line's own id, so that a charge on subcategory `b` hits just that line.
  const line = (id: string, price: number, more = {}): CartItemInfo => ({
    cartItemId: id,
    itemId: id,
    categoryId: 'c',
    subcategoryId: id,
    price,
    quantity: 1,
    ...more,
  })
  const lines = [line('a', 10), line('b', 30, { addons: [{ price: 5, quantity: 2 }] })]
  const onA = {
    ...discountOf('itemLevel', 4),
    discountApplicableType: 'cartItemId',
    applicableOn: ['a'],
  } as const
  const discounts = applyDiscountOnCart(lines, [onA, discountOf('merchant', 9)])
  const tax = {
    chargeType: 'percentage',
    chargeValue: 10,
    chargeApplicableType: 'subCategory',
    applicableOn: ['b'],
  }
  const charge = { ...tax, id: 'tax', name: 'Tax', class: 'tax', subName: 'Tax' }
  const roundOff = { baseRoundOff: 0.05, roundUp: false, roundDown: false, roundOffClose: false }
  const bill = getCartBill(lines, discounts, [charge], roundOff)
  // The item total is 10 + 30, without the add-ons. After 4 off a, 6 and 30 are left; b's part of
  // the 9 is then 9 × 30 / 36 = 7.5, and 10% of the remaining 22.5 is 2.25.
  expect(bill.fees.map((fee) => fee.value)).toEqual([40, -13, 2.25])
  expect(bill.bill_total).toBe(29.25)
})
