import { expect, test } from 'vitest'
import { applySettings } from '../common/config'
import { device } from '../platform/device'
import type { RootState } from '../store'
import { getStandAloneUrl, getWebUrl, withoutToken } from './pageAddress'

applySettings({ baseUrlPartner: 'https://my.example/', baseUrlPartnerID: 'https://id.example/' })

function stateWith(global: object, details = {}, country = 'MY') {
  const loggedInUser_Details = { restaurant_id: 7, restaurant_settings: { global }, ...details }
  const session = { loggedInToken: 'secret', loggedInRole: 'admin', loggedInHQ_ID: 3, loggedInUser_Details }
  return { user: { ...session, language: 'en', country } } as unknown as RootState
}

test('a section opens with the session, its tab first', () => {
  expect(getWebUrl(stateWith({}), 'Sections & Printers', 'tab=2')).toBe(
    'https://my.example/section-counters?tab=2&rn=true&token=secret&rest_id=7&user_type=admin&hq_id=3&lang=en' +
      `&country=MY&hideSidebar=true&isRealmEnabled=true&printV2FromRN=true&appVersion=${device.appVersion}`,
  )
  expect(getWebUrl(stateWith({}, {}, 'ID'), 'PAYMENT_SCREEN')).toMatch(/^https:\/\/id\.example\/orders\?rn=true/)
})

test('a food court names its stalls, unless it is a kiosk', () => {
  const court = { fc_rest_ids: [1, 2] }
  expect(getWebUrl(stateWith({}, court))).toContain('&fc_rest_ids=1%2C2&fc_court_view=1&hideSidebar=')
  expect(getWebUrl(stateWith({ is_kiosk: 1 }, court))).not.toMatch('fc_')
  expect(getWebUrl(stateWith({}, { fc_rest_ids: [] }))).not.toMatch('fc_')
})

test('in web mode the settings choose the lock and who prints', () => {
  const locked = getStandAloneUrl(stateWith({ lock_screen: 1, print_v2_from_web_online: 0 }))
  expect(locked).toMatch(/\/lock\?.*hideSidebar=false&isRealmEnabled=false&printV2FromRN=true/)
  expect(getStandAloneUrl(stateWith({}))).toMatch(/\/orders\?.*printV2FromRN=false/)
})

test.each([
  ['/a?rn=true&token=x&rest_id=7', '/a?rn=true&rest_id=7'],
  ['/a?token=x&b=1', '/a?b=1'],
  ['/a?b=1&token=x#c', '/a?b=1#c'],
])('%s leaves the device as %s', (url, reported) => expect(withoutToken(url)).toBe(reported))
