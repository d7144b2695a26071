import { useEffect, useLayoutEffect, useState, type ReactNode } from 'react'
import { ScrollView, StyleSheet } from 'react-native'
import { openStay } from '../../common/attendance'
import { isTablet } from '../../common/screen'
import { Colors, h, Styles, v } from '../../common/theme'
import { useBackPress } from '../../platform/backPress'
import { useWhileShown } from '../../platform/shownScreen'
import { ActionTypes, useAppDispatch, useAppSelector, useAppStore, type AppDispatch } from '../../store'
import { PopupBoundary } from '../../ui'
import { OfflineLogoutConfirmationPopup } from '../OfflineLogoutConfirmationPopup'
import { UserInactivity } from '../UserInactivity'
import { ClockInOutPopup } from './ClockInOutPopup'
import { LockFooter } from './LockFooter'
import { PinSection } from './PinSection'
import { RestaurantDetailsSection } from './RestaurantDetailsSection'
import { takeNewVersion } from './takeNewVersion'

/** How long nobody may touch what they have typed, in milliseconds. */
const pinStays = 30_000

/** Where staff tell the device who is working on it. `notices` can be read meanwhile. */
export function LockScreen({ notices }: { notices?: ReactNode }) {
  // The popup stays what it was opened as, also after the records have changed with its own entry.
  const [popup, setPopup] = useState<{ mayClockIn: boolean } | null>(null)
  const mayClockIn = useClockState(popup !== null)
  const isLogoutAsked = useAppSelector(({ user }) => user.offlineLogoutConfirmationPopupVisible)
  const dispatch = useAppDispatch()
  const isCovered = popup !== null || isLogoutAsked
  useLayoutEffect(() => startAfresh(dispatch), [dispatch])
  // A PIN that was left there would let in whoever comes next in its owner's name, or clock its owner out.
  const forgetPin = () => {
    dispatch({ type: ActionTypes.CLEAR_PIN })
    setPopup(null)
  }
  const closePopups = () => {
    startAfresh(dispatch)
    setPopup(null)
  }
  const store = useAppStore()
  useWhileShown(() => takeNewVersion(store))
  // Back would uncover the work of whoever was here last, with their rights.
  useBackPress(() => true)

  return (
    <UserInactivity timeForInactivity={pinStays} onAction={forgetPin} style={Styles.containerWhiteBg}>
      <ScrollView contentContainerStyle={styles.content}>
        <RestaurantDetailsSection>{notices}</RestaurantDetailsSection>
        <PinSection mayClockIn={mayClockIn} openClockPopup={() => setPopup({ mayClockIn })} isCovered={isCovered} />
      </ScrollView>
      <LockFooter />
      <PopupBoundary isOpen={isCovered} close={closePopups}>
        {isLogoutAsked && <OfflineLogoutConfirmationPopup />}
        {popup && <ClockInOutPopup mayClockIn={popup.mayClockIn} close={forgetPin} />}
      </PopupBoundary>
    </UserInactivity>
  )
}

/** Takes away what the last person left behind: typed digits and a log-out that nobody confirmed. */
function startAfresh(dispatch: AppDispatch): void {
  dispatch({ type: ActionTypes.CLEAR_PIN })
  dispatch({ type: ActionTypes.SET_OFFLINE_LOGOUT_CONFIRMATION_POPUP_VISIBLE, payload: false })
}

/** Whether the staff member on duty may clock in; otherwise they are clocked in, and the next entry ends that stay. */
function useClockState(isPopupOpen: boolean): boolean {
  const dispatch = useAppDispatch()
  const staff = useAppSelector(({ dashboard }) => dashboard.staffDetails)
  const records = useAppSelector(({ realmReducer }) => realmReducer.staffAttendanceList)
  const stay = staff && openStay(records, staff)
  useEffect(() => {
    if (isPopupOpen) return
    dispatch({ type: ActionTypes.SET_STAFF_ATTENDANCE_LAST_RECORD, payload: stay })
    dispatch({ type: ActionTypes.SET_STAFF_ATTENDANCE_CLOCK_STATE, payload: !stay })
  }, [isPopupOpen, staff, stay, dispatch])
  return !stay
}

const styles = StyleSheet.create({
  content: {
    flexGrow: 1,
    flexDirection: isTablet ? 'row' : 'column',
    alignItems: 'center',
    justifyContent: 'space-evenly',
    gap: v(8),
    paddingHorizontal: h(16),
    backgroundColor: Colors.white,
  },
})
