/*
 * Checks which screen the app starts on, and in which language, for what the two stores hold. Each
 * case fills a store, runs openFirstScreen and reads the argument that the stubbed setRoot
 * recorded, then looks at the store again, as a start can also rewrite or remove an entry. The
 * last test makes reading the session fail and runs the retry waits on fake timers.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getLanguage } from '../i18n'
import { navigation } from '../platform/navigation'
import { protectedStore } from '../platform/protectedStore'
import { storage } from '../platform/storage'
import { openFirstScreen } from './firstScreen'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.spyOn(console, 'warn').mockImplementation(() => {})
const setRoot = vi.spyOn(navigation, 'setRoot').mockImplementation(() => {})

const malaysia = { country: 'MY', language: 'en' }
const indonesia = { country: 'ID', language: 'id' }
/**
 * Typed as unknown so that a case can pass the text '1': only the number 1 leads to HomeScreen.
 */
const sessionWithMode = (is_realm_enabled: unknown) =>
  JSON.stringify({ loggedInUser_Details: { restaurant_settings: { global: { is_realm_enabled } } } })

beforeEach(async () => {
  // The tests read the first recorded call, which would otherwise be an earlier case's.
  setRoot.mockClear()
  await storage.remove('countryLng')
  await protectedStore.remove('storage_Key')
})

test.each([
  ['no session', null, 'LoginScreen'],
  ['database mode', sessionWithMode(1), 'HomeScreen'],
  ['web mode', sessionWithMode(0), 'WebViewScreenOnline'],
  ['a mode that is a text', sessionWithMode('1'), 'WebViewScreenOnline'],
  ['a session without details', '{}', 'WebViewScreenOnline'],
  ['a session that cannot be read', '{"loggedIn', 'LoginScreen'],
])('%s (%s) opens %s', async (_, stored, screen) => {
  if (stored) await protectedStore.set('storage_Key', stored)
  await openFirstScreen()
  const [{ name, props }] = setRoot.mock.calls[0]
  expect(name).toBe(`CorvanaPartner.${screen}`)
  const isSession = screen !== 'LoginScreen'
  expect(props).toEqual({ countryLng: malaysia, loggedInData: isSession ? stored : undefined })
  expect(await protectedStore.get('storage_Key')).toBe(isSession ? stored : null)
})

test.each([
  [null, malaysia],
  ['{"country":"ID"', malaysia],
  ['null', malaysia],
  ['{"country":"ID","language":"ms"}', { country: 'ID', language: 'en' }],
  [JSON.stringify(indonesia), indonesia],
])('the stored language %s starts the app in %o', async (stored, countryLng) => {
  if (stored) await storage.set('countryLng', stored)
  await openFirstScreen()
  expect(setRoot.mock.calls[0][0].props).toEqual({ countryLng })
  expect(getLanguage()).toBe(countryLng.language)
  // The corrected choice is written back too: ID with ms is stored as ID with en.
  expect(JSON.parse((await storage.get('countryLng'))!)).toEqual(countryLng)
})

test('tries again when the session cannot be fetched, and keeps it if that goes on', async () => {
  vi.useFakeTimers()
  const session = sessionWithMode(1)
  await protectedStore.set('storage_Key', session)
  const read = vi.spyOn(protectedStore, 'get').mockRejectedValueOnce(new Error('busy'))
  // The retry waits on a timer that moves only when the test runs it, so awaiting openFirstScreen
  // alone would hang.
  await Promise.all([openFirstScreen(), vi.runAllTimersAsync()])
  // Now all three tries fail. Nothing was read that could be judged unreadable, so the entry
  // stays.
  read.mockRejectedValue(new Error('broken'))
  await Promise.all([openFirstScreen(), vi.runAllTimersAsync()])
  // Has to come before the last expectation, which reads through the same method.
  read.mockRestore()
  const opened = setRoot.mock.calls.map(([{ id }]) => id)
  expect(opened).toEqual(['HomeScreen', 'LoginScreen'])
  expect(await protectedStore.get('storage_Key')).toBe(session)
  vi.useRealTimers()
})
