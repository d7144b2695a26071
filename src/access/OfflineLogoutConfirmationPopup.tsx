import { useState } from 'react'
import { leaveBehind, leftBehind } from '../database'
import { useWhileShown } from '../platform/shownScreen'
import { every } from '../platform/timers'
import { ActionTypes, useAppDispatch, useAppSelector, useAppStore } from '../store'
import { Button, Question, useString } from '../ui'
import { useLogOut } from './useLogOut'

/** Asks before the device logs out, and tells what speaks against it at this moment. */
export function OfflineLogoutConfirmationPopup() {
  const isOpen = useAppSelector(({ user }) => user.offlineLogoutConfirmationPopupVisible)
  return isOpen ? <LogoutQuestion /> : null
}

function LogoutQuestion() {
  const string = useString()
  const dispatch = useAppDispatch()
  const store = useAppStore()
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  const left = useLeftBehind(isOnline)
  const { isLeaving, hasLeft, logOut } = useLogOut()
  const close = () => dispatch({ type: ActionTypes.SET_OFFLINE_LOGOUT_CONFIRMATION_POPUP_VISIBLE, payload: false })
  const reasons = [!isOnline && string('offlineLogoutSubHeading'), left].filter(Boolean)
  const leave = () => {
    if (!reasons.length) return void logOut()
    leaveBehind(store)
    dispatch({ type: ActionTypes.LOGOUT })
  }
  return (
    <Question
      band
      width={500}
      icon="logout"
      tone="red"
      heading={string('logout')}
      headingSize={28}
      text={reasons.join('\n') || string('areYouSure')}
      // The restart would take away what somebody does before it.
      onClose={hasLeft ? undefined : close}
      loading={hasLeft}
      footer={
        <>
          <Button
            // Another button once there are reasons: a finger on its way to the first one can't have read them.
            key={reasons.length ? 'despite' : 'plain'}
            main
            grow
            kind="outline"
            busy={isLeaving}
            title={string('continueLoggingOut')}
            onPress={leave}
          />
          <Button main grow title={string('goBack')} onPress={close} />
        </>
      }
    />
  )
}

/** Online, most of it is at the server before anybody has read of it. */
function useLeftBehind(isOnline: boolean): string {
  const store = useAppStore()
  const [left, setLeft] = useState(() => (isOnline ? '' : leftBehind(store)))
  useWhileShown(() => every(500, () => setLeft(leftBehind(store))))
  return left
}
