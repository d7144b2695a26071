/*
 * Supplies the staff name field, the amount field and the Done button of the cash forms. The
 * fields show what the form holds and report edits through change; the button gets its complaint
 * from the caller and checks nothing itself.
 */
import { StyleSheet } from 'react-native'
import { Colors, touch, u } from '../../common/theme'
import type { TextKey } from '../../i18n'
import { showToast } from '../../platform/toast'
import { useAppSelector } from '../../store'
import { selectCurrency } from '../../store/selectors/restaurant'
import { Button, Field, MoneyField, useString } from '../../ui'
import type { FormProps } from './entryForm'

export function StaffField({ form, change }: FormProps) {
  const string = useString()
  return (
    <Field
      label={string('staffName')}
      placeholder={string('enterStaffName')}
      value={form.staffName}
      onChangeText={(staffName) => change({ staffName })}
    />
  )
}

export function AmountField({ form, change, label }: FormProps & { label: TextKey }) {
  // The amount may be a number, hence String. Only '' counts as empty, so 0 appears in large
  // figures and not in the smaller type of the placeholder.
  const string = useString()
  const currency = useAppSelector(selectCurrency)
  return (
    <MoneyField
      amount
      label={string(label, { currency })}
      unit={currency}
      placeholder={string('enterAmountManually')}
      value={String(form.amount)}
      onChangeText={(amount) => change({ amount })}
      style={styles.amount}
      inputStyle={form.amount === '' ? styles.placeholder : styles.figures}
    />
  )
}

/** Looks off while something is missing, and says what when it is pressed. */
export function DoneButton({ complaint, onPress }: { complaint?: TextKey; onPress(): void }) {
  // Without a complaint the color and style are undefined and the press goes to onPress; with one
  // the button stays pressable, but onPress isn't called.
  const string = useString()
  return (
    <Button
      main
      grow
      title={string('done')}
      color={complaint && Colors.darkGray}
      style={complaint && styles.incomplete}
      onPress={complaint ? () => showToast(string(complaint)) : onPress}
    />
  )
}

const styles = StyleSheet.create({
  amount: { height: touch(64) },
  figures: { fontSize: u(32) },
  placeholder: { fontSize: Math.max(16, u(16)), fontWeight: 400 },
  incomplete: { borderColor: Colors.line, backgroundColor: Colors.mist },
})
