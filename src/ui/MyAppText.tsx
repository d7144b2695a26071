import { StyleSheet, Text, type TextProps } from 'react-native'
import { Colors, m } from '../common/theme'
import { useFont } from './font'

interface MyAppTextProps extends TextProps {
  /** Longer texts are cut after so many characters, and "..." says so. */
  truncate?: number
}

export function MyAppText({ truncate, style, children, ...rest }: MyAppTextProps) {
  const font = useFont('Regular')
  const isTooLong = truncate !== undefined && typeof children === 'string' && children.length > truncate
  return (
    <Text {...rest} style={[styles.text, font, style]}>
      {isTooLong ? `${children.slice(0, truncate)}...` : children}
    </Text>
  )
}

const styles = StyleSheet.create({
  // A finger that rests on a text a little longer must not mark it.
  text: { fontSize: m(16), color: Colors.textColor, userSelect: 'none' },
})
