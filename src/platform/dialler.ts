import { device } from './device'

/** The device's own app for phone calls. */
export const dialler = {
  /** A browser doesn't tell whether anything takes a phone link; on tablets and phones something does. */
  isAvailable: (): boolean => device.platform === 'ios' || /Android/.test(navigator.userAgent),
  /** Shows the number; the call is the user's to start. */
  open(phone: string): void {
    const href = `${device.platform === 'ios' ? 'telprompt' : 'tel'}:${phone}`
    Object.assign(document.createElement('a'), { href }).click()
  },
}
