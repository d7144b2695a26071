import { jitsuIdentify } from '../analytics'
import { Config } from '../common/config'
import { crashReporter } from '../platform/crashReporter'
import { device } from '../platform/device'
import { reportFailure } from '../platform/reportFailure'
import { tellFailure } from '../platform/tellFailure'
import { ActionTypes } from './actions'
import type { ActionNamed, BackgroundFlows } from './backgroundFlows'
import type { AppDispatch } from './rootReducer'
import { openSession } from './screens'
import { readCountryLng, storedSession, type StoredSession } from './session'

export function authSagaWatcher(flows: BackgroundFlows): void {
  flows.start(ActionTypes.LOGIN, (action, { getState }) =>
    loginSaga(action, () => getState().user.logoutWebWorkInitiate),
  )
  flows.start(ActionTypes.LOGOUT, (_, { dispatch }) => logoutSaga(dispatch))
}

/** Stores the session and, after a fresh log-in, opens the first screen. */
export async function loginSaga(action: ActionNamed<'LOGIN'>, isLoggingOut: () => boolean): Promise<void> {
  const { type: _, ...session } = action
  const loggedInData = JSON.stringify(session)
  try {
    // A refresh that comes late must not bring back the session that a log-out is clearing away.
    if (isLoggingOut()) return
    await storedSession.write(loggedInData)
    if (isLoggingOut()) return await storedSession.remove()
  } catch (error) {
    tellFailure('The session was not stored', error)
    return
  }
  const countryLng = await readCountryLng()
  attempt(() => crashReporter.setUser(crashReportUser(session)))
  attempt(() => jitsuIdentify(analyticsIdentity(session)))
  if (session.isSetStackRoot) attempt(() => openSession(countryLng, session, loggedInData))
}

/** The web host on the screen sees the flag rise and completes the log-out, which ends in a restart. */
export function logoutSaga(dispatch: AppDispatch): void {
  try {
    dispatch({ type: ActionTypes.LOGOUT_WEB_WORK })
  } catch (error) {
    reportFailure('The log-out did not begin', error)
  }
}

function crashReportUser({ loggedInUser_ID, loggedInUser_Details }: StoredSession) {
  const { restaurant_id, restaurant_name, user_name, user_type, restaurant_settings } = loggedInUser_Details ?? {}
  const is_realm_enabled = Boolean(restaurant_settings?.global?.is_realm_enabled)
  return { id: loggedInUser_ID, restaurant_id, restaurant_name, user_name, user_type, is_realm_enabled }
}

function analyticsIdentity({ loggedInUser_Details }: StoredSession) {
  const anonymous_id = device.platform === 'ios' ? Config.kRNR : Config.kRNRA
  return { id: loggedInUser_Details?.restaurant_id, anonymous_id }
}

/** Neither the crash reporter nor analytics may keep staff from working. */
function attempt(step: () => void): void {
  try {
    step()
  } catch (error) {
    reportFailure('A step of the log-in failed', error)
  }
}
