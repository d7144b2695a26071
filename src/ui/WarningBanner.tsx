/*
 * Draws a bordered box with a heading and, unless it is missing or empty, a smaller line under it.
 * The alert role lets screen readers announce it. The box narrows with its parent and grows in
 * height with its text.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, font, h, m, v } from '../common/theme'
import { MyAppText } from './MyAppText'

export function WarningBanner({ heading, subHeading }: { heading: string; subHeading?: string }) {
  return (
    <View role="alert" style={styles.box}>
      <MyAppText style={font.medium}>{heading}</MyAppText>
      {!!subHeading && <MyAppText style={styles.subHeading}>{subHeading}</MyAppText>}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    width: h(420),
    maxWidth: '100%',
    minHeight: v(54),
    justifyContent: 'center',
    paddingHorizontal: h(12),
    paddingVertical: v(8),
    borderWidth: h(1),
    borderRadius: h(4),
    borderColor: Colors.errorBorder,
    backgroundColor: Colors.errorBackground,
  },
  subHeading: { marginTop: v(2), fontSize: m(12) },
})
