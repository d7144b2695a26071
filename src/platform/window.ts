import { frameTouched } from './activity'

/** The browser window that the app runs in: restart, back key, one copy per device. */

/** A reload is a restart: the store and every screen begin afresh. */
export function restartApp(): void {
  window.location.reload()
}

/**
 * An entry that the app adds to the window's history, so that Back leads from it to the app and not out of the page.
 * The app then goes forward to it again: browsers skip entries that a page keeps adding by itself.
 */
const backGuard = 'corvana-back-guard'

/** Calls `onBack` for the browser's Back, which is the back key of a tablet, and keeps the window where it is. */
export function watchBackKey(onBack: () => void): () => void {
  const addGuard = () => {
    if (window.history.state !== backGuard) window.history.pushState(backGuard, '')
  }
  const leaveGuard = () => {
    if (window.history.state === backGuard) return
    window.history.forward()
    onBack()
  }
  const presses = ['pointerdown', 'keydown', frameTouched]
  for (const press of presses) window.addEventListener(press, addGuard)
  window.addEventListener('popstate', leaveGuard)
  return () => {
    for (const press of presses) window.removeEventListener(press, addGuard)
    window.removeEventListener('popstate', leaveGuard)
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
