import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, font, isTablet, m, Styles, u, v } from '../common/theme'
import { ActionTypes, useAppDispatch, useAppSelector } from '../store'
import { ToolButton } from './Button'
import { Icon } from './Icon'
import { gutter, Row } from './layout'
import { MyAppText } from './MyAppText'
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

/** It covers a screen's title bar and no more: on a phone the advice is folded until staff ask for all of it. */
function BigBanner() {
  const string = useString()
  const dispatch = useAppDispatch()
  const [isWhole, setWhole] = useState(isTablet)
  const close = () => dispatch({ type: ActionTypes.SET_SHOW_BIG_BANNER, payload: false })
  return (
    <View role="status" style={[styles.banner, styles.big]}>
      {isTablet && <Icon name="offline" size={u(48)} color={Colors.white} />}
      <View style={Styles.grow}>
        <Row gap={8} style={!isTablet && styles.besideTools}>
          {!isTablet && <Icon name="offline" size={u(24)} color={Colors.white} />}
          <MyAppText weight="bold" tone="white" style={styles.title}>
            {string('noInternetBigBannerTitle')}
          </MyAppText>
        </Row>
        <MyAppText tone="white" numberOfLines={isWhole ? undefined : 2} style={styles.advice}>
          {advice.map((key) => string(key)).join('\n')}
        </MyAppText>
      </View>
      <Row style={styles.tools}>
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

const styles = StyleSheet.create({
  place: { height: v(20), zIndex: 10, borderBottomWidth: 1, borderColor: Colors.line, backgroundColor: Colors.mist },
  banner: { position: 'absolute', width: '100%', flexDirection: 'row', backgroundColor: Colors.voidSectionBorderColor },
  big: {
    minHeight: v(20) + u(isTablet ? 80 : 64),
    alignItems: 'center',
    gap: gutter,
    paddingHorizontal: gutter,
    ...(isTablet ? { paddingRight: u(56) } : { paddingBottom: u(6) }),
  },
  besideTools: { minHeight: u(42), paddingRight: u(80) },
  title: { fontSize: m(20) },
  advice: { fontSize: m(15) },
  tools: { position: 'absolute', top: 0, right: 0 },
  thin: { height: v(20), alignItems: 'center', justifyContent: 'center' },
  line: { fontSize: m(14), color: Colors.white },
})
