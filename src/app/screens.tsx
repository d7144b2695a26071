/*
 * Maps each screen name to its component and registers them all with the navigation, each wrapped
 * in a store provider and a boundary. The store reaches a screen as a view that viewOf makes for
 * it, and HomeScreen alone gets the database around it. The notices above the screens have a view
 * and a boundary of their own. The mapped type makes the compiler demand an entry with fitting
 * props for each ScreenName.
 */
import type { ReactNode } from 'react'
import type { Provider } from 'react-redux'
import { CountrySelection } from '../access/CountrySelection'
import { FirstDownload } from '../access/FirstDownload'
import { ForceAppUpdatePopup } from '../access/ForceAppUpdatePopup'
import { LockScreen } from '../access/lockScreen/LockScreen'
import { LoginScreen } from '../access/LoginScreen'
import { PinLoginScreen } from '../access/PinLoginScreen'
import { SyncProgressScreen } from '../access/SyncProgressScreen'
import { TimeoutScreen } from '../access/TimeoutScreen'
import { AchievementsScreen } from '../dashboard/greetings/Achievements'
import { RealmProvider } from '../database'
import { HomeScreen } from '../home/HomeScreen'
import { MenuScreen } from '../ordering/MenuScreen'
import { VariantsScreen } from '../ordering/options/VariantsScreen'
import { PaymentScreen } from '../payments/PaymentScreen'
import { SplitBillScreen } from '../payments/split/SplitBillScreen'
import { navigation } from '../platform/navigation'
import { SettingsScreen } from '../settings/SettingsScreen'
import { Notices, NoticesToRead } from '../shared/notices/Notices'
import { keepKeyInStep, registeredName, viewOf, type AppStore, type PropsOf, type ScreenName } from '../store'
import { Boundary } from '../ui/Boundary'
import { reportUndrawn, ScreenBoundary } from '../ui/ScreenBoundary'
import { WebViewScreen } from '../webhost/WebViewScreen'
import { WebViewScreenOnline } from '../webhost/WebViewScreenOnline'

/** Every screen of the app by its name; the navigation knows it as "CorvanaPartner." and that name. */
const screens: { readonly [Name in ScreenName]: (props: PropsOf<Name>) => ReactNode } = {
  LoginScreen,
  PinLoginScreen,
  MenuScreen,
  WebViewScreen,
  WebViewScreenOnline,
  SettingsScreen,
  LockScreen: () => <LockScreen notices={<NoticesToRead />} />,
  SplitBillScreen,
  TimeoutScreen,
  SyncProgressScreen,
  HomeScreen,
  CountrySelectionScreen: CountrySelection,
  PaymentScreen,
  Achievements: AchievementsScreen,
  VariantsScreen,
}

/**
 * Has to run before a screen is opened by its name. The provider comes in as an argument, since
 * this module imports it only as a type.
 */
export function registerScreens(StoreProvider: typeof Provider, store: AppStore): void {
  for (const name of Object.keys(screens) as ScreenName[]) {
    // Made once per screen at registration, not at each drawing; only MenuScreen's view is asked
    // to show the cart.
    const view = viewOf(store, { showsCart: name === 'MenuScreen' })
    navigation.register(registeredName(name), screens[name], (screen) => (
      <StoreProvider store={view}>
        <ScreenBoundary>{name === 'HomeScreen' ? inDatabase(screen) : screen}</ScreenBoundary>
      </StoreProvider>
    ))
  }
  keepKeyInStep(store)
}

/** What stands above every screen. It fails without them. */
export const noticesOf = (StoreProvider: typeof Provider, store: AppStore) => (
  <StoreProvider store={viewOf(store, { showsCart: false })}>
    <Boundary onFail={reportUndrawn}>
      <Notices />
    </Boundary>
  </StoreProvider>
)

/**
 * Used inside the provider and the boundary, so the update popup and the first download are drawn
 * with the same store view as the screen itself.
 */
const inDatabase = (screen: ReactNode) => (
  <RealmProvider fallback={<ForceAppUpdatePopup internalApiCall />} download={<FirstDownload />}>
    {screen}
  </RealmProvider>
)
