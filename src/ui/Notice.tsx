/*
 * Draws a centred heading and hint on a white page that is one single press target. `FailedScreen`
 * shows it with `restartApp` as the press, so a tap anywhere restarts.
 */
import { Pressable, StyleSheet, Text } from 'react-native'
import { Colors, Fonts, m, v } from '../common/theme'

interface NoticeProps {
  title: string
  hint: string
  /**
   * Without it the page looks the same and a press has no effect.
   */
  onPress?(): void
}

/** Fills the window while there is no app to show: it needs neither the store nor any screen. */
export function Notice({ title, hint, onPress }: NoticeProps) {
  return (
    <Pressable style={styles.page} onPress={onPress}>
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.hint}>{hint}</Text>
    </Pressable>
  )
}

/**
 * The fonts are named here because these are React Native's plain `Text` elements, not
 * `MyAppText`.
 */
const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: m(24), backgroundColor: Colors.white },
  title: { fontFamily: Fonts.fontFamilyEnBold, fontSize: m(24), textAlign: 'center', color: Colors.black },
  hint: {
    maxWidth: m(420),
    marginTop: v(12),
    fontFamily: Fonts.fontFamilyEnRegular,
    fontSize: m(16),
    lineHeight: m(24),
    textAlign: 'center',
    color: Colors.textColor,
  },
})
