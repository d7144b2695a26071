/*
 * Sends the commands that screens use and checks what the cart jobs make of them, both in the
 * store's current cart and in the database records. Each test starts at a fresh counter with one
 * open, empty cart and puts its own dishes on the menu. A command is awaited before its result is
 * read, and commands that must overlap are asked at once. Network and toasts are mocked, so a test
 * decides the server's reply and counts the messages to staff.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { calculateOfflineCartBill2 } from '../../billing'
import type { ChosenOption } from '../../billing/dishes'
import { restaurant } from '../../billing/fixtures'
import { apisRequest } from '../../net'
import { showToast } from '../../platform/toast'
import { configureStore, type AppDispatch } from '../../store'
import * as command from '../../store/commands'
import { discount, menu_items, oc, type ChosenAddOn } from '../schema'
import { openCounter, settled } from './counter.fixture'
import { runCommands } from './index'

// Vitest hoists these calls above the imports, so the jobs already load with the mocked modules.
vi.mock('../../platform/storage')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast')
vi.mock('../../net', () => ({ apisRequest: vi.fn() }))
vi.spyOn(console, 'warn').mockImplementation(() => {})

let counter: ReturnType<typeof openCounter>
beforeEach(async () => {
  // Forgets the calls of the test before, or the checks for exactly one toast would count those
  // too.
  vi.clearAllMocks()
  counter = openCounter()
  await counter.ask(command.openCart)
})

/**
 * Reads the store at each call, so an expectation sees the cart as the latest command left it.
 */
const lines = () => counter.state.cartReducer.currentCart!.cart_items
const add = (_id: string) => counter.ask(command.addDish, { dish: { _id } })
const option = (group_id: string, option_id: string, option_name: string, price = 0) => ({
  group_id,
  option_id,
  option_name,
  price,
  group_name: group_id,
})
const addOn = (id: string, price: number, qty: number) => ({
  id,
  name: id,
  price,
  qty,
  max_qty: 9,
  itemids: [],
  status: 1,
})
/**
 * Without a price the job falls back to the dish's menu price; only a dish with a price of the day
 * needs one here.
 */
const choose = (_id: string, quantity: number, options: ChosenOption[], addOns: ChosenAddOn[] = [], price?: number) =>
  counter.ask(command.addDishWithOptions, { dish: { _id }, quantity, options, addOns, price })

describe('a cart', () => {
  test('holds a dish with the price of each order type, and lives as long as its screen', async () => {
    // A price of 10 for a base quantity of 2 makes 5 a unit. Less 10 percent that is 4.50 to dine
    // in, with 0 percent off it stays 5 for takeaway, and less 20 percent it is 4 for delivery.
    const dish = counter.addDish({ id: 'a', original_price: 10, base_qty: 2, di_dp: 10, ta_dp: 0, dl_dp: 20 })
    await add(dish)
    expect(lines()).toMatchObject([
      { item_id: 'a', quantity: 1, original_price: 5, price: 4.5, takeaway_price: 5, delivery_price: 4 },
    ])
    expect(counter.state.cartReducer.initiateUpdateCartItem).toBe(false)

    await counter.ask(command.chooseOrderType, { entry: { order_type: 2, platform: 'corvana' } })
    expect(counter.state.cartReducer.currentCart).toMatchObject({ order_type: 2, table_id: 'dl' })

    // The closing must delete the cart that was open when it was asked for, not the one that the
    // opening makes right after it.
    await counter.askAtOnce(command.closeCart, command.openCart)
    const [next, ...others] = counter.realm.objects(oc).records
    expect(others).toEqual([])
    expect(counter.state.cartReducer.currentCart).toBe(next)
    await counter.ask(command.closeCart)
    // Here the cart doesn't exist yet when its closing is asked for, so the job has to find its id
    // in the store later.
    await counter.askAtOnce(command.openCart, command.closeCart)
    expect(counter.realm.objects(oc).records).toEqual([])
  })

  // The columns are the name, the openings, the closings and the carts that must be left: one if
  // the screen is still open, else none.
  test.each([
    ['once', 1, 0, 1],
    ['and closes', 1, 1, 0],
    ['twice', 2, 1, 1],
    ['and closes twice', 2, 2, 0],
  ])('is there for a screen that opens %s before the database does', async (_, opened, closed, carts) => {
    // Removes the cart from beforeEach, so that the count at the end is that of the new store
    // alone.
    await counter.ask(command.closeCart)
    const store = configureStore()
    for (let time = 0; time < opened; time++) command.openCart(store.dispatch)
    for (let time = 0; time < closed; time++) command.closeCart(store.dispatch)
    runCommands({ store, realm: counter.realm, profile: { restaurant_id: '12', user_id: '9' } })
    await settled()
    expect(counter.realm.objects(oc).records).toHaveLength(carts)
    expect(store.getState().cartReducer.currentCart).toBe(counter.realm.objects(oc).records[0] ?? null)
  })

  test('counts in cents, as its order will', async () => {
    // 9.99 less 15 percent is 8.4915, which must be stored as 8.49.
    await add(counter.addDish({ id: 'a', original_price: 9.99, di_dp: 15 }))
    expect(lines()[0].price).toBe(8.49)
  })

  test('counts its lines up and down', async () => {
    await add(counter.addDish({ id: 'a', original_price: 10 }))
    const [line] = lines()
    await counter.ask(command.setLineQuantity, { line, quantity: 7 })
    await counter.ask(command.decrementLine, { line })
    expect(lines()[0].quantity).toBe(6)
    // Both taps must count, from 6 to 8, although a toggle that is turned twice is back where it
    // began.
    const plus = (dispatch: AppDispatch) => command.incrementLine(dispatch, { line })
    await counter.askAtOnce(plus, plus)
    expect(lines()[0].quantity).toBe(8)
    await counter.ask(command.removeLine, { line })
    expect(lines()).toEqual([])
  })

  test('tells staff of a failure and takes the next tap', async () => {
    // No dish has this id, so the job throws. The dish after it shows that one failure doesn't
    // block later commands.
    await add('f'.repeat(24))
    expect(showToast).toHaveBeenCalledExactlyOnceWith('Something went wrong')
    await add(counter.addDish({ id: 'a', original_price: 10 }))
    expect(lines()).toHaveLength(1)
  })
})

describe('options', () => {
  test('are priced in full and merge with the same choice only', async () => {
    const dish = counter.addDish({ id: 'a', original_price: 10, di_dp: 10, dl_dp: 20 })
    const [large, spicy] = [option('size', '1', 'Large', 2), option('taste', '2', 'Spicy')]
    // The extras are 2 for Large and 3 for two eggs, and no percentage comes off them: 10 + 5 =
    // 15, 9 + 5 = 14 to dine in and 8 + 5 = 13 for delivery. The second choice differs only in the
    // order of its options, so it merges into 1 + 2 = 3. One egg instead of two makes another
    // line.
    await choose(dish, 1, [spicy, large], [addOn('egg', 1.5, 2)])
    await choose(dish, 2, [large, spicy], [addOn('egg', 1.5, 2)])
    await choose(dish, 1, [large, spicy], [addOn('egg', 1.5, 1)])
    expect(lines()).toMatchObject([
      {
        quantity: 3,
        original_price: 15,
        price: 14,
        takeaway_price: 15,
        delivery_price: 13,
        variation_name: 'Large, Spicy',
        new_variation_name: '(Large, Spicy)',
        gvariation_name: 'taste|size',
        addon_ids: '|egg',
        addon_quantity: '|2',
        addons_name: 'egg x2',
      },
      { quantity: 1 },
    ])
  })

  test('of a dish sold by weight are priced with the weight that the menu names, and each fish has its line', async () => {
    // 4 for 100 gm is 0.04 a gram, and the option's 1 is spread over the same 100 gm, which gives
    // 0.05. Two portions become a quantity of 200. The second fish has the same option and still
    // doesn't merge.
    const fish = counter.addDish({ id: 'fish', original_price: 4, base_qty: 100, unit: 'gm' })
    await choose(fish, 2, [option('taste', '2', 'Sambal', 1)])
    await choose(fish, 1, [option('taste', '2', 'Sambal', 1)])
    expect(lines()).toMatchObject([{ quantity: 200, price: 0.05, original_price: 0.05 }, { quantity: 100 }])
  })

  test("come on top of the day's price, and each price has its line", async () => {
    const dish = counter.addDish({ id: 'catch', open_price: 1, original_price: 0, ta_dp: 10 })
    const sambal = option('taste', '2', 'Sambal', 2)
    // The percentage applies to the typed price and not to the option: 45 less 10 percent is
    // 40.50, and 2 more is 42.50. The third dish costs 45 again and joins the first line, past the
    // one at 52.50.
    for (const price of [45, 52.5, 45]) await choose(dish, 1, [sambal], [], price)
    expect(lines()).toMatchObject([
      { quantity: 2, price: 47, takeaway_price: 42.5 },
      { quantity: 1, price: 54.5 },
    ])
  })

  test('of the same names in other groups are another dish', async () => {
    const dish = counter.addDish({ id: 'tea', original_price: 3 })
    // Both teas have the names Less and Normal, so a comparison by names alone could take them for
    // the same; the groups and option ids differ.
    await choose(dish, 1, [option('ice', 'i1', 'Less'), option('sugar', 's2', 'Normal')])
    await choose(dish, 1, [option('ice', 'i2', 'Normal'), option('sugar', 's1', 'Less')])
    expect(lines()).toHaveLength(2)
  })
})

test('an open item is typed in once, and sold again at any price', async () => {
  const add = (item: { _id: string } | string, price: number, quantity: number, ...kitchenCounterIds: string[]) =>
    counter.ask(command.addOpenItem, { item, price, quantity, kitchenCounterIds })
  await add('Whole fish', 5, 1.1, 'grill')
  const [fish] = counter.realm.objects(menu_items, { where: { status: 7 } }).records
  expect(fish).toMatchObject({
    item_name: 'Whole fish',
    original_price: 5,
    category_id: 'open',
    kitchen_counter_id: 'grill',
  })
  // 5.004 counts as 5.00 and joins the first line, while 6 starts another. In floating point 1.1 +
  // 2.2 is slightly more than 3.3, so the exact match also needs a rounded sum.
  await add(fish, 5.004, 2.2, 'grill', 'bar')
  await add(fish, 6, 1, 'grill', 'bar')
  expect(lines()).toMatchObject([
    { price: 5, quantity: 3.3 },
    { price: 6, quantity: 1 },
  ])
  expect(counter.realm.objectForPrimaryKey(menu_items, fish._id)).toMatchObject({ kitchen_counter_id: 'grill,bar' })
})

describe('a discount', () => {
  // An empty id stands for taking the discount off, which the command expects as null.
  const give = (id: string, name: string, type: string, value: number, isPreset = false) =>
    counter.ask(command.setCartDiscount, { discount: id ? { id, name, type, value, reason: '', isPreset } : null })

  test('with a limit needs the word of the server, with or without a message', async () => {
    const first = { coupon_id: 'c', code: 'FIRST', discount_type: 'fixed', value: 3 }
    counter.realm.write((edit) => edit.create(discount, first))
    await counter.press()
    const replies = [
      [{ status: 0, message: 'Used up' }, ''],
      [{ status: 0 }, ''],
      [{ status: 1 }, 'c'],
    ] as const
    for (const [data, coupon_id] of replies) {
      vi.mocked(apisRequest).mockResolvedValueOnce({ data })
      // The value is given as 0, yet the cart must end with 3, the value of the stored discount.
      await give('c', 'FIRST', 'fixed', 0, true)
      expect(counter.state.cartReducer.currentCart).toMatchObject({ coupon_id })
    }
    // One toast in total for all three replies, of which two are refusals.
    expect(showToast).toHaveBeenCalledExactlyOnceWith('Invalid Coupon Code')
    expect(counter.state.cartReducer.currentCart).toMatchObject({ coupon_name: 'FIRST', dtype: 'fixed', dvalue: 3 })
    const form = vi.mocked(apisRequest).mock.lastCall![1] as FormData
    // FormData keeps the order in which fields were appended, so this fixes their order as well as
    // their names.
    expect([...form.keys()]).toEqual([
      'cart_token',
      'customer_address',
      'customer_location',
      'ot',
      'coupon_name',
      'restaurant_id',
      'source',
    ])
    await give('', '', '', 0)
    expect(counter.state.cartReducer.currentCart).toMatchObject({ coupon_id: '', dvalue: 0 })
  })

  // The amount follows the units of the discount, not the line's quantity, which is 1 here. 10
  // percent of 2 × 12.50 is 2.50, a fixed value counts for each unit, as in 3 × 3.30 = 9.90, and
  // 1.005 comes down to 1.00.
  test.each([
    ['percent', 10, 2, 2.5],
    ['fixed', 1.005, 1, 1],
    ['fixed', 3.3, 3, 9.9],
  ])('of %s %d on %d units of a dish at 12.50 is %d', async (type, value, units, amount) => {
    await add(counter.addDish({ id: 'a', original_price: 12.5 }))
    const terms = { type, value, qty: units, reason: '' }
    const set = (isAdded: boolean) =>
      counter.ask(command.setLineDiscount, { line: lines()[0], discount: isAdded ? terms : null })
    await set(true)
    expect(lines()[0].item_discount).toMatchObject({ type, value, qty: units, amount, reason: 'item-level' })
    await set(false)
    expect(lines()[0].item_discount).toBe(null)
  })

  // The fish costs 0.10 a gram. The fixed discount is 5 in all at 600 gm and must still be 5 at
  // 800 gm, not grow to 6.67. Half of the 80 that 800 gm cost is 40.
  test.each([
    ['fixed', 5 / 600, 5],
    ['percent', 50, 40],
  ])('of %s on a fish stays for all of it when it is weighed anew', async (type, value, off) => {
    await add(counter.addDish({ id: 'fish', original_price: 10, base_qty: 100, unit: 'gm' }))
    const weigh = (quantity: number) => counter.ask(command.setLineQuantity, { line: lines()[0], quantity })
    await weigh(600)
    await counter.ask(command.setLineDiscount, { line: lines()[0], discount: { type, value, qty: 600, reason: '' } })
    // The weights are those passed while 800 is typed digit by digit. At 8 gm the fish costs 0.80,
    // less than the discount, and that step mustn't shrink what comes off at the end.
    for (const typed of [8, 80, 800]) await weigh(typed)
    const { fees } = calculateOfflineCartBill2(counter.state.cartReducer.currentCart!, restaurant)
    expect(fees.find(({ id }) => id === 'coupon_discount')?.value).toBe(-off)
  })
})
