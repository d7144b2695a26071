import { navigation } from '../platform/navigation'
import { ActionTypes, isOpen, unlockToHome, type AppStore } from '../store'

const entry = 'on duty before the reload'

/** For `npm run dev`: a window that reloads after an edit asks for no PIN, as whoever was on duty still is. */
export function stayOnDuty({ getState, dispatch }: AppStore): void {
  const id = sessionStorage.getItem(entry)
  const stop = navigation.onAppear(() => {
    if (!isOpen('LockScreen')) return
    stop()
    window.addEventListener('pagehide', () => {
      const onDuty = isOpen('LockScreen') ? null : getState().dashboard.staffDetails
      sessionStorage.setItem(entry, onDuty?._id ?? '')
    })
    const staff = getState().realmReducer.restaurantUserList.find(({ _id }) => _id === id)
    if (!staff) return
    dispatch({ type: ActionTypes.SET_STAFF_DETAILS, payload: staff })
    dispatch({ type: ActionTypes.SET_HIDDEN, payload: false })
    unlockToHome()
  })
}
