/*
 * Plays one evening on a till and a phone that share four orders, and checks that both devices and
 * the server end with equal orders, bills and drawer totals. Both devices first change the same
 * orders offline, then discounts, top-ups, splits, payments and a staff shift cross between them
 * online. Each step builds on the records of the one before, so the until calls matter: they hold
 * the next step back until the other device has what it needs. The closing checks compare the
 * copies with each other and price each order anew.
 */
import { expect, test } from 'vitest'
import {
  backend,
  billOf,
  copiesOf,
  openDevice,
  orderOf,
  pay,
  split,
  takeOrder,
  until,
  type Device,
} from './tills.fixture'

import { readAsServer } from '../../../backend/sync'
import { repriceOrder } from '../../billing/storedBill'
import { shiftsOf } from '../../common/cashShift'
import { roundUptoN } from '../../common/money'
import { ActionTypes } from '../../store'
import * as command from '../../store/commands'
import {
  cash_mgt,
  cash_mgt_entry,
  order_billing,
  order_detail,
  restaurant_user,
  staff_attendance,
  type CashDrawer,
} from '../schema'
import { paidCopy, withoutPayment } from './bills.fixture'

/**
 * An empty couponId sends null, which takes the discount off; topUp does the same with an empty
 * topUpId.
 */
const discount = (device: Device, id: string, couponId: string, type: string, value: number) =>
  device.ask(command.setOrderDiscount, {
    order: orderOf(device, id),
    discount: couponId ? { id: couponId, name: 'By Restaurant', type, value, reason: '' } : null,
  })
const topUp = (device: Device, id: string, topUpId: string, type: string, value: number) =>
  device.ask(command.setOrderTopup, {
    order: orderOf(device, id),
    topup: topUpId ? { id: topUpId, name: 'Table Charge', type, value, reason: '' } : null,
  })

test('an evening on two devices, with and without a network, ends with the same right bills everywhere', async () => {
  const till = await openDevice('8')
  const phone = await openDevice('9')
  // Adds up the drawers of all devices and rounds, so that float errors in the sum can't fail the
  // comparison at the end.
  const cashIn = (drawers: readonly CashDrawer[]) =>
    roundUptoN(drawers.reduce((sum, { cash_in_drawer }) => sum + cash_in_drawer!, 0))
  // Remembers the cash entries that were there beforehand, so that the count at the end covers
  // this evening's alone.
  const earlier = new Set(till.realm.objects(cash_mgt_entry).records.map(({ _id }) => _id))
  const float = cashIn(till.realm.objects(cash_mgt).records)

  const family = await takeOrder(till, ['N01', 'N01', 'N12'])
  const couple = await takeOrder(phone, ['N02', 'N04'])
  // Both devices will change both orders while offline, so each needs the other's order before the
  // network goes.
  await until(() => billOf(phone, family) && billOf(till, couple))

  till.goOnline(false)
  phone.goOnline(false)
  // Offline, the two devices change the same orders in different places: the phone adds a dish to
  // the family's order while the till takes 20 for it, and the till voids a dish of the couple
  // while the phone gives them 3 off. None of these changes may get lost when they meet.
  await takeOrder(phone, ['N15'], orderOf(phone, family))
  await pay(till, family, 'first', { amount: 20 })
  // Kept from before the void, to show later that the voided line is still the last one and has
  // kept its id.
  const [bungkus] = orderOf(till, couple).items.slice(-1)
  till.realm.write((edit) => {
    const dish = edit.objectForPrimaryKey(order_detail, orderOf(till, couple)._id)!.items.at(-1)!
    dish.item_status = 5
  })
  // The write above changes the dish alone; this command brings the bill in line with it.
  await till.ask(command.repriceAfterVoid, { order: orderOf(till, couple) })
  await discount(phone, couple, 'mm_discount', 'fixed', 3)
  // Two more orders begin while neither device can see the other's, which is what puts the check
  // for unique order numbers to the test.
  const [uncle, students] = [await takeOrder(till, ['N11']), await takeOrder(phone, ['N13', 'N14', 'N15', 'N15'])]
  till.goOnline(true)
  phone.goOnline(true)
  await until(() => billOf(till, students) && billOf(phone, uncle))
  await until(() => orderOf(till, family).items.length === 4 && billOf(phone, family).payments.length === 1)
  await until(() => orderOf(till, couple).coupon_id && orderOf(phone, couple).items.at(-1)!.item_status === 5)
  // Both devices may have the merged order and still differ in the bill, so this waits until the
  // bills are the same down to the order of their fields.
  await until(() => JSON.stringify(billOf(till, couple)) === JSON.stringify(billOf(phone, couple)))
  expect(orderOf(till, couple).items.at(-1)!.order_item_id).toBe(bungkus.order_item_id)

  const preset = till.state.realmReducer.discountList.find(({ code }) => code === 'FIRST 100 GUESTS')!
  // The value of 0 has no effect: for a preset the job takes the terms from the preset itself and
  // not from the request.
  await till.ask(command.setOrderDiscount, {
    order: orderOf(till, students),
    discount: { id: preset.coupon_id!, name: preset.code!, type: 'fixed', value: 0, reason: '', isPreset: true },
  })
  await until(() => orderOf(till, students).coupon_id && orderOf(phone, students).coupon_id)

  // The top-up and the discount are both taken off again below, and the bill must then return to
  // exactly this total.
  const priceBefore = billOf(till, uncle).bill_total!
  await topUp(phone, uncle, 'mm_topup', 'fixed', 5)
  await discount(till, uncle, 'mm_discount', 'percentage', 10)
  await until(() =>
    [till, phone].every((device) => orderOf(device, uncle).topup_id && orderOf(device, uncle).coupon_id),
  )
  const fees = Object.fromEntries(billOf(phone, uncle).fees.map(({ id, fee }) => [id, fee!]))
  // The percentage counts on the dishes without the top-up: with an item_total of 12, the discount
  // is -1.2 and not -1.7.
  expect(fees).toMatchObject({ topup: 5, coupon_discount: -roundUptoN(fees.item_total / 10) })
  await topUp(till, uncle, '', '', 0)
  await discount(phone, uncle, '', '', 0)
  await until(() => [till, phone].every((device) => billOf(device, uncle).bill_total === priceBefore))

  const restaurant = till.state.realmReducer.restaurantDetail!
  // The lists hold a quantity for each dish line: guest a has 2 of the first, b 1 of the second, c
  // 1 of the third and d 2 of the fourth. Together they make the 2, 1, 1, 2 that the order must
  // still show at the end.
  await split(phone, family, { a: [2], b: [0, 1], c: [0, 0, 1], d: [0, 0, 0, 2] })
  await until(() => billOf(till, family).guests.length === 4)
  await pay(phone, family, 'card', {}, false)
  await pay(till, couple, 'by mistake')
  // The couple pay again in the merged payment below, so the mistaken payment has to be off their
  // bill first.
  await till.ask(command.deletePayment, withoutPayment(copiesOf(till, couple), 'by mistake'))
  const merged = [uncle, students, couple]
  await till.press(...merged.map((payload) => ({ type: ActionTypes.ADD_MERGE_BILL_IDS, payload })))
  await till.ask(command.addMergedPayment, {
    orders: merged.map((id) => orderOf(till, id)),
    bills: merged.map((id) => paidCopy(billOf(till, id), `merged ${id}`)),
    isCash: true,
  })

  const [waiter] = till.realm.objects(restaurant_user).records
  // The clock command takes no values of its own, so the person, the direction and the stay to
  // close are put into the store beforehand.
  const clock = async (device: Device, isIn: boolean, last = null as ReturnType<typeof stay> | null) => {
    await device.press(
      { type: ActionTypes.SET_STAFF_DETAILS, payload: waiter },
      { type: ActionTypes.SET_STAFF_ATTENDANCE_CLOCK_STATE, payload: isIn },
      { type: ActionTypes.SET_STAFF_ATTENDANCE_LAST_RECORD, payload: last },
    )
    await device.ask(command.clockInOrOut)
  }
  const stay = ({ realm }: Device) =>
    realm.objects(staff_attendance, { where: { user_id: waiter.user_id } }).records.at(-1)!
  const before = stay(phone)
  await clock(till, true)
  // A different last record on the phone means that the till's clock-in has arrived. The phone
  // then closes that stay, although the till opened it.
  await until(() => stay(phone) !== before)
  await clock(phone, false, stay(phone))
  await until(() => stay(till).clock_out === 1)

  const tonight = [family, couple, uncle, students]
  await until(() => tonight.every((id) => billOf(till, id).balance === 0 && billOf(phone, id).balance === 0))
  for (const id of tonight) {
    const [order, bill] = [orderOf(till, id), billOf(till, id)]
    expect([orderOf(phone, id), billOf(phone, id)]).toEqual([order, bill])
    expect(await readAsServer(backend.pool, '1201', order_detail, { order_id: id })).toEqual([order])
    expect(await readAsServer(backend.pool, '1201', order_billing, { order_id: id })).toEqual([bill])
    // Pricing the stored order again must give the stored total, so a bill that lags behind its
    // order fails here even if all copies agree. The students' order needs its preset for this.
    const priced = repriceOrder(order, bill, restaurant, id === students ? preset : null)
    expect(priced.bill).toMatchObject({ bill_total: bill.bill_total, balance: 0 })
  }
  expect(orderOf(phone, family).items.map(({ item_quantity }) => item_quantity)).toEqual([2, 1, 1, 2])
  const numbers = till.realm.objects(order_detail).records.map(({ order_no }) => order_no)
  expect(new Set(numbers).size).toBe(numbers.length)

  const [drawer] = till.realm.objects(cash_mgt).records
  const { entries } = shiftsOf(till.realm.objects(cash_mgt_entry).records, drawer).at(-1)!
  const cash = entries.filter(({ _id }) => !earlier.has(_id))
  expect(cash).toHaveLength(4)
  // The drawers must hold what they held at the start plus the amounts of the new entries, on both
  // devices and on the server.
  const expected = roundUptoN(float + cash.reduce((sum, { amount }) => sum + amount!, 0))
  for (const { realm } of [till, phone]) expect(cashIn(realm.objects(cash_mgt).records)).toBe(expected)
  expect(cashIn(await readAsServer(backend.pool, '1201', cash_mgt))).toBe(expected)
})
