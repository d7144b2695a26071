import { useEffect, useState } from 'react'
import { asTypedAmount } from '../common/typedAmount'
import { mostCounted, readCount } from '../common/typedCount'
import { watchActivity } from '../platform/activity'
import { showToast } from '../platform/toast'
import type { Edit } from '../platform/TypedInput'
import { useAppSelector } from '../store'
import { selectCountry } from '../store/selectors/restaurant'
import { useString } from './useString'

interface Counted {
  count: number
  /** `isTyped` is false for a count that is given back. */
  onCount(count: number, isTyped: boolean): void
  most?: number
  /** An empty text, or one that is no count, gives back the count that it was typed over; otherwise it counts nothing. */
  givesBack?: boolean
}

/** What a field needs to take a count. Whoever taps it types the count anew. */
export function useCountField({ count, onCount, most = mostCounted, givesBack = false }: Counted) {
  const string = useString()
  const country = useAppSelector(selectCountry)
  // The text as typed, for as long as the count goes from what it was to what was typed, and no further.
  const [typed, setTyped] = useState<{ text: string; over: number; from: number; to: number } | null>(null)
  if (typed && typed.from !== count) setTyped(typed.to === count ? { ...typed, from: count } : null)
  const isWrong = typed !== null && readCount(typed.text, most) === null

  // Whoever goes on to the next dish doesn't come back to a text that was refused.
  const isRefused = givesBack && isWrong
  useEffect(() => (isRefused ? watchActivity(() => setTyped(null), true) : undefined), [isRefused])

  const change = (entered: string, { before, typed: key, after, isAnew }: Edit) => {
    const text = entered.replace(/^0+(?=\d|$)/, '')
    const counted = readCount(text, most)
    if (counted === null && !isWrong) showToast(string('typeCountUpTo', { most: asTypedAmount(most, country) }))
    const isLastDigitDeleted = !key && typed?.text.length === 1
    const isBegun = typed && (before || after || isAnew || isLastDigitDeleted)
    const over = isBegun ? typed.over : count
    const to = counted || (givesBack ? over : 0)
    setTyped({ text, over, from: count, to })
    onCount(to, Boolean(counted))
  }
  return {
    isWrong,
    field: {
      value: typed?.text ?? (count ? String(count) : ''),
      number: true,
      inputMode: 'numeric',
      onChangeText: change,
      onBlur: () => setTyped(null),
    },
  } as const
}
