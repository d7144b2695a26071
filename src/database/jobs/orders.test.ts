/*
 * Follows orders from the cart to the stored order and its bill, by way of the store's commands
 * and a counter that the fixture opens anew for each test. A test fills a cart, asks for the
 * order, and then reads the realm's records and the store's state. Server replies are mocked, so a
 * test can decide when an answer comes or hold it back. The later groups look at a single dish, at
 * batches added to an existing order, and at the numbers.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { AppConstants } from '../../common/appConstants'
import { nowInSeconds } from '../../common/clock'
import { apisRequest, apisRequestGet } from '../../net'
import { showToast } from '../../platform/toast'
import { ActionCreators as action, type AppDispatch } from '../../store'
import { chooseOrderType, closeCart, openCart, placeOrder, setCartDiscount } from '../../store/commands'
import {
  discount,
  mog_flat,
  oc,
  order_billing,
  order_detail,
  rd,
  restaurant_user,
  type InputOf,
  type oc_cart_itmSchema,
} from '../schema'
import { openCounter, settled } from './counter.fixture'

vi.mock('../../platform/storage')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast')
vi.mock('../../net', () => ({ apisRequest: vi.fn(), apisRequestGet: vi.fn() }))
vi.spyOn(console, 'warn').mockImplementation(() => {})

let counter: ReturnType<typeof openCounter>
beforeEach(async () => {
  // Forgets the recorded calls, which the checks on showToast and on the first request rely on. An
  // answer set with mockReturnValue isn't undone by this.
  vi.clearAllMocks()
  counter = openCounter()
  await counter.press()
})

/** A new cart with these lines. */
async function fill(...cart_items: InputOf<typeof oc_cart_itmSchema>[]): Promise<void> {
  // The lines are written straight into the cart's record, past the jobs that add dishes, so a
  // test has exactly the prices and discounts that it names.
  await counter.ask(openCart)
  const id = counter.state.cartReducer.currentCartId
  counter.realm.write((edit) => {
    // The cart's id is part of each line's id, so lines of two carts don't share one. The line is
    // spread last and can replace the quantity of 1.
    Object.assign(edit.objectForPrimaryKey(oc, id)!, {
      cart_items: cart_items.map((line, index) => ({ cart_item_id: `${index}${id}`, quantity: 1, ...line })),
    })
  })
}
/**
 * Without an id a new order is made; with one, the cart goes to that order as a further batch.
 */
const placing = (dispatch: AppDispatch, _id = '') =>
  void placeOrder(dispatch, { pax: 2, customer: { dialCode: '+60', phone: '', name: '' }, addTo: { _id } })
/**
 * Sorted by number, so that orders()[1] is the one placed second.
 */
const orders = () => counter.realm.objects(order_detail, { sort: 'order_no' }).records
const bills = () => counter.realm.objects(order_billing).records

test('an order takes the cart, its price and the next numbers', async () => {
  counter.realm.write((edit) => void edit.create(restaurant_user, { user_id: '9', user_type: 'staff' }))
  await fill({ item_id: 'a', price: 12.345, quantity: 2 }, { price: 2.675 }, { price: 10.125 })
  await counter.ask(placing)
  const [order] = orders()
  expect(order).toMatchObject({
    order_status: 2,
    order_seq: '3-1',
    order_no: 'KLX30001',
    name: 'Corvana User',
    phone: '987638660090145',
    pax: 2,
    table_id: null,
    order_by: 'MM',
    platform: 'corvana',
    is_settled: 0,
  })
  // 2.675 becomes 2.67 because the nearest binary number lies just below it; 10.125 is exact and
  // goes up to 10.13.
  expect(order.items.map(({ item_price, item_status, itr }) => [item_price, item_status, itr])).toEqual([
    [12.35, 1, 1],
    [2.67, 1, 1],
    [10.13, 1, 1],
  ])
  expect(order.item_info).toHaveLength(3)
  const { order_id } = order
  // The bill adds the prices before they are rounded: 24.69 + 2.675 + 10.125 is 37.49, while the
  // rounded dishes would make 37.50.
  expect(bills()).toMatchObject([{ order_id, item_total: 37.49, bill_total: 37.49, balance: 37.49, paid: 0 }])
  expect(counter.state.realmReducer).toMatchObject({ settleOrderID: order.order_id, savedOrderNo: 'KLX30001' })
  expect(counter.state.cartReducer).toMatchObject({ initiateCreateOrderDetail: false, orderPax: 0 })

  // A second cart shows that both counters go on from the first order.
  await fill({ price: 1 })
  await counter.ask(placing)
  expect(orders()[1]).toMatchObject({ order_seq: '3-2', order_no: 'KLX30002' })
})

// Each row has the change made to the promotion, what the order then says about it, and the bill
// for a dish at 20: 5 off leaves 15, and a promotion at status 0 takes nothing off.
test.each([
  ['edited', { value: 5 }, { coupon_name: 'TEA', dvalue: 5, coupon_terms: { value: 5 } }, 15],
  ['switched off', { status: 0 }, { coupon_name: '', dvalue: 0, coupon_terms: null }, 20],
])(
  'a promotion that is %s before the order is placed is given as the cart shows it',
  async (_, edited, given, total) => {
    const tea = { coupon_id: 'tea', code: 'TEA', status: 1, discount_type: 'fixed', value: 10, order_type: [0] }
    counter.realm.write((edit) => edit.create(discount, { ...tea, applicable_type: 0, coupon_limit: { enabled: 0 } }))
    await fill({ price: 20 })
    const chosen = { id: 'tea', name: 'TEA', type: 'fixed', value: 0, reason: '', isPreset: true }
    await counter.ask(setCartDiscount, { discount: chosen })
    // Changed after the promotion has been put on the cart, where it was still worth 10.
    counter.realm.write((edit) => Object.assign(edit.objects(discount)[0], edited))
    await counter.press()
    await counter.ask(placing)
    expect(orders()).toMatchObject([given])
    expect(bills()).toMatchObject([{ bill_total: total }])
  },
)

test('a promotion that the server is still counting when the order is placed comes off its bill', async () => {
  const tea = { coupon_id: 'tea', code: 'TEA', status: 1, discount_type: 'fixed', value: 10, order_type: [0] }
  counter.realm.write((edit) => edit.create(discount, { ...tea, applicable_type: 0 }))
  // The reply comes after 50 milliseconds of real time, long enough for the order to be asked for
  // while the count is still open.
  const counted = new Promise((resolve) => setTimeout(() => resolve({ data: { status: 1 } }), 50))
  vi.mocked(apisRequest).mockReturnValue(counted as never)
  await fill({ price: 20 })
  const chosen = { id: 'tea', name: 'TEA', type: 'fixed', value: 0, reason: '', isPreset: true }
  // Both are asked without a wait between them; with one, the discount would be settled before the
  // order starts.
  await counter.askAtOnce((dispatch) => setCartDiscount(dispatch, { discount: chosen }), placing)
  await counted
  await settled()
  // 20 less the promotion's 10: the order has waited for the count instead of leaving the discount
  // out.
  expect(bills()).toMatchObject([{ bill_total: 10 }])
})

test('one cart makes one order, however often staff press and whenever the screen closes', async () => {
  await fill({ price: 5 })
  // The second press and the closing come while the first order is still being made. They must
  // neither add an order nor raise a message.
  await counter.askAtOnce(placing, placing, closeCart, openCart)
  expect(orders()).toHaveLength(1)
  // The ordered cart is gone, and the one cart left is the current one.
  expect(counter.realm.objects(oc).records).toMatchObject([{ _id: counter.state.cartReducer.currentCartId }])
  expect(counter.state.cartReducer.initiateCreateOrderDetail).toBe(false)
  expect(showToast).not.toHaveBeenCalled()
})

test('orders placed while the server takes its time all arrive, though their screens are closed', async () => {
  let answer: (reply: object) => void = () => {}
  // Both orders get this same promise, so a single call of answer releases them together.
  vi.mocked(apisRequestGet).mockReturnValue(
    new Promise((resolve) => {
      answer = resolve
    }) as never,
  )
  // The server is asked for the last sequence only while the device is online.
  counter.store.dispatch(action.checkInternet(true))
  for (const price of [5.4, 7.4]) {
    await counter.ask(chooseOrderType, { entry: { order_type: 0, platform: 'corvana' } })
    await fill({ price })
    await counter.ask(placing)
    await counter.ask(chooseOrderType, { entry: null })
    await counter.ask(closeCart)
  }
  // Nothing may be stored before the reply, as the sequence isn't known yet.
  expect(orders()).toEqual([])
  // "4" counts as the sequence 4, hence 3-5 and 3-6. The request for the last order number gets
  // the same reply, but there it lacks the prefix and is ignored.
  answer({ data: { statusCode: 200, data: '4' } })
  await counter.press()
  // The prices show that each order kept its own cart, and in the order of placing.
  expect(orders().map(({ order_seq, items }) => [order_seq, items[0].item_price])).toEqual([
    ['3-5', 5.4],
    ['3-6', 7.4],
  ])
  expect(bills().map(({ bill_total }) => bill_total)).toEqual([5.4, 7.4])
  expect(counter.realm.objects(oc).records).toEqual([])
})

test('an order that fails leaves no trace, says so, and can be placed again', async () => {
  await fill({ price: 5 })
  // Kept so that it can be put back below; without it there is no restaurant code to make an order
  // number from.
  const [restaurant] = counter.realm.objects(rd).records
  counter.store.dispatch(action.setRestaurantDetail(null))
  await counter.ask(placing)
  expect([orders(), bills()]).toEqual([[], []])
  expect(showToast).toHaveBeenCalledExactlyOnceWith('Something went wrong')
  counter.store.dispatch(action.setRestaurantDetail(restaurant))
  // The cart isn't filled again: it has to have outlived the failed attempt.
  await counter.ask(placing)
  expect(orders()).toHaveLength(1)
})

describe('a dish on an order', () => {
  // Returns the first dish and the first bill, so it suits a test that places a single order.
  const placed = async (line: InputOf<typeof oc_cart_itmSchema>) => {
    await fill(line)
    await counter.ask(placing)
    return { dish: orders()[0].items[0], bill: bills()[0] }
  }

  test('sold by weight keeps the fractions of a cent', async () => {
    const { dish, bill } = await placed({ price: 0.125, base_qty: '250', quantity: 250 })
    expect(dish).toMatchObject({ item_price: 0.125, item_quantity: 250 })
    // 250 times 0.125 is 31.25. Had the unit price been rounded to 0.13, the bill would be 32.5.
    expect(bill.bill_total).toBe(31.25)
  })

  test('sold in a fraction is one unit that tells how much it is', async () => {
    const fish = { item_name: 'Fish', price: 20, original_price: 20, quantity: 1.5 }
    // The discount is given on 2 units but 1.5 are sold: 2 off each unit makes 3, and the bill is
    // 30 less 3.
    const { dish, bill } = await placed({ ...fish, item_discount: { type: 'percent', value: 10, qty: 2 } })
    expect(dish).toMatchObject({
      item_name: 'Fish x 1.5',
      item_quantity: 1,
      item_price: 30,
      original_price: 30,
      item_discount: { type: 'fixed', value: 3, qty: 1, amount: 3 },
    })
    expect(bill.bill_total).toBe(27)
  })

  test('keeps its options by group, with the counters that cook them', async () => {
    // Only group A is stored, with counters for two restaurants, of which 12 is the one that takes
    // the order.
    counter.realm.write((edit) =>
      edit.create(mog_flat, {
        group_id: 'A',
        options: [
          { option_id: '1', option_name: 'Large' },
          { option_id: '3', option_name: 'Hot' },
        ],
        kitchen_counters: [
          { rest_id: '7', enable: 1, kc_id_list: ['x'] },
          { rest_id: '12', enable: 1, kc_id_list: ['grill'] },
        ],
      }),
    )
    // The group has to be known before the order is placed, or variant_printer would come out
    // empty.
    await settled()
    // The options of A stand on both sides of B's, to show that they are brought together while
    // new_variation_ids keeps the order of choice.
    const new_variation = JSON.stringify(
      [
        ['A', '1'],
        ['B', '2'],
        ['A', '3'],
      ].map(([group_id, option_id]) => ({ group_id, option_id, price: 1 })),
    )
    const { dish } = await placed({ price: 5, new_variation })
    // B isn't stored, so it appears in variant_info but has nothing in variant_printer.
    expect(dish).toMatchObject({
      new_variation_ids: '|1|2|3',
      variant_info: [
        { group_id: 'A', options: [{ id: '1' }, { id: '3' }] },
        { group_id: 'B', options: [{ id: '2' }] },
      ],
      variant_printer: [
        { name: 'Large', kc_id_list: ['grill'] },
        { name: 'Hot', kc_id_list: ['grill'] },
      ],
    })
  })

  test('costs its menu price on a delivery platform', async () => {
    await counter.ask(chooseOrderType, { entry: { order_type: 1, id: 'fp' } })
    const { dish } = await placed({ price: 5, delivery_price: 6, original_price: 8 })
    // The three prices differ so that the result tells which was taken: original_price, not price
    // or delivery_price.
    expect(dish.item_price).toBe(8)
  })
})

describe('a further batch', () => {
  // Writes an order and its bill directly, at the wanted status, and returns the _id that placing
  // takes.
  const running = (order_status: number, items: object[]) =>
    counter.realm.write((edit) => {
      edit.create(order_billing, { order_id: 'o', bill_total: 10, paid: 4, savings: 0, earnings: 0, tax: 0 })
      // The voided dish has the highest batch number, 3, although it is no longer among the items.
      const void_items = [{ order_item_id: 'z', item_quantity: 1, itr: 3 }]
      return edit.create(order_detail, { order_id: 'o', order_no: 'KLX30009', order_status, items, void_items })._id
    })

  // Also where nobody has accepted the first: its dishes would go to the kitchen with these, and again when accepted.
  test.each([1, 2, 5])('on an order at status %i has a number of its own', async (status) => {
    const satay = { order_item_id: 'x', item_quantity: 1, item_price: 10, itr: 1 }
    const id = running(status, [satay, { order_item_id: 'y', itr: 2 }])
    await fill({ price: 5, delivery_price: 7 })
    await counter.ask(placing, id)
    // The batches 1 and 2 on the order and the voided 3 are all used, so the new dish gets 4. The
    // order keeps its number and ends at status 2 from each of the three.
    expect(orders()).toMatchObject([
      { order_status: 2, order_no: 'KLX30009', items: [{}, {}, { item_price: 5, itr: 4 }] },
    ])
    // 10 and the new 5 make 15; the 4 already paid leave 11.
    expect(bills()).toMatchObject([{ bill_total: 15, paid: 4, balance: 11 }])
    expect(counter.state.realmReducer.settleOrderID).toBe('o')
  })

  test('counts earlier dishes as prepared where the kitchen does not report back, but no declined one', async () => {
    const [{ _id }] = counter.realm.objects(rd).records
    counter.realm.write((edit) => {
      edit.objectForPrimaryKey(rd, _id)!.settings = { global: { mark_order_prepared: 1 } } as never
    })
    // The changed setting has to take effect before the batch is placed.
    await settled()
    const id = running(
      2,
      [1, 5, 4].map((item_status) => ({ order_item_id: `${item_status}`, item_status, itr: 1 })),
    )
    await fill({ price: 5 })
    await counter.ask(placing, id)
    // The dish at 1 goes to 3 and the new one starts there, while those at 5 and 4 stay as they
    // were. The order itself moves from 2 to 3.
    expect(orders()[0]).toMatchObject({ order_status: 3, items: [3, 5, 4, 3].map((item_status) => ({ item_status })) })
  })

  test('is refused when the order has no bill', async () => {
    // Written without running(), which would add a bill as well.
    const id = counter.realm.write((edit) => edit.create(order_detail, { order_id: 'lost', order_status: 2 })._id)
    await fill({ price: 5 })
    await counter.ask(placing, id)
    // The dishes mustn't be added when there is no bill to charge them to.
    expect(orders()[0].items).toEqual([])
    expect(showToast).toHaveBeenCalledWith('Something went wrong')
  })
})

describe('order numbers', () => {
  const online = (reply: Promise<object>) => vi.mocked(apisRequestGet).mockReturnValue(reply as never)
  // Places a one-dish order and returns the state that holds the numbers just given.
  const next = async () => {
    await fill({ price: 1 })
    await counter.ask(placing)
    return counter.state.realmReducer
  }

  test("follow the server's on the first order of a day, and from then on the day's last one at once", async () => {
    counter.store.dispatch(action.checkInternet(true))
    online(Promise.resolve({ data: { statusCode: 201, data: '5-19' } }))
    // 5-19 was given by a device with another code. Just the 19 counts, and this device puts its
    // own 3 in front.
    expect((await next()).savedOrderSeq).toBe('3-20')
    expect(vi.mocked(apisRequestGet).mock.calls[0][0]).toBe(`${AppConstants.orderSeqApi}12/MM`)

    // From here on the server never answers, so 3-21 has to come from the orders of the day.
    online(new Promise(() => {}))
    expect((await next()).savedOrderSeq).toBe('3-21')
    counter.realm.write((edit) =>
      edit.create(order_detail, { restaurant_id: '12', order_seq: '7-40', created_at: nowInSeconds() }),
    )
    // The last sequence is read from the store's list of orders, which must have taken in 7-40
    // first.
    await settled()
    expect((await next()).savedOrderSeq).toBe('3-41')
  })

  // Counters are in base 36, so Z is followed by 10, and after ZZZZ the number grows by a digit. A
  // number with another device's prefix, or a provisional one with more than six characters behind
  // the prefix, counts as none, and counting starts at 1.
  test.each([
    ['KLX3000Z', 'KLX30010'],
    ['KLX3ZZZZ', 'KLX310000'],
    ['KLX7000Z', 'KLX30001'],
    ['KLX3XCD340002', 'KLX30001'],
  ])('after %s comes %s', async (last, following) => {
    counter.store.dispatch(action.setSavedOrderNo(last))
    expect((await next()).savedOrderNo).toBe(following)
  })
})
