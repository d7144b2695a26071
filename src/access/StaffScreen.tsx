import type { ReactNode } from 'react'
import { Styles } from '../common/theme'
import { NotPrinted } from '../print/NotPrinted'
import { useAppSelector } from '../store'
import { BoardsOverScreen, NoInternetBannerUI } from '../ui'
import { restaurantIdleTime } from './lockTimes'
import { UserInactivity } from './UserInactivity'
import { useTimeoutHandler } from './useTimeoutHandler'

/** Frames a screen that staff work on: it says when the device is offline, and leads to the lock when left alone. */
export function StaffScreen({ isLoaderActive, children }: { isLoaderActive?: boolean; children: ReactNode }) {
  const idleTime = useAppSelector(restaurantIdleTime)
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
        <NotPrinted />
      </BoardsOverScreen>
    </UserInactivity>
  )
}
