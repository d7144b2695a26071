import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Colors, font, m, v } from '../../common/theme'
import { MyAppText, Touchable, useString } from '../../ui'

interface NumberPadProps {
  onDigit(digit: number): void
  onDelete(): void
  /** The key at the lower right, when there is something for it to do. */
  children?: ReactNode
}

const rows = [
  [1, 2, 3],
  [4, 5, 6],
  [7, 8, 9],
]

export function NumberPad({ onDigit, onDelete, children }: NumberPadProps) {
  const string = useString()
  const key = (digit: number) => <PadInput key={digit} title={String(digit)} onPress={() => onDigit(digit)} />
  return (
    <View style={styles.pad}>
      {rows.map((row) => (
        <View key={row[0]} style={styles.row}>
          {row.map(key)}
        </View>
      ))}
      <View style={styles.row}>
        <PadInput repeats type="word" title={string('delete')} onPress={onDelete} />
        {key(0)}
        {children || <View style={styles.size} />}
      </View>
    </View>
  )
}

interface PadInputProps {
  title: string
  /** "success" and "danger" are filled green and red. */
  type?: 'digit' | 'word' | 'success' | 'danger'
  repeats?: boolean
  onPress(): void
}

export function PadInput({ title, type = 'digit', repeats, onPress }: PadInputProps) {
  const isFilled = type === 'success' || type === 'danger'
  return (
    <Touchable
      instant={!isFilled}
      repeats={repeats}
      onPress={onPress}
      style={[styles.size, styles.key, isFilled && { backgroundColor: Colors[type] }]}
    >
      <MyAppText
        style={[type === 'digit' ? [styles.digit, font.bold] : [styles.word, font.medium], isFilled && styles.onColor]}
      >
        {title}
      </MyAppText>
    </Touchable>
  )
}

const size = m(80)

const styles = StyleSheet.create({
  pad: { gap: v(14) },
  row: { flexDirection: 'row', gap: m(28) },
  size: { width: size, height: size },
  key: {
    alignItems: 'center',
    justifyContent: 'center',
    padding: m(4),
    borderWidth: m(1),
    borderRadius: size / 2,
    borderColor: Colors.textInputBorderColor,
    backgroundColor: Colors.white,
    boxShadow: `0 2px 6px ${Colors.shadowColor}1f`,
  },
  digit: { fontSize: m(40), color: Colors.textColor },
  word: { fontSize: m(17), textAlign: 'center' },
  onColor: { fontSize: m(16), lineHeight: m(19), color: Colors.white },
})
