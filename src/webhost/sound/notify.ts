import { JITSU_EVENTS, jitsuFailure } from '../../analytics'
import { AppConstants } from '../../common/appConstants'
import { string } from '../../i18n'
import { showNotification } from '../../platform/notifications'
import { reportFailure } from '../../platform/reportFailure'
import type { OpenRecord } from '../../store'
import { textOf, type BridgeMessage, type HostedPage } from '../hostedPage'

const usualTimeout = 20_000

/** News of an order. A restaurant that repeats its sounds hears it until any device has accepted or declined it. */
export function orderSoundSettings(page: HostedPage, message: BridgeMessage): void {
  const { repeat, timeout } = page.host.settings(page.store.getState()).sounds ?? {}
  if (Number(repeat) !== 1) return tblNotificationSound(page, message)
  const batch = { order_id: textOf(message.order_id), itr: textOf(detailsOf(message).itr) }
  const text = tblNotificationSoundMessage(message)
  if (!text) return page.alerts.playSoundFilter(batch)
  page.alerts.add({ ...batch, soundTime: Number(timeout) || usualTimeout })
  notify(text)
}

/** One sound and a notification. */
export function tblNotificationSound({ alerts }: HostedPage, message: BridgeMessage): void {
  const text = tblNotificationSoundMessage(message)
  if (!text) return
  alerts.ringOnce()
  notify(text)
}

function tblNotificationSoundMessage(message: BridgeMessage): string | undefined {
  const table = textOf(detailsOf(message).table_no)
  switch (message.action) {
    case AppConstants.k_table_notification:
      return `${string('tblServiceNotification')} ${table}`
    case AppConstants.k_cash_collect:
      return `${string('paymentNotification')} ${table}`
    case AppConstants.k_order_created:
      return string('newOrderCreated')
    case AppConstants.k_order_updated:
      return string('orderUpdated')
  }
}

const detailsOf = ({ data }: BridgeMessage) => (data ?? {}) as OpenRecord

function notify(text: string): void {
  showNotification(text).catch((error: unknown) => {
    reportFailure('Notification', error)
    jitsuFailure(JITSU_EVENTS.NOTIFICATION_ERROR, error)
  })
}
