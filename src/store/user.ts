/*
 * Keeps the state that outlives a single screen: printers, language, the signed-in session, the
 * PIN being typed, device details, banners and campaigns. `noSession` ties the session together:
 * it gives the `Session` type, the starting values and what a log-out puts back. A log-in passes
 * through `sessionOf`, which copies just those fields, and raises `isLoggedIn` in the same action.
 * Logging out leaves language, printers and device details as they were.
 */
import type { Campaign } from '../common/campaign'
import { nowInIso } from '../common/clock'
import { Fonts } from '../common/theme'
import type { CashReport } from '../database/schema'
import { defineSlice } from './defineSlice'
import type { PrinterListEntry, UserDetails } from './records'

/** The signed-in session, in the order in which it is stored on the device. */
export type Session = typeof noSession

/**
 * A field added here joins the type, the initial state, the log-in and the log-out at once, though
 * `login` below must also pass it. The casts widen the types: without them an id would be typed as
 * string and a number refused. It has to stand above `user`, which spreads it while the module
 * loads.
 */
const noSession = {
  loggedInToken: '',
  loggedInRealmToken: '',
  loggedInHQ_ID: '' as string | number,
  loggedInUser_ID: '' as string | number,
  loggedInRole: '',
  loggedInPermissions: [] as string[],
  loggedInUser_Details: {} as UserDetails,
}

/**
 * Travels on the log-in action beside the session but isn't part of it: `sessionOf` drops it, so
 * it never enters this slice's state.
 */
export interface StackRoot {
  /** True for a fresh log-in, which opens the first screen; false when a session is only refreshed. */
  isSetStackRoot: boolean
}

/** What belongs to this device and to the signed-in restaurant rather than to one screen. */
export const user = defineSlice(
  () => ({
    printConnectionType: 'network',
    printerList: {} as Record<string, PrinterListEntry>,
    netStatus: true,
    printerConnecting: false,
    printerIPForRetry: null as string | null,
    isShowCampaignAdvertisementBanner: false,
    language: 'en',
    textAlign: 'left' as 'left' | 'right',
    fontFamilyLight: Fonts.fontFamilyEnLight as string,
    fontFamilyRegular: Fonts.fontFamilyEnRegular as string,
    fontFamilyMedium: Fonts.fontFamilyEnMedium as string,
    fontFamilyBold: Fonts.fontFamilyEnBold as string,
    /** Raised once: the web host on the screen then completes the log-out. */
    logoutWebWorkInitiate: false,
    isLoggedIn: false,
    country: 'MY',
    ...noSession,
    logoutComponentId: '',
    isSessionExpired: false,
    lastSync: nowInIso(),
    loginPin: [] as number[],
    keyChainUniqueId: '',
    currentDeviceRestaurantId: '' as string | number,
    currentDevicePlatform: '',
    currentDeviceAppVersion: '',
    currentDeviceDeviceBrand: '',
    currentDeviceDeviceModel: '',
    currentDevicePlatformVersion: '',
    currentDeviceUid: '',
    currentDeviceUdc: '',
    showBigBanner: true,
    showInfoBanner: true,
    offlineLogoutConfirmationPopupVisible: false,
    cashierReport: {} as Partial<CashReport>,
    activeCampaign: {} as Campaign,
    activeCampaignsList: [] as Campaign[],
    /** Each change, whichever way, asks for the campaigns again. */
    refetchActiveCampaignList: false,
  }),
  {
    CHECK_INTERNET_CONNECTION: { fields: ['netStatus'], creator: 'checkInternet' },
    APP_LANG: {
      fields: ['language'],
      // The alignment follows from the language in the same action, so the two change together:
      // 'ar' gives 'right', while 'en' or any other value gives 'left'.
      reduce: ({ language }: { language: string }) => ({ textAlign: language === 'ar' ? 'right' : 'left' }),
      creator: 'setLanguage',
    },
    APP_COUNTRY: { fields: ['country'], creator: 'setCountry' },
    SET_COUNTRY_AND_LANG: {
      // Both values sit under `payload` here, whereas `APP_LANG` reads the language from the
      // action itself.
      reduce: ({ payload }: { payload: { country: string; language: string } }) => ({
        country: payload.country,
        language: payload.language,
      }),
    },

    LOGIN: { reduce: (action: Session & StackRoot) => ({ ...sessionOf(action), isLoggedIn: true }) },
    LOGOUT: {
      optional: ['logoutComponentId', 'isSessionExpired'],
      set: { isLoggedIn: false, ...noSession },
      creator: 'logout',
    },
    LOGOUT_WEB_WORK: { set: { logoutWebWorkInitiate: true } },

    SET_LOGIN_PIN: {
      // Appends one entry to a copy, so the state gets a new array and the old one stays
      // untouched: [1, 2] and a payload of 3 give [1, 2, 3]. No length is enforced here.
      // `DELETE_PIN` takes the last entry off, and leaves an empty PIN empty.
      reduce: ({ payload }: { payload: number }, { loginPin }) => ({ loginPin: [...loginPin, payload] }),
    },
    DELETE_PIN: { reduce: (_: object, { loginPin }) => ({ loginPin: loginPin.slice(0, -1) }) },
    CLEAR_PIN: { set: { loginPin: [] } },

    SET_KEYCHAIN_UNIQUE_ID: { fields: ['keyChainUniqueId'], creator: 'setKeychainUniqueId' },
    SET_CURRENT_DEVICE_INFO: {
      fields: [
        'currentDeviceRestaurantId',
        'currentDevicePlatform',
        'currentDeviceAppVersion',
        'currentDeviceDeviceBrand',
        'currentDeviceDeviceModel',
        'currentDevicePlatformVersion',
        'currentDeviceUid',
        'currentDeviceUdc',
      ],
      creator: 'setCurrentDeviceInfo',
    },
    LAST_SYNC: { fields: ['lastSync'], creator: 'lastSync' },

    SET_PRINT_CONNECTION_TYPE: { fields: ['printConnectionType'], creator: 'setPrintConnectionType' },
    SET_PRINTER_LIST: { payload: 'printerList' },
    SET_PRINTER_CONNECTING: { payload: 'printerConnecting' },
    SET_PRINTER_IP_FOR_RETRY: { payload: 'printerIPForRetry' },

    SET_SHOW_BIG_BANNER: { payload: 'showBigBanner' },
    SET_SHOW_INFO_BANNER: { payload: 'showInfoBanner' },
    SET_SHOW_CAMPAIGN_ADVERTISEMENT_BANNER: { payload: 'isShowCampaignAdvertisementBanner' },
    SET_OFFLINE_LOGOUT_CONFIRMATION_POPUP_VISIBLE: { payload: 'offlineLogoutConfirmationPopupVisible' },
    SET_CASHIER_PRINT_REPORT: { payload: 'cashierReport' },
    SET_ACTIVE_CAMPAIGN: { payload: 'activeCampaign' },
    SET_ACTIVE_CAMPAIGNS_LIST: { fields: ['activeCampaignsList'], creator: 'setActiveCampaignsList' },
    INITIATE_FETCH_ACTIVE_CAMPAIGN_LIST: {
      toggle: 'refetchActiveCampaignList',
      creator: 'setRefetchActiveCampaignList',
    },
  },
)

export const UserActions = {
  ...user.creators,
  // The arguments go by position, and the two tokens share a type, as do the two ids, so the
  // compiler won't notice a swapped pair. Parameter names become the action's keys and must equal
  // those of `noSession`, or `sessionOf` would fall back to the empty value.
  login: (
    loggedInToken: string,
    loggedInRealmToken: string,
    loggedInHQ_ID: Session['loggedInHQ_ID'],
    loggedInUser_ID: Session['loggedInUser_ID'],
    loggedInRole: string,
    loggedInPermissions: string[],
    loggedInUser_Details: UserDetails,
    isSetStackRoot: boolean,
  ) => ({
    type: user.types.LOGIN,
    loggedInToken,
    loggedInRealmToken,
    loggedInHQ_ID,
    loggedInUser_ID,
    loggedInRole,
    loggedInPermissions,
    loggedInUser_Details,
    isSetStackRoot,
  }),
}

function sessionOf(action: Session): Session {
  // Walks the keys of `noSession`, not those of the action, so `type` and `isSetStackRoot` are
  // left behind. Only null or undefined falls back to the empty value: a missing role becomes '',
  // but an id of 0 stays 0.
  const fields = Object.keys(noSession) as (keyof Session)[]
  return Object.fromEntries(fields.map((field) => [field, action[field] ?? noSession[field]])) as Session
}
