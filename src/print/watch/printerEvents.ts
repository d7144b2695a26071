/*
 * Sorts what the native printing module reports by the fields of the event: a status answer ends a
 * retry, a new print is acknowledged, and toasts tell staff the rest. One event can meet several
 * of the conditions.
 */
import { string } from '../../i18n'
import type { NativePrinterEvent } from '../../platform/nativePrinting'
import { showToast } from '../../platform/toast'
import type { AppStore } from '../../store'
import { acknowledgePrintToBackend } from '../printEvents'
import { endRetry } from './reachability'

/** What the iOS printing module reports. */
export function onPrinterConnected(store: AppStore, event: NativePrinterEvent): void {
  // A status event that brings no status counts as not connected.
  const { action, ip, printer_status = 0 } = event
  if (action === 'printer_status' && ip) endRetry(store, { ip, printer_status })
  if (action === 'new_print_format') acknowledgePrintToBackend(store, event)
  if (event.msg !== undefined) showToast(string('printing'))
  if (event.isForCashDrawer) {
    showToast(string(event.printer_status === 0 ? 'cashDrawerFailureMsg' : 'cashDrawerSuccessMsg'))
  }
}
