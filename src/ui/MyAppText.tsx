import { StyleSheet, Text, type TextProps, type TextStyle } from 'react-native'
import { Colors, font, m, u } from '../common/theme'

export interface MyAppTextProps extends TextProps {
  size?: keyof typeof lineHeights
  weight?: keyof typeof font
  tone?: Tone
  /** Figures of equal width on one line, at the right edge. */
  money?: boolean
  center?: boolean
  /** Longer texts are cut after so many characters, and "..." says so. */
  truncate?: number
}

export function MyAppText({ size, weight, tone, money, center, truncate, style, children, ...rest }: MyAppTextProps) {
  const isTooLong = truncate !== undefined && typeof children === 'string' && children.length > truncate
  return (
    <Text
      {...rest}
      style={[
        styles.text,
        font[weight ?? 'regular'],
        size && sizes[size],
        tone && tones[tone],
        money && styles.money,
        center && styles.center,
        style,
      ]}
    >
      {isTooLong ? `${children.slice(0, truncate)}...` : children}
    </Text>
  )
}

/** The type scale: from captions over second lines, text, names, titles and totals to a screen's one figure. */
const lineHeights = { 11: 12, 12: 16, 14: 20, 16: 24, 18: 24, 20: 28, 24: 32, 28: 36, 32: 40, 48: 56, 64: 72 }

/** Each but white can be read on white, on mist and on its own tint. */
export const toneColors = {
  ink: Colors.ink,
  quiet: Colors.darkGray,
  blue: Colors.blueInk,
  green: Colors.greenInk,
  amber: Colors.amberInk,
  red: Colors.redInk,
  white: Colors.white,
}

export type Tone = keyof typeof toneColors

const sheetOf = <T,>(table: Record<string, T>, style: (value: T, name: string) => TextStyle) =>
  StyleSheet.create(Object.fromEntries(Object.entries(table).map(([name, value]) => [name, style(value, name)])))

/** Captions stop shrinking with the window where they could no longer be read. */
const leastSize = 11

const sizes = sheetOf(lineHeights, (line, size) => ({
  fontSize: Math.max(leastSize, u(Number(size))),
  lineHeight: Math.max(leastSize + 1, u(line)),
}))
const tones = sheetOf(toneColors, (color) => ({ color }))

const styles = StyleSheet.create({
  text: { fontSize: m(16), color: Colors.textColor },
  money: { flexShrink: 0, textAlign: 'right', fontVariant: ['tabular-nums'], ...({ whiteSpace: 'nowrap' } as object) },
  center: { textAlign: 'center' },
})
