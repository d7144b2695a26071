/*
 * Checks that permissions follow changes to the staff list while someone is on duty. Each test
 * fills a store with roles and staff, starts the follower, puts a staff member on duty and then
 * replaces the list. What counts is whether a guarded action still runs without another PIN, or
 * whether a guarded popup closes.
 */
import { expect, test, vi } from 'vitest'
import { restaurant_user, role_permission, type StaffAccount } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { openPopup } from '../shared/openPopup'
import { withPermission } from '../shared/withPermission'
import { ActionCreators, ActionTypes, configureStore } from '../store'
import { followPermissions } from './followPermissions'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')

/**
 * Stays in the list throughout so that it is never empty: followPermissions passes over an empty
 * list, and the rows where the record has gone would otherwise change nothing.
 */
const colleague = newRecord(restaurant_user, { status: 1, hq_id: '', all_outlets: 1 })
const manager = { ...colleague, _id: 'manager', user_roles: ['manager'] }
const owner = { ...manager, is_hq_admin: 1 }
const role = newRecord(role_permission, {
  role: 'manager',
  all_outlets: 1,
  permissions: ['CAN_VOID_ITEM_FROM_ORDER'],
})

test.each<[string, StaffAccount, StaffAccount[], boolean]>([
  ['a manager who has married', manager, [{ ...manager, user_name: 'Ana' }], true],
  ['a manager who becomes a waiter', manager, [{ ...manager, user_roles: ['waiter'] }], false],
  ['a dismissed manager', manager, [{ ...manager, status: 2 }], false],
  ['a manager whose record has gone', manager, [], false],
  ['a dismissed owner', owner, [{ ...owner, status: 2 }], false],
  ['an owner whose record has gone', owner, [], false],
])('%s may void a dish without another PIN: %4$s', (_, staff, changed, isFree) => {
  const store = configureStore()
  const list = (staffNow: StaffAccount[]) => store.dispatch(ActionCreators.setRestaurantUserList(staffNow))
  const voidDish = vi.fn()
  store.dispatch({ type: ActionTypes.LOCK_SCREEN_ENABLED, payload: true })
  store.dispatch({ type: ActionTypes.SET_ROLE_PERMISSION_LIST, payload: [role] })
  list([colleague, staff])
  followPermissions(store)
  store.dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: staff })

  withPermission(store, 'VOID_ITEM', voidDish)
  list([colleague, ...changed])
  for (let tap = 0; tap < 2; tap++) withPermission(store, 'VOID_ITEM', voidDish)
  // The call before the change runs in each row and counts one; then either both later taps add to
  // it, giving 3, or neither does, leaving 1.
  expect(voidDish).toHaveBeenCalledTimes(isFree ? 3 : 1)
})

test('a popup that takes a permission closes when its manager is dismissed', async () => {
  const store = configureStore()
  store.dispatch({ type: ActionTypes.SET_ROLE_PERMISSION_LIST, payload: [role] })
  store.dispatch(ActionCreators.setRestaurantUserList([colleague, manager]))
  followPermissions(store)
  store.dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: manager })
  openPopup(store, 'voidItemVisible', { permission: 'VOID_ITEM' })
  expect(store.getState().popup.voidItemVisible).toBe(true)
  store.dispatch(ActionCreators.setRestaurantUserList([colleague, { ...manager, status: 2 }]))
  // Polled, as the popup need not have closed by the time the dispatch returns.
  await vi.waitFor(() => expect(store.getState().popup.voidItemVisible).toBe(false))
})
