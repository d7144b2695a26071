import { useCallback, useEffect, useState } from 'react'
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, font, isTablet, m, Shadows, Styles, u, v } from '../common/theme'
import { after } from '../platform/timers'
import { ActionTypes, useAppDispatch, useAppSelector } from '../store'
import { ToolButton } from './Button'
import { Icon } from './Icon'
import { Row } from './layout'
import { MyAppText } from './MyAppText'
import { useString } from './useString'

/** Tells staff in one thin line that the device is offline. Its place is always kept, so that nothing moves by itself. */
export function NoInternetBannerUI() {
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  return <View style={styles.place}>{!isOnline && <ThinBanner />}</View>
}

/** Whoever has had it in sight for so long has read it, and works on with what lies under it. */
const readWithin = 10_000

/** What staff should know while the device is offline, until they have read or closed it. A phone shows less of it. */
export function OfflineAdvice({ style }: { style?: StyleProp<ViewStyle> }) {
  const string = useString()
  const dispatch = useAppDispatch()
  const isDue = useAppSelector(({ user }) => !user.netStatus && user.showBigBanner)
  const [isWhole, setWhole] = useState(isTablet)
  const close = useCallback(() => dispatch({ type: ActionTypes.SET_SHOW_BIG_BANNER, payload: false }), [dispatch])
  useEffect(() => (isDue ? after(readWithin, close) : undefined), [isDue, close])
  if (!isDue) return null
  return (
    <View role="status" style={[styles.advice, style]}>
      <Row gap={8}>
        <Icon name="offline" size={u(24)} color={Colors.white} />
        <MyAppText weight="bold" tone="white" style={[Styles.grow, styles.title]}>
          {string('noInternetBigBannerTitle')}
        </MyAppText>
        {!isTablet && (
          <ToolButton
            icon={isWhole ? 'up' : 'down'}
            label={string(isWhole ? 'less' : 'more')}
            color={Colors.white}
            onPress={() => setWhole(!isWhole)}
          />
        )}
        <ToolButton icon="close" label={string('close')} color={Colors.white} onPress={close} />
      </Row>
      <MyAppText tone="white" numberOfLines={isWhole ? undefined : 2} style={styles.text}>
        {advice.map((key) => string(key)).join('\n')}
      </MyAppText>
    </View>
  )
}

function ThinBanner() {
  const string = useString()
  return (
    <View role="status" style={styles.thin}>
      <MyAppText numberOfLines={1} style={styles.line}>
        <MyAppText style={[styles.line, font.bold]}>{string('noInternetBannerTitle')}</MyAppText>
        {string('noInternetBannerSubTitle')}
      </MyAppText>
    </View>
  )
}

const advice = ['noInternetBigBannerSubTitle1', 'noInternetBigBannerSubTitle2', 'noInternetBigBannerSubTitle3'] as const

const styles = StyleSheet.create({
  place: { height: v(20), zIndex: 10, borderBottomWidth: 1, borderColor: Colors.line, backgroundColor: Colors.mist },
  advice: {
    paddingLeft: u(12),
    paddingBottom: u(12),
    borderRadius: u(8),
    backgroundColor: Colors.voidSectionBorderColor,
    boxShadow: Shadows.over,
  },
  title: { fontSize: m(20) },
  text: { paddingRight: u(12), fontSize: m(15) },
  thin: {
    height: v(20),
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.voidSectionBorderColor,
  },
  line: { fontSize: m(14), color: Colors.white },
})
