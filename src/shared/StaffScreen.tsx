import { useContext, type ReactNode } from 'react'
import { StyleSheet } from 'react-native'
import { AuthenticationPopup } from '../access/AuthenticationPopup'
import { restaurantIdleTime } from '../access/lockTimes'
import { UserInactivity } from '../access/UserInactivity'
import { useTimeoutHandler } from '../access/useTimeoutHandler'
import { isTablet, Styles, u } from '../common/theme'
import { ShownScreen } from '../platform/shownScreen'
import { useNotices } from '../print/notices'
import { NotPrinted } from '../print/NotPrinted'
import { useAppSelector } from '../store'
import { BoardsOverScreen, NoInternetBannerUI, OfflineAdvice } from '../ui'
import { GiveBackNotice } from './GiveBackNotice'
import { PopupHost, type HostedPopup } from './PopupHost'

/**
 * Frames a screen that staff work on: it says when the device is offline and what they must deal with, asks for the PIN
 * of somebody who may do more, and leads to the lock when left alone.
 */
export function StaffScreen({ isLoaderActive, children }: { isLoaderActive?: boolean; children: ReactNode }) {
  const idleTime = useAppSelector(restaurantIdleTime)
  const isShown = useContext(ShownScreen)
  // What staff must deal with comes first, and leaves more of the screen free without advice beside it.
  const hasNotices = useNotices().length > 0
  const onTimeoutHandler = useTimeoutHandler()
  return (
    <UserInactivity
      timeForInactivity={idleTime}
      onAction={onTimeoutHandler}
      isLoaderActive={isLoaderActive}
      style={Styles.containerWhiteBg}
    >
      <NoInternetBannerUI />
      {children}
      <BoardsOverScreen>
        <GiveBackNotice />
        <NotPrinted />
        {!hasNotices && <OfflineAdvice style={isTablet && styles.advice} />}
      </BoardsOverScreen>
      {isShown && <PopupHost popups={questions} />}
    </UserInactivity>
  )
}

const questions: readonly HostedPopup[] = [['authenticationVisible', AuthenticationPopup, 'question']]

const styles = StyleSheet.create({
  // Beside the ways to pay, and over one column of orders.
  advice: { maxWidth: u(328) },
})
