import { AppConstants } from '../../src/common/appConstants'
import { isDrawerOpen } from '../../src/common/orderStatus'
import { cash_mgt, cash_mgt_entry, type CashEntry } from '../../src/database/schema'
import type { Change, Unit } from '../../src/database/engine/sync/protocol'

/** The record that a change is about, as it stands before the unit. */
type Stored = (change: Change) => object | null | undefined

/** Tills that share a drawer and don't hear of each other may do the same thing to it; the money moves once. */
export const withoutRepeatedCash = (unit: Unit, stored: Stored): Unit =>
  withoutSecondOpening(withoutSecondReturn(unit, stored), stored)

/** The second to delete a cash payment finds its entry gone from the journal: the money has left the drawer already. */
function withoutSecondReturn(unit: Unit, stored: Stored): Unit {
  const isReturned = unit.changes.some((change) =>
    change.type === cash_mgt_entry.name && !change.record && !change.patch && !stored(change))
  return isReturned ? { ...unit, changes: unit.changes.filter(({ type }) => type !== cash_mgt.name) } : unit
}

/** A drawer that is open stays as it is, with one float in its journal and all that was taken since. */
function withoutSecondOpening(unit: Unit, stored: Stored): Unit {
  const isOpening = ({ type, record }: Change) =>
    type === cash_mgt_entry.name && (record as CashEntry | undefined)?.type === AppConstants.kOpenCashier
  const drawer = unit.changes.find(({ type, patch }) => type === cash_mgt.name && patch?.active_epoch)
  if (!drawer || !isDrawerOpen(stored(drawer)) || !unit.changes.some(isOpening)) return unit
  const others = unit.changes.filter((change) => change !== drawer && !isOpening(change))
  // Its device hears that the unit has arrived only if something of it is left.
  return { ...unit, changes: [...others, { ...drawer, patch: {} }] }
}
