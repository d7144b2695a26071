import { ActionTypes, useAppDispatch, useAppSelector } from '../store'
import { Button, Question, useString } from '../ui'

/** Asks before the device logs out, and warns when it is offline. */
export function OfflineLogoutConfirmationPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  const isOpen = useAppSelector(({ user }) => user.offlineLogoutConfirmationPopupVisible)
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  const close = () => dispatch({ type: ActionTypes.SET_OFFLINE_LOGOUT_CONFIRMATION_POPUP_VISIBLE, payload: false })
  const logOut = () => dispatch({ type: ActionTypes.LOGOUT })
  if (!isOpen) return null
  return (
    <Question
      band
      width={500}
      icon="logout"
      tone="red"
      heading={string('logout')}
      headingSize={28}
      text={string(isOnline ? 'areYouSure' : 'offlineLogoutSubHeading')}
      onClose={close}
      footer={
        <>
          <Button main grow kind="outline" title={string('continueLoggingOut')} onPress={logOut} />
          <Button main grow title={string('goBack')} onPress={close} />
        </>
      }
    />
  )
}
