import type { ComponentType, ReactNode } from 'react'
import type { Provider } from 'react-redux'
import { RealmProvider } from '../database'
import { navigation } from '../platform/navigation'
import { registeredName, type AppStore } from '../store'
import { notReadyYet } from './NotReadyYet'

/** Every screen of the app by its name; the navigation knows it as "CorvanaPartner." and that name. */
const screens: Readonly<Record<string, ComponentType<never>>> = {
  LoginScreen: notReadyYet('login'),
  PinLoginScreen: notReadyYet('pinLogin'),
  MenuScreen: notReadyYet('menu'),
  WebViewScreen: notReadyYet('mainMenu'),
  WebViewScreenOnline: notReadyYet('mainMenu'),
  SettingsScreen: notReadyYet('appSettings'),
  LockScreen: notReadyYet('lockScreen'),
  SplitBillScreen: notReadyYet('splitBill'),
  TimeoutScreen: notReadyYet('lockScreen'),
  SyncProgressScreen: notReadyYet('sync'),
  HomeScreen: notReadyYet('mainMenu'),
  CountrySelectionScreen: notReadyYet('countryAndLanguage'),
  PaymentScreen: notReadyYet('payment'),
  Achievements: notReadyYet('yourAchievemnts'),
  VariantsScreen: notReadyYet('variants'),
}

export function registerScreens(StoreProvider: typeof Provider, store: AppStore): void {
  const inStore = (screen: ReactNode) => <StoreProvider store={store}>{screen}</StoreProvider>
  const inDatabase = (screen: ReactNode) => inStore(<RealmProvider fallback={null}>{screen}</RealmProvider>)
  for (const [name, Screen] of Object.entries(screens)) {
    navigation.register(registeredName(name), Screen, name === 'HomeScreen' ? inDatabase : inStore)
  }
}
