import { JITSU_EVENTS, jitsuEvent } from '../../analytics'
import { AppConstants } from '../../common/appConstants'
import { currentSyncUser, realmLogin } from '../../database/syncUser'
import { apisRequest } from '../../net'
import { device } from '../../platform/device'
import { reportFailure } from '../../platform/reportFailure'
import { after } from '../../platform/timers'
import { PrintQueue } from '../../print/printQueue'
import { changeSession } from '../../shared/changeSession'
import { openScreen, type AppStore } from '../../store'
import { getDeviceUUID } from '../deviceSettings'
import { getPartnerFEVersion } from '../frontEndVersion'
import { sessionSettings, textOf, type Host, type HostedPage } from '../hostedPage'
import { logOut } from '../logOut'
import { getStandAloneUrl } from '../pageAddress'
import { createActivePrinters } from './activePrinters'
import { watchPrintEvents } from './printEvents'

/** The page gets this long to see its storage emptied. */
const logOutAfter = 2000

/** The page as the whole app: its settings are the session's, and the app runs the printers for it. */
export function createStandAloneHost(componentId: string): Host {
  const printers = createActivePrinters()
  return {
    name: 'WebViewScreenOnline',
    settings: sessionSettings,
    messages: {
      [AppConstants.k_printer_status]: (_, { ip }) => printers.checkForPrinterStatus(textOf(ip)),
      [AppConstants.k_app_setting]() {
        jitsuEvent(JITSU_EVENTS.SETTINGS_CLICKED, { gotoEvent: 'WEBVIEW_SCREEN' })
        openScreen('SettingsScreen')
      },
      [AppConstants.k_staff_auth_token_update]({ store }, { authorizationToken }) {
        const loggedInToken = textOf(authorizationToken).replace('Bearer ', '')
        if (loggedInToken && store.getState().user.isLoggedIn) changeSession(store, { loggedInToken })
      },
      [AppConstants.k_logout](page) {
        if (device.platform === 'ios') return logOut(page, componentId)
        page.show({ isLoggingOut: true })
        page.frame.clearLocalStorage()
        after(logOutAfter, () => logOut(page, componentId))
      },
    },
    requests: {},
    start(page) {
      const { store, frame } = page
      frame.open(getStandAloneUrl(store.getState()))
      void getPartnerFEVersion(frame)
      void sendUUIDToBackend(page)
      realmLoginIfNotDone(store).catch((error: unknown) => reportFailure('realmLoginIfNotDone', error))
      const stops = [printers.start(page), watchPrintEvents(page, printers), () => PrintQueue.getInstance().reset()]
      return () => stops.forEach((stop) => stop())
    },
  }
}

async function realmLoginIfNotDone(store: AppStore): Promise<void> {
  const token = store.getState().user.loggedInRealmToken
  if (token && !(await currentSyncUser())) await realmLogin(token)
}

/** A device without a database can't write its own record: the server registers it. */
async function sendUUIDToBackend({ store }: HostedPage): Promise<void> {
  const uid = await getDeviceUUID()
  if (!uid) return
  const { data } = await apisRequest(AppConstants.deviceInfo, {
    restaurant_id: store.getState().user.loggedInUser_Details.restaurant_id,
    platform: device.platform,
    app_version: device.appVersion,
    device_brand: device.brand,
    device_model: device.model,
    platform_version: device.osVersion,
    uid,
  })
  jitsuEvent(AppConstants.kRestaurantDeviceEvent, { response: JSON.stringify(data) })
}
