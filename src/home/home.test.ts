/*
 * Tests how a restaurant's settings reach the rest of the store. In one test keepInLine runs and
 * the dashboard's state is watched as settings change; in the other the entries of the side menu
 * are read straight from a selector. The device identifier is mocked as A1, so the device_ids of
 * the printers decide which counter is this device's.
 */
import { expect, test, vi } from 'vitest'
import { rd } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { ActionCreators, ActionTypes, configureStore, type AppStore } from '../store'
import { selectListedEntries } from './sideMenu/listing'
import { keepInLine } from './upkeep'

vi.mock('../platform/protectedStore')
vi.mock('../platform/storage')
vi.mock('../platform/deviceIdentifier', () => ({ getOrCreateDeviceIdentifier: async () => 'A1' }))

const setRestaurant = (store: AppStore, global: object, more = {}) =>
  store.dispatch(ActionCreators.setRestaurantDetail(newRecord(rd, { settings: { global }, ...more })))
/**
 * The identifier comes by a promise, so a look straight after the dispatch could still find the
 * old state.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20))

test('the device follows the settings, and a heartbeat changes nothing', async () => {
  const store = configureStore()
  const stop = keepInLine(store, 'u1')
  // The first two each miss by one thing: Closed names this device but has status 6, Other has
  // status 1 but names another device. Front fits on both counts, though A1 isn't first in its
  // list.
  const receipt_printers = [
    { counter_name: 'Closed', status: 6, device_ids: ['A1'] },
    { counter_name: 'Other', status: 1, device_ids: ['B2'] },
    { counter_name: 'Front', status: 1, device_ids: ['B2', 'A1'] },
  ]
  const seen = async () => {
    await settled()
    const { currentBillingCounter, orderTab, lockScreenEnabled } = store.getState().dashboard
    return [currentBillingCounter?.counter_name, orderTab, lockScreenEnabled]
  }

  setRestaurant(store, { lock_screen: 1, multiple_cashier: 1, separate_unpaid_paid_tab: 1 }, { receipt_printers })
  expect(await seen()).toEqual(['Front', 'unpaidRunning', true])

  const { dashboard, realmReducer } = store.getState()
  // A heartbeat: the same record with another last_active_time.
  store.dispatch(ActionCreators.setRestaurantDetail({ ...realmReducer.restaurantDetail!, last_active_time: 99 }))
  await settled()
  // toBe compares identity, so writing equal values into a new dashboard object would fail here
  // too.
  expect(store.getState().dashboard).toBe(dashboard)

  // The printers stay the same, so the counter is lost through the settings and not for want of a
  // match.
  setRestaurant(store, { lock_screen: 0, multiple_cashier: 0, separate_unpaid_paid_tab: 0 }, { receipt_printers })
  expect(await seen()).toEqual([undefined, 'running', false])
  stop()
})

// The permissions are the same for each row, so the settings alone make the difference: with
// lock_screen 1 the list ends in lockScreen, in the other rows in logout. Joining the uids makes
// their order count as well.
test.each([
  [{ lock_screen: 1 }, 'dashboard reports tables appSettings helpCenter lockScreen'],
  [{ show_resv_tab_on_pos: 1 }, 'dashboard reports tables tableBookings appSettings helpCenter logout'],
  [
    { lock_screen: 0 },
    'dashboard reports tableService tables menu restaurantAnalytics sectionsPrinters inventory promotions ' +
      'appSettings helpCenter logout',
  ],
])('the side menu under %o', (global, listed) => {
  const store = configureStore()
  setRestaurant(store, global)
  store.dispatch({ type: ActionTypes.SET_ROLE_PERMISSION, payload: ['CAN_VIEW_REPORT', 'CAN_VIEW_SECTION_SETTINGS'] })
  expect(
    selectListedEntries(store.getState())
      .map(({ uid }) => uid)
      .join(' '),
  ).toBe(listed)
})
