import { AppConstants } from '../../common/appConstants'
import { now, nowInSeconds } from '../../common/clock'
import { roundUptoN } from '../../common/money'
import { getCashMgtObject } from '../../common/orderLookups'
import { isDrawerOpen } from '../../common/orderStatus'
import { newUuid } from '../../common/randomText'
import { isMultipleCashierEnabled } from '../../common/restaurantSettings'
import type { RootState } from '../../store'
import type { Editor } from '../engine/editor'
import { cash_mgt, cash_mgt_entry, type CashDrawer, type CashEntry, type InputOf, type Payment } from '../schema'
import { newObjectId } from '../schema/objectId'
import { newRecord } from '../schema/records'

/** Writes a cash payment into the drawer's journal and adds it to the drawer. */
export function enterCash(edit: Editor, asked: RootState, payment: Payment, orderNo: string): void {
  const amount = roundUptoN(payment.amount)
  const reason = `Invoice complete #${orderNo}`
  const entry = newCashEntry(asked, { type: AppConstants.kCashIn, amount, reason, txn_id: payment.payment_id })
  edit.create(cash_mgt_entry, entry)
  addToDrawer(edit, asked, amount)
}

/** Takes a cash payment out of the journal, and out of the drawer that it went into while its shift lasts. */
export function returnCash(edit: Editor, asked: RootState, paymentId: string | null): void {
  const [entry] = paymentId ? edit.objects(cash_mgt_entry, { txn_id: paymentId }) : []
  if (!entry) return
  const amount = entry.amount ?? 0
  const [holder, own] = [drawerIn(edit, asked, entry.counter_name), drawerIn(edit, asked)]
  const isInShift = isDrawerOpen(holder) && (entry.created_at ?? 0) >= holder!.active_epoch!
  // What an earlier shift took leaves the drawer at hand, whose report has to know of it.
  if (!isInShift && isDrawerOpen(own)) {
    const reason = `Payment deleted: ${entry.reason}`
    edit.create(cash_mgt_entry, newCashEntry(asked, { type: AppConstants.kCashOut, amount, reason }))
  }
  addTo(isInShift ? holder : own, -amount)
  edit.delete(cash_mgt_entry, entry._id)
}

/** An entry of this moment and this device, by the staff member on duty unless it names somebody else. */
export const newCashEntry = (state: RootState, fields: InputOf<typeof cash_mgt_entry>): CashEntry =>
  newRecord(cash_mgt_entry, {
    _id: newObjectId(now()),
    txn_id: newUuid(),
    created_at: nowInSeconds(),
    staff_name: state.dashboard.staffDetails?.user_name,
    ...counterMark(state),
    ...fields,
  })

/** Where a cash record was made. With one drawer for the restaurant it names neither counter nor device. */
export function counterMark({ dashboard, realmReducer: { restaurantDetail } }: RootState) {
  const hasCounters = isMultipleCashierEnabled(restaurantDetail)
  return {
    restaurant_id: restaurantDetail?.id,
    counter_name: (hasCounters && dashboard.currentBillingCounter?.counter_name) || '',
    device_id: (hasCounters && dashboard.deviceIdentifier) || '',
  }
}

/** The drawer that this device works on, or that of another billing counter, as it is stored. */
export function drawerIn(
  edit: Editor,
  { dashboard, realmReducer }: RootState,
  counter = dashboard.currentBillingCounter?.counter_name,
) {
  return getCashMgtObject(realmReducer.restaurantDetail, edit.objects(cash_mgt), counter)
}

export const addToDrawer = (edit: Editor, state: RootState, amount: number): void =>
  addTo(drawerIn(edit, state), amount)

function addTo(drawer: CashDrawer | undefined, amount: number): void {
  if (drawer && drawer.cash_in_drawer !== null) drawer.cash_in_drawer += amount
}
