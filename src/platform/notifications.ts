import { wait } from './timers'

const title = 'CorvanaPartner'

const taps = ['pointerup', 'keydown']

/**
 * Asks whether notifications are allowed, unless the browser remembers an answer. Safari and Firefox let an app ask only
 * after a tap. Returns what ends the wait for it.
 */
export function askForNotifications(): () => void {
  const stop = () => taps.forEach((tap) => window.removeEventListener(tap, ask, true))
  const ask = () => {
    stop()
    if (permission() === 'default') void Notification.requestPermission()
  }
  for (const tap of taps) window.addEventListener(tap, ask, true)
  return stop
}

/** A browser that has no notifications counts as a refusal. */
const permission = () => ('Notification' in window ? Notification.permission : 'denied')

/** A line in the device's own notifications, for staff who are looking at something else. */
export async function showNotification(body: string): Promise<void> {
  // Showing a notification blocks this thread for a while, so the screen is drawn first.
  await wait(300)
  if (permission() !== 'granted') return
  const options = { body, icon: '/icon.png' }
  // Tablets and phones take notifications from a service worker only.
  const worker = await navigator.serviceWorker?.getRegistration()
  if (worker?.active) await worker.showNotification(title, options)
  else new Notification(title, options).onclick = () => window.focus()
}
