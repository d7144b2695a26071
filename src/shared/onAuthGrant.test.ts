/*
 * Checks both the answer to a guarded action and whether the PIN popup opened for it.
 */
import { expect, test } from 'vitest'
import { configureStore } from '../store'
import { onAuthGrant } from './onAuthGrant'

function ask(
  permission: 'CAN_VOID_ITEM_FROM_ORDER' | 'CAN_ISSUE_REFUND',
  isLockEnabled: boolean,
  store = configureStore(),
) {
  // Read before the call, so a grant dispatched during it counts only from the next question on.
  const { rolePermissions } = store.getState().realmReducer
  const granted = onAuthGrant(store.dispatch, { is_admin: 1 }, rolePermissions, permission, isLockEnabled)
  return { granted, asksForPin: store.getState().popup.authenticationVisible }
}

test('without PIN log-in everybody may do everything', () => {
  expect(ask('CAN_ISSUE_REFUND', false)).toEqual({ granted: true, asksForPin: false })
})

test("an administrator without a role record gets the administrators' grant with the first question", () => {
  const store = configureStore()
  expect(ask('CAN_VOID_ITEM_FROM_ORDER', true, store)).toEqual({ granted: false, asksForPin: true })
  // Closes the popup of the first question, which would otherwise still show as open after the
  // second.
  store.dispatch({ type: 'SET_AUTH_POPUP_VISIBLE', payload: false })
  expect(ask('CAN_VOID_ITEM_FROM_ORDER', true, store)).toEqual({ granted: true, asksForPin: false })
  // The administrators' grant doesn't include refunds, so this one still asks for a PIN.
  expect(ask('CAN_ISSUE_REFUND', true, store)).toEqual({ granted: false, asksForPin: true })
})
