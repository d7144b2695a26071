import { useAppDispatch, useAppSelector } from '../store'
import { setPopupVisible } from '../store/popup'
import { Popup, useString } from '../ui'
import { Otp } from './Otp'

/** Comes up when somebody does what only others may do; one of these can allow it with their PIN. */
export function AuthenticationPopup() {
  const string = useString()
  const dispatch = useAppDispatch()
  const isOpen = useAppSelector(({ popup }) => popup.authenticationVisible)
  const close = () => dispatch(setPopupVisible('authenticationVisible', false))
  if (!isOpen) return null
  return (
    <Popup width={669} title={string('authenticationNeeded')} onClose={close}>
      <Otp
        checkManagerRoleAndPermissionsAccess
        heading={string('pin4')}
        subHeading={string('notAuthorisedMsg')}
        onSuccessHandler={close}
      />
    </Popup>
  )
}
