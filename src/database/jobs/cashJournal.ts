import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { AppConstants } from '../../common/appConstants'
import { intoDrawer, isCashierClosed, isSameCounter, timeInShift, timeOf } from '../../common/cashShift'
import { now } from '../../common/clock'
import { roundUptoN } from '../../common/money'
import { Refusal } from '../../common/orderEnding'
import { getCashMgtObject } from '../../common/orderLookups'
import { isDrawerOpen } from '../../common/orderStatus'
import { newUuid } from '../../common/randomText'
import { string, type TextKey } from '../../i18n'
import type { RootState } from '../../store'
import { selectCounterName, selectDrawer, selectHasCounters } from '../../store/selectors/cashiers'
import type { Editor } from '../engine/editor'
import { cash_mgt, cash_mgt_entry, type CashDrawer, type CashEntry, type InputOf, type Payment } from '../schema'
import { newObjectId } from '../schema/objectId'
import { newRecord } from '../schema/records'

/** Puts a cash payment into the drawer. */
export function enterCash(edit: Editor, asked: RootState, payment: Payment, orderNo: string): void {
  const amount = roundUptoN(payment.amount)
  const reason = `Invoice complete #${orderNo}`
  moveCash(edit, asked, newCashEntry(asked, { type: AppConstants.kCashIn, amount, reason, txn_id: payment.payment_id }))
}

/**
 * Gives a cash payment back. Its entry stays, because another till may have ended that shift already: then the shift is as
 * it was reported, and the money goes out of the one that runs.
 */
export function returnCash(edit: Editor, asked: RootState, { payment_id, amount }: Payment): void {
  const [entry] = edit.objects(cash_mgt_entry, { txn_id: payment_id })
  const holder = entry && edit.objects(cash_mgt).find((drawer) => isSameCounter(drawer, entry))
  const keepsDrawers = edit.objects(cash_mgt).length > 0
  if (!keepsDrawers) return entry && edit.delete(cash_mgt_entry, entry._id)

  const reason = ['Payment deleted', entry?.reason].filter(Boolean).join(': ')
  // Tills that delete it apart write the same transaction, and the money goes out once.
  const txn_id = hashOf(`${payment_id} deleted`, 16)
  // A server that was restored may have put the payment back on its bill.
  if (edit.objects(cash_mgt_entry, { txn_id }).length) return
  const back = { type: AppConstants.kCashOut, amount, reason, txn_id, returned_txn: payment_id }
  const isInShift = isDrawerOpen(holder) && timeOf(entry) >= holder!.active_epoch!
  if (!isInShift) return moveCash(edit, asked, newCashEntry(asked, back))
  // Out of the drawer that it is in, whichever is this device's own.
  const { counter_name, device_id } = entry
  const place = { counter_name, device_id, open_cashier_epoch: holder!.active_epoch }
  edit.create(cash_mgt_entry, newCashEntry(asked, { ...back, ...place }))
  addTo(holder, -amount!)
}

/** Enters cash that comes or goes into the running shift of this device's drawer. None moves while that is closed. */
export function moveCash(edit: Editor, state: RootState, entry: CashEntry, refusal: TextKey = 'openCashierFirst') {
  const drawer = drawerIn(edit, state)
  const isClosed = isCashierClosed(state.realmReducer.restaurantDetail, edit.objects(cash_mgt), drawer)
  if (isClosed) throw new Refusal(string(refusal))
  edit.create(cash_mgt_entry, { ...entry, open_cashier_epoch: drawer?.active_epoch })
  addTo(drawer, intoDrawer(entry))
}

/** An entry of this moment and this device, by the staff member on duty unless it names somebody else. */
export function newCashEntry(state: RootState, fields: InputOf<typeof cash_mgt_entry>): CashEntry {
  const mark = counterMark(state)
  const past = fields.type === AppConstants.kOpenCashier ? pastOf(state, mark) : null
  const shift = fields.open_cashier_epoch ?? selectDrawer(state)?.active_epoch
  const time = timeInShift(now(), past ? past.end + 1 : shift)
  const created_at = Math.floor(time / 1000)
  return newRecord(cash_mgt_entry, {
    _id: newObjectId(time),
    txn_id: newUuid(),
    created_at,
    open_cashier_epoch: past ? created_at : shift,
    previous_epoch: past?.shift,
    staff_name: state.dashboard.staffDetails?.user_name,
    ...mark,
    ...fields,
  })
}

/** The last shift that this device knows of a counter, and when the last cash went through its drawer. */
function pastOf({ realmReducer }: RootState, counter: { counter_name: string }) {
  const reports = realmReducer.cashReportList.filter((report) => isSameCounter(report, counter))
  const journal = realmReducer.cashMgtEntryList.filter((entry) => isSameCounter(entry, counter))
  const latest = (times: (number | null)[]) => times.reduce<number>((last, time) => Math.max(last, time ?? 0), 0)
  return {
    shift: latest([...reports, ...journal].map(({ open_cashier_epoch }) => open_cashier_epoch)),
    end: latest([...reports.map(({ close_cashier_epoch }) => close_cashier_epoch), ...journal.map(timeOf)]),
  }
}

/** Where a cash record was made. With one drawer for the restaurant it names neither counter nor device. */
export const counterMark = (state: RootState) => ({
  restaurant_id: state.realmReducer.restaurantDetail?.id,
  counter_name: selectCounterName(state),
  device_id: (selectHasCounters(state) && state.dashboard.deviceIdentifier) || '',
})

/** The drawer that this device works on, as it is stored. */
export const drawerIn = (edit: Editor, { dashboard, realmReducer }: RootState) =>
  getCashMgtObject(realmReducer.restaurantDetail, edit.objects(cash_mgt), dashboard.currentBillingCounter?.counter_name)

export const hashOf = (text: string, bytes: number) => bytesToHex(sha256(utf8ToBytes(text)).subarray(0, bytes))

function addTo(drawer: CashDrawer | undefined, amount: number): void {
  if (drawer && drawer.cash_in_drawer !== null) drawer.cash_in_drawer += amount
}
