import { useRef } from 'react'
import { convertToDecimal, onChangeCashInput, readAmount, withoutGroups } from '../common/typedAmount'
import type { Edit } from '../platform/TypedInput'
import { useAppSelector } from '../store'
import { selectCountry } from '../store/selectors/restaurant'
import { Field, type FieldProps } from './Field'

interface MoneyFieldProps extends FieldProps {
  value: string
  onChangeText(text: string): void
}

/** An input for an amount: groups the digits while they are typed, and says what is wrong with a text that is none. */
export function MoneyField({ value, error, onChangeText, ...field }: MoneyFieldProps) {
  const country = useAppSelector(selectCountry)
  // The mask leaves out some keys, yet they tell how the next ones are meant: "12.5" is no 125 in Indonesia.
  const keys = useRef({ typed: '', shown: '' })
  const base = useRef({ value: '', typed: '', shown: '' })

  const allKeys = (text: string, { before, typed, after }: Edit) => {
    const { value, typed: earlier, shown } = base.current
    // Behind whole thousands, a digit goes on with what is shown.
    const isRead = /[.,]\d{3}$/.test(earlier) && /\d/.test(typed)
    if (value === shown && text === value + typed && !isRead) return earlier + typed
    if (Number.isNaN(convertToDecimal(value, country))) return text
    return withoutGroups(before, country) + typed + withoutGroups(after, country)
  }
  const change = (text: string, edit: Edit) => {
    if (!edit.isAnew) base.current = { value, ...keys.current }
    const typed = text && allKeys(text, edit).trim()
    const show = (shown: string) => {
      keys.current = { typed, shown }
      onChangeText(shown)
    }
    const isKeyOfAmount = /^[\d.,]?$/.test(edit.typed)
    if (!isKeyOfAmount && readAmount(typed, country).problem) show(text)
    else onChangeCashInput(typed, show, null, country)
  }
  return (
    <Field
      number
      inputMode="decimal"
      {...field}
      value={value}
      error={error ?? readAmount(value, country).problem}
      onChangeText={change}
    />
  )
}
