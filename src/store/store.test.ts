import { expect, test, vi } from 'vitest'
import { ActionCreators, ActionTypes, configureStore, type AppAction, type RootState } from './index'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')

const { DELETE_MERGE_BILL_ID, SET_ORDER_TAB } = ActionTypes
const [order, bill] = [{ order_id: 'o1' }, { order_id: 'o1', balance: 5 }] as never[]

/** What is left of the state after the actions, slice by slice, where it differs from a fresh store. */
function changesAfter(...actions: AppAction[]) {
  const store = configureStore()
  const before = store.getState()
  actions.forEach(store.dispatch)
  const after = store.getState()
  const names = Object.keys(after) as (keyof RootState)[]
  return Object.fromEntries(
    names
      .filter((name) => after[name] !== before[name])
      .map((name) => [name, changedFields(before[name], after[name])]),
  )
}

function changedFields(before: object, after: object) {
  const known = new Map(Object.entries(before))
  return Object.fromEntries(Object.entries(after).filter(([field, value]) => value !== known.get(field)))
}

test.each<[string, AppAction[], object]>([
  ['a payload replaces its field', [{ type: SET_ORDER_TAB, payload: 'past' }], { dashboard: { orderTab: 'past' } }],
  [
    'choosing a filter also closes the list of filters',
    [
      { type: ActionTypes.SET_FILTER_OPTIONS_VISIBLE, payload: true },
      { type: ActionTypes.SET_FILTER, payload: 'phone' },
    ],
    { dashboard: { filter: 'phone' }, popup: {} },
  ],
  [
    'a log-in that lacks a field leaves it as it is without a session',
    [{ type: ActionTypes.LOGIN, loggedInToken: 'token' } as AppAction],
    { user: { isLoggedIn: true, loggedInToken: 'token' } },
  ],
  [
    'a toggle turns its flag',
    [ActionCreators.initiateNewCartCreateFunc()],
    { cartReducer: { initiateNewCartCreate: true } },
  ],
  [
    'and back',
    [ActionCreators.initiateUpdateTopupExistingOrderFunc(), ActionCreators.initiateUpdateTopupExistingOrderFunc()],
    { dashboard: {} },
  ],
  [
    'closing the cart empties it at once',
    [ActionCreators.setCurrentCartId('c1'), ActionCreators.initiateDeleteCurrentCartFunc()],
    { cartReducer: { initiateDeleteCart: true } },
  ],
  [
    'what a sender leaves out is blank again',
    [
      ActionCreators.updateCartItemFunc('update_item_quantity', 'l1', 3),
      ActionCreators.updateCartItemFunc('remove_item', 'l1'),
    ],
    { cartReducer: { updateCartItemAction: 'remove_item', updateCartItemId: 'l1' } },
  ],
  [
    'an unticked order leaves the merged bill, whose records are then void',
    [
      { type: ActionTypes.ADD_MERGE_BILL_IDS, payload: 'o1' },
      { type: ActionTypes.SET_MERGE_BILL_RECORDS, payload: { billRecords: [bill], detailRecords: [order] } },
      ActionCreators.deleteMergeBillId(['o1', 'o2', 'o1'], 'o1'),
    ],
    { dashboard: { mergeBillIds: ['o2'], mergeBillRecords: [], mergeBillDetailsRecords: [order] } },
  ],
  [
    'a PIN given for one action does not count for the next',
    [
      { type: ActionTypes.AUTH_FOR_ACTION, payload: true },
      { type: ActionTypes.ACTION_AFTER_AUTH, payload: 'CAN_OPEN_CASHIER' },
    ],
    { dashboard: { actionAfterAuth: 'CAN_OPEN_CASHIER' } },
  ],
  [
    'the first bills end the first sync',
    [ActionCreators.setOrderBillingList([bill])],
    { realmReducer: { orderBillingList: [bill], synced: true } },
  ],
  [
    'every popup closes',
    [{ type: ActionTypes.SET_CASH_DRAWER_VISIBLE, payload: true }, { type: ActionTypes.CLOSE_ALL_POPUPS }],
    { popup: {} },
  ],
  [
    'digits of a PIN come and go',
    [
      { type: ActionTypes.DELETE_PIN },
      { type: ActionTypes.SET_LOGIN_PIN, payload: 4 },
      { type: ActionTypes.SET_LOGIN_PIN, payload: 0 },
      { type: ActionTypes.DELETE_PIN },
    ],
    { user: { loginPin: [4] } },
  ],
  ['a screen key is no action', [{ type: ActionTypes.PAYMENT_SCREEN } as never, { type: 'constructor' } as never], {}],
])('%s', (_, actions, changes) => {
  expect(changesAfter(...actions)).toEqual(changes)
})

test('keeps the values that other parts of the system know actions by', () => {
  expect(DELETE_MERGE_BILL_ID).toBe('DELETE_MERGE_BILL_IDS')
  expect(new Set(Object.values(ActionTypes)).size).toBe(Object.keys(ActionTypes).length)
})
