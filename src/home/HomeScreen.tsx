import { StyleSheet, View } from 'react-native'
import { isOpenStay } from '../access/attendance'
import { lockDevice } from '../access/lockDevice'
import { restaurantIdleTime } from '../access/lockTimes'
import { UpdateDeviceInfo } from '../access/UpdateDeviceInfo'
import { UserInactivity } from '../access/UserInactivity'
import { useTimeoutHandler } from '../access/useTimeoutHandler'
import { isRunningOrder } from '../common/orderStatus'
import { Colors, font, h, m, Styles, v } from '../common/theme'
import { RealmComponent } from '../database'
import type { ScreenProps } from '../platform/navigation'
import { PopupHost } from '../shared/PopupHost'
import { ActionTypes, useAppDispatch, useAppSelector, type StoredSession } from '../store'
import { CustomButton, MyAppText, NoInternetBannerUI, useString } from '../ui'
import { popups } from './popups'
import { useHomeServices } from './useHomeServices'

interface HomeScreenProps extends ScreenProps {
  /** The session as it is stored. */
  loggedInData: string
}

/** The restaurant at a glance. Everything in database mode runs while this screen is at the root. */
export function HomeScreen({ loggedInData }: HomeScreenProps) {
  const session: StoredSession = JSON.parse(loggedInData)
  const idleTime = useAppSelector(restaurantIdleTime)
  const isRegistrationDue = useAppSelector(
    ({ realmReducer: { isDeviceEntryUpdate, restaurantDetail, restaurantDevicesSyncStatus } }) =>
      !isDeviceEntryUpdate && restaurantDetail !== null && restaurantDevicesSyncStatus,
  )
  const askStillThere = useTimeoutHandler()
  useHomeServices(session)

  return (
    <UserInactivity timeForInactivity={idleTime} onAction={askStillThere}>
      <RealmComponent loggedInHQ_ID_Local={session.loggedInHQ_ID} />
      {isRegistrationDue && <UpdateDeviceInfo />}
      <View style={Styles.containerWhiteBg}>
        <NoInternetBannerUI />
        <TopBar />
        <Figures />
      </View>
      <PopupHost popups={popups} />
    </UserInactivity>
  )
}

function TopBar() {
  const string = useString()
  const dispatch = useAppDispatch()
  const restaurant = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail?.name)
  const staff = useAppSelector(({ dashboard }) => dashboard.staffDetails?.user_name)
  const isLockEnabled = useAppSelector(({ dashboard }) => dashboard.lockScreenEnabled)
  const askLogout = () => dispatch({ type: ActionTypes.SET_OFFLINE_LOGOUT_CONFIRMATION_POPUP_VISIBLE, payload: true })
  return (
    <View style={styles.bar}>
      <View style={styles.names}>
        <MyAppText role="heading" numberOfLines={2} style={[styles.restaurant, font.bold]}>{restaurant}</MyAppText>
        <MyAppText numberOfLines={1}>{staff}</MyAppText>
      </View>
      {isLockEnabled && <CustomButton width={140} title={string('lockScreen')} onPress={() => lockDevice(dispatch)} />}
      <CustomButton outline type="danger" width={100} title={string('logout')} onPress={askLogout} />
    </View>
  )
}

function Figures() {
  const string = useString()
  const openOrders = useAppSelector(({ realmReducer }) => realmReducer.orderList.filter(isRunningOrder).length)
  const staffOnDuty = useAppSelector(
    ({ realmReducer: { restaurantDetail, staffAttendanceList } }) =>
      staffAttendanceList.filter((stay) => isOpenStay(stay) && stay.restaurant_id === restaurantDetail?.id).length,
  )
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  return (
    <View style={styles.figures}>
      <Figure title={string('openOrders')} value={openOrders} />
      <Figure title={string('staffOnDuty')} value={staffOnDuty} />
      <Figure title={string('connection')} value={string(isOnline ? 'online' : 'offline')} />
    </View>
  )
}

function Figure({ title, value }: { title: string; value: number | string }) {
  return (
    <View role="group" aria-label={title} style={styles.figure}>
      <MyAppText style={[styles.value, font.bold]}>{value}</MyAppText>
      <MyAppText>{title}</MyAppText>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: h(12),
    paddingHorizontal: h(16),
    paddingVertical: v(12),
    borderBottomWidth: 1,
    borderBottomColor: Colors.borderColor,
  },
  names: { flex: 1 },
  restaurant: { fontSize: m(22), color: Colors.black },
  figures: { flexDirection: 'row', flexWrap: 'wrap', gap: h(16), padding: h(16) },
  figure: {
    flexGrow: 1,
    minWidth: h(200),
    alignItems: 'center',
    gap: v(4),
    paddingVertical: v(32),
    borderRadius: m(12),
    backgroundColor: Colors.headerFooterBg,
  },
  value: { fontSize: m(40), color: Colors.black },
})
