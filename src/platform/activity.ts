/** Touches and keys in an embedded page never reach this window: its frame tells of them by this event. */
export const frameTouched = 'frametouched'

export const reportActivity = (): void => void window.dispatchEvent(new Event(frameTouched))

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
