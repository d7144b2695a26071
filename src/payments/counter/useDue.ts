import { useState } from 'react'
import { string } from '../../i18n'
import { useMoney } from '../../shared/useMoney'
import { useAppSelector } from '../../store'
import type { PopupFlag } from '../../store/popup'
import { selectSettlement } from '../settlement'

/** What is due while a popup is open, or was when it was `held`, and what staff must hear of a change since then. */
export function useDue(flag: PopupFlag, held: number | null = null) {
  const money = useMoney()
  const isOpen = useAppSelector(({ popup }) => popup[flag])
  const liveDue = useAppSelector((state) => selectSettlement(state).due)
  const dueAtOpening = useValueSince(isOpen, liveDue)
  const due = held ?? liveDue
  return {
    due,
    dueAtOpening,
    /** They may have read the old sum out to the guest, or keyed it into a card machine. */
    news: due === dueAtOpening || due === 0 ? null : string('billHasChangedTo', { amount: money(due) }),
  }
}

/** The value as it was when `subject` last changed. */
export function useValueSince<T>(subject: unknown, value: T): T {
  const [known, setKnown] = useState({ subject, value })
  if (known.subject === subject) return known.value
  setKnown({ subject, value })
  return value
}
