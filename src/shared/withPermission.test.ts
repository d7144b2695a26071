/*
 * Runs withPermission against a real store and dispatches by hand the answers that the popup would
 * bring. lockedCounter turns the lock screen on, so that voiding a dish is refused at first, and
 * keeps in `done` which dishes were voided. A test yields a microtask before it reads `done`
 * whenever the answer came through the store, because the watcher needs that turn to react.
 */
import { expect, test, vi } from 'vitest'
import { restaurant_user } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { ActionTypes, configureStore } from '../store'
import { withPermission } from './withPermission'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')

const asks = { type: ActionTypes.SET_AUTH_POPUP_VISIBLE, payload: true } as const
const closes = { type: ActionTypes.SET_AUTH_POPUP_VISIBLE, payload: false } as const
const accepts = { type: ActionTypes.AUTH_FOR_ACTION, payload: true } as const
const refuses = { type: ActionTypes.AUTH_FOR_ACTION, payload: false } as const
const nextStaff = { type: ActionTypes.SET_STAFF_DETAILS, payload: newRecord(restaurant_user, {}) } as const

function lockedCounter() {
  const store = configureStore()
  store.dispatch({ type: ActionTypes.LOCK_SCREEN_ENABLED, payload: true })
  const done: string[] = []
  const voidDish = (dish: string) => withPermission(store, 'VOID_ITEM', () => done.push(dish))
  return { store, done, voidDish }
}

// Refusing changes no watched flag while the popup is open, so the later PIN still counts. Closing
// calls the action off, so asking again and accepting come too late.
test.each([
  ['an accepted PIN', [refuses, accepts, closes], ['soup']],
  ['a closed question', [closes, asks, accepts], []],
  ['the next person at the counter', [nextStaff, accepts], []],
])('after %s the refused action has run for %3$j', async (_, answers, expected) => {
  const { store, done, voidDish } = lockedCounter()
  voidDish('soup')
  expect(store.getState().popup.authenticationVisible).toBe(true)
  for (const answer of answers) {
    // Gives the watcher a turn between answers; otherwise it would see just their combined result.
    await Promise.resolve()
    store.dispatch(answer)
  }
  await Promise.resolve()
  expect(done).toEqual(expected)
})

test('one PIN serves one action, also when its button was tapped twice', async () => {
  const { store, done, voidDish } = lockedCounter()
  voidDish('soup')
  // Both taps wait for the same permission. The first watcher to react clears it, and the second
  // then finds that the request is no longer its own.
  voidDish('soup')
  store.dispatch(accepts)
  store.dispatch(closes)
  await Promise.resolve()
  expect(done).toEqual(['soup'])
  expect(store.getState().dashboard).toMatchObject({ isAuthForAction: false, actionAfterAuth: '' })
  voidDish('rice')
  await Promise.resolve()
  expect(done).toEqual(['soup'])
  expect(store.getState().popup.authenticationVisible).toBe(true)
})

test('whoever holds the permission is not asked', () => {
  const { store, done, voidDish } = lockedCounter()
  store.dispatch({ type: ActionTypes.SET_ROLE_PERMISSION, payload: ['CAN_VOID_ITEM_FROM_ORDER'] })
  voidDish('soup')
  expect(done).toEqual(['soup'])
  expect(store.getState().popup.authenticationVisible).toBe(false)
})
