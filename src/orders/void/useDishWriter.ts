import { useRef } from 'react'
import { changeRefusal, refuseIfEnded } from '../../common/orderEnding'
import { useRealm } from '../../database'
import { order_detail, type Order } from '../../database/schema'
import { string } from '../../i18n'
import { tellFailure } from '../../platform/tellFailure'
import { showToast } from '../../platform/toast'
import { useAppDispatch } from '../../store'
import { repriceAfterVoid } from '../../store/commands'

interface Written {
  order: Order
  /** How many units were moved. */
  quantity: number
}

/**
 * Moves units of a dish in the stored order and has its bill follow; once only, however often the button is hit.
 * Gives null where nothing was moved, which staff are told.
 */
export function useDishWriter(): (order: Order | undefined, move: (draft: Order) => number) => Written | null {
  const realm = useRealm()
  const dispatch = useAppDispatch()
  const isUsed = useRef(false)

  return (shown, move) => {
    if (isUsed.current) return null
    isUsed.current = true
    try {
      const id = shown?._id ?? ''
      const quantity = realm.write((edit) => {
        const draft = edit.objectForPrimaryKey(order_detail, id)
        refuseIfEnded(draft, changeRefusal)
        return move(draft)
      })
      if (quantity > 0) {
        const order = realm.objectForPrimaryKey(order_detail, id)!
        repriceAfterVoid(dispatch, { order })
        return { order, quantity }
      }
      showToast(string('somethingWentWrong'))
    } catch (error) {
      tellFailure('A dish could not be voided or put back', error)
    }
    return null
  }
}
