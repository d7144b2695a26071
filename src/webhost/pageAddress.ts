import { backOfficeOf } from '../common/backOffice'
import { Config } from '../common/config'
import { device } from '../platform/device'
import type { RootState } from '../store'
import { sessionSettings } from './hostedPage'

type State = Pick<RootState, 'user'>

/** With the session's token in it: it goes to the back office and nowhere else. */
export type BackOfficePageUrl = string

/** By the side menu's titles. */
const sectionPaths = new Map([
  ['Reports', 'reports'],
  ['Table Bookings', 'table-bookings'],
  ['Table Service', 'tableservice'],
  ['Tables', 'tables'],
  ['Menu', 'menu'],
  ['Restaurant Analytics', 'analytics'],
  ['Sections & Printers', 'section-counters'],
  ['Inventory', 'inventory'],
  ['Promotions', 'discounts'],
  ['Help Center', 'help-center'],
  ['Edit Restaurant Details', 'restaurant/restaurant-details'],
])

/** The address of a section inside the home screen; `tabQuery` chooses one of its tabs. */
export function getWebUrl(state: State, section = '', tabQuery = ''): BackOfficePageUrl {
  const mode = { hideSidebar: true, isRealmEnabled: true, printV2FromRN: true }
  return addressOf(state, `${sectionPaths.get(section) ?? 'orders'}?${tabQuery && `${tabQuery}&`}`, mode)
}

export function getStandAloneUrl(state: State): BackOfficePageUrl {
  const mode = { hideSidebar: false, isRealmEnabled: false, printV2FromRN: isPrintV2RunFromRN(state) }
  return addressOf(state, sessionSettings(state).global?.lock_screen === 1 ? 'lock?' : 'orders?', mode)
}

/** In web mode the app, not the page, fetches and prints the server's print events. */
export const isPrintV2RunFromRN = (state: State) => sessionSettings(state).global?.print_v2_from_web_online === 0

/** The form in which an address may leave the device. */
export const withoutToken = (url: BackOfficePageUrl) =>
  url.replace(/([?&])token=[^&#]*&?/g, '$1').replace(/[?&](?=#|$)/, '')

/** The page reads the values as they are written, without percent-encoding. */
function addressOf(state: State, start: string, mode: object): BackOfficePageUrl {
  const { user } = state
  const fields = {
    rn: true,
    token: user.loggedInToken,
    rest_id: user.loggedInUser_Details?.restaurant_id,
    user_type: user.loggedInRole,
    hq_id: user.loggedInHQ_ID,
    lang: user.language,
    country: user.country,
    ...foodCourtFields(state),
    ...mode,
    appVersion: device.appVersion,
  }
  const query = Object.entries(fields).map(([name, value]) => `${name}=${value ?? ''}`)
  return backOfficeOf(Config, user.country) + start + query.join('&')
}

function foodCourtFields(state: State): object {
  const ids = String(state.user.loggedInUser_Details?.fc_rest_ids ?? '')
  if (!ids || sessionSettings(state).global?.is_kiosk) return {}
  return { fc_rest_ids: encodeURIComponent(ids), fc_court_view: 1 }
}
