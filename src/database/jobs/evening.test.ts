import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { startBackend } from '../../../backend/main'
import { readAsServer } from '../../../backend/sync'
import { freePorts } from '../../../e2e/system'
import { repriceOrder } from '../../billing/storedBill'
import { AppConstants } from '../../common/appConstants'
import { Config } from '../../common/config'
import { roundUptoN } from '../../common/money'
import { openRecordFile } from '../../platform/recordFiles'
import type { SocketListener } from '../../platform/syncSocket'
import { ActionCreators as action, ActionTypes, storedSession } from '../../store'
import { openRealm } from '../openRealm'
import { restaurantSubscriptions } from '../restaurantSubscriptions'
import {
  cash_mgt,
  cash_mgt_entry,
  menu_items,
  order_billing,
  order_detail,
  restaurant_user,
  staff_attendance,
  SyncedSchemas,
  type Bill,
  type CashDrawer,
  type Order,
  type Payment,
} from '../schema'
import { newRecord } from '../schema/records'
import { settleBills } from '../settleBills'
import { settled, workAt } from './counter.fixture'

vi.mock('../../platform/recordFiles')
vi.mock('../../platform/storage')
vi.mock('../../platform/protectedStore')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast', () => ({ showToast: vi.fn() }))
vi.mock('../../platform/host', () => ({ throughHost: (url: string) => url }))
vi.spyOn(console, 'warn').mockImplementation(() => {})

const dataDir = mkdtempSync(join(tmpdir(), 'evening-'))
let backend: Awaited<ReturnType<typeof startBackend>>
let session: { token: string; realm_token: string; user_id: string; hq_id: string }

beforeAll(async () => {
  const port = await freePorts(8)
  backend = await startBackend({ port, dataDir, printerPort: port + 2 })
  const reply = await fetch(`${Config.baseUrlNest}api/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ login_email: 'aisyah@dapurpandan.example', password: 'nasi-lemak' }),
  })
  session = await reply.json()
  await storedSession.write(JSON.stringify({ loggedInToken: session.token }))
}, 60_000)

afterAll(async () => {
  await backend?.close()
  rmSync(dataDir, { recursive: true, force: true })
})

/** A device in sync with the server, which can lose its network and find it again. */
async function openDevice(code: string) {
  let isOnline = true
  let line: WebSocket | null = null
  const openSocket = (listener: SocketListener) => {
    if (!isOnline) {
      setTimeout(listener.onClose)
      return { send() {}, close() {} }
    }
    const socket = new WebSocket(Config.syncUrl)
    line = socket
    socket.on('open', listener.onOpen)
    socket.on('message', (data) => listener.onMessage(String(data)))
    socket.on('close', listener.onClose)
    socket.on('error', () => {})
    return socket
  }
  const profile = { restaurant_id: '1201', user_id: String(session.user_id) }
  const realm = await openRealm({
    path: code, schema: SyncedSchemas, token: session.realm_token, settle: settleBills,
    openFile: openRecordFile, openSocket,
    events: () => ({ onError() {}, onLoggedOut() {}, onDiskFailure() {}, onBeforeReset() {}, onAfterReset() {}, onResetFailed() {}, onProgress() {} }),
  })
  await realm.subscribe(restaurantSubscriptions(profile.restaurant_id, String(session.hq_id)))
  const device = workAt(realm, profile, code)
  await settled()
  return Object.assign(device, {
    goOnline(value: boolean) {
      isOnline = value
      device.store.dispatch(action.checkInternet(value))
      if (!value) line?.terminate()
    },
  })
}
type Device = Awaited<ReturnType<typeof openDevice>>

const until = (condition: () => unknown) => vi.waitFor(() => {
  if (!condition()) throw new Error(`Not yet: ${condition}`)
}, { timeout: 10_000, interval: 10 })

/** A new guest, or one who is eating already, orders some dishes, the first twice; one tapped by mistake goes again. */
async function takeOrder(device: Device, dishes: string[], running?: Order): Promise<string> {
  const { press, store, realm } = device
  const change = (what: string, id: string) =>
    press(action.updateCartItemFunc(what, id), action.initiateUpdateCurrentCartFunc())
  await press(action.initiateNewCartCreateFunc())
  for (const item_code of [...dishes, 'N01']) {
    const [dish] = realm.objects(menu_items, { where: { item_code } }).records
    await change(AppConstants.kAddItem, dish._id)
  }
  const lines = store.getState().cartReducer.currentCart!.cart_items
  await change(AppConstants.kRemoveItem, lines.at(-1)!.cart_item_id!)
  await change(AppConstants.kUpdateItemIncrementQuantity, lines[0].cart_item_id!)
  await press(
    action.setSettleOrderID(''),
    action.createOrderDetailObjectFunc(2, '', '', '', null, running?._id ?? '', 0, 0),
    action.initiateCreateOrderDetailFunc(),
  )
  await until(() => store.getState().realmReducer.settleOrderID)
  await press(action.initiateDeleteCurrentCartFunc())
  return store.getState().realmReducer.settleOrderID
}

const orderOf = ({ realm }: Device, order_id: string) =>
  realm.objects(order_detail, { where: { order_id } }).records[0]
const billOf = ({ realm }: Device, order_id: string) =>
  realm.objects(order_billing, { where: { order_id } }).records[0]

/** The copy of a bill with a payment on it, as the payment screens make it. */
function paidCopy(bill: Bill, payment_id: string, amount = bill.balance!): Bill {
  const payment: Payment = newRecord(order_billing.fields.payments.list, { payment_id, amount, status: 1 })
  const guests = bill.guests.map((guest) =>
    ({ ...guest, balance: 0, paid: guest.bill_total, payment_ids: [...guest.payment_ids, payment_id] }))
  const payments = [...bill.payments, payment]
  return { ...bill, guests, payments, paid: bill.paid! + amount, balance: bill.balance! - amount }
}

const pay = (device: Device, id: string, payment_id: string, amount?: number, isCash = true) => device.press(
  {
    type: ActionTypes.SET_SELECTED_ORDER,
    payload: { orderDetail: orderOf(device, id), orderBill: paidCopy(billOf(device, id), payment_id, amount) },
  },
  { type: ActionTypes.SET_INIT_PAYMENT_ADDITION, payload: true },
  { type: ActionTypes.SET_INIT_CASH_MGT_ENTRY, payload: isCash },
)

const discount = (device: Device, id: string, couponId: string, type: string, value: number) => device.press(
  action.updateDiscountIntoExistingOrder(
    orderOf(device, id)._id, billOf(device, id)._id, couponId, couponId && 'By Restaurant', type, value, ''),
  action.initiateUpdateDiscountExistingOrderFunc(),
)
const topUp = (device: Device, id: string, topUpId: string, type: string, value: number) => device.press(
  action.updateTopupIntoExistingOrder(
    orderOf(device, id)._id, billOf(device, id)._id, topUpId, topUpId && 'Table Charge', type, value, ''),
  action.initiateUpdateTopupExistingOrderFunc(),
)

test('an evening on two devices, with and without a network, ends with the same right bills everywhere', async () => {
  const till = await openDevice('8')
  const phone = await openDevice('9')
  const cashIn = (drawers: readonly CashDrawer[]) =>
    roundUptoN(drawers.reduce((sum, { cash_in_drawer }) => sum + cash_in_drawer!, 0))
  const earlier = new Set(till.realm.objects(cash_mgt_entry).records.map(({ _id }) => _id))
  const float = cashIn(till.realm.objects(cash_mgt).records)

  const family = await takeOrder(till, ['N01', 'N01', 'N12'])
  const couple = await takeOrder(phone, ['N02', 'N04'])
  await until(() => billOf(phone, family) && billOf(till, couple))

  till.goOnline(false)
  phone.goOnline(false)
  await takeOrder(phone, ['N15'], orderOf(phone, family))
  await pay(till, family, 'first', 20)
  const [bungkus] = orderOf(till, couple).items.slice(-1)
  till.realm.write((edit) => {
    const dish = edit.objectForPrimaryKey(order_detail, orderOf(till, couple)._id)!.items.at(-1)!
    dish.item_status = 5
  })
  await till.press(
    action.voidDIshOrderBillingUpdate(orderOf(till, couple)._id, billOf(till, couple)._id),
    action.initiateVoidDishOrderBillingFunc(),
  )
  await discount(phone, couple, 'mm_discount', 'fixed', 3)
  const [uncle, students] = [await takeOrder(till, ['N11']), await takeOrder(phone, ['N13', 'N14', 'N15', 'N15'])]
  till.goOnline(true)
  phone.goOnline(true)
  await until(() => billOf(till, students) && billOf(phone, uncle))
  await until(() => orderOf(till, family).items.length === 4 && billOf(phone, family).payments.length === 1)
  await until(() => orderOf(till, couple).coupon_id && orderOf(phone, couple).items.at(-1)!.item_status === 5)
  await until(() => JSON.stringify(billOf(till, couple)) === JSON.stringify(billOf(phone, couple)))
  expect(orderOf(till, couple).items.at(-1)!.order_item_id).toBe(bungkus.order_item_id)

  const preset = till.state.realmReducer.discountList.find(({ code }) => code === 'FIRST 100 GUESTS')!
  await till.press(
    action.updateDiscountIntoExistingOrder(
      orderOf(till, students)._id, billOf(till, students)._id, preset.coupon_id!, preset.code!, 'fixed', 0, '', true),
    action.initiateUpdateDiscountExistingOrderFunc(),
  )
  await until(() => orderOf(till, students).coupon_id && orderOf(phone, students).coupon_id)

  const priceBefore = billOf(till, uncle).bill_total!
  await topUp(phone, uncle, 'mm_topup', 'fixed', 5)
  await discount(till, uncle, 'mm_discount', 'percentage', 10)
  await until(() => [till, phone].every((device) => orderOf(device, uncle).topup_id && orderOf(device, uncle).coupon_id))
  const fees = Object.fromEntries(billOf(phone, uncle).fees.map(({ id, fee }) => [id, fee!]))
  expect(fees).toMatchObject({ topup: 5, coupon_discount: -roundUptoN(fees.item_total / 10) })
  await topUp(till, uncle, '', '', 0)
  await discount(phone, uncle, '', '', 0)
  await until(() => [till, phone].every((device) => billOf(device, uncle).bill_total === priceBefore))

  const guests = orderOf(phone, family).items.map(({ order_item_id, item_quantity }, index) =>
    newRecord(order_detail.fields.guests.list, { guest_id: `g${index}`, items: [{ order_item_id, item_quantity }] }))
  const split = { ...orderOf(phone, family), guests }
  const restaurant = till.state.realmReducer.restaurantDetail!
  const shares = repriceOrder(split, billOf(phone, family), restaurant, null).bill.guests
  await phone.press(
    {
      type: ActionTypes.SET_SELECTED_ORDER,
      payload: { orderDetail: split, orderBill: { ...billOf(phone, family), guests: shares } },
    },
    { type: ActionTypes.INIT_UPDATE_GUESTS, payload: true },
  )
  await until(() => billOf(till, family).guests.length === 4)
  await pay(phone, family, 'card', undefined, false)
  await pay(till, couple, 'by mistake')
  const mistaken = billOf(till, couple)
  const payments = [{ ...mistaken.payments[0], status: 4 }]
  const orderBill = { ...mistaken, payments, paid: 0, balance: mistaken.bill_total }
  await till.press(
    { type: ActionTypes.SET_DELETING_PAYMENT_ID, payload: 'by mistake' },
    { type: ActionTypes.SET_SELECTED_ORDER, payload: { orderDetail: orderOf(till, couple), orderBill } },
    { type: ActionTypes.SET_INIT_PAYMENT_DELETION, payload: true },
    { type: ActionTypes.SET_INIT_DEL_CASH_MGT_ENTRY, payload: true },
  )
  const merged = [uncle, students, couple]
  await till.press(
    ...merged.map((payload) => ({ type: ActionTypes.ADD_MERGE_BILL_IDS, payload })),
    {
      type: ActionTypes.SET_MERGE_BILL_RECORDS,
      payload: {
        billRecords: merged.map((id) => paidCopy(billOf(till, id), `merged ${id}`)),
        detailRecords: merged.map((id) => orderOf(till, id)),
      },
    },
    { type: ActionTypes.SET_INIT_PAYMENT_ADDITION, payload: true },
    { type: ActionTypes.SET_INIT_CASH_MGT_ENTRY, payload: true },
  )

  const [waiter] = till.realm.objects(restaurant_user).records
  const clock = (device: Device, isIn: boolean, last = null as ReturnType<typeof stay> | null) => device.press(
    { type: ActionTypes.SET_STAFF_DETAILS, payload: waiter },
    { type: ActionTypes.SET_STAFF_ATTENDANCE_CLOCK_STATE, payload: isIn },
    { type: ActionTypes.SET_STAFF_ATTENDANCE_LAST_RECORD, payload: last },
    action.initiateStaffClockInClockOutEntryFunc(),
  )
  const stay = ({ realm }: Device) =>
    realm.objects(staff_attendance, { where: { user_id: waiter.user_id } }).records.at(-1)!
  const before = stay(phone)
  await clock(till, true)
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
    const priced = repriceOrder(order, bill, restaurant, id === students ? preset : null)
    expect(priced.bill).toMatchObject({ bill_total: bill.bill_total, balance: 0 })
  }
  expect(orderOf(phone, family).items.map(({ item_quantity }) => item_quantity)).toEqual([2, 1, 1, 2])
  const numbers = till.realm.objects(order_detail).records.map(({ order_no }) => order_no)
  expect(new Set(numbers).size).toBe(numbers.length)

  const cash = till.realm.objects(cash_mgt_entry).records.filter(({ _id }) => !earlier.has(_id))
  expect(cash).toHaveLength(4)
  const expected = roundUptoN(float + cash.reduce((sum, { amount }) => sum + amount!, 0))
  for (const { realm } of [till, phone]) expect(cashIn(realm.objects(cash_mgt).records)).toBe(expected)
  expect(cashIn(await readAsServer(backend.pool, '1201', cash_mgt))).toBe(expected)
  till.close()
  phone.close()
}, 60_000)
