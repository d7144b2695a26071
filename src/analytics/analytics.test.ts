/*
 * Follows analytics events from the public functions to the request that would leave the device,
 * with `fetch` replaced by a spy. Settings are put back to production before each test, and tests
 * that need others change them afterwards. The identified user and the started flags live in the
 * modules and outlast a test, so a test that relies on a user identifies one itself.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { failureText, JITSU_EVENTS, jitsuEvent, jitsuFailure, jitsuIdentify, jitsuScreen } from '.'
import { applySettings } from '../common/config'
import { navigation } from '../platform/navigation'
import { startReporting, startScreenViews } from './reporting'

vi.mock('../platform/host', () => ({
  // `new URL` throws on an address without a host, which is how the empty `trackingHost` below
  // becomes a failed send.
  fetchService: (url: string, options: RequestInit) => fetch(new URL(url).href, options),
}))
vi.mock('../platform/navigation', () => ({ navigation: { onAppear: vi.fn() } }))
vi.mock('../platform/crashReporter', () => ({ crashReporter: { start() {} } }))
const send = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response())
afterAll(() => send.mockRestore())
beforeEach(() => {
  send.mockClear()
  applySettings({ environment: 'production', trackingHost: 'https://track.test', jitsuKey: 'write-key' })
})
/**
 * An event reaches `fetch` before the client's first await, so its body can be read here right
 * after the call, without waiting.
 */
const sent = () => send.mock.calls.map(([, request]) => JSON.parse(String(request?.body)))

test('only production sends anything', () => {
  applySettings({ environment: 'staging' })
  jitsuIdentify({ id: 7, anonymous_id: 'A' })
  jitsuEvent(JITSU_EVENTS.BACK)
  jitsuScreen('CorvanaPartner.HomeScreen')
  expect(send).not.toHaveBeenCalled()
})

test('events follow the identified restaurant', () => {
  jitsuIdentify({ id: 7, anonymous_id: 'A' })
  jitsuScreen('CorvanaPartner.HomeScreen')
  // Index 0 is the identification, which is sent as an event of its own.
  expect(sent()[1]).toMatchObject({ event_type: 'CorvanaPartner.HomeScreen', user: { id: 7, anonymous_id: 'A' } })
})

test('crash reports start without screen views, and those start once', () => {
  startReporting()
  expect(navigation.onAppear).not.toHaveBeenCalled()
  startScreenViews()
  startScreenViews()
  expect(navigation.onAppear).toHaveBeenCalledOnce()
})

test('a failure is told in words, as the properties or as their JSON text', () => {
  jitsuFailure(JITSU_EVENTS.DIAL_CALL, new Error('No dialler'))
  jitsuEvent(JITSU_EVENTS.REALM_LOGIN_ERROR, { error: failureText(new Error('Refused')) })
  // The second event carries its failure as JSON text inside the JSON body, hence the search for
  // the quoted word.
  expect(sent()).toMatchObject([{ message: 'No dialler' }, { error: expect.stringContaining('"Refused"') }])
})

test('what cannot be sent disturbs nobody', () => {
  vi.spyOn(console, 'warn')
    .mockImplementationOnce(() => {})
    .mockImplementationOnce(() => {})
  // An object that contains itself makes `withoutSecrets` recurse until the stack is full. The
  // client catches that error and logs it, as it does for the missing host: two failures, two
  // silenced warnings.
  const endless: { self?: object } = {}
  endless.self = endless
  jitsuEvent(JITSU_EVENTS.WEBVIEW_LOAD_STARTED, endless)
  applySettings({ trackingHost: '' })
  jitsuEvent(JITSU_EVENTS.BACK)
  expect(send).not.toHaveBeenCalled()
})

test('secrets stay on the device, wherever an event holds them', () => {
  const request = { method: 'post', url: 'https://api.test/login?x=1', data: '{"password":"hush1"}', headers: {} }
  jitsuEvent(JITSU_EVENTS.REACT_EVENT, { action: 'staffAuthTokenUpdate', authorizationToken: 'Bearer hush2' })
  jitsuEvent(JITSU_EVENTS.WEBPAGE_URL, { pageURL: 'https://office.test/?token=hush3&lang=en' })
  jitsuEvent(JITSU_EVENTS.PRINT_ERROR, Object.assign(new Error('Request failed'), { config: request }))
  // The three secrets share the word 'hush', so one search of the whole output covers a field's
  // name, a URL's query and a failed request's body.
  expect(JSON.stringify(sent())).not.toContain('hush')
  expect(sent()).toMatchObject([
    { action: 'staffAuthTokenUpdate' },
    { pageURL: 'https://office.test/?token=&lang=en' },
    { method: 'POST', path: '/login', message: 'Request failed' },
  ])
})
