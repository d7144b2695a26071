/*
 * Draws a title and a track with a knob as one pressable line. It holds no state: a press only
 * reaches the caller's handler, and the knob moves once the caller passes a new `isOn`.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, isTablet, touch, u } from '../common/theme'
import { MyAppText } from './MyAppText'
import { Touchable, type TouchableProps } from './Touchable'

/** On or off; its title takes the press too. */
export function Switch({ title, isOn, style, ...rest }: TouchableProps & { title: string; isOn: boolean }) {
  // `rest` comes before `style`, so the caller's style adds to the line's own and doesn't replace
  // it.
  return (
    <Touchable role="switch" aria-checked={isOn} {...rest} style={[styles.line, style]}>
      <MyAppText size={isTablet ? 16 : 12} weight="medium" tone="ink" style={styles.title}>
        {title}
      </MyAppText>
      <View style={[styles.track, isOn && styles.on]}>
        <View style={styles.knob} />
      </View>
    </Touchable>
  )
}

/**
 * `flex-end` moves the knob: 56 less twice 3 of padding leaves 50, so a knob of 26 travels 24.
 */
const styles = StyleSheet.create({
  line: { minHeight: touch(56), flexDirection: 'row', alignItems: 'center', gap: u(12), borderRadius: u(4) },
  title: { flexShrink: 1, ...({ whiteSpace: 'normal' } as object) },
  track: { width: u(56), padding: u(3), borderRadius: 999, backgroundColor: Colors.unSelectTextColor },
  on: { alignItems: 'flex-end', backgroundColor: Colors.primaryBlue },
  knob: { width: u(26), height: u(26), borderRadius: 999, backgroundColor: Colors.white },
})
