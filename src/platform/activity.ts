import { every } from './timers'

/** Touches and keys in an embedded page never reach this window: its frame tells of them by this event. */
export const frameTouched = 'frametouched'

export const reportActivity = (): void => void window.dispatchEvent(new Event(frameTouched))

const lookEvery = 1000

/**
 * The page of another site tells nothing. But for a few seconds after a real tap or key in a frame, and after nothing
 * that a script can do, the browser counts the window around it as in use. Returns what ends the watch.
 */
export const reportUseOf = (holder: HTMLElement): (() => void) =>
  every(lookEvery, () => {
    if (navigator.userActivation?.isActive && holder.offsetWidth > 0) reportActivity()
  })

/** Signs that somebody is at the device, wherever in the window they touch it. */
const signs = ['pointerdown', 'touchmove', 'wheel', 'keydown', frameTouched] as const

/** The screen's content gets every touch and key as usual; with `withoutKeys` only touches are told. */
export function watchActivity(listener: () => void, withoutKeys = false): () => void {
  const watched = signs.filter((sign) => sign !== 'keydown' || !withoutKeys)
  const options = { capture: true, passive: true }
  for (const sign of watched) window.addEventListener(sign, listener, options)
  return () => {
    for (const sign of watched) window.removeEventListener(sign, listener, options)
  }
}
