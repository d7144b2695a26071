import { JITSU_EVENTS, jitsuEvent } from '../analytics'
import { reportOf } from '../common/failure'
import { setLanguage } from '../i18n'
import { getOrCreateDeviceIdentifier } from '../platform/deviceIdentifier'
import { reportFailure } from '../platform/reportFailure'
import { ActionCreators, saveCountryLng, type CountryLng } from '../store'
import type { HostedPage } from './hostedPage'

let deviceId: string | null = null

/** Null when the keychain fails; the next call tries again. */
export async function getDeviceUUID(): Promise<string | null> {
  return (deviceId ??= await getOrCreateDeviceIdentifier())
}

export async function handleUniqueDeviceIDEvent({ frame }: HostedPage): Promise<void> {
  const uniqueDeviceID = await getDeviceUUID()
  if (uniqueDeviceID) frame.post({ uniqueDeviceID })
}

/** Requests read their language from the stored pair, so a language that isn't stored isn't taken at all. */
export async function onAppLanguageChange({ store, host }: HostedPage, locale: string): Promise<void> {
  const language = locale.slice(0, 2)
  try {
    await saveCountryLng({ country: store.getState().user.country, language } as CountryLng)
  } catch (error) {
    reportFailure('onAppLanguageChange', error)
    return jitsuEvent(JITSU_EVENTS.ASYNCSTORAGE_ERROR, { location: host.name, error: JSON.stringify(reportOf(error)) })
  }
  setLanguage(language)
  store.dispatch(ActionCreators.setLanguage(language))
}
