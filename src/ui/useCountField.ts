import { useRef, useState } from 'react'
import type { TextInputChangeEvent } from 'react-native'
import { asTypedAmount } from '../common/typedAmount'
import { mostCounted, readCount } from '../common/typedCount'
import { followEdit, selectText } from '../platform/fieldEdit'
import { showToast } from '../platform/toast'
import { useAppSelector } from '../store'
import { selectCountry } from '../store/selectors/restaurant'
import { useString } from './useString'

interface Counted {
  count: number
  onCount(count: number): void
  most?: number
  /** A text that is no count gives back the count that it was typed over; otherwise it counts nothing. */
  givesBack?: boolean
}

/** What a field needs to take a count. Whoever taps it types the count anew. */
export function useCountField({ count, onCount, most = mostCounted, givesBack = false }: Counted) {
  const string = useString()
  const country = useAppSelector(selectCountry)
  // The text as typed, for as long as the count goes from what it was to what was typed, and no further.
  const [typed, setTyped] = useState<{ text: string; over: number; from: number; to: number } | null>(null)
  if (typed && typed.from !== count) setTyped(typed.to === count ? { ...typed, from: count } : null)
  const inserted = useRef('')
  const isWrong = typed !== null && readCount(typed.text, most) === null

  const change = (entered: string) => {
    if (/^[\p{L}\s]$/u.test(inserted.current)) return
    const text = entered.replace(/^0+(?=\d|$)/, '')
    const counted = readCount(text, most)
    if (counted === null && !isWrong) showToast(string('typeCountUpTo', { most: asTypedAmount(most, country) }))
    const over = typed?.over ?? count
    const to = counted ?? (givesBack ? over : 0)
    setTyped({ text, over, from: count, to })
    onCount(to)
  }
  return {
    isWrong,
    field: {
      value: typed?.text ?? (count ? String(count) : ''),
      inputMode: 'numeric',
      autoComplete: 'off',
      // At once: a digit that is typed right after the focus would otherwise join the old count.
      onFocus: selectText,
      onClick: (event: Parameters<typeof selectText>[0]) => {
        if (!isWrong) setTyped(null)
        selectText(event)
      },
      onChange: (event: TextInputChangeEvent) => void (inserted.current = followEdit(event).inserted),
      onChangeText: change,
      onBlur: () => setTyped(null),
    },
  } as const
}
