import { useSyncExternalStore } from 'react'
import { AppConstants } from '../common/appConstants'
import type { AddOn, Cart, CartItem, MenuItem, OptionGroup, Order } from '../database/schema'
import { navigation, type ScreenProps, type StackedScreen } from '../platform/navigation'
import type { Particulars } from './commands'
import type { AppDispatch, AppStore } from './rootReducer'
import { isDatabaseMode, type CountryLng, type StoredSession } from './session'
import { SideMenuActions } from './sideMenu'

/** Every screen by its name, with what whoever opens it hands over. */
export interface Screens {
  LoginScreen: RootProps
  HomeScreen: RootProps & { loggedInData: string }
  WebViewScreenOnline: RootProps & { loggedInData: string }

  PinLoginScreen: None
  CountrySelectionScreen: None
  SyncProgressScreen: None
  LockScreen: None
  /** With the key that comes back when somebody answers. */
  TimeoutScreen: { currentScreen: string }

  SettingsScreen: None
  WebViewScreen: Partial<RootProps>

  Achievements: None

  /** `left` is a cart that had lost its screen, with what staff had entered beside it. */
  MenuScreen: {
    addItemOrderInfo?: Order
    left?: { cart: Cart; entered: Partial<Particulars>; weighed: readonly LineId[]; typed: LineId }
  }
  /** With what is on offer for the dish, and the line whose choices are repeated. */
  VariantsScreen: {
    menuItem: MenuItem
    variationsList: readonly OptionGroup[]
    addonsList: readonly AddOn[]
    cartItem?: CartItem
  }

  PaymentScreen: { selectedOrderIdLocal?: string }
  SplitBillScreen: None
}

type None = Record<never, never>

type LineId = CartItem['cart_item_id']

interface RootProps {
  countryLng: CountryLng
  /** The session exactly as it is stored. */
  loggedInData?: string
}

export type ScreenName = keyof Screens
/** What a screen's component receives. */
export type PropsOf<Name extends ScreenName> = Screens[Name] & ScreenProps
type Handed<Name extends ScreenName> = None extends Screens[Name] ? [props?: Screens[Name]] : [props: Screens[Name]]

export const registeredName = (screen: ScreenName): string => `CorvanaPartner.${screen}`

/** Lays a screen over the shown one, once however often it is asked for, and never over the lock. Tells if it did. */
export function openScreen<Name extends ScreenName>(name: Name, ...[props]: Handed<Name>): boolean {
  const shown = navigation.stack().at(-1)
  if (!shown || is(shown, name) || isOpen('LockScreen')) return false
  navigation.push(shown.id, { name: registeredName(name), props })
  return true
}

/** Takes this very screen away, whatever lies over it by now. */
export const closeScreen = (componentId: string): void => navigation.pop(componentId)

/** Takes away all that lies over the first screen, unless the device is locked: only a PIN ends that. */
export function backToHome(): void {
  if (!isOpen('LockScreen')) unlockToHome()
}

export const unlockToHome = (): void => navigation.popToRoot(navigation.stack()[0].id)

/** Whoever was on duty when the device was locked is back, and finds their screen as it was. */
export function unlockToWork(): void {
  // From the top: the question whether anybody is still there knows the section that it was asked over.
  for (const screen of navigation.stack().toReversed()) {
    if (lockScreens.some((name) => is(screen, name))) closeScreen(screen.id)
  }
}

/** The lock, and what leads to it: the device would be locked again at once. */
const lockScreens = ['LockScreen', 'TimeoutScreen', 'SyncProgressScreen'] as const

export const isOpen = (name: ScreenName): boolean => navigation.stack().some((screen) => is(screen, name))

/** The same for components, which follow it. */
export const useIsOpen = (name: ScreenName): boolean => useSyncExternalStore(navigation.onChange, () => isOpen(name))

/** Chooses what the home screen shows: the order desk, or a section of the back office by its title. */
export function showSection(dispatch: AppDispatch, key: string): void {
  if (!navigation.stack().some(keyOf)) dispatch(SideMenuActions.setNavigation(key))
}

/** Makes a screen the root of the navigation. */
export function screenRedirection(
  screen: 'LoginScreen' | 'HomeScreen' | 'WebViewScreenOnline',
  componentId: string,
  countryLng: CountryLng,
  loggedInData?: string,
): void {
  navigation.setRoot({ name: registeredName(screen), id: componentId, props: { countryLng, loggedInData } })
}

/** The screen that a session opens with fixes the device's mode until the next start. */
export function openSession(countryLng: CountryLng, session: Partial<StoredSession>, loggedInData: string): void {
  if (isDatabaseMode(session)) screenRedirection('HomeScreen', 'HomeScreen', countryLng, loggedInData)
  else screenRedirection('WebViewScreenOnline', 'WebViewScreen', countryLng, loggedInData)
}

/** Moves `currentScreen` with every move of the stack, the device's back key included: no screen sets it by hand. */
export function keepKeyInStep(store: AppStore): () => void {
  let before = navigation.stack()
  return navigation.onChange(() => {
    const key = keyAfter(before, navigation.stack())
    before = navigation.stack()
    if (key && key !== store.getState().sideMenu.currentScreen) store.dispatch(SideMenuActions.setNavigation(key))
  })
}

/** The screens that have a key; the others leave it as it is. */
const keys: Partial<Record<ScreenName, string>> = {
  SyncProgressScreen: AppConstants.SYNC_PROGRESS_SCREEN,
  LockScreen: AppConstants.LOCK_SCREEN,
  TimeoutScreen: AppConstants.TIMEOUT_SCREEN,
  SettingsScreen: AppConstants.APP_SETTINGS,
  PaymentScreen: AppConstants.PAYMENT_SCREEN,
}

function keyAfter(before: readonly StackedScreen[], stack: readonly StackedScreen[]): string | undefined {
  const topmost = stack.findLast(keyOf)
  if (topmost) return keyOf(topmost)
  const gone = before.filter(keyOf)
  if (gone.length === 0) return undefined
  // Who answers that they are still there finds their section again; every other way leads to the order desk.
  const isAnswered = gone.length === 1 && is(gone[0], 'TimeoutScreen')
  return isAnswered ? (gone[0].props as Screens['TimeoutScreen']).currentScreen : AppConstants.DASHBOARD
}

const is = (screen: StackedScreen, name: ScreenName) => screen.name === registeredName(name)

function keyOf(screen: StackedScreen): string | undefined {
  return Object.entries(keys).find(([name]) => is(screen, name as ScreenName))?.[1]
}
