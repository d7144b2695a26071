/*
 * Builds the page that handlers work with and runs it for as long as its host lives. Frame events
 * change the covers, go to analytics and set or cancel a retry, while posted texts go to the
 * bridge. `startHosting` then follows the store: a log-in starts the host's own services, and a
 * requested log-out clears the web storage. The settings for the alert sound come from the host,
 * which is how the two hosts can differ.
 */
import { JITSU_EVENTS, jitsuEvent } from '../analytics'
import { startReporting } from '../analytics/reporting'
import { AppConstants } from '../common/appConstants'
import { string } from '../i18n'
import { askForNotifications } from '../platform/notifications'
import { createPageFrame } from '../platform/pageFrame'
import { reportFailure } from '../platform/reportFailure'
import { watchSoundBlock } from '../platform/sound'
import { storage } from '../platform/storage'
import { after } from '../platform/timers'
import { showHint } from '../platform/toast'
import { soundNameOf } from '../shared/orderSound'
import { ActionCreators, follow, type AppStore } from '../store'
import { onMessageHandler } from './bridge'
import type { Host, HostedPage } from './hostedPage'
import { clearWebCacheStorage } from './logOut'
import { withoutToken } from './pageAddress'
import { createOrderAlerts } from './sound/orderAlerts'

/** Nobody sees the Retry button of a hidden page, and without the page nothing rings. */
const tryAgainAfter = 10_000

/** Joins a frame, the bridge and the alerts to one of the two hosts. */
export function createHostedPage(store: AppStore, host: Host, show: HostedPage['show']): HostedPage {
  let cancelRetry = () => {}
  function retryLater(): void {
    // At most one retry waits at a time; a second failure starts the ten seconds anew.
    cancelRetry()
    cancelRetry = after(tryAgainAfter, frame.reload)
  }
  const frame = createPageFrame({
    // `page` is declared further down. That works because this function reads it only when a
    // message comes, not while the frame is being made.
    onMessage: (text) => void onMessageHandler(page, text),
    onLoadStart(url) {
      // A load is already under way, whoever began it, so a waiting retry would only interrupt it.
      cancelRetry()
      jitsuEvent(JITSU_EVENTS.WEBVIEW_LOAD_STARTED, { url: withoutToken(url) })
    },
    onLoadEnd(url) {
      cancelRetry()
      show({ hasLoadError: false, isBusy: false })
      jitsuEvent(JITSU_EVENTS.WEBVIEW_LOAD_FINISHED, { url: withoutToken(url) })
    },
    onNoConnection() {
      show({ hasLoadError: true, isBusy: false })
      retryLater()
    },
    onServerError(url, code) {
      // The server did answer, so the no-internet view stays away, but the page is still tried
      // again later.
      show({ hasLoadError: false, isBusy: false })
      reportFailure('Back office', new Error(`The back office answers ${code}`))
      jitsuEvent(JITSU_EVENTS.FAILED_TO_LOAD_WEBVIEW, { url: withoutToken(url), code })
      retryLater()
    },
    onNavigation(url) {
      const { loggedInUser_ID: user_id, loggedInUser_Details } = store.getState().user
      const { user_name = '', restaurant_id = '', restaurant_name = '' } = loggedInUser_Details
      const pageURL = withoutToken(url)
      jitsuEvent(JITSU_EVENTS.WEBPAGE_URL, { pageURL, user_id, user_name, restaurant_id, restaurant_name })
    },
  })
  // Passed as a function, so that the sound's name comes from the settings as they are when it is
  // called, not as they were at creation.
  const alerts = createOrderAlerts(() => soundNameOf(host.settings(store.getState())))
  const page = { store, frame, alerts, host, show }
  return page
}

/** What both hosts do for as long as they live. Returns what ends it. */
export function startHosting(page: HostedPage): () => void {
  const { store, host, alerts } = page
  startReporting()
  // Not awaited: hosting goes on while the stored type is read, and a failure is only reported.
  getPrintConnectionType(store).catch((error: unknown) => reportFailure('getPrintConnectionType', error))
  const stops = [
    askForNotifications(),
    watchSoundBlock(() => showHint(string('tapToAllowSound'))),
    follow(
      store,
      ({ user }) => [user.isLoggedIn],
      ([isLoggedIn]) => (isLoggedIn ? host.start(page) : undefined),
    ),
    follow(
      store,
      ({ user }) => [user.logoutWebWorkInitiate],
      ([isAsked]) => {
        // The follower also runs when the flag goes back to false, and then there is nothing to
        // clear.
        if (isAsked) void clearWebCacheStorage(page)
      },
    ),
    alerts.clear,
  ]
  // Ends them in the order of the list, so the followers are gone before the alerts are cleared
  // and can't start a new one.
  return () => stops.forEach((stop) => stop())
}

async function getPrintConnectionType({ dispatch }: AppStore): Promise<void> {
  // With nothing stored, the type is "network".
  dispatch(ActionCreators.setPrintConnectionType((await storage.get(AppConstants.kBluetoothPrint)) ?? 'network'))
}
