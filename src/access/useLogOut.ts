import { useEffect, useRef, useState } from 'react'
import { leftBehind, untilNothingIsLeft } from '../database'
import { ActionTypes, useAppSelector, useAppStore } from '../store'

/** A device that has just come back online reaches the server within some seconds. */
const patience = 8000

/**
 * Logs out once the server and the kitchen have all that was done here. If they can't get it, or nobody could log in
 * again, staff are asked.
 */
export function useLogOut() {
  const store = useAppStore()
  const [isLeaving, setIsLeaving] = useState(false)
  /** Only the restart is still to come. Without a server that takes some seconds. */
  const hasLeft = useAppSelector(({ user }) => user.logoutWebWorkInitiate)
  const isShown = useRef(true)
  useEffect(() => {
    isShown.current = true
    return () => void (isShown.current = false)
  }, [])
  const logOut = async () => {
    setIsLeaving(true)
    if (store.getState().user.netStatus) await untilNothingIsLeft(store, patience, () => isShown.current)
    if (!isShown.current) return
    setIsLeaving(false)
    if (store.getState().user.netStatus && !leftBehind(store)) store.dispatch({ type: ActionTypes.LOGOUT })
    else store.dispatch({ type: ActionTypes.SET_OFFLINE_LOGOUT_CONFIRMATION_POPUP_VISIBLE, payload: true })
  }
  return { isLeaving, hasLeft, logOut }
}
