/** Tills that share a drawer and don't hear of each other: its total stays the sum of its shift's journal. */
import { AppConstants } from '../../src/common/appConstants'
import { isDrawerOpen } from '../../src/common/orderStatus'
import type { Change, Unit } from '../../src/database/engine/sync/protocol'
import { cash_mgt, cash_mgt_entry, type CashDrawer, type CashEntry } from '../../src/database/schema'

/** The record that a change is about, as it stands before the unit. */
type Stored = (change: Change) => object | null | undefined

/** They may do the same thing to it; the money moves once. */
export const withoutRepeatedCash = (unit: Unit, stored: Stored): Unit =>
  [withoutSecondReturn, withoutSecondOpening, withoutSecondDrawer, withinShift].reduce(
    (mended, mend) => mend(mended, stored),
    unit,
  )

/**
 * `unheard`: what others had done, in order, that the unit's till knew nothing of. If they ended the shift and began
 * the next, its closing and its cash of the old shift go into the journal and leave the new shift's drawer alone.
 */
export function withoutEndedShift(unit: Unit, unheard: readonly Change[]): Unit {
  const drawer = drawerOf(unit)
  if (!drawer) return unit
  const turns = unheard.filter(({ type, id }) => type === drawer.type && id === drawer.id).map(openingTime)
  const reopened = turns.includes(null) && turns.findLast((time) => time !== undefined)
  if (!reopened) return unit
  const isOfOldShift = openingTime(drawer) === null || unit.changes.some((change) => isEntryBefore(change, reopened))
  return isOfOldShift ? untouched(unit, drawer) : unit
}

/** The second to delete a cash payment finds its entry gone from the journal: the money has left the drawer already. */
function withoutSecondReturn(unit: Unit, stored: Stored): Unit {
  const isReturned = unit.changes.some(
    (change) => change.type === cash_mgt_entry.name && !change.record && !change.patch && !stored(change),
  )
  const movesNoCash = (change: Change) => change.type !== cash_mgt.name && !entryOf(change)
  return isReturned ? { ...unit, changes: unit.changes.filter(movesNoCash) } : unit
}

/** A drawer that is open stays as it is, with one float in its journal and all that was taken since. */
function withoutSecondOpening(unit: Unit, stored: Stored): Unit {
  const drawer = drawerOf(unit)
  if (!drawer || !isDrawerOpen(stored(drawer)) || !unit.changes.some(isOpening)) return unit
  return untouched({ ...unit, changes: unit.changes.filter((change) => !isOpening(change)) }, drawer)
}

/** A kick creates the drawer's record where its till knows of none. */
function withoutSecondDrawer(unit: Unit, stored: Stored): Unit {
  const drawer = drawerOf(unit)
  return drawer?.record && stored(drawer) && !isDrawerOpen(drawer.record) ? untouched(unit, drawer) : unit
}

/** A till whose opening didn't count may have taken cash before the one that did; the report has to find it. */
function withinShift(unit: Unit, stored: Stored): Unit {
  const drawer = drawerOf(unit)
  const start = typeof drawer?.patch?.cash_in_drawer === 'number' && (stored(drawer) as CashDrawer | null)?.active_epoch
  if (!start) return unit
  const changes = unit.changes.map((change) =>
    isEntryBefore(change, start) ? { ...change, record: { ...change.record, created_at: start } } : change,
  )
  return { ...unit, changes }
}

/** A device hears that its unit has arrived only if something of it is left. */
const untouched = (unit: Unit, drawer: Change): Unit => ({
  ...unit,
  changes: unit.changes.map((change) => (change === drawer ? { type: drawer.type, id: drawer.id, patch: {} } : change)),
})

const drawerOf = ({ changes }: Unit) => changes.find(({ type }) => type === cash_mgt.name)

/** Null for a closing, nothing for a change that neither opens nor closes. */
const openingTime = ({ patch }: Change) => patch?.active_epoch as number | null | undefined

const entryOf = ({ type, record }: Change) => (type === cash_mgt_entry.name ? (record as CashEntry) : undefined)

const isOpening = (change: Change) => entryOf(change)?.type === AppConstants.kOpenCashier

const isEntryBefore = (change: Change, time: number) => (entryOf(change)?.created_at ?? time) < time
