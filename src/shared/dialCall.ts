/*
 * Shows the same toast for an empty number as for a device without a dialler. An error from the
 * dialler is caught here, shown, reported and sent to analytics.
 */
import { JITSU_EVENTS, jitsuFailure } from '../analytics'
import { string } from '../i18n'
import { dialler } from '../platform/dialler'
import { reportFailure } from '../platform/reportFailure'
import { showToast } from '../platform/toast'

/** Hands a number, as it is, to the device's dialler. */
export function dialCall(phone: string): void {
  try {
    if (phone && dialler.isAvailable()) dialler.open(phone)
    else showToast(string('numberNotAvailable'))
  } catch (error) {
    showToast((error as Error).message)
    reportFailure('dialCall', error)
    jitsuFailure(JITSU_EVENTS.DIAL_CALL, error)
  }
}
