/*
 * Runs the commands that change an order already in the database, and those that clock staff in
 * and out, against a single offline counter with a mocked server. Before each test a fresh counter
 * gets one order with its bill and two presets. A command goes through the store to its job, and
 * the tests then read the order and the bill back from the realm. Replies of the server are queued
 * by hand before the command that needs them.
 */
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { apisRequest } from '../../net'
import { showToast } from '../../platform/toast'
import { ActionTypes } from '../../store'
import * as command from '../../store/commands'
import { discount, order_billing, order_detail, staff_attendance, type Attendance, type StaffAccount } from '../schema'
import { openCounter } from './counter.fixture'

vi.mock('../../platform/storage')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast')
// Vitest moves these mocks above the imports, so the jobs load with the fake request function.
vi.mock('../../net', () => ({ apisRequest: vi.fn() }))
vi.spyOn(console, 'warn').mockImplementation(() => {})

let counter: ReturnType<typeof openCounter>
let orderId: string
beforeEach(async () => {
  // Forgets the calls of earlier tests, which the checks on the last toast and on requests not
  // made rely on.
  vi.clearAllMocks()
  counter = openCounter({ fees: [serviceCharge] })
  orderId = counter.realm.write((edit) => {
    // This preset has its limit switched off and is given on the device. The next one has no
    // coupon_limit at all, and the server decides on it.
    const lunch = { coupon_id: 'local', code: 'LUNCH', discount_type: 'percentage', value: 10, applicable_type: 0 }
    edit.create(discount, { ...lunch, order_type: [0], coupon_limit: { enabled: 0 } })
    edit.create(discount, { coupon_id: 'counted', code: 'FIRST', discount_type: 'fixed', value: 3, order_type: [0] })
    // The total follows from the dishes below: 2 × 10.05 + 19.90 = 40, plus 10% service makes 44.
    // The balance is left out, so a test sees it once a job has priced the order.
    edit.create(order_billing, { order_id: 'o', bill_total: 44, paid: 20, savings: 0, earnings: 0, tax: 0 })
    return edit.create(order_detail, {
      order_id: 'o',
      order_status: 2,
      order_type: 0,
      platform: 'corvana',
      country_code: 'MY',
      items: [
        { order_item_id: 'x', item_quantity: 2, item_price: 10.05, item_status: 1 },
        { order_item_id: 'y', item_quantity: 1, item_price: 19.9, item_status: 1 },
      ],
    })._id
  })
  // Without actions this just waits, so that the store has the new records before a test starts.
  await counter.press()
})

const serviceCharge = {
  id: 'service_tax',
  class: 'service_tax',
  sub_name: 'Service',
  type: 'percentage',
  status: 1,
  data: { percentage_amount: 10 },
  applicable_on: ['order'],
  order_type: [0, 1, 2],
}
const order = () => counter.realm.objectForPrimaryKey(order_detail, orderId)!
const bill = () => counter.realm.objects(order_billing).records[0]
const setDiscount = (id: string, name: string, type: string, value: number, isPreset = false) =>
  counter.ask(command.setOrderDiscount, { order: order(), discount: { id, name, type, value, reason: '', isPreset } })

test('a waived charge and a top-up are in the bill at once', async () => {
  const waive = (skipServiceCharge: number) =>
    counter.ask(command.setOrderCharges, { order: order(), skipServiceCharge, skipPackagingCharge: 0 })
  await waive(0)
  // Nothing is waived yet, so this is the seeded total with its balance worked out: 44 - 20 = 24.
  expect(bill()).toMatchObject({ bill_total: 44, paid: 20, balance: 24 })
  await waive(1)
  const topup = { id: 'mm_topup', name: 'By Restaurant', type: 'fixed', value: 5, reason: 'Cake' }
  await counter.ask(command.setOrderTopup, { order: order(), topup })
  // The 4 of service are gone and the top-up of 5 is added: 40 + 5 = 45, less the 20 paid leaves
  // 25.
  expect(bill()).toMatchObject({ item_total: 40, bill_total: 45, balance: 25 })
})

test('a discount on a dish is printed as billed, also after a void', async () => {
  const half = { type: 'percent', value: 50, qty: 2, reason: '' }
  await counter.ask(command.setDishDiscount, { order: order(), dish: order().items[0], discount: half })
  const amount = () => order().items[0].item_discount?.amount
  const given_by = { user_id: '', user_name: '', user_role: '' }
  // An empty reason is stored as 'item-level', and given_by stays blank as no staff member is set
  // in the store.
  expect(order().items[0].item_discount).toMatchObject({ reason: 'item-level', given_by })
  // Half of two dishes at 10.05 is 10.05. With one dish left it is 5.025, which rounds to the 5.03
  // below, on the dish as well as on the bill.
  expect(amount()).toBe(10.05)
  counter.realm.write((edit) => {
    edit.objectForPrimaryKey(order_detail, orderId)!.items[0].item_quantity = 1
  })
  await counter.ask(command.repriceAfterVoid, { order: order() })
  expect(amount()).toBe(5.03)
  expect(bill().fees.find(({ id }) => id === 'coupon_discount')?.fee).toBe(-5.03)
})

describe('a preset discount', () => {
  const reply = (data: object) => vi.mocked(apisRequest).mockResolvedValueOnce({ data } as never)

  test('without a limit is given here, as it is now, and told when it does not fit', async () => {
    await setDiscount('local', 'LUNCH', 'per', 0, true)
    // The request came with a value of 0; the 10 is the preset's own.
    expect(order()).toMatchObject({ coupon_id: 'local', coupon_name: 'LUNCH', dtype: 'per', dvalue: 10 })
    // The service charge counts after the discount: 40 - 4 = 36, plus 3.60 makes 39.60.
    expect(bill().bill_total).toBe(39.6)
    expect(showToast).toHaveBeenLastCalledWith('Discount Applied')

    counter.realm.write((edit) => {
      edit.objects(discount, { coupon_id: 'local' })[0].min_amount = 100
    })
    // The job looks the preset up in the store, so the new minimum has to get there first.
    await counter.press()
    await counter.ask(command.repriceAfterVoid, { order: order() })
    // A discount already given keeps its terms when the preset changes. Giving it again takes the
    // new ones: 40 is below the minimum of 100, so the discount line drops out and the bill is
    // back at 44.
    expect(bill().bill_total).toBe(39.6)
    await setDiscount('local', 'LUNCH', 'per', 0, true)
    expect(bill().bill_total).toBe(44)
    expect(showToast).toHaveBeenLastCalledWith('Invalid Coupon Code')
    expect(apisRequest).not.toHaveBeenCalled()
  })

  test('with a limit is given and taken back by the server alone', async () => {
    reply({ status: 1 })
    await setDiscount('counted', 'FIRST', 'fixed', 0, true)
    // The server's yes changes nothing on the device; the discount would come with the next sync,
    // so the write below puts it on the order by hand.
    expect(order().coupon_id).toBe(null)
    expect(showToast).toHaveBeenLastCalledWith('Discount Applied')

    counter.realm.write((edit) => {
      edit.objectForPrimaryKey(order_detail, orderId)!.coupon_id = 'counted'
    })
    reply({ status: 1 })
    await setDiscount('', '', '', 0)
    const form = vi.mocked(apisRequest).mock.lastCall![1] as FormData
    expect([...form.keys()]).toEqual(['token', 'order_id', 'type', 'amount', 'action'])
    // After the server agrees, the job clears the discount on the order without pricing it again.
    // The bill still shows its seeded 44.
    expect([order().coupon_id, bill().bill_total]).toEqual(['', 44])
  })

  test('that a second press changes while the server thinks is followed by the second', async () => {
    let answer: (reply: object) => void = () => {}
    vi.mocked(apisRequest).mockReturnValueOnce(
      new Promise((resolve) => {
        // The promise runs this at once, so answer can already settle the request when the command
        // is given.
        answer = resolve
      }) as never,
    )
    await setDiscount('counted', 'FIRST', 'fixed', 0, true)
    await setDiscount('mm_discount', 'By Restaurant', 'fixed', 4)
    // The second command waits while the first one is still open. Once the server has refused the
    // first, the second runs and its discount of 4 stands.
    expect(order().coupon_id).toBe(null)
    answer({ data: { status: 0 } })
    await counter.press()
    expect(order()).toMatchObject({ coupon_id: 'mm_discount', dvalue: 4 })
    expect(counter.state.dashboard.initiateUpdateDiscountExistingOrder).toBe(false)
  })
})

describe('staff', () => {
  const staff = { user_id: 's', user_type: 'staff', hq_id: 'h', user_roles: ['waiter'] } as StaffAccount
  const records = () => counter.realm.objects(staff_attendance).records
  // The success flag is set to false beforehand, so a true afterwards must come from the job.
  const clock = async (isIn: boolean, last: Attendance | null) => {
    await counter.press(
      { type: ActionTypes.SET_STAFF_DETAILS, payload: staff },
      { type: ActionTypes.SET_STAFF_ATTENDANCE_CLOCK_STATE, payload: isIn },
      { type: ActionTypes.SET_STAFF_ATTENDANCE_LAST_RECORD, payload: last },
      { type: ActionTypes.SET_STAFF_ATTENDANCE_WRITE_SUCCESS_NOTIFIER, payload: false },
    )
    await counter.ask(command.clockInOrOut)
  }

  test('clock in and out', async () => {
    // Fakes the date alone, because the wait after each command needs a real setTimeout. With the
    // clock standing still, moving the start back by 90 gives a duration of exactly 90.
    vi.useFakeTimers({ toFake: ['Date'] })
    onTestFinished(() => void vi.useRealTimers())
    await clock(true, null)
    expect(records()).toMatchObject([{ user_id: 's', restaurant_id: '12', clock_in: 1, clock_out: 0, end_epoch: null }])
    counter.realm.write((edit) => {
      edit.objects(staff_attendance)[0].start_epoch! -= 90
    })
    await clock(false, records()[0])
    expect(records()).toMatchObject([{ clock_out: 1, duration: 90 }])
    expect(counter.state.dashboard).toMatchObject({
      staffAttendanceWriteSuccess: true,
      initiateStaffClockInClockOutEntry: false,
    })
  })

  test('who come from another outlet are clocked in here', async () => {
    counter.realm.write((edit) => void edit.create(staff_attendance, { restaurant_id: '7', clock_in: 1 }))
    // Although this asks to clock out, the open stay belongs to restaurant 7: the job closes it
    // and opens a new one at 12. The old stay was made without a start_epoch, and its duration
    // remains null.
    await clock(false, records()[0])
    expect(records()).toMatchObject([
      { restaurant_id: '7', clock_out: 1, duration: null },
      { restaurant_id: '12', clock_in: 1, clock_out: 0 },
    ])
  })
})
