import { realmLogout, untilNothingIsLeft } from '../database'
import { string } from '../i18n'
import { showAlert } from '../platform/alert'
import { crashReporter } from '../platform/crashReporter'
import { clearPageCache } from '../platform/pageFrame'
import { reportFailure } from '../platform/reportFailure'
import { storage } from '../platform/storage'
import { wait } from '../platform/timers'
import { restartApp } from '../platform/window'
import { giveUpAllPayments } from '../shared/cardTerminalPayments'
import { ActionCreators, readCountryLng, screenRedirection, storedSession } from '../store'
import type { HostedPage } from './hostedPage'

const sessionKeys = ['avgServeTime', 'pineLabPaymentInfo', 'lastSavedOrderSeq'] as const
const longestFarewell = 3000

/** Ends the session in the store; the log-out flow then asks for the clean-up. */
export function logOut({ store }: HostedPage, componentId?: string): void {
  store.dispatch(ActionCreators.logout(componentId, false))
}

/**
 * The end of every log-out, whoever asked for it. No step that fails keeps the next from running, and the restart
 * comes in any case. The language, the device's identifier and its last order numbers stay.
 */
export async function clearWebCacheStorage({ store, frame, alerts }: HostedPage): Promise<void> {
  const steps = [
    () => alerts.clear(),
    () => frame.clearLocalStorage(),
    // First, while the servers still know the device.
    () => Promise.race([giveUpAllPayments(), wait(longestFarewell)]),
    () => store.getState().user.netStatus && untilNothingIsLeft(store, longestFarewell),
    () => store.dispatch(ActionCreators.initiateRealmLogoutFunc()),
    () => Promise.all([clearPageCache(true), Promise.race([realmLogout(), wait(longestFarewell)])]),
    () => storedSession.remove(),
    ...sessionKeys.map((key) => () => storage.remove(key)),
    () => crashReporter.setUser(null),
    () => store.getState().user.logoutComponentId && showLogin(),
    () => store.getState().user.isSessionExpired && sayExpired(),
  ]
  for (const step of steps) {
    try {
      await step()
    } catch (error) {
      reportFailure('Log-out', error)
    }
  }
  restartApp()
}

const showLogin = async () => screenRedirection('LoginScreen', 'LoginScreen', await readCountryLng())

/** The restart would take the alert away unread, so it waits for the answer. */
const sayExpired = () =>
  new Promise<void>((onPress) => showAlert('', string('sessionExpire'), [{ text: string('AlertOKBtn'), onPress }]))
