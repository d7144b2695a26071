/** What staff do to the drawer. Each is one write: its entry and its change of the drawer stand or fall together. */
import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { AppConstants } from '../common/appConstants'
import { roundUptoN } from '../common/money'
import { isDrawerOpen } from '../common/orderStatus'
import { addToDrawer, counterMark, drawerIn, type Editor } from '../database'
import { cash_mgt, cash_mgt_entry, type CashEntry } from '../database/schema'
import type { CloseAttempt, RootState } from '../store'
import { createReport } from './report/createReport'

export type DrawerWrite = (edit: Editor, state: RootState, entry: CashEntry) => void

export const openDrawer: DrawerWrite = (edit, state, entry) => {
  const drawer = drawerIn(edit, state) ?? createDrawer(edit, state)
  if (isDrawerOpen(drawer)) throw new Error('The cashier is open already')
  edit.create(cash_mgt_entry, entry)
  drawer.active_epoch = entry.created_at
  edit.set(drawer, 'cash_in_drawer', entry.amount)
}

export const closeDrawer: DrawerWrite = (edit, state, entry) => {
  const drawer = drawerIn(edit, state)
  // While a manager was fetched, another till may have ended the shift and even begun the next.
  if (!drawer?.active_epoch || drawer.active_epoch > entry.created_at!) throw new Error('This shift is closed already')
  edit.create(cash_mgt_entry, entry)
  drawer.active_epoch = null
  edit.set(drawer, 'cash_in_drawer', 0)
  createReport(edit, state, entry)
}

export const moveCash: DrawerWrite = (edit, state, entry) => {
  const isTakenOut = entry.type === AppConstants.kCashOut
  if (isTakenOut && !drawerIn(edit, state)) throw new Error('There is no drawer to take cash from')
  edit.create(cash_mgt_entry, entry)
  addToDrawer(edit, state, isTakenOut ? -entry.amount! : entry.amount!)
}

export const kickDrawer: DrawerWrite = (edit, state, entry) => {
  edit.create(cash_mgt_entry, entry)
  if (!drawerIn(edit, state)) createDrawer(edit, state)
}

/** Null when the closing entry's amount is what the drawer should hold, to the cent. */
export function untallied(entry: CashEntry, expected: number | null): CloseAttempt | null {
  const counted = roundUptoN(entry.amount)
  if (expected !== null && counted === roundUptoN(expected)) return null
  return {
    cash_in_drawer_amount: expected,
    enter_closing_amount: counted,
    excess_or_Short_amount: expected === null ? 0 : roundUptoN(counted - expected),
    cash_mgt_realm_obj: entry,
  }
}

/** Its id follows from its place, so tills that don't hear of each other create one and the same record. */
function createDrawer(edit: Editor, state: RootState) {
  const mark = counterMark(state)
  if (mark.device_id && !mark.counter_name) throw new Error('This device belongs to no billing counter')
  const _id = bytesToHex(sha256(utf8ToBytes(`${mark.restaurant_id}/${mark.counter_name}`)).subarray(0, 12))
  return edit.create(cash_mgt, { _id, ...mark, active_epoch: null, cash_in_drawer: 0 })
}
