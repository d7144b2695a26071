import { ActionTypes, type AppStore, type StoredSession } from '../store'

/** Logs the present session in again with some fields replaced; it is stored anew, and the screen stays. */
export function changeSession({ getState, dispatch }: AppStore, change: Partial<StoredSession>): void {
  const { user } = getState()
  dispatch({
    type: ActionTypes.LOGIN,
    loggedInToken: user.loggedInToken,
    loggedInRealmToken: user.loggedInRealmToken,
    loggedInHQ_ID: user.loggedInHQ_ID,
    loggedInUser_ID: user.loggedInUser_ID,
    loggedInRole: user.loggedInRole,
    loggedInPermissions: user.loggedInPermissions,
    loggedInUser_Details: user.loggedInUser_Details,
    ...change,
    isSetStackRoot: false,
  })
}
