import { wait } from './timers'

const title = 'CorvanaPartner'

/** Asks once; the browser remembers the answer. One that has no notifications counts as a refusal. */
export async function requestNotificationPermission(): Promise<boolean> {
  if (!('Notification' in window)) return false
  if (Notification.permission === 'default') await Notification.requestPermission()
  return Notification.permission === 'granted'
}

/** A line in the device's own notifications, for staff who are looking at something else. */
export async function showNotification(body: string): Promise<void> {
  // Showing a notification blocks this thread for a while, so the screen is drawn first.
  await wait(300)
  if (!(await requestNotificationPermission())) return
  const options = { body, icon: '/icon.png' }
  // Tablets and phones take notifications from a service worker only.
  const worker = await navigator.serviceWorker?.getRegistration()
  if (worker?.active) await worker.showNotification(title, options)
  else new Notification(title, options).onclick = () => window.focus()
}
