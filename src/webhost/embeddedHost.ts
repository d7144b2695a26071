/*
 * Makes the host for the page inside the home screen. It follows the store: a new language opens
 * the page afresh, a new section of the side menu opens that section's address, and an accepted
 * order ends its alert. Requests from the page go the other way and choose menu entries, which
 * then come back through the same followers. The one thing it remembers is the tab asked for in
 * the printers section.
 */
import { AppConstants } from '../common/appConstants'
import { BridgeActions } from '../common/bridgeActions'
import { RTNEventManager1 } from '../platform/nativePrinting'
import { chooseMenuEntry, SideMenuAssets } from '../shared/sideMenuEntries'
import { ActionCreators, follow, showSection, type AppStore } from '../store'
import { getPartnerFEVersion } from './frontEndVersion'
import { sessionSettings, textOf, type Host, type HostedPage } from './hostedPage'
import { getWebUrl } from './pageAddress'

/** Under these the page stays where staff left it. */
const keepsAddress: string[] = [
  AppConstants.APP_SETTINGS,
  AppConstants.LOCK_SCREEN,
  AppConstants.TIMEOUT_SCREEN,
  AppConstants.DASHBOARD,
]

/** The page inside the home screen: it follows the side menu, and its settings are the synced restaurant's. */
export function createEmbeddedHost(): Host {
  // Belongs to this host alone. It is set when the page asks for a tab, and lasts until another
  // section is chosen.
  let tabQuery = ''

  function navigateScreens(page: HostedPage): void {
    const state = page.store.getState()
    const { currentScreen } = state.sideMenu
    // This comes before the early return, so that a visit to the dashboard forgets the tab too,
    // although the page itself stays where it is.
    if (currentScreen !== AppConstants.sectionsPrinters) tabQuery = ''
    if (keepsAddress.includes(currentScreen) || !state.user.isLoggedIn) return
    page.frame.open(getWebUrl(state, currentScreen, tabQuery))
    sendStaffPermissions(page)
  }

  function initialRun({ store, frame }: HostedPage): void {
    // No section is named here, so the page opens at its default address.
    frame.open(getWebUrl(store.getState(), '', tabQuery))
    void getPartnerFEVersion(frame)
  }

  return {
    name: 'WebViewScreen',
    settings(state) {
      const { global, sounds } = state.realmReducer.restaurantDetail?.settings ?? {}
      // Sounds fall back to those of the session while the synced restaurant has none; `global`
      // has no such fallback and may be undefined.
      return { global, sounds: sounds ?? sessionSettings(state).sounds }
    },
    messages: {
      // The home screen watches the printers.
      [AppConstants.k_printer_status]() {},
      [AppConstants.k_rn_redirection]: ({ store }, message) => redirect(store, textOf(message.rnAppNavigateAction)),
    },
    requests: {
      [BridgeActions.k_reports]: ({ store }) => handleSideMenuNavigation(store, BridgeActions.k_reports),
      [BridgeActions.k_sectionPrinters](page, { tabUrl }) {
        tabQuery = textOf(tabUrl)
        // When the section is already open, choosing it again changes nothing in the store and the
        // follower wouldn't run, so the new tab is opened directly.
        if (page.store.getState().sideMenu.currentScreen === AppConstants.sectionsPrinters) navigateScreens(page)
        else handleSideMenuNavigation(page.store, BridgeActions.k_sectionPrinters)
      },
    },
    start(page) {
      const { store, frame } = page
      const printerEvents = RTNEventManager1.addListener('onPrinterConnected', (event) => {
        // Only an undefined status is dropped; 0 is a real answer and goes to the page.
        if (event.printer_status !== undefined) frame.post(event)
      })
      const stops = [
        () => printerEvents.remove(),
        follow(
          store,
          ({ user }) => [user.language],
          () => initialRun(page),
        ),
        follow(
          store,
          ({ sideMenu }) => [sideMenu.currentScreen],
          () => navigateScreens(page),
        ),
        follow(
          store,
          ({ realmReducer }) => [realmReducer.orderActionListenerInfo],
          () => endAcceptedAlert(page),
        ),
      ]
      return () => stops.forEach((stop) => stop())
    },
  }
}

function sendStaffPermissions({ store, frame }: HostedPage): void {
  // Without known permissions the page gets an empty list, not null.
  frame.post({ user_permissions: store.getState().realmReducer.rolePermissions ?? [] })
}

function handleSideMenuNavigation({ dispatch }: AppStore, uid: string): void {
  // The `uid` must be one of the side menu's. For another one `entry` is undefined and the next
  // line throws.
  const entry = SideMenuAssets.find((one) => one.uid === uid)!
  dispatch(ActionCreators.setNextScreen(entry.index))
  chooseMenuEntry(dispatch, entry)
}

/** The page names a title of the side menu, or a view that has no entry there. */
function redirect({ dispatch }: AppStore, title: string): void {
  // A title without an entry is passed on as the name of a section; an empty one does nothing.
  const entry = SideMenuAssets.find((one) => one.title === title)
  if (entry) chooseMenuEntry(dispatch, entry)
  else if (title) showSection(dispatch, title)
}

function endAcceptedAlert({ store, alerts }: HostedPage): void {
  const { order_id, itr, status } = store.getState().realmReducer.orderActionListenerInfo
  if (!order_id || status !== AppConstants.k_order_accepted) return
  // An alert is known by both order and `itr`. Both are made texts, so 1 and "1" mean the same
  // alert.
  alerts.playSoundFilter({ order_id: textOf(order_id), itr: textOf(itr) })
  // Emptying the record makes the follower run once more, and that run stops at the missing
  // `order_id`. It also lets the same acceptance count as a change if it comes again.
  store.dispatch(ActionCreators.setOrderActionListenerInfo({}))
}
