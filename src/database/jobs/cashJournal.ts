import { AppConstants } from '../../common/appConstants'
import { nowInSeconds } from '../../common/clock'
import { roundUptoN } from '../../common/money'
import { getCashMgtObject } from '../../common/orderLookups'
import { isMultipleCashierEnabled } from '../../common/restaurantSettings'
import type { RootState } from '../../store'
import type { Editor } from '../engine/editor'
import { cash_mgt, cash_mgt_entry, type Payment } from '../schema'

/** Writes a cash payment into the drawer's journal and adds it to the drawer. */
export function enterCash(edit: Editor, asked: RootState, payment: Payment, orderNo: string): void {
  const { staffDetails, currentBillingCounter, deviceIdentifier } = asked.dashboard
  const restaurant = asked.realmReducer.restaurantDetail
  const hasCounters = isMultipleCashierEnabled(restaurant)
  const amount = roundUptoN(payment.amount)
  edit.create(cash_mgt_entry, {
    type: AppConstants.kCashIn,
    amount,
    txn_id: payment.payment_id,
    reason: `Invoice complete #${orderNo}`,
    staff_name: staffDetails?.user_name,
    created_at: nowInSeconds(),
    restaurant_id: restaurant?.id,
    counter_name: hasCounters ? currentBillingCounter?.counter_name : '',
    device_id: hasCounters ? deviceIdentifier : '',
  })
  moveCash(edit, asked, amount)
}

/** Takes a cash payment out of journal and drawer. */
export function returnCash(edit: Editor, asked: RootState, paymentId: string | null): void {
  const [entry] = paymentId ? edit.objects(cash_mgt_entry, { txn_id: paymentId }) : []
  if (!entry) return
  moveCash(edit, asked, -(entry.amount ?? 0))
  edit.delete(cash_mgt_entry, entry._id)
}

function moveCash(edit: Editor, { dashboard, realmReducer }: RootState, amount: number): void {
  const counter = dashboard.currentBillingCounter?.counter_name
  const drawer = getCashMgtObject(realmReducer.restaurantDetail, edit.objects(cash_mgt), counter)
  if (drawer && drawer.cash_in_drawer !== null) drawer.cash_in_drawer += amount
}
