import { useContext, type ReactNode } from 'react'
import { AuthenticationPopup } from '../access/AuthenticationPopup'
import { restaurantIdleTime } from '../access/lockTimes'
import { UserInactivity } from '../access/UserInactivity'
import { useTimeoutHandler } from '../access/useTimeoutHandler'
import { Styles } from '../common/theme'
import { ShownScreen } from '../platform/shownScreen'
import { useAppSelector } from '../store'
import { PopupHost, type HostedPopup } from './PopupHost'

/** Frames a screen that staff work on: it asks for the PIN of somebody who may do more, and leads to the lock when left alone. */
export function StaffScreen({ isLoaderActive, children }: { isLoaderActive?: boolean; children: ReactNode }) {
  const idleTime = useAppSelector(restaurantIdleTime)
  const isShown = useContext(ShownScreen)
  const onTimeoutHandler = useTimeoutHandler()
  return (
    <UserInactivity
      timeForInactivity={idleTime}
      onAction={onTimeoutHandler}
      isLoaderActive={isLoaderActive}
      style={Styles.containerWhiteBg}
    >
      {children}
      {isShown && <PopupHost popups={questions} />}
    </UserInactivity>
  )
}

const questions: readonly HostedPopup[] = [['authenticationVisible', AuthenticationPopup, 'question']]
