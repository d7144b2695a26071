import { StyleSheet, View } from 'react-native'
import { Colors, font, touch, u } from '../common/theme'
import { CustomInput, type CustomInputProps } from './CustomInput'
import { MyAppText } from './MyAppText'

export interface FieldProps extends Omit<CustomInputProps, 'width' | 'height' | 'lead'> {
  /** What the value is in, in a box joined to the field: "RM", "%", "+60". */
  unit?: string
  /** For money: high, with large figures at the right edge and a keyboard of digits. */
  amount?: boolean
}

/** An input as wide as its column. */
export function Field({ label, sublabel, unit, amount, style, inputStyle, ...input }: FieldProps) {
  return (
    <View style={styles.whole}>
      {Boolean(label) && (
        <MyAppText size={14} weight="medium">
          {label}
        </MyAppText>
      )}
      {Boolean(sublabel) && (
        <MyAppText size={14} tone="quiet" style={styles.sublabel}>
          {sublabel}
        </MyAppText>
      )}
      <CustomInput
        aria-label={label ?? input.placeholder}
        width={null}
        hideWarning={!input.error}
        placeholderTextColor={Colors.hint}
        inputMode={amount ? 'decimal' : undefined}
        lead={unit !== undefined && <Unit unit={unit} />}
        {...input}
        style={[{ height: touch(input.multiline ? 88 : amount ? 56 : 48) }, style]}
        inputStyle={[styles.input, amount && [styles.amount, font.bold], inputStyle]}
      />
    </View>
  )
}

function Unit({ unit }: { unit: string }) {
  return (
    <View style={styles.unit}>
      <MyAppText size={16} weight="bold" tone="ink">
        {unit}
      </MyAppText>
    </View>
  )
}

const styles = StyleSheet.create({
  whole: { gap: u(8) },
  sublabel: { marginTop: -u(6) },
  // Phones zoom into a field whose letters are smaller.
  input: { fontSize: Math.max(16, u(16)), color: Colors.ink },
  amount: { fontSize: u(24), textAlign: 'right', fontVariant: ['tabular-nums'] },
  unit: {
    minWidth: u(64),
    alignSelf: 'stretch',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: u(12),
    borderRightWidth: 1,
    borderRightColor: Colors.lineStrong,
  },
})
