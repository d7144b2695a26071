import type { ReactNode } from 'react'
import { Image, StyleSheet, View } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { isTablet } from '../../common/screen'
import { Colors, font, h, m, v } from '../../common/theme'
import { getDateTimeInFormat } from '../../common/time'
import { getCompleteImageUrl } from '../../platform/images'
import { useAppSelector } from '../../store'
import { MyAppText } from '../../ui'
import { dateLine } from '../localDate'
import { useClock } from '../useClock'

/** Whose counter this is, and what time it is there. What lies over it leaves the keys for the PIN free. */
export function RestaurantDetailsSection({ children }: { children?: ReactNode }) {
  const restaurant = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail)
  const logo = getCompleteImageUrl(AppConstants.krestaurantImage, restaurant?.logo)
  return (
    <View style={styles.half}>
      {logo && <Image source={{ uri: logo }} style={styles.logo} />}
      <MyAppText role="heading" style={[styles.name, font.bold]}>
        {restaurant?.name}
      </MyAppText>
      {restaurant?.settings?.global?.partnership === AppConstants.kboost && <PartnerBadge />}
      <Clock />
      <View style={styles.over}>{children}</View>
    </View>
  )
}

function PartnerBadge() {
  return <MyAppText style={[styles.badge, font.bold]}>boost</MyAppText>
}

function Clock() {
  const language = useAppSelector(({ user }) => user.language)
  const time = useClock()
  return (
    <>
      <MyAppText money center weight="light" style={styles.time}>
        {getDateTimeInFormat(time, 'h:mm A')}
      </MyAppText>
      <MyAppText style={styles.date}>{dateLine(time, language)}</MyAppText>
    </>
  )
}

const styles = StyleSheet.create({
  half: {
    width: isTablet ? '50%' : '100%',
    flexGrow: 1,
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
  },
  logo: { width: m(50), height: m(50), borderRadius: m(25), backgroundColor: Colors.lightGrayColor },
  name: { marginTop: v(12), fontSize: m(24), textAlign: 'center', color: Colors.black },
  badge: {
    marginTop: v(6),
    paddingHorizontal: h(12),
    paddingVertical: v(2),
    borderRadius: m(12),
    fontSize: m(15),
    color: Colors.white,
    backgroundColor: Colors.danger,
  },
  time: {
    marginTop: v(isTablet ? 32 : 4),
    fontSize: m(isTablet ? 80 : 48),
    color: Colors.black,
  },
  date: { fontSize: m(isTablet ? 22 : 18) },
  over: { position: 'absolute', top: 0, left: -h(16), right: isTablet ? h(16) : -h(16), height: '100%' },
})
