/*
 * Turns the texts that the page posts into work in the app. A text is parsed, reported without its
 * token and looked up in the tables of messages, the host's own before the shared one. A name
 * found in neither counts as a request: it needs the network, waits for fresh restaurant settings
 * and is then looked up in the tables of requests, or told by its fields.
 */
import { JITSU_EVENTS, jitsuEvent } from '../analytics'
import { AppConstants } from '../common/appConstants'
import { BridgeActions } from '../common/bridgeActions'
import { string } from '../i18n'
import { reportFailure } from '../platform/reportFailure'
import { showToast } from '../platform/toast'
import { PrintQueue } from '../print/printQueue'
import { dialCall } from '../shared/dialCall'
import { refreshRestaurantDetails } from '../shared/refreshRestaurantDetails'
import { handleUniqueDeviceIDEvent, onAppLanguageChange } from './deviceSettings'
import { textOf, type BridgeMessage, type Handlers, type HostedPage } from './hostedPage'
import { logOut } from './logOut'
import * as printing from './printRequests'
import { getPDFFile } from './reportDownloads'
import { reportKinds } from './reportKinds'
import { orderSoundSettings, tblNotificationSound } from './sound/notify'

/** What both hosts do at once, with or without a network. */
const messages: Handlers = {
  [AppConstants.k_logout]: (page) => logOut(page),
  [AppConstants.k_table_notification]: tblNotificationSound,
  [AppConstants.k_cash_collect]: tblNotificationSound,
  [AppConstants.k_order_created]: orderSoundSettings,
  [AppConstants.k_order_updated]: orderSoundSettings,
  [AppConstants.k_order_accepted]: orderSoundSettings,
  [AppConstants.k_order_declined]: orderSoundSettings,
  [AppConstants.k_dial_call]: (_, { phone }) => dialCall(textOf(phone)),
  [AppConstants.k_get_uniqueDeviceID]: handleUniqueDeviceIDEvent,
  [AppConstants.k_new_print_format]: printing.printPageSlips,
  // A shorter text can't hold a language code. Of a longer one the first two letters count, so
  // "en-GB" sets "en".
  [AppConstants.k_pos_app_language_change]: (page, { language }) =>
    typeof language === 'string' && language.length >= 2 && onAppLanguageChange(page, language),
  // The queue is set up before the page hears of it, as the page may send slips as soon as it
  // does.
  [AppConstants.k_init_print_queue]({ frame }) {
    PrintQueue.getInstance().initialize()
    frame.post({ queue_enabled: true })
  },
}

/** What both hosts do after they have refreshed the restaurant's settings. */
const requests: Handlers = {
  [BridgeActions.k_eod_report]: printing.getEODReport,
  // `printReceipt` comes after the spread, so it wins over a value that the page sent.
  [BridgeActions.k_cashier_report_print]: (page, message) =>
    printing.getCashInOutReceiptData(page, { ...message, printReceipt: 1 }),
  [BridgeActions.k_dkick]: printing.kickDrawer,
  [BridgeActions.k_test_print]: printing.fetchDataToPrintTestReceiptsIfPrinterConnected,
  [BridgeActions.k_dynamic_qr]: printing.getDynamicQRAPI,
  ...Object.fromEntries(Object.keys(reportKinds).map((action) => [action, getPDFFile])),
}

/** Acts on a text that the page has posted. Whatever it holds, it can't break the app. */
export async function onMessageHandler(page: HostedPage, text: string): Promise<void> {
  const message = parseMessage(text)
  if (!message) return
  // The token is split off here so that it doesn't go to analytics with the other fields; the
  // handler still gets the whole message.
  const { authorizationToken: _, ...reported } = message
  jitsuEvent(JITSU_EVENTS.REACT_EVENT, reported)
  try {
    // The await matters: without it a handler's rejected promise would slip past the catch.
    await (handlerOf(message, page.host.messages, messages) ?? getRestaurantDetails)(page, message)
  } catch (error) {
    reportFailure(`The page's message "${textOf(message.action)}"`, error)
  }
}

function parseMessage(text: string): BridgeMessage | null {
  try {
    const message = JSON.parse(text)
    // `typeof null` is "object" too, so a posted "null" passes the test and comes back as null,
    // just like a number or an array.
    return typeof message === 'object' && !Array.isArray(message) ? message : null
  } catch {
    return null
  }
}

function handlerOf({ action }: BridgeMessage, ...tables: Handlers[]) {
  const name = textOf(action)
  // Only a table's own keys count. A plain lookup of "constructor" would find the function that
  // each object inherits and call it.
  return tables.find((table) => Object.hasOwn(table, name))?.[name]
}

/** A refresh that fails leaves the settings as they were, and the request goes on with them. */
async function getRestaurantDetails(page: HostedPage, message: BridgeMessage): Promise<void> {
  if (!isOnline(page)) return
  // Downloads show the bare spinner, other requests the one that speaks of printing. Both flags
  // are cleared together, so the end needn't know which was set.
  page.show(textOf(message.action).includes('download_') ? { isBusy: true } : { isPrinting: true })
  await refreshRestaurantDetails(page.store).finally(() => page.show({ isBusy: false, isPrinting: false }))
  // Asked again because the refresh takes time: staff may have logged out or lost the network
  // meanwhile.
  if (page.store.getState().user.isLoggedIn && isOnline(page)) await getReactActionEvent(page, message)
}

/** Cash entries and bills have no action of their own: their fields tell them. */
function getReactActionEvent(page: HostedPage, message: BridgeMessage): unknown {
  const handle = handlerOf(message, page.host.requests, requests)
  if (handle) return handle(page, message)
  // The order counts: a message with all three ids is a cash entry. A `txn_id` of 0 is accepted
  // here, while an `order_id` of 0 or "" makes no bill.
  if (message.restaurant_id != null && message.txn_id != null) return printing.printCashEntry(page, message)
  if (message.order_id) return printing.printBill(page, message)
}

/** Says so when it is not. */
function isOnline({ store }: HostedPage): boolean {
  const { netStatus } = store.getState().user
  if (netStatus) return true
  showToast(string('checkInternetAndTryAgain'))
  jitsuEvent(AppConstants.kNetworkFailureEvent, { netStatus })
  return false
}
