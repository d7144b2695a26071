import { useRef } from 'react'
import { convertToDecimal, onChangeCashInput, readAmount, withoutGroups } from '../common/typedAmount'
import { followEdit } from '../platform/fieldEdit'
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
  const edit = useRef({ inserted: '', caret: 0 })
  // The mask leaves out some keys, yet they tell how the next ones are meant: "12.5" is no 125 in Indonesia.
  const keys = useRef({ typed: '', shown: '' })

  const typedWith = (text: string) => {
    const { inserted, caret } = edit.current
    const { typed, shown } = keys.current
    // Behind whole thousands, a digit goes on with what is shown.
    const isRead = /[.,]\d{3}$/.test(typed) && /\d/.test(inserted)
    if (value === shown && text === value + inserted && !isRead) return typed + inserted
    if (Number.isNaN(convertToDecimal(value, country))) return text
    const before = withoutGroups(text.slice(0, caret - inserted.length), country)
    return before + inserted + withoutGroups(text.slice(caret), country)
  }
  const change = (text: string) => {
    const { inserted } = edit.current
    if (text !== '' && /^[^\d.,]$/.test(inserted)) return
    const typed = text && typedWith(text).trim()
    const show = (shown: string) => {
      keys.current = { typed, shown }
      onChangeText(shown)
    }
    const isPasted = inserted.length > 1
    if (isPasted && readAmount(typed, country).problem) show(text)
    else onChangeCashInput(typed, show, null, country)
  }
  return (
    <Field
      inputMode="decimal"
      {...field}
      value={value}
      error={error ?? readAmount(value, country).problem}
      onChange={(event) => void (edit.current = followEdit(event))}
      onChangeText={change}
    />
  )
}
