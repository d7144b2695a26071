import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { applySettings } from '../common/config'
import { log } from '../common/log'
import { isTablet } from '../common/screen'
import { setLanguage } from '../i18n'
import { loadSettings } from '../platform/host'
import { NavigationRoot } from '../platform/navigation'
import { becomeOnlyWindow, holdOrientation } from '../platform/window'
import { configureStore, readCountryLng } from '../store'
import '../ui/fonts.css'
import { openFirstScreen } from './firstScreen'
import { OpenAlready } from './OpenAlready'
import { registerScreens } from './screens'

const root = createRoot(document.getElementById('root')!)

try {
  applySettings(await loadSettings())
} catch (error) {
  log('The deployment settings are missing', error)
}
holdOrientation(isTablet ? 'landscape' : 'portrait')
setLanguage((await readCountryLng()).language)
await becomeOnlyWindow(() => root.render(<OpenAlready />))

registerScreens(Provider, configureStore())
root.render(<NavigationRoot />)
await openFirstScreen()
