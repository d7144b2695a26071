import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { openCounter } from '../../database/jobs/counter.fixture'
import { order_detail, table, type InputOf, type Order, type rd } from '../../database/schema'
import { showToast } from '../../platform/toast'
import { showPaymentScreen } from '../../shared/openPaymentScreen'
import { ActionTypes } from '../../store'
import { addDish, chooseOrderType } from '../../store/commands'
import { OrderTaking } from './OrderTaking'
import { beginShowing } from './showing'

vi.mock('../../platform/storage')
vi.mock('../../platform/protectedStore')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast')
vi.mock('../../shared/openPaymentScreen', () => ({ showPaymentScreen: vi.fn(() => true) }))
vi.spyOn(console, 'warn').mockImplementation(() => {})
vi.spyOn(console, 'error').mockImplementation(() => {})

beforeEach(() => {
  vi.clearAllMocks()
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

const wait = (ms = 0) => vi.advanceTimersByTimeAsync(ms)
const tableOf = (id: string) => ({ table_id: id, table_no: id, floor_id: 'f', floor_name: 'Ground' })

const takeaway = { ...tableOf('takeaway'), floor_id: 'dlf' }

function openRestaurant(settings: InputOf<typeof rd>['settings'] = {}, diningTables = [tableOf('7')]) {
  const counter = openCounter({ settings })
  const { store, realm, owedPrints } = counter
  realm.write((edit) => edit.create(table, { floors: [{ floor_id: 'f' }], tables: [takeaway, ...diningTables] }))

  /** The screen opens and a dish is tapped. */
  async function show({ addTo = undefined as Order | undefined, price = 10, orderType = 0 } = {}) {
    const dish = { _id: counter.addDish({ id: `dish${price}`, item_name: 'Laksa', original_price: price }) }
    await wait()
    chooseOrderType(store.dispatch, { entry: { order_type: orderType, platform: 'corvana' } })
    const leave = vi.fn(() => end())
    const taking = new OrderTaking(store, leave, addTo)
    const end = beginShowing(store, taking)
    await wait()
    addDish(store.dispatch, { dish })
    await wait()
    return { taking, leave }
  }
  async function place() {
    const { taking } = await show()
    taking.enter({ table: tableOf('4'), pax: 2 })
    taking.createOrder()
    await wait(5000)
    return orders()[0]
  }
  const orders = () => store.getState().realmReducer.orderList
  return { store, realm, show, place, orders, owedPrints }
}

test('asks for guests, customer and table, then makes one order however often it is pressed', async () => {
  const { store, show, orders, owedPrints } = openRestaurant({ menu: { pax: 1 }, global: { cust_info_popup: 1 } })
  const { taking, leave } = await show()
  taking.createOrder()
  expect(taking.state.question).toBe('pax')
  taking.enter({ pax: 4 })
  taking.createOrderHandler()
  expect(taking.state.question).toBe('customer')
  taking.enter({ isCustomerDetailSkipped: true })
  taking.createOrderHandler()
  expect(store.getState().popup.tableSelectionModalVisible).toBe(true)
  taking.enter({ table: tableOf('7') })
  for (const ms of [0, 1000, 2500, 1500, 9000]) {
    taking.createOrder()
    taking.settle()
    await wait(ms)
  }
  expect(orders()).toMatchObject([{ pax: 4, table_no: '7', name: 'Corvana User', dial_code: '+60' }])
  expect(owedPrints).toEqual([{ kind: 'acceptOrderPrint', order: orders()[0], itr: 1 }])
  expect(showPaymentScreen).not.toHaveBeenCalled()
  expect(leave).toHaveBeenCalledOnce()
  expect(store.getState()).toMatchObject({
    dashboard: { selectOrderTypeObject: null },
    popup: { tableSelectionModalVisible: false },
    cartReducer: { currentCart: null },
  })
})

test('a restaurant without tables takes guests all the same', async () => {
  const { show, orders } = openRestaurant({}, [])
  const { taking } = await show()
  taking.createOrder()
  await wait(5000)
  expect(orders()).toMatchObject([{ order_type: 0, table_id: null }])
})

test('an order that cannot be stored keeps its cart and can be tried again', async () => {
  const { store, realm, show, orders } = openRestaurant()
  const { taking, leave } = await show({ orderType: 2 })
  vi.spyOn(realm, 'write').mockImplementationOnce(() => {
    throw new Error('Broken')
  })
  taking.settle()
  await wait(9000)
  expect(showToast).toHaveBeenCalledWith('Something went wrong')
  expect(taking.state.step).toBe('building')
  expect(store.getState().cartReducer.currentCart?.cart_items).toHaveLength(1)
  expect(leave).not.toHaveBeenCalled()

  taking.settle()
  await wait(3000)
  expect(orders()).toMatchObject([{ table_id: 'takeaway', pax: 0 }])
  expect(showPaymentScreen).toHaveBeenCalledExactlyOnceWith(store, { orderIds: [orders()[0].order_id] })
  expect(store.getState().dashboard.isOrderUnderPaymentProcess).toBe(true)
})

test('a screen that goes right after the last tap still makes its order, and prints the dockets', async () => {
  const { store, show, orders, owedPrints } = openRestaurant()
  const { taking, leave } = await show({ orderType: 2 })
  taking.settle()
  leave()
  await wait(9000)
  expect(orders()).toHaveLength(1)
  expect(owedPrints).toHaveLength(1)
  expect(showPaymentScreen).not.toHaveBeenCalled()
  expect(leave).toHaveBeenCalledOnce()
  expect(store.getState().dashboard.isOrderUnderPaymentProcess).toBe(false)
})

test('settling waits for the PIN of somebody who may', async () => {
  const { store, show, orders } = openRestaurant()
  store.dispatch({ type: ActionTypes.LOCK_SCREEN_ENABLED, payload: true })
  const { taking } = await show({ orderType: 2 })
  taking.settle()
  await wait(9000)
  expect(orders()).toEqual([])
  store.dispatch({ type: ActionTypes.AUTH_FOR_ACTION, payload: true })
  await wait(3000)
  expect(showPaymentScreen).toHaveBeenCalledOnce()
})

test('a further round is priced without the charges that its order is rid of', async () => {
  const { realm, show, place } = openRestaurant()
  const addTo = await place()
  realm.write((edit) => void (edit.objectForPrimaryKey(order_detail, addTo._id)!.skip_service_charge_operation = 1))
  const { taking } = await show({ addTo, price: 4 })
  expect(taking.particulars).toMatchObject({ skipServiceCharge: 1, skipPackagingCharge: 0 })
})

test('a further round, even a free one, keeps what the order has now and what staff changed here', async () => {
  const { realm, show, place, orders, owedPrints } = openRestaurant({
    menu: { pax: 1 },
    global: { cust_info_popup: 0 },
  })
  const addTo = await place()
  const { taking, leave } = await show({ addTo, price: 0 })
  taking.enter({ customer: { name: 'Daniel', phone: '', dialCode: '+60' } })
  realm.write((edit) => Object.assign(edit.objectForPrimaryKey(order_detail, addTo._id)!, tableOf('9'), { pax: 5 }))
  await wait()
  taking.createOrder()
  await wait(5000)
  expect(orders()).toMatchObject([{ table_no: '9', pax: 5, name: 'Daniel', items: [{ itr: 1 }, { itr: 2 }] }])
  expect(owedPrints).toMatchObject([{ itr: 1 }, { itr: 2 }])
  expect(leave).toHaveBeenCalledOnce()
})

test('another table for a further round moves the guests: with the right to do so, noted, and told to the kitchen', async () => {
  const { store, show, place, orders, owedPrints } = openRestaurant()
  const addTo = await place()
  store.dispatch({ type: ActionTypes.LOCK_SCREEN_ENABLED, payload: true })
  const { taking } = await show({ addTo })
  taking.edit('table')
  expect(store.getState().popup).toMatchObject({ authenticationVisible: true, tableSelectionModalVisible: false })
  store.dispatch({ type: ActionTypes.AUTH_FOR_ACTION, payload: true })
  await wait()
  expect(store.getState().popup.tableSelectionModalVisible).toBe(true)
  taking.enter({ table: tableOf('9') })
  taking.createOrder()
  await wait(5000)
  expect(orders()).toMatchObject([
    { table_no: '9', table_changed_by: 'staff', analytics: { old_tables: [{ table_no: '4' }] } },
  ])
  expect(owedPrints).toMatchObject([{ itr: 1 }, { kind: 'tableChangePrint' }, { itr: 2 }])
})
