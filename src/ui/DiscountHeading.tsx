// The app itself doesn't use this widget.

import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, h, v } from '../common/theme'
import { MyAppText } from './MyAppText'

/** The band that titles a section inside a popup. */
export function DiscountHeading({ heading, styles: own }: { heading?: string; styles?: StyleProp<ViewStyle> }) {
  return (
    <View style={[styles.band, own]}>
      <MyAppText>{heading}</MyAppText>
    </View>
  )
}

const styles = StyleSheet.create({
  band: {
    height: v(48),
    justifyContent: 'center',
    paddingHorizontal: h(16),
    backgroundColor: Colors.lightBlueColor,
  },
})
