/** What staff do to the drawer. Each is one write: its entry and its change of the drawer stand or fall together. */
import { AppConstants } from '../common/appConstants'
import { isCountOf } from '../common/cashShift'
import { roundUptoN } from '../common/money'
import { Refusal } from '../common/orderEnding'
import { isDrawerOpen } from '../common/orderStatus'
import { counterMark, drawerIn, drawerOf, hashOf, moveCash as enterMovement, type Editor } from '../database'
import { cash_mgt, cash_mgt_entry, type CashEntry } from '../database/schema'
import { string } from '../i18n'
import type { CloseAttempt, RootState } from '../store'
import { selectLacksCounter } from '../store/selectors/cashiers'
import { createReport } from './report/createReport'

export type DrawerWrite = (edit: Editor, state: RootState, entry: CashEntry) => void

export const openDrawer: DrawerWrite = (edit, state, entry) => {
  const drawer = drawerIn(edit, state) ?? createDrawer(edit, state)
  if (isDrawerOpen(drawer)) throw new Refusal(string('openedElsewhere'))
  edit.create(cash_mgt_entry, entry)
  drawer.active_epoch = entry.open_cashier_epoch
  edit.set(drawer, 'cash_in_drawer', entry.amount)
}

/** Closes the shift that the entry names, the one for which staff have counted. */
export const closeDrawer: DrawerWrite = (edit, state, entry) => {
  const drawer = drawerOf(edit, entry)
  if (!isCountOf(drawer, entry)) throw new Refusal(string('closedElsewhere'))
  edit.create(cash_mgt_entry, entry)
  drawer!.active_epoch = null
  edit.set(drawer!, 'cash_in_drawer', 0)
  createReport(edit, state, entry)
}

export const moveCash: DrawerWrite = (edit, state, entry) =>
  enterMovement(edit, state, entry, {
    refusal: entry.type === AppConstants.kCashIn ? 'cashInCashierOpenError' : 'cashOutCashierOpenError',
  })

export const kickDrawer: DrawerWrite = (edit, state, entry) => {
  edit.create(cash_mgt_entry, entry)
  if (!drawerOf(edit, entry)) createDrawer(edit, state)
}

/** What was counted beside what the drawer should hold. */
export function compareCount(entry: CashEntry, expected: number | null): CloseAttempt {
  const counted = roundUptoN(entry.amount)
  return {
    cash_in_drawer_amount: expected,
    enter_closing_amount: counted,
    excess_or_Short_amount: expected === null ? 0 : roundUptoN(counted - roundUptoN(expected)),
    cash_mgt_realm_obj: entry,
  }
}

export const tallies = ({ cash_in_drawer_amount, excess_or_Short_amount }: CloseAttempt) =>
  cash_in_drawer_amount !== null && excess_or_Short_amount === 0

/** Its id follows from its place, so tills that don't hear of each other create one and the same record. */
function createDrawer(edit: Editor, state: RootState) {
  if (selectLacksCounter(state)) throw new Error('This device belongs to no billing counter')
  const mark = counterMark(state)
  const _id = hashOf(`${mark.restaurant_id}/${mark.counter_name}`, 12)
  return edit.create(cash_mgt, { _id, ...mark, active_epoch: null, cash_in_drawer: 0 })
}
