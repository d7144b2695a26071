import { authActions } from '../access/permissions'
import { ActionTypes, watchFlags, type AppStore, type RootState } from '../store'
import { setPopupVisible } from '../store/popup'
import { onAuthGrant } from './onAuthGrant'

/**
 * Does what only some may do: at once, or after the PIN of somebody who may allow it. The PIN serves this one action.
 * Closing the question, another refused action and a change of staff call it off.
 */
export function withPermission(store: AppStore, action: keyof typeof authActions, run: () => void): void {
  const permission = authActions[action]
  const opener = staffOnDuty(store.getState())
  const { staffDetails, lockScreenEnabled } = store.getState().dashboard
  const { rolePermissions } = store.getState().realmReducer
  if (onAuthGrant(store.dispatch, staffDetails, rolePermissions, permission, lockScreenEnabled)) return run()
  store.dispatch({ type: ActionTypes.ACTION_AFTER_AUTH, payload: permission })

  const isOurs = ({ dashboard }: RootState) => dashboard.actionAfterAuth === permission
  const isSameStaff = (state: RootState) => staffOnDuty(state) === opener
  const isAnswered = (state: RootState) =>
    !isOurs(state) || !isSameStaff(state) || state.dashboard.isAuthForAction || !state.popup.authenticationVisible

  const stop = watchFlags(store, { isAnswered }, () => {
    stop()
    const state = store.getState()
    if (!isOurs(state)) return
    store.dispatch({ type: ActionTypes.CLEAR_AUTH_ACTION })
    store.dispatch(setPopupVisible('authenticationVisible', false))
    if (state.dashboard.isAuthForAction && isSameStaff(state)) run()
  })
}

/** Changes when somebody else signs in, and when whoever is on duty is dismissed. */
export const staffOnDuty = ({ dashboard: { staffDetails } }: RootState): string =>
  `${staffDetails?.user_id} ${staffDetails?.status}`
