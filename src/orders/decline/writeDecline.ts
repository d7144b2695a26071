import { nowInSeconds } from '../../common/clock'
import { changeRefusal, refuseIfEnded } from '../../common/orderEnding'
import { batchesOf, type Realm } from '../../database'
import { order_detail, type Order } from '../../database/schema'
import { string } from '../../i18n'
import { tellFailure } from '../../platform/tellFailure'
import { showToast } from '../../platform/toast'
import { startPrinting } from '../../print'
import type { AppStore } from '../../store'
import { repriceAfterDecline } from '../../store/commands'
import { declinableDishes, declineDishes, type DeclineReason } from './declineDishes'

/** Declines what waits in the stored order, has its bill follow and tells the kitchen. Answers whether it did. */
export function writeDecline(store: AppStore, realm: Realm, { _id }: Order, reason: DeclineReason): boolean {
  try {
    const batches = realm.write((edit) => {
      const draft = edit.objectForPrimaryKey(order_detail, _id)
      refuseIfEnded(draft, changeRefusal)
      const waiting = batchesOf(declinableDishes(draft))
      Object.assign(draft, declineDishes(draft, reason, nowInSeconds()))
      return waiting
    })
    if (batches.length > 0) {
      const order = realm.objectForPrimaryKey(order_detail, _id)!
      repriceAfterDecline(store.dispatch, { order })
      for (const itr of batches) void startPrinting(store, { kind: 'declineOrderPrint', order, itr })
      showToast(string('orderDeclineSuccess'))
      return true
    }
    showToast(string('somethingWentWrong'))
  } catch (error) {
    tellFailure('An order could not be declined', error)
  }
  return false
}
