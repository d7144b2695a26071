import { nowInSeconds } from '../../common/clock'
import { changeRefusal, refuseIfEnded } from '../../common/orderEnding'
import { batchesOf, repriceIfBilled, owePrint, type Realm } from '../../database'
import { order_detail, type Order } from '../../database/schema'
import { string } from '../../i18n'
import { tellFailure } from '../../platform/tellFailure'
import { showToast } from '../../platform/toast'
import type { AppStore } from '../../store'
import { noteChange } from '../void/dishChanges'
import { declinableDishes, declineDishes, type DeclineReason } from './declineDishes'

/** Declines what waits in the stored order, with its bill, and tells the kitchen. Answers whether it did. */
export function writeDecline(store: AppStore, realm: Realm, { _id }: Order, reason: DeclineReason): boolean {
  try {
    const isDeclined = realm.write((edit) => {
      const draft = edit.objectForPrimaryKey(order_detail, _id)
      refuseIfEnded(draft, changeRefusal)
      const dishes = declinableDishes(draft)
      const waiting = batchesOf(dishes)
      if (waiting.length === 0) return false
      Object.assign(draft, declineDishes(draft, reason, nowInSeconds()))
      // Another till may be just accepting them.
      for (const dish of dishes) noteChange(draft, dish.order_item_id!, -dish.item_quantity!, 'off')
      repriceIfBilled(edit, draft, store.getState())
      const staffName = store.getState().dashboard.staffDetails?.user_name
      for (const itr of waiting) owePrint(edit, draft, { kind: 'declineOrderPrint', itr, staffName })
      return true
    })
    if (isDeclined) {
      showToast(string('orderDeclineSuccess'))
      return true
    }
    showToast(string('somethingWentWrong'))
  } catch (error) {
    tellFailure('An order could not be declined', error)
  }
  return false
}
