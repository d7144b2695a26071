/*
 * Draws an error in red, with a warning icon unless that is hidden. The caller decides through the
 * props whether there is a message, an empty row or nothing.
 */
import { StyleSheet, View } from 'react-native'
import { Colors, h, m, v } from '../common/theme'
import { Icon } from './Icon'
import { MyAppText } from './MyAppText'

interface WarningBoxProps {
  error?: string | null
  hide?: boolean
  hideWarningImg?: boolean
}

/** The line under a field that says what is wrong with it. */
export function WarningBox({ error, hide, hideWarningImg }: WarningBoxProps) {
  if (hide) return null
  // Without an error the empty row stays, with its top margin; only `hide` takes that away as
  // well.
  if (!error) return <View style={styles.row} />
  return (
    <View role="alert" style={styles.row}>
      {!hideWarningImg && <Icon name="warning" size={h(16)} color={Colors.red} />}
      <MyAppText style={styles.text}>{error}</MyAppText>
    </View>
  )
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', marginTop: v(4) },
  text: { flexShrink: 1, marginLeft: h(2), fontSize: m(12), color: Colors.red },
})
