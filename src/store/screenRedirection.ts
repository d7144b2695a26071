import { navigation } from '../platform/navigation'
import { isDatabaseMode, type CountryLng, type StoredSession } from './session'

export const registeredName = (screen: string): string => `CorvanaPartner.${screen}`

/** Makes a screen the root of the navigation; `loggedInData` is the session exactly as it is stored. */
export function screenRedirection(
  screen: string,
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
