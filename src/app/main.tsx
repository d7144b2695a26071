/*
 * Starts the app in one run of awaited steps: settings, language, the single-window step, then
 * store, screens and navigation root, and last the first screen. The order matters, as later steps
 * use what earlier ones set up. An error that reaches the React root uncaught is reported and
 * replaces everything drawn with FailedScreen.
 */
import { createRoot } from 'react-dom/client'
import { I18nManager } from 'react-native'
import { Provider } from 'react-redux'
import { applySettings } from '../common/config'
import { log } from '../common/log'
import { isLargeScreen } from '../common/screen'
import { forgetRestaurants } from '../database'
import { getLanguage, isRTL, setLanguage, string, watchLanguage } from '../i18n'
import { loadSettings, onUnpaired } from '../platform/host'
import { NavigationRoot } from '../platform/navigation'
import { keepOnDevice } from '../platform/offline'
import '../platform/olderBrowsers'
import { becomeOnlyWindow, holdOrientation } from '../platform/window'
import { configureStore, readCountryLng } from '../store'
import '../ui/fonts.css'
import { Notice } from '../ui/Notice'
import { FailedScreen, reportUndrawn } from '../ui/ScreenBoundary'
import { openFirstScreen } from './firstScreen'
import { noticesOf, registerScreens } from './screens'

const root = createRoot(document.getElementById('root')!, { onUncaughtError: offerRestart })

onUnpaired(forgetRestaurants)
try {
  applySettings(await loadSettings())
} catch (error) {
  log('The deployment settings are missing', error)
}
I18nManager.allowRTL(isRTL)
holdOrientation(isLargeScreen ? 'landscape' : 'portrait')
watchLanguage(() => (document.documentElement.lang = getLanguage()))
// Needed this early for the notice below, whose texts are looked up before openFirstScreen sets
// the language again.
setLanguage((await readCountryLng()).language)
await becomeOnlyWindow(() => root.render(<Notice title={string('openAlready')} hint={string('openAlreadyHint')} />))

const store = configureStore()
registerScreens(Provider, store)
// Has to listen before the first screen appears. Without hot reloading import.meta.hot is
// undefined and the module isn't loaded.
if (import.meta.hot) (await import('./stayOnDuty')).stayOnDuty(store)
root.render(<NavigationRoot above={noticesOf(Provider, store)} />)
await openFirstScreen()
keepOnDevice()

/** What fails around the screens takes all of them with it. */
function offerRestart(error: unknown): void {
  reportUndrawn(error)
  root.render(<FailedScreen />)
}
