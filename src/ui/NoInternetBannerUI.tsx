import { StyleSheet, View } from 'react-native'
import { Colors, h, m, v } from '../common/theme'
import { ActionTypes, useAppDispatch, useAppSelector } from '../store'
import { useFont } from './font'
import { Icon } from './Icon'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'
import { useString } from './useString'

/** Tells staff that the device is offline: with advice until they close it, then in one thin line. */
export function NoInternetBannerUI() {
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  const isBig = useAppSelector(({ user }) => user.showBigBanner)
  if (isOnline) return null
  return isBig ? <BigBanner /> : <ThinBanner />
}

function BigBanner() {
  const string = useString()
  const dispatch = useAppDispatch()
  const bold = useFont('Bold')
  return (
    <View role="status" style={[styles.banner, styles.big]}>
      <Icon name="offline" size={h(48)} color={Colors.white} />
      <View style={styles.texts}>
        <MyAppText style={[styles.title, bold]}>{string('noInternetBigBannerTitle')}</MyAppText>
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
  const bold = useFont('Bold')
  return (
    <View role="status" style={[styles.banner, styles.thin]}>
      <MyAppText numberOfLines={1} style={styles.line}>
        <MyAppText style={[styles.line, bold]}>{string('noInternetBannerTitle')}</MyAppText>
        {string('noInternetBannerSubTitle')}
      </MyAppText>
    </View>
  )
}

const advice = ['noInternetBigBannerSubTitle1', 'noInternetBigBannerSubTitle2', 'noInternetBigBannerSubTitle3'] as const

const styles = StyleSheet.create({
  banner: { width: '100%', flexDirection: 'row', backgroundColor: Colors.voidSectionBorderColor },
  big: { minHeight: v(128), alignItems: 'center', paddingLeft: h(24), paddingVertical: v(8) },
  texts: { flex: 1, marginLeft: h(24) },
  title: { marginBottom: v(4), fontSize: m(20), color: Colors.white },
  advice: { fontSize: m(15), color: Colors.white },
  close: { alignSelf: 'flex-start', padding: h(12) },
  thin: { height: v(20), alignItems: 'center', justifyContent: 'center' },
  line: { fontSize: m(14), color: Colors.white },
})
