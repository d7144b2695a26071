/*
 * Takes one store through the life of a refund popup: asked for under an enabled lock screen, held
 * back until the grant, then closed by another sign-in. Each stage reads the popup's flag together
 * with its stored order id, because openPopup sets and clears them as a pair.
 */
import { expect, test, vi } from 'vitest'
import { restaurant_user } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { ActionTypes, configureStore } from '../store'
import { openPopup } from './openPopup'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')

test('a popup keeps its order through a PIN and closes when the staff on duty changes', async () => {
  const store = configureStore()
  const signIn = (user_id: string) =>
    store.dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: newRecord(restaurant_user, { user_id }) })
  const opened = async () => {
    await new Promise((resolve) => setTimeout(resolve))
    const state = store.getState()
    return [state.popup.refundVisible, state.dashboard.popupOrderIds.refundVisible ?? null]
  }
  store.dispatch({ type: ActionTypes.LOCK_SCREEN_ENABLED, payload: true })
  signIn('waiter')

  openPopup(store, 'refundVisible', { orderId: 'A', permission: 'CAN_ISSUE_REFUND' })
  expect(await opened()).toEqual([false, null])
  // B is selected while the PIN is awaited; the popup must still open for A.
  store.dispatch({ type: ActionTypes.SET_SELECTED_ORDER_ID, payload: 'B' })
  store.dispatch({ type: ActionTypes.AUTH_FOR_ACTION, payload: true })
  expect(await opened()).toEqual([true, 'A'])
  // A fresh record with the same user_id is no change of staff.
  signIn('waiter')
  expect(await opened()).toEqual([true, 'A'])
  signIn('cook')
  expect(await opened()).toEqual([false, null])
})
