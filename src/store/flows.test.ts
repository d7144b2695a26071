/*
 * Dispatches actions on a real store and checks what the background flows leave behind in storage,
 * on the navigation root and in the toast. The platform modules are mocked, but the mocked stores
 * give back what was written, so a test can read the session again. The flows run on after
 * dispatch returns, so the tests that go through the store wait for settled() before they look.
 * The last test drives the flow middleware by hand instead and needs no wait.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { crashReporter } from '../platform/crashReporter'
import { navigation } from '../platform/navigation'
import { protectedStore } from '../platform/protectedStore'
import { storage } from '../platform/storage'
import { showToast } from '../platform/toast'
import { createBackgroundFlows } from './backgroundFlows'
import { ActionCreators, ActionTypes, configureStore } from './index'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.mock('../platform/toast')
vi.mock('../platform/crashReporter', () => ({ crashReporter: { setUser: vi.fn(), capture: vi.fn() } }))
vi.spyOn(console, 'warn').mockImplementation(() => {})
/**
 * Replaced by an empty function, so no screen is really opened and the root asked for can be read
 * from the call.
 */
const setRoot = vi.spyOn(navigation, 'setRoot').mockImplementation(() => {})

/**
 * The setting is typed unknown so that a test can pass 1, '1', true or nothing at all. With
 * isSetStackRoot true the log-in opens a screen; with false it is a refresh that only stores the
 * session.
 */
function login(is_realm_enabled: unknown, isSetStackRoot: boolean) {
  const details = { restaurant_id: 12, restaurant_settings: { global: { is_realm_enabled } } }
  return ActionCreators.login('token', 'sync token', 7, 9, 'admin', ['CAN_VOID'], details, isSetStackRoot)
}
/**
 * Dispatch hands back no promise for the flows' work, so a short timer gives their chained storage
 * calls time to finish.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5))

beforeEach(async () => {
  // Clears the recorded calls but keeps the implementations, so setRoot stays inert. The session
  // is removed as well, since the store outlives a test and an old session would satisfy the next
  // one.
  vi.clearAllMocks()
  await protectedStore.remove('storage_Key')
  await storage.set('countryLng', '{"country":"ID","language":"id"}')
})

// Only the number 1 selects the database mode: '1' and true open the web view just as a missing
// setting does. The web view's component id, WebViewScreen, differs from the name it is registered
// under.
test.each([
  [1, 'CorvanaPartner.HomeScreen', 'HomeScreen'],
  ['1', 'CorvanaPartner.WebViewScreenOnline', 'WebViewScreen'],
  [true, 'CorvanaPartner.WebViewScreenOnline', 'WebViewScreen'],
  [undefined, 'CorvanaPartner.WebViewScreenOnline', 'WebViewScreen'],
])('a log-in with the mode setting %s opens %s with the session as stored', async (mode, name, id) => {
  configureStore().dispatch(login(mode, true))
  await settled()
  const loggedInData = await protectedStore.get('storage_Key')
  expect(JSON.parse(loggedInData!)).toMatchObject({ loggedInToken: 'token', isSetStackRoot: true })
  // The session is stored without the action's type. The match is case-sensitive, so the key
  // loggedInToken doesn't trip it.
  expect(loggedInData).not.toContain('LOGIN')
  const countryLng = { country: 'ID', language: 'id' }
  // The screen must receive the very text that was stored, not a parsed copy, while the country
  // and language arrive parsed.
  expect(setRoot).toHaveBeenCalledExactlyOnceWith({ name, id, props: { countryLng, loggedInData } })
})

test('a refresh stores the session and leaves the screen alone, whatever fails beside it', async () => {
  // Throws for one call only; the session must be stored all the same.
  vi.mocked(crashReporter.setUser).mockImplementationOnce(() => {
    throw new Error('blocked')
  })
  configureStore().dispatch(login(1, false))
  await settled()
  expect(await protectedStore.get('storage_Key')).toContain('token')
  expect(setRoot).not.toHaveBeenCalled()
})

test('says so when the session cannot be stored, and opens nothing', async () => {
  vi.spyOn(protectedStore, 'set').mockRejectedValueOnce(new Error('disk full'))
  configureStore().dispatch(login(1, true))
  await settled()
  expect(showToast).toHaveBeenCalledOnce()
  expect(setRoot).not.toHaveBeenCalled()
})

// All three actions go out before any storage call can finish, so the log-out overtakes the first
// refresh and the second one comes after it. Neither may leave a session behind.
test('a refresh that meets a log-out does not bring the session back', async () => {
  const store = configureStore()
  store.dispatch(login(1, false))
  store.dispatch({ type: ActionTypes.LOGOUT })
  store.dispatch(login(1, false))
  await settled()
  expect(store.getState().user.logoutWebWorkInitiate).toBe(true)
  expect(await protectedStore.get('storage_Key')).toBeNull()
})

test('keeps the last order numbers for the next start, but no empty ones', async () => {
  const store = configureStore()
  store.dispatch(ActionCreators.setSavedOrderSeq('A1-17'))
  store.dispatch(ActionCreators.setSavedOrderNo('0117'))
  store.dispatch(ActionCreators.setSavedOrderSeq(''))
  await settled()
  // Values are stored as JSON, hence the inner quotes, which also keep the leading zero of 0117.
  // The empty sequence reaches the state but is skipped by the flow, so A1-17 stays stored.
  expect(await storage.get('lastSavedOrderSeq')).toBe('"A1-17"')
  expect(await storage.get('lastSavedOrderNo')).toBe('"0117"')
  expect(store.getState().realmReducer.savedOrderSeq).toBe('')
})

// A second flow started for the same action type must join the first, not replace it.
test('two flows on one action both run', () => {
  const flows = createBackgroundFlows()
  const runs = [vi.fn(), vi.fn()]
  for (const run of runs) flows.start('CLEAR_PIN', run)
  flows.middleware(configureStore())(() => {})({ type: 'CLEAR_PIN' })
  for (const run of runs) expect(run).toHaveBeenCalledOnce()
})
