import { every } from './timers'

/** Touches and keys in an embedded page don't reach this window. Its frame reports them with this event. */
export const frameTouched = 'frametouched'

export const reportActivity = (): void => void window.dispatchEvent(new Event(frameTouched))

const lookEvery = 1000

/**
 * Watches a frame that shows another site, which reports nothing. After a real tap or key in a frame, and after nothing
 * that a script can do, the browser counts the window as in use for a few seconds: that is what is looked at. Returns
 * what ends the watch.
 */
export const reportUseOf = (holder: HTMLElement): (() => void) =>
  every(lookEvery, () => {
    if (navigator.userActivation?.isActive && holder.offsetWidth > 0) reportActivity()
  })

/** The events that count as somebody using the device. */
const signs = ['pointerdown', 'touchmove', 'wheel', 'keydown', frameTouched] as const

/** Calls `listener` at each touch and key, which the screen still gets as usual. With `withoutKeys` only at touches. */
export function watchActivity(listener: () => void, withoutKeys = false): () => void {
  const watched = signs.filter((sign) => sign !== 'keydown' || !withoutKeys)
  const options = { capture: true, passive: true }
  for (const sign of watched) window.addEventListener(sign, listener, options)
  return () => {
    for (const sign of watched) window.removeEventListener(sign, listener, options)
  }
}
