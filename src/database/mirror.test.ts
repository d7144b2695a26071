/*
 * Checks what the store holds after writes to an in-memory realm that mirrorRealm follows. Every
 * test starts with a new realm and store, and waits a turn after writing, because the listeners
 * are told later than the write. The last test needs neither: it works out where the window of
 * orders begins.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { configureStore, type AppStore } from '../store'
import { Realm } from './engine/realm'
import { mirrorRealm } from './mirror'
import { restaurantSubscriptions } from './restaurantSubscriptions'
import * as schema from './schema'
import { newRecord } from './schema/records'

vi.mock('../platform/protectedStore')
vi.mock('../platform/storage')
vi.mock('../platform/timers')

let realm: Realm
let store: AppStore
/**
 * A timer fires only after all pending microtasks, so changes announced in them have reached the
 * store by then.
 */
const turn = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(async () => {
  realm = new Realm('test', schema.SyncedSchemas)
  store = configureStore()
  mirrorRealm(realm, store, '1')
  await turn()
})

/**
 * All orders are made in one write, so that the listener sees them as a single change.
 */
const createOrders = async (...ids: string[]) => {
  realm.write((edit) => {
    for (const order_id of ids) edit.create(schema.order_detail, { order_id, restaurant_id: '1' })
  })
  await turn()
}

test('raises the flags of the first sync, also for empty lists', () => {
  const { realmReducer } = store.getState()
  expect(realmReducer).toMatchObject({
    isRestaurantDeviceSchemaRetrieved: true,
    isSubCategoryListSchemaRetrieved: true,
    isCategoryListSchemaRetrieved: true,
    isDiscountListSchemaRetrieved: true,
    isOrderDetailListSchemaRetrieved: true,
    isOrderBillingListSchemaRetrieved: true,
    isStaffAttendanceListSchemaRetrieved: true,
    restaurantDevicesSyncStatus: true,
    synced: true,
    restTableObject: null,
    isWriteToRealm: true,
  })
})

test('announces one new order, but not several that come together', async () => {
  await createOrders('a', 'b')
  expect(store.getState().realmReducer.isNewOrderPlaced).toBe(false)
  await createOrders('c')
  expect(store.getState().realmReducer).toMatchObject({ isNewOrderPlaced: true, newCreatedOrderId: 'c' })
})

// The list ends up empty here, a case in which the mirror publishes only because there was a
// deletion.
test('shows no order that has left the device, not even the last one', async () => {
  await createOrders('a')
  realm.write((edit) => edit.delete(schema.order_detail, edit.objects(schema.order_detail)[0]._id))
  await turn()
  expect(store.getState().realmReducer.orderList).toEqual([])
})

test('nobody who waits for something finds an order without its bill', async () => {
  const { getState } = store
  realm.write((edit) => {
    edit.create(schema.order_detail, { order_id: 'a', restaurant_id: '1' })
    edit.create(schema.order_billing, { order_id: 'a', restaurant_id: '1' })
  })
  // Goes on by single microtasks instead of a whole turn, to catch the store at the first moment
  // that the order is visible. The bill has to be there already.
  while (!getState().realmReducer.orderList.length) await Promise.resolve()
  expect(getState().realmReducer.orderBillingList).toHaveLength(1)
})

test('leaves out closed tables and ended discounts', async () => {
  const {
    tables: { list: tableType },
  } = schema.table.fields
  // Of the tables only status 2 drops out, and of the discounts only status 0. A missing status
  // counts as open in both.
  realm.write((edit) => {
    edit.create(schema.table, { tables: [1, null, 2].map((status) => newRecord(tableType, { status })) })
    for (const status of [0, 1, null]) edit.create(schema.discount, { status })
  })
  await turn()
  const { restTableObject, discountList } = store.getState().realmReducer
  expect(restTableObject!.tables.map(({ status }) => status)).toEqual([1, null])
  expect(discountList.map(({ status }) => status)).toEqual([1, null])
})

test.each([
  ['2026-12-21T23:59', '2026-12-20T05:30'],
  ['2026-12-22T00:01', '2026-12-21T05:30'],
  ['2026-12-21T04:00', '2026-12-20T05:30'],
])('at %s the device holds orders since %s', (time, start) => {
  // The first eight hex digits of an object id are its time in seconds. The window begins at 05:30
  // on the day before the current calendar day: 23:59 and 04:00 on the 21st both give the 20th,
  // and two minutes after 23:59 it is the 21st.
  const orders = restaurantSubscriptions('1', '2').find(({ type }) => type === schema.order_detail)!
  const atLeast = orders.since!(new Date(time).getTime())
  expect(parseInt(atLeast.slice(0, 8), 16) * 1000).toBe(new Date(start).getTime())
})
