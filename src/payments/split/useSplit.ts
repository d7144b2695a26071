import { useMemo, useState } from 'react'
import type { Bill, Order } from '../../database/schema'
import { useAppDispatch } from '../../store'
import { saveSplit } from '../../store/commands'
import { initializeCardsAndGuestsInfo, updateCardsAndGuestsInfo, withSplit, type Card } from './cards'

/** The split that the screen shows: the stored one, or the draft while staff edit it. */
export function useSplit(order: Order, bill: Bill) {
  const dispatch = useAppDispatch()
  const { guests, items } = order
  const stored = useMemo(
    () => (guests.length > 0 ? updateCardsAndGuestsInfo({ items }, guests) : initializeCardsAndGuestsInfo({ items })),
    [guests, items],
  )
  const [draft, setDraft] = useState<readonly Card[] | null>(null)

  // A payment or a changed order outdates the draft. A first split has nothing to fall back on, and is fitted instead.
  const [balance, setBalance] = useState(bill.balance)
  if (balance !== bill.balance) {
    setBalance(bill.balance)
    setDraft(draft && guests.length === 0 ? updateCardsAndGuestsInfo(order, draft) : null)
  }

  const cards = draft ?? stored
  return {
    cards,
    saved: draft === null && bill.guests.length > 0 && stored.length === guests.length,
    isEdited: draft !== null,
    edit: setDraft,
    async save() {
      if (await saveSplit(dispatch, { order: withSplit(order, cards), bill })) setDraft(null)
    },
  }
}
