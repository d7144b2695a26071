import { StyleSheet, View } from 'react-native'
import { topLine } from '../common/screen'
import { Colors, font, isTablet } from '../common/theme'
import { useAppSelector } from '../store'
import { MyAppText } from './MyAppText'
import { Touchable } from './Touchable'
import { useString } from './useString'

interface NoInternetBannerUIProps {
  /** Shows and hides what staff should know while the device is offline. */
  onPress?(): void
  isUnfolded?: boolean
}

/** Tells staff in one line that the device is offline. Its place is always kept, so that nothing moves by itself. */
export function NoInternetBannerUI({ onPress, isUnfolded }: NoInternetBannerUIProps) {
  const string = useString()
  const isOnline = useAppSelector(({ user }) => user.netStatus)
  return (
    <View style={styles.place}>
      {!isOnline && (
        <View role="status">
          <Touchable disabled={!onPress} aria-expanded={isUnfolded} onPress={onPress} style={styles.line}>
            <MyAppText numberOfLines={1} style={styles.text}>
              <MyAppText style={[styles.text, font.bold]}>{string('noInternetBannerTitle')}</MyAppText>
              {string('noInternetBannerSubTitle')}
            </MyAppText>
          </Touchable>
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  place: { height: topLine, borderBottomWidth: 1, borderColor: Colors.line, backgroundColor: Colors.mist },
  line: {
    height: topLine,
    minHeight: topLine,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.voidSectionBorderColor,
  },
  text: { fontSize: isTablet ? 13.5 : 12.7, lineHeight: 20, color: Colors.white },
})
