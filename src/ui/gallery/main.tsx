/*
 * Starts the gallery in a browser. Language and network state are set from the address before
 * anything is drawn, and both screens are registered before the root names one of them.
 */
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { setLanguage } from '../../i18n'
import { navigation, NavigationRoot } from '../../platform/navigation'
import { ActionTypes, configureStore } from '../../store'
import '../fonts.css'
import { Gallery, PushedScreen } from './Gallery'

/** For development: `npm run dev`, then /src/ui/gallery/index.html?language=id&offline */
const wishes = new URLSearchParams(window.location.search)
const language = wishes.get('language') ?? 'en'
const store = configureStore()

setLanguage(language)
store.dispatch({ type: ActionTypes.APP_LANG, language })
// Only the presence of `offline` counts, so even "offline=0" starts without a network.
store.dispatch({ type: ActionTypes.CHECK_INTERNET_CONNECTION, netStatus: !wishes.has('offline') })

// Each screen is wrapped in a `Provider` of its own, but all share the one store.
navigation.register('Gallery', Gallery, (screen) => <Provider store={store}>{screen}</Provider>)
navigation.register('Pushed', PushedScreen, (screen) => <Provider store={store}>{screen}</Provider>)
createRoot(document.getElementById('root')!).render(<NavigationRoot />)
navigation.setRoot({ name: 'Gallery', id: 'gallery' })
