/*
 * Pins down what offline bills for carts and orders come to, line by line. The tests build dishes,
 * charges and settings from the fixtures, price them through the functions of index and compare
 * the fee lines, the total or each dish's share. The expected numbers also fix the order of the
 * steps: discount and cash-back come off before the restaurant's charges are worked out, and
 * round-off comes last.
 */
import { describe, expect, test } from 'vitest'
import { cartLine, couponOf, fixedCharge, linesOf, orderLine, percentCharge, restaurant } from './fixtures'
import { calculateOfflineCartBill2, calculateOfflineOrderBill2, getCartBill, getOrderBill } from './index'

const service = percentCharge('service_tax', 10)
const salesTax = percentCharge('sst_tax', 6)

// Noodles 24 and tea 8.5 make 32.5; the lines with status 5 and 6 drop out, the discount on the
// rice with them. 10% off one portion of noodles is 1.2, so both charges work on 31.3: 3.13 and
// 1.878. The tax line keeps its fraction and is rounded only when added up: 32.5 - 1.2 + 3.13 +
// 1.88 = 36.31, which rounds to 36.3.
test('a dine-in order: every line in order, every dish with its part', () => {
  const items = [
    orderLine('noodles', 12, 2, { item_discount: { type: 'percent', value: 10, qty: 1 } }),
    orderLine('tea', 8.5),
    orderLine('soup', 99, 1, { item_status: 5 }),
    orderLine('rice', 99, 1, { item_status: 6, item_discount: { type: 'fixed', value: 5, qty: 1 } }),
  ]
  const rounding = { ...restaurant, round_off_close: 0, fees: [service, salesTax] }
  const { item_info, ...bill } = calculateOfflineOrderBill2({ order_type: 0, items }, rounding)
  expect(bill).toEqual({
    fees: [
      { id: 'item_total', name: 'Item Total', value: 32.5, value_text: '32.5' },
      { id: 'coupon_discount', name: 'Discount(Item Level)', value: -1.2, value_text: '-1.2' },
      { id: 'service_tax', name: 'service_tax @10%', value: 3.13, value_text: '3.13' },
      { id: 'sst_tax', name: 'sst_tax @6%', value: 1.8780000000000001, value_text: '1.878' },
      { id: 'topup', name: 'Topup', value: 0, value_text: '0', reason: '' },
      { id: 'round_off', name: 'Round Off', value: -0.01, value_text: '-0.01' },
    ],
    bill_total: 36.3,
    bill_total_text: '36.3',
    message: 'Bill generated',
    status: 1,
  })
  expect(item_info).toHaveLength(2)
  // The dish parts add up to the bill's lines: 24 less 1.2 leaves 22.8, whose tax of 1.368 and the
  // tea's 0.51 make the 1.878 above.
  expect(item_info[0]).toEqual({
    originalItemId: 'noodles',
    price: 12,
    quantity: 2,
    discount: 1.2,
    itemId: 'line noodles',
    subCatId: 'n',
    catId: '',
    itemLevelDiscount: { value: 1.2, qty: 1 },
    effectivePrice: 22.8,
    loyaltyItemAmount: 0,
    serviceCharge: 0,
    itemCharges: [
      { id: 'service_tax', value: 2.28 },
      { id: 'sst_tax', value: 1.368 },
    ],
  })
})

// 15,010 less 10 is 15,000, and 5% service on it is 750. The sales tax takes 10% of 15,750, so
// service is worked out first although the fees list it second. With the top-up the sum is 17,330,
// and units of 100 take 30 off. The dots in the expected texts group thousands.
test('an Indonesian bill in its own words, its sales tax also on the service charge', () => {
  const indonesian = { country_code: 'ID', language: 'id-ID', base_roundoff: 100 }
  const fees = [percentCharge('sst_tax', 10), percentCharge('service_tax', 5)]
  const cart = {
    order_type: 0,
    cart_items: [cartLine('a', 10_000), cartLine('b', 5_010)],
    coupon_id: 'mm_discount',
  }
  const discounted = { ...cart, dtype: 'fixed', dvalue: 10, topup_id: 'mm_topup', tvalue: 5, topup_name: 'Tip' }
  expect(linesOf(calculateOfflineCartBill2(discounted, { ...indonesian, fees }))).toEqual([
    'Total Item 15.010',
    'Diskon(By Restaurant) -10',
    'service_tax @5% 750',
    'sst_tax @10% 1.575',
    'Top Up(Tip) 5',
    'Pembulatan -30',
  ])
})

// On the default platform the order type picks the price. On another one original_price wins, even
// for takeaway. Null isn't replaced by the default as undefined is, so it counts as another
// platform and gives 11.
describe('prices by order type and platform', () => {
  const dish = cartLine('a', 10, 1, { takeaway_price: 9, delivery_price: 12, original_price: 11 })
  test.each([
    [0, undefined, 10],
    [1, 'corvana', 12],
    [2, undefined, 9],
    [2, 'grab', 11],
    [0, null, 11],
  ])('order type %s on platform %s: %s', (order_type, platform, total) => {
    expect(calculateOfflineCartBill2({ order_type, cart_items: [dish] }, restaurant, null, platform).bill_total).toBe(
      total,
    )
  })
})

// A unit of 0 or null rounds to whole amounts, and a half goes up: 150 in units of 100 is 200. The
// last two rows differ only in round_off_close: with 2 this order isn't rounded, with 5 it is.
describe('round-off', () => {
  test.each([
    [12.34, 0.05, {}, 12.35, 0.01],
    [10.12, 0.05, {}, 10.1, -0.02],
    [10.15, 0.05, {}, 10.15, undefined],
    [10.1, 0.05, {}, 10.1, 0],
    [10.5, 0, {}, 11, 0.5],
    [10.49, null, {}, 10, -0.49],
    [150, 100, {}, 200, 50],
    [10.01, 0.05, { roundup: true }, 10.05, 0.04],
    [10.09, 0.05, { rounddown: true }, 10.05, -0.04],
    [10.12, 0.05, { round_off_close: 2 }, 10.12, undefined],
    [10.12, 0.05, { round_off_close: 5 }, 10.1, -0.02],
  ])('%s in units of %s %o is %s', (price, base_roundoff, more, total, line) => {
    const order = { order_type: 1, items: [orderLine('a', price)] }
    const bill = calculateOfflineOrderBill2(order, { country_code: 'MY', base_roundoff, ...more })
    expect(bill.bill_total).toBe(total)
    // Tells a missing line from a line of 0: 10.15 gets none, while 10.1 leaves a tiny residue of
    // the division and gets one of 0.
    expect(bill.fees.find((fee) => fee.id === 'round_off')?.value).toBe(line)
  })
})

describe('restaurant charges', () => {
  // The discount of 9 on a2 is capped at its price of 5, so charges work on 25 - 5 = 20. Service
  // is then 2, and packaging is also 2, for the two portions of a1: a2, discounted to nothing,
  // adds none.
  const cart_items = [
    cartLine('a1', 10, 2),
    cartLine('a2', 5, 1, { item_discount: { type: 'fixed', value: 9, qty: 9 } }),
  ]
  const packaging = fixedCharge('packaging_charge', 1, {
    applicable_on: ['category'],
    applicable_subcat: ['a'],
  })
  const fees = [service, packaging]
  const half = { order_type: [0], status: 1 }
  // Once platforms are listed, packaging needs pkg_applicable on the order's own platform; shopee
  // lacks it and an unlisted one has no entry. With an empty list packaging is charged.
  const platforms = [{ id: 'grab', pkg_applicable: 1 }, { id: 'shopee' }]

  test.each([
    ['all', {}, { fees }, 'corvana', ['service_tax @10% 2', 'packaging_charge 2']],
    ['a fixed one for the order', {}, { fees: [fixedCharge('tent', 3)] }, 'corvana', ['tent 3']],
    ['service waived', { skip_service_charge_operation: 1 }, { fees }, 'corvana', ['packaging_charge 2']],
    ['packaging waived', { skip_packaging_charge_operation: 1 }, { fees }, 'corvana', ['service_tax @10% 2']],
    ['platform that packs', {}, { fees: [packaging], offline_platforms: platforms }, 'grab', ['packaging_charge 2']],
    ['platform that does not', {}, { fees: [packaging], offline_platforms: platforms }, 'shopee', []],
    ['unlisted platform', {}, { fees: [packaging], offline_platforms: platforms }, 'other', []],
    ['no platforms known', {}, { fees: [packaging], offline_platforms: [] }, 'other', ['packaging_charge 2']],
    ['another order type', { order_type: 2 }, { fees: [{ ...service, ...half }] }, 'corvana', []],
    [
      'switched off, or the delivery fee',
      {},
      { fees: [{ ...service, status: 0 }, fixedCharge('delivery', 5)] },
      'corvana',
      [],
    ],
    ['no country', {}, { fees, country_code: null }, 'corvana', []],
    [
      'set up in part',
      {},
      {
        fees: [{ ...service, data: null }, { ...service, type: 'half' }, { ...service, applicable_on: [] }, salesTax],
      },
      'corvana',
      ['sst_tax @6% 1.2'],
    ],
  ])('%s', (_, sale, settings, platform, expected) => {
    // Every price is the same, so that a row's platform or order type changes the charges but not
    // the 25 and -5 that all rows expect.
    const lines = cart_items.map((line) => ({
      ...line,
      original_price: line.price,
      takeaway_price: line.price,
    }))
    const cart = { order_type: 0, cart_items: lines, ...sale }
    const bill = calculateOfflineCartBill2(cart, { ...restaurant, ...settings }, null, platform)
    expect(linesOf(bill)).toEqual(['Item Total 25', 'Discount(Item Level) -5', ...expected])
  })

  test('a weighed dish is packed once', () => {
    // The 600 grams count as one pack and the pies as two, which makes 3; the quantity as it
    // stands would give 602.
    const items = [orderLine('a fish', 0.15, 600, { unit: 'gm' }), orderLine('a pie', 5, 2)]
    const bill = calculateOfflineOrderBill2({ order_type: 0, items }, { ...restaurant, fees: [packaging] })
    expect(linesOf(bill)).toContain('packaging_charge 3')
  })

  test('in Malaysia a dish that costs nothing still carries packaging, in Indonesia it carries none', () => {
    const items = [orderLine('a1', 10, 2), orderLine('a2', 0)]
    // The country comes from the order here, as the settings hold nothing but the fee. A dish
    // without charges has an empty itemCharges, hence the undefined.
    const shares = (country_code: string) =>
      calculateOfflineOrderBill2({ order_type: 0, items, country_code }, { fees: [packaging] }).item_info.map(
        (item) => item.itemCharges[0]?.value,
      )
    expect(shares('MY')).toEqual([2, 1])
    expect(shares('ID')).toEqual([2, undefined])
  })
})

describe('orders from delivery platforms', () => {
  const offline_platforms = [
    { id: 'grab', name: 'Grab', comm_typ: 'percentage', comm_amt: 30 },
    { id: 'foodpanda', name: 'Foodpanda', comm_typ: 'fixed', comm_amt: 50 },
  ]
  const sale = {
    order_type: 1,
    items: [orderLine('a', 30)],
    coupon_id: 'gf_discount',
    dvalue: 5,
    dtype: 'fixed',
  }
  // Two delivery fees on purpose: the stored bill's 6 is the one listed, while the order's 4 is
  // what automatic orders take off before the commission.
  const order = { ...sale, distance: 3, delivery_fee: 4 }
  const bill = { fees: [{ id: 'delivery', fee: 6 }] }
  const newCalculation = { settings: { global: { is_fp_new_calculation: 1 } } }

  // Keyed in, the lines are the total: 30 + 6 - 5 + 2.5 - 9 = 24.5, with commission on the full
  // 30. Automatic Grab collects 30 - 5 = 25 and pays 30% of 25 - 4, which is 6.3. Foodpanda also
  // counts the delivery, 31, and its fixed 50 is capped at 31 - 4 = 27. In both, the commission
  // line leaves the total alone. Either new-calculation flag makes it the item total, and shopee
  // falls back to the sum of the lines.
  test.each([
    ['keyed in', { platform: 'grab' }, {}, ['service_tax @10% 2.5', 'Commission(Grab)@30% -9'], 24.5],
    ['automatic', { platform: 'grab', order_by: 'auto' }, {}, ['Commission(Grab)@30% -6.3'], 25],
    ['automatic', { platform: 'foodpanda', order_by: 'auto' }, {}, ['Commission Foodpanda -27'], 31],
    ['automatic, new sums', { platform: 'grab', order_by: 'auto' }, newCalculation, [], 30],
    ['automatic, elsewhere', { platform: 'shopee', order_by: 'auto' }, {}, [], 31],
  ])('%s: %o', (_, from, settings, expected, total) => {
    const partner = { ...restaurant, fees: [service], offline_platforms, ...settings }
    const priced = calculateOfflineOrderBill2({ ...order, ...from }, partner, null, bill)
    const lines = ['Item Total 30', 'Delivery Fee 6', 'Discount(By Restaurant) -5', ...expected]
    expect([...linesOf(priced), priced.bill_total]).toEqual([...lines, total])
  })

  test("the stored bill's own total wins over its lines", () => {
    const stored = { ...bill, subtotal: 55 }
    expect(calculateOfflineOrderBill2(order, restaurant, null, stored).bill_total).toBe(55)
  })
})

// The 8 is shared by price, 2 to the dish of 10 and 6 to the one of 30, so service is 10% of 32.
// It takes both the order's loyalty amount and the stored fee: without either, the bill is 40 + 4
// = 44.
test('loyalty cash-back is taken from the stored bill before the charges', () => {
  const items = [orderLine('a', 10), orderLine('b', 30)]
  const stored = { fees: [{ id: 'loyalty_cashback', fee: -8 }] }
  const price = (amount: number, bill: typeof stored | null) =>
    calculateOfflineOrderBill2(
      { order_type: 2, items, loyalty: { amount } },
      { ...restaurant, fees: [service] },
      null,
      bill,
    )
  const bill = price(8, stored)
  expect(linesOf(bill)).toEqual(['Item Total 40', 'Loyalty Cashback -8', 'service_tax @10% 3.2'])
  expect(bill.item_info.map((item) => [item.loyaltyItemAmount, item.effectivePrice])).toEqual([
    [2, 8],
    [6, 24],
  ])
  expect(price(0, stored).bill_total).toBe(44)
  expect(price(8, null).bill_total).toBe(44)
})

test('an order whose dishes were all declined costs nothing', () => {
  const items = [orderLine('a', 10, 1, { item_status: 5 })]
  const bill = calculateOfflineOrderBill2({ items }, { ...restaurant, fees: [service, fixedCharge('tent', 3)] })
  // The two lines left are the empty ones that stand in for a missing discount and top-up. Even
  // the fixed charge falls away when no dish is left to carry it.
  expect(bill.fees.map((fee) => fee.id)).toEqual(['coupon_discount', 'topup'])
  expect(bill.bill_total).toBe(0)
})

// The coupon allows up to 8 but takes only the fee of 6. At a distance of 4 a limit of 5 lets it
// apply and a limit of 3 doesn't.
test('a free delivery pays the fee, within its distance', () => {
  const order = { order_type: 1, items: [orderLine('a', 20)], distance: 4 }
  const bill = { fees: [{ id: 'delivery', fee: 6 }] }
  const price = (free_del_limit: number) =>
    linesOf(
      calculateOfflineOrderBill2(
        order,
        restaurant,
        couponOf('sxgdo', { value: 10, max_amount: 8, free_del_limit }),
        bill,
      ),
    )
  expect(price(5)).toEqual(['Item Total 20', 'Delivery Fee 6', 'Discount(LUNCH) -6'])
  expect(price(3)).toEqual(['Item Total 20', 'Delivery Fee 6'])
})

test('assembled bills are records with an id, a day and what was paid', () => {
  const cart = { token: 't1', current_restaurant_id: 'r1', user_id: 'u1', cart_items: [cartLine('a', 10)] }
  const now = Date.UTC(2024, 4, 31, 23, 59)
  // Clock and random source are passed in to make the id predictable: a source of 0 gives ten
  // zeros, followed by the time. A minute before midnight UTC still counts as 31 May.
  expect(getCartBill(cart, restaurant, undefined, undefined, null, undefined, now, () => 0)).toMatchObject({
    bill_id: `0000000000${now}`,
    order_id: 't1',
    date: '2024-05-31',
    bill_total: 10,
    balance: 10,
  })
  // Only the payment with status 1 counts as received, so 4 of 10 is paid and 6 is open; the
  // record still keeps both.
  const payments = [
    { amount: 4, status: 1 },
    { amount: 3, status: 4 },
  ]
  const order = { items: [orderLine('a', 10)] }
  const { orderBill } = getOrderBill(order, restaurant, undefined, undefined, null, undefined, { payments })
  expect(orderBill).toMatchObject({ paid: 4, balance: 6, curr_code: 'MYR', payments })
})
