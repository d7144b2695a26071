import { frameTouched } from './activity'

/** The browser window that the app runs in: restart, back key, one copy per device. */

/** A reload is a restart: the store and every screen begin afresh. */
export function restartApp(): void {
  window.location.reload()
}

/**
 * How many entries the app adds to the window's history, so that Back leads from them to the app and not out of the
 * page. The app then goes forward to the last one again: browsers skip entries that a page keeps adding by itself.
 * A page that is busy learns of a Back late, and each that follows meanwhile takes one more.
 */
const guards = 5

/** Calls `onBack` for the browser's Back, which is the back key of a tablet, and keeps the window where it is. */
export function watchBackKey(onBack: () => void): () => void {
  const place = () => Number(window.history.state) || 0
  const addGuards = () => {
    // Firefox and Safari skip for good what is added before a press has counted. Shift or Escape alone never does.
    if (navigator.userActivation?.hasBeenActive === false) return
    for (let next = place() + 1; next <= guards; next++) window.history.pushState(next, '')
  }
  const returnToLast = () => {
    if (place() >= guards) return
    window.history.go(guards - place())
    onBack()
  }
  // A finger counts once it has lifted.
  const presses = ['mousedown', 'touchend', 'keydown', frameTouched]
  for (const press of presses) window.addEventListener(press, addGuards)
  window.addEventListener('popstate', returnToLast)
  return () => {
    for (const press of presses) window.removeEventListener(press, addGuards)
    window.removeEventListener('popstate', returnToLast)
  }
}

/** An app that is installed on a tablet or phone keeps the orientation for which its screens are made. */
export function holdOrientation(orientation: 'landscape' | 'portrait'): void {
  const screen = window.screen.orientation as ScreenOrientation & { lock?(orientation: string): Promise<void> }
  screen?.lock?.(orientation).catch(() => {})
}

/**
 * Resolves once this window is the only one of the app on the device. `onWait` is called when another one is open;
 * the wait ends when that one closes. A window that is just reloading gives way within moments.
 */
export function becomeOnlyWindow(onWait: () => void): Promise<void> {
  if (!navigator.locks) return Promise.resolve()
  return new Promise((resolve) => {
    const patience = setTimeout(onWait, 700)
    void navigator.locks.request('corvana-partner', () => {
      clearTimeout(patience)
      resolve()
      return new Promise(() => {})
    })
  })
}
