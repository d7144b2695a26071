import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { AppConstants } from '../../common/appConstants'
import { intoDrawer, isCashierClosed, isSameCounter, timeInShift, shiftTimeOf } from '../../common/cashShift'
import { now } from '../../common/clock'
import { roundUptoN } from '../../common/money'
import { Refusal } from '../../common/orderEnding'
import { getCashMgtObject } from '../../common/orderLookups'
import { isDrawerOpen } from '../../common/orderStatus'
import { newUuid } from '../../common/randomText'
import { string, type TextKey } from '../../i18n'
import type { RootState } from '../../store'
import { selectCounterName, selectDrawer, selectLacksCounter } from '../../store/selectors/cashiers'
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
export function returnCash(edit: Editor, asked: RootState, payment: Payment): void {
  const { payment_id, amount } = payment
  const [entry] = edit.objects(cash_mgt_entry, { txn_id: payment_id })
  const holder = drawerOf(edit, entry ?? payment)
  const keepsDrawers = edit.objects(cash_mgt).length > 0
  if (!keepsDrawers) return entry && edit.delete(cash_mgt_entry, entry._id)

  const reason = ['Payment deleted', entry?.reason].filter(Boolean).join(': ')
  // Tills that delete it apart write the same transaction, and the money goes out once.
  const txn_id = hashOf(`${payment_id} deleted`, 16)
  // A server that was restored may have put the payment back on its bill.
  if (edit.objects(cash_mgt_entry, { txn_id }).length) return
  const back = { type: AppConstants.kCashOut, amount, reason, txn_id, returned_txn: payment_id }
  const isInShift = isDrawerOpen(holder) && entry && shiftTimeOf(entry) >= holder!.active_epoch!
  // Out of the drawer that it is in, whichever is this device's own. A waiter's phone may have none.
  const drawer = isInShift || selectLacksCounter(asked) ? holder : drawerIn(edit, asked)
  moveCash(edit, asked, newCashEntry(asked, back, drawer), { drawer })
}

/** Enters cash that comes or goes into the running shift of a drawer. None moves while that is closed. */
export function moveCash(
  edit: Editor,
  state: RootState,
  entry: CashEntry,
  { drawer = drawerIn(edit, state), refusal = 'openCashierFirst' }: { drawer?: CashDrawer; refusal?: TextKey } = {},
): void {
  const isClosed = isCashierClosed(state.realmReducer.restaurantDetail, edit.objects(cash_mgt), drawer)
  if (isClosed) throw new Refusal(string(refusal))
  edit.create(cash_mgt_entry, { ...entry, open_cashier_epoch: drawer?.active_epoch })
  addTo(drawer, intoDrawer(entry))
}

/** An entry of this moment and this device, by the staff member on duty unless it names somebody else. */
export function newCashEntry(
  state: RootState,
  fields: InputOf<typeof cash_mgt_entry>,
  drawer = selectDrawer(state),
): CashEntry {
  const mark = counterMark(state, drawer)
  const past = fields.type === AppConstants.kOpenCashier ? pastOf(state, mark) : null
  const shift = drawer?.active_epoch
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
    end: latest([...reports.map(({ close_cashier_epoch }) => close_cashier_epoch), ...journal.map(shiftTimeOf)]),
  }
}

/** Where a cash record belongs. With one drawer for the restaurant it names neither counter nor device. */
export function counterMark(state: RootState, drawer?: CashDrawer) {
  const counter_name = drawer ? (drawer.counter_name ?? '') : selectCounterName(state)
  const device_id = (counter_name && state.dashboard.deviceIdentifier) || ''
  return { restaurant_id: state.realmReducer.restaurantDetail?.id, counter_name, device_id }
}

/** The drawer of a billing counter, as it is stored. */
export const drawerOf = (edit: Editor, counter: { counter_name: string | null }): CashDrawer | undefined =>
  edit.objects(cash_mgt).find((drawer) => isSameCounter(drawer, counter))

/** The drawer into which this device puts cash, as it is stored. */
export const drawerIn = (edit: Editor, { dashboard, realmReducer }: RootState) =>
  getCashMgtObject(realmReducer.restaurantDetail, edit.objects(cash_mgt), dashboard.currentBillingCounter?.counter_name)

export const hashOf = (text: string, bytes: number) => bytesToHex(sha256(utf8ToBytes(text)).subarray(0, bytes))

function addTo(drawer: CashDrawer | undefined, amount: number): void {
  if (drawer && drawer.cash_in_drawer !== null) drawer.cash_in_drawer += amount
}
