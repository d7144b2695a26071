/*
 * Fills a real store through its actions, composes slips from that state and checks what they
 * would say, so no printer is needed. The void goes through `getPrintingInputData`, which finds
 * counters and combo parts in the store; the late bill goes through `composeOrderSlips`, with an
 * order that differs from the stored one. Each test has a store of its own, so neither depends on
 * the other.
 */
import { expect, test, vi } from 'vitest'
import {
  kitchen_counter,
  menu_items,
  order_billing,
  order_detail,
  rd,
  restaurant_user,
  type InputOf,
} from '../database/schema'
import { objectIdAt } from '../database/schema/objectId'
import { newRecord } from '../database/schema/records'
import { ActionTypes, configureStore } from '../store'

// Vitest lifts these calls above the imports, so what the static imports load meets the mocks too.
vi.mock('../platform/timers')
vi.mock('../platform/device')
vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.mock('../platform/toast')
const { getPrintingInputData } = await import('./composeSlips')
const { composeOrderSlips } = await import('./orderSlips')

test('a voided combo is called off at every counter that prepares a part of it', () => {
  const store = configureStore()
  const counter = (id: string) => {
    const names = { kitchen_counter_id: id, counter_name: id, printer_name: id }
    // `kitchenCountersOf` drops a counter whose `restaurant_id` isn't the restaurant's, or whose
    // status is neither 1 nor 6.
    return newRecord(kitchen_counter, { ...names, restaurant_id: 'r1', status: 1 })
  }
  const dish = (input: InputOf<typeof menu_items>) => newRecord(menu_items, input)
  const combo_items = [{ mapped_item_id: 'tea', quantity: 4 }]
  const menuItemsList = [
    dish({ id: 'set', is_combo_item: 1, kitchen_counter_id: 'kitchen', combo_items }),
    dish({ id: 'tea', item_name: 'Teh Tarik', kitchen_counter_id: 'bar' }),
  ]
  const restaurantDetail = newRecord(rd, { id: 'r1', settings: { print: { on_void_accepted: 2 } } })
  const kitchenCounterList = ['kitchen', 'bar'].map(counter)
  store.dispatch({ type: ActionTypes.SET_RESTAURANT_DETAIL, restaurantDetail })
  store.dispatch({ type: ActionTypes.SET_KITCHEN_COUNTER_LIST, kitchenCounterList })
  store.dispatch({ type: ActionTypes.SET_MENU_ITEMS_LIST, menuItemsList })

  // It lists no parts, so `withVoidedParts` takes them from `set` on the menu; only through `tea`
  // does the bar come in.
  const voided = { order_item_id: 'i1', item_id: 'set', is_combo_item: 1, item_status: 1, item_quantity: 1 }
  const order = newRecord(order_detail, { order_id: 'o1', void_items: [voided] })
  const slips = getPrintingInputData(store, { type: 3, oid: 'i1', qty: 1 }, [order])
  // Arrays match only at equal length and in order, so a third slip fails this as well.
  expect(slips).toMatchObject([{ ptr_name: 'kitchen' }, { ptr_name: 'bar' }])
  expect(JSON.stringify(slips[1])).toContain('TEH TARIK')
})

test('a bill that prints late lists the dishes that its sums are for, and names who took the money', () => {
  const store = configureStore()
  const _id = objectIdAt(0)
  const orderOf = (item_quantity: number) =>
    newRecord(order_detail, { _id, order_id: 'o1', items: [{ item_name: 'Laksa', item_price: 5, item_quantity }] })
  // 5 is the sum for the one stored Laksa; the two handed over below would make 10.
  const bill = newRecord(order_billing, { order_id: 'o1', fees: [{ id: 'item_total', fee: 5 }], bill_total: 5 })
  store.dispatch({
    type: ActionTypes.SET_RESTAURANT_DETAIL,
    restaurantDetail: newRecord(rd, { settings: { print: { sname: 1 } } }),
  })
  store.dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: newRecord(restaurant_user, { user_name: 'Hafiz' }) })
  store.dispatch({ type: ActionTypes.SET_ORDER_LIST, orderList: [orderOf(1)] })
  store.dispatch({ type: ActionTypes.SET_ORDER_BILLING_LIST, orderBillingList: [bill] })
  const { records } = composeOrderSlips(store, { kind: 'finalBill', order: orderOf(2), staffName: 'Priya' }, 'slip')
  // `[^\]]*` can't pass the end of a list, so the 1 has to stand in the same list as LAKSA.
  expect(JSON.stringify(records)).toMatch(/PRIYA.*"name":"1 *"[^\]]*"LAKSA"/)
})
