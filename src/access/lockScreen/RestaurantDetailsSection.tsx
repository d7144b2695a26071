import { Image, StyleSheet, View } from 'react-native'
import { AppConstants } from '../../common/appConstants'
import { isTablet } from '../../common/screen'
import { Colors, font, h, m, v } from '../../common/theme'
import { getDateTimeInFormat } from '../../common/time'
import { getCompleteImageUrl } from '../../platform/images'
import { useNotices } from '../../print/notices'
import { NotPrintedMessage } from '../../print/NotPrinted'
import { useAppSelector } from '../../store'
import { MyAppText } from '../../ui'
import { dateLine } from '../localDate'
import { useClock } from '../useClock'

/** Whose counter this is, and what time it is there. */
export function RestaurantDetailsSection() {
  const restaurant = useAppSelector(({ realmReducer }) => realmReducer.restaurantDetail)
  const isCovered = useNotices().length > 0 && !isTablet
  const logo = getCompleteImageUrl(AppConstants.krestaurantImage, restaurant?.logo)
  return (
    <View style={[styles.half, isCovered && styles.covered]}>
      {logo && <Image source={{ uri: logo }} style={styles.logo} />}
      <MyAppText role="heading" style={[styles.name, font.bold]}>
        {restaurant?.name}
      </MyAppText>
      {restaurant?.settings?.global?.partnership === AppConstants.kboost && <PartnerBadge />}
      <View style={styles.clock}>
        <Clock />
        {isTablet && <NotPrintedMessage style={styles.belowClock} />}
      </View>
      {isCovered && <NotPrintedMessage style={styles.cover} />}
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
  half: { width: isTablet ? '50%' : '100%', flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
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
  clock: { alignSelf: 'stretch', alignItems: 'center' },
  // Nothing here can be pressed, and nothing moves when the message comes. A phone has room for it alone.
  belowClock: { position: 'absolute', top: '100%', width: '100%', maxWidth: h(440), marginTop: v(24) },
  covered: { visibility: 'hidden' } as object,
  cover: { position: 'absolute', width: '100%', ...({ visibility: 'visible' } as object) },
})
