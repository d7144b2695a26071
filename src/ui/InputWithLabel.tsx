// The app itself doesn't use this widget.

import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native'
import { Colors, h, m, v } from '../common/theme'
import { CustomInput, type CustomInputProps } from './CustomInput'
import { MyAppText } from './MyAppText'
import { ReadOnlyAmount } from './ReadOnlyAmount'

interface InputWithLabelProps extends Omit<CustomInputProps, 'containerStyle' | 'sublabel' | 'width'> {
  /** Stands in a box at the field's left, such as the currency's symbol. */
  sideLabel?: string
  /**
   * Comes after the height and the red border of an error, and so can override both.
   */
  sideLabelStyle?: StyleProp<ViewStyle>
  /**
   * Also called with an empty text by the clear control. An onChangeText among the other props
   * would take its place, as those are spread later.
   */
  updateText(text: string): void
  /**
   * Design units for the field alone; the side box adds its own h(80). Left out, an editable field
   * falls back to CustomInput's default of 420.
   */
  inputWidth?: number
}

/** An amount field joined to the box that says what the amount is in. */
export function InputWithLabel({
  label,
  sideLabel,
  sideLabelStyle,
  value,
  updateText,
  inputWidth,
  height = 48,
  disabled,
  error,
  style,
  ...field
}: InputWithLabelProps) {
  // Scaled here only for ReadOnlyAmount, which takes a finished style. CustomInput gets the plain
  // inputWidth because it scales by itself; handing it this value would scale twice.
  const width = inputWidth === undefined ? undefined : h(inputWidth)
  // The label is drawn here and reaches CustomInput only as aria-label, or it would show twice.
  // The error goes to the side box too, so that both halves turn red together.
  return (
    <View style={styles.whole}>
      {label && <MyAppText style={styles.label}>{label}</MyAppText>}
      <View style={[styles.row, style]}>
        <View style={[styles.side, { height: v(height) }, Boolean(error) && styles.wrong, sideLabelStyle]}>
          <MyAppText style={styles.sideText}>{sideLabel}</MyAppText>
        </View>
        <View style={styles.field}>
          {disabled ? (
            <ReadOnlyAmount value={value} style={{ width, height: v(height) }} />
          ) : (
            <CustomInput
              aria-label={label}
              keyboardType="decimal-pad"
              value={value}
              width={inputWidth}
              error={error}
              onChangeText={updateText}
              style={[styles.joined, { height: v(height) }]}
              {...field}
            />
          )}
        </View>
      </View>
    </View>
  )
}

/**
 * The joined field has no left border or left corners, so the side box's right border is the one
 * line between them. Aligning the row at flex-start keeps the side box level with the field when a
 * warning lengthens the column beside it.
 */
const styles = StyleSheet.create({
  whole: { maxWidth: '100%' },
  label: { marginBottom: v(10) },
  row: { flexDirection: 'row', alignItems: 'flex-start' },
  side: {
    width: h(80),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: h(1),
    borderTopLeftRadius: h(4),
    borderBottomLeftRadius: h(4),
    borderColor: Colors.textInputPlaceholderColor,
  },
  wrong: { borderColor: Colors.red },
  field: { flexShrink: 1 },
  sideText: { fontWeight: '700' },
  joined: { borderWidth: m(1), borderLeftWidth: 0, borderTopLeftRadius: 0, borderBottomLeftRadius: 0 },
})
