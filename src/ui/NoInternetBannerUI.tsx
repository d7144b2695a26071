import { StyleSheet, View } from 'react-native'
import { Colors, font, h, isTablet, m, v } from '../common/theme'
import { ActionTypes, useAppDispatch, useAppSelector } from '../store'
import { Icon } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'
import { useString } from './useString'

/**
 * Tells staff that the device is offline: with advice until they close it, then in one thin line. The line's place is
 * always kept and the advice lies over the page, so that nothing moves under a finger when the network drops.
 */
export function NoInternetBannerUI() {
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  const isBig = useAppSelector(({ user }) => user.showBigBanner)
  return <View style={styles.place}>{!isOnline && (isBig ? <BigBanner /> : <ThinBanner />)}</View>
}

function BigBanner() {
  const string = useString()
  const dispatch = useAppDispatch()
  return (
    <View role="status" style={[styles.banner, styles.big]}>
      <Icon name="offline" size={h(isTablet ? 48 : 32)} color={Colors.white} />
      <View style={styles.texts}>
        <MyAppText style={[styles.title, font.bold]}>{string('noInternetBigBannerTitle')}</MyAppText>
        {advice.map((key) => (
          <MyAppText key={key} style={styles.advice}>
            {string(key)}
          </MyAppText>
        ))}
      </View>
      <Touchable
        aria-label={string('close')}
        onPress={() => dispatch({ type: ActionTypes.SET_SHOW_BIG_BANNER, payload: false })}
        style={styles.close}
      >
        <Icon name="close" size={h(24)} color={Colors.white} />
      </Touchable>
    </View>
  )
}

function ThinBanner() {
  const string = useString()
  return (
    <View role="status" style={[styles.banner, styles.thin]}>
      <MyAppText numberOfLines={1} style={styles.line}>
        <MyAppText style={[styles.line, font.bold]}>{string('noInternetBannerTitle')}</MyAppText>
        {string('noInternetBannerSubTitle')}
      </MyAppText>
    </View>
  )
}

const advice = ['noInternetBigBannerSubTitle1', 'noInternetBigBannerSubTitle2', 'noInternetBigBannerSubTitle3'] as const

/** On a phone every line more would cover the PIN's dots, so the advice takes all the width there is. */
const gap = h(isTablet ? 24 : 12)

const styles = StyleSheet.create({
  place: { height: v(20), zIndex: 10, borderBottomWidth: 1, borderColor: Colors.line, backgroundColor: Colors.mist },
  banner: { position: 'absolute', width: '100%', flexDirection: 'row', backgroundColor: Colors.voidSectionBorderColor },
  big: { minHeight: v(128), alignItems: 'center', paddingHorizontal: gap, paddingVertical: v(8) },
  texts: { flex: 1, marginLeft: gap },
  title: { marginRight: h(40), marginBottom: v(4), fontSize: m(20), color: Colors.white },
  advice: { fontSize: m(15), color: Colors.white },
  close: { position: 'absolute', top: 0, right: 0, alignItems: 'flex-end', padding: h(12) },
  thin: { height: v(20), alignItems: 'center', justifyContent: 'center' },
  line: { fontSize: m(14), color: Colors.white },
})
