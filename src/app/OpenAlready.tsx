/*
 * Shows a centred title and hint that the app is open already, using plain `Text` and the `string`
 * function, so it needs no props, state or hooks.
 */
import { StyleSheet, Text, View } from 'react-native'
import { Colors, Fonts, m, v } from '../common/theme'
import { string } from '../i18n'

/** Stands in a second window of the app, before there is a store. */
export function OpenAlready() {
  return (
    <View style={styles.page}>
      <Text role="heading" style={styles.title}>
        {string('openAlready')}
      </Text>
      <Text style={styles.hint}>{string('openAlreadyHint')}</Text>
    </View>
  )
}

/**
 * Fonts and colours are spelled out because a plain `Text` brings none of the app's own. The
 * hint's width is capped so that its lines stay readable in a wide window.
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
