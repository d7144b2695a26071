import type { authActions } from '../access/permissions'
import { ActionTypes, watchFlags, type AppStore, type RootState } from '../store'
import { setPopupVisible, type PopupFlag } from '../store/popup'
import { staffOnDuty, withPermission } from './withPermission'

interface Opening {
  /** The order that the popup acts on until it closes, whatever is selected meanwhile. */
  orderId?: string | null
  /** What it takes to open it. Such a popup closes when its staff member leaves the device, or the restaurant. */
  permission?: keyof typeof authActions
  /** It goes on from a popup that took a permission: nobody is asked again, and it closes as that one would. */
  isGranted?: boolean
  /** Runs after the grant and before the popup shows: the place to store what else it is about. */
  prepare?(): void
}

/** Opens a popup for what was pressed, at once or after a manager's PIN. Lowering its flag closes it. */
export function openPopup(store: AppStore, flag: PopupFlag, opening: Opening): void {
  const { orderId, permission, isGranted = !!permission, prepare } = opening
  const open = () => {
    prepare?.()
    store.dispatch({ type: ActionTypes.SET_POPUP_ORDER, payload: { flag, orderId } })
    store.dispatch(setPopupVisible(flag, true))

    const opener = staffOnDuty(store.getState())
    const isOver = (state: RootState) => !state.popup[flag] || (isGranted && staffOnDuty(state) !== opener)
    const stop = watchFlags(store, { isOver }, () => {
      stop()
      store.dispatch(setPopupVisible(flag, false))
      store.dispatch({ type: ActionTypes.SET_POPUP_ORDER, payload: { flag, orderId: null } })
    })
  }
  if (permission) withPermission(store, permission, open)
  else open()
}
