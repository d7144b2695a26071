import { useRef } from 'react'
import { changeRefusal, refuseIfEnded } from '../../common/orderEnding'
import { repriceIfBilled, useRealm, type Editor } from '../../database'
import { order_detail, type Order } from '../../database/schema'
import { string } from '../../i18n'
import { tellFailure } from '../../platform/tellFailure'
import { showToast } from '../../platform/toast'
import { useAppStore } from '../../store'

/**
 * Moves units of a dish in the stored order, together with its bill; once only, however often the button is hit. `move`
 * answers how many it has moved: where there were none, staff are told.
 */
export function useDishWriter(): (order: Order | undefined, move: (draft: Order, edit: Editor) => number) => void {
  const realm = useRealm()
  const store = useAppStore()
  const isUsed = useRef(false)

  return (shown, move) => {
    if (isUsed.current) return
    isUsed.current = true
    try {
      const isMoved = realm.write((edit) => {
        const draft = edit.objectForPrimaryKey(order_detail, shown?._id ?? '')
        refuseIfEnded(draft, changeRefusal)
        if (move(draft, edit) === 0) return false
        repriceIfBilled(edit, draft, store.getState())
        return true
      })
      if (!isMoved) showToast(string('somethingWentWrong'))
    } catch (error) {
      tellFailure('A dish could not be voided or put back', error)
    }
  }
}
