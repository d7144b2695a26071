/**
 * Changes what tills have written about a drawer that they share, where they didn't hear of each other: its total
 * always equals the sum of its shift's cash journal.
 */
import { AppConstants } from '../../src/common/appConstants'
import { isDrawerOpen } from '../../src/common/orderStatus'
import type { Settle } from '../../src/database/engine/settle'
import type { Change, Touched, Unit } from '../../src/database/engine/sync/protocol'
import { cash_mgt, cash_mgt_entry, rd, type CashDrawer, type CashEntry } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { getCashInfo } from '../../src/slips/cash/cashInfo'

/** The record that a change is about, as it was stored before the unit. */
type Stored = (change: Change) => object | null | undefined

/**
 * Two tills may have opened the same drawer, closed it, or given the same payment back. The money moves only for the
 * first of them.
 */
export const withoutRepeatedCash = (unit: Unit, stored: Stored): Unit =>
  [withoutSecondReturn, withoutSecondOpening, withoutSecondDrawer, withoutEarlyClosing, withinShift].reduce(
    (mended, mend) => mend(mended, stored),
    unit,
  )

/**
 * Adapts what a till wrote while others closed or opened its drawer too. `unheard` is all that they had done, in order,
 * and that the till didn't know.
 */
export const besideUnheardShifts = (units: readonly Unit[], unheard: readonly Change[]): Unit[] =>
  units.map((unit, index) => withoutEndedShift(afterLastClosing(unit, units.slice(index + 1), unheard), unheard))

/**
 * If others have ended the shift and begun the next one, the unit's closing and its cash of the old shift are still
 * entered in the journal, but the new shift's drawer stays as it is.
 */
function withoutEndedShift(unit: Unit, unheard: readonly Change[]): Unit {
  const drawer = drawerOf(unit)
  if (!drawer) return unit
  const turns = unheard.filter(turnsOf(drawer)).map(openingTime)
  const reopened = turns.includes(null) && turns.at(-1)
  if (!reopened) return unit
  const isOfOldShift = openingTime(drawer) === null || unit.changes.some((change) => isEntryBefore(change, reopened))
  return isOfOldShift ? untouched(unit, drawer) : unit
}

/**
 * A till may have begun a shift before others closed the last one. If its shift goes on, it counts from that closing.
 */
function afterLastClosing(unit: Unit, next: readonly Unit[], unheard: readonly Change[]): Unit {
  const drawer = drawerOf(unit)
  const opening = unit.changes.find(isOpening)
  if (!drawer || !opening || next.some(({ changes }) => changes.some(turnsOf(drawer)))) return unit
  const { counter_name, created_at } = entryOf(opening)!
  const closings = unheard
    .flatMap((change) => entryOf(change) ?? [])
    .filter((entry) => entry.type === AppConstants.kCloseCashier && entry.counter_name === counter_name)
  const start = Math.max(...closings.map((closing) => closing.created_at ?? 0))
  if (start <= (created_at ?? 0)) return unit
  const changes = unit.changes.map((change) => {
    if (change === opening) return withFields(change, { created_at: start })
    return change === drawer ? withFields(change, { active_epoch: start }) : change
  })
  return { ...unit, changes }
}

/**
 * Where tills moved cash without hearing of each other, every open drawer gets the sum of its shift's journal as its
 * total.
 */
export const settleDrawers: Settle = (edit, mine, theirs) => {
  const movesCash = (touched: Touched) => touched.has(cash_mgt.name) || touched.has(cash_mgt_entry.name)
  if (!movesCash(mine) || !movesCash(theirs)) return
  const [restaurant] = edit.objects(rd)
  for (const drawer of edit.objects(cash_mgt).filter(isDrawerOpen)) {
    if (drawer.cash_in_drawer === null) continue
    // Entries are found by the time in their ids. One that came late into this shift may have been written before it.
    const aDayBefore = objectIdAt((drawer.active_epoch! - 86_400) * 1000)
    const journal = edit
      .objects(cash_mgt_entry, { _id: { atLeast: aDayBefore } })
      .filter(({ counter_name }) => (counter_name ?? '') === (drawer.counter_name ?? ''))
    drawer.cash_in_drawer = getCashInfo(restaurant, null, [drawer], journal)['cash-in-drawer']
  }
}

/**
 * If another till has already deleted the same cash payment, its journal entry is gone and the money has left the
 * drawer: the second deletion takes nothing out.
 */
function withoutSecondReturn(unit: Unit, stored: Stored): Unit {
  const isReturned = unit.changes.some(
    (change) => change.type === cash_mgt_entry.name && !change.record && !change.patch && !stored(change),
  )
  const movesNoCash = (change: Change) => change.type !== cash_mgt.name && !entryOf(change)
  return isReturned ? { ...unit, changes: unit.changes.filter(movesNoCash) } : unit
}

/** If the drawer is open already, a second opening doesn't count: neither its float nor its reset of the total. */
function withoutSecondOpening(unit: Unit, stored: Stored): Unit {
  const drawer = drawerOf(unit)
  if (!drawer || !isDrawerOpen(stored(drawer)) || !unit.changes.some(isOpening)) return unit
  return untouched({ ...unit, changes: unit.changes.filter((change) => !isOpening(change)) }, drawer)
}

/**
 * A till that knows no record of the drawer creates one when it kicks the drawer open. If there is one by then, it
 * stays.
 */
function withoutSecondDrawer(unit: Unit, stored: Stored): Unit {
  const drawer = drawerOf(unit)
  return drawer?.record && stored(drawer) && !isDrawerOpen(drawer.record) ? untouched(unit, drawer) : unit
}

/**
 * A till whose opening didn't count may have closed the drawer before the shift that did count began: that shift goes
 * on.
 */
function withoutEarlyClosing(unit: Unit, stored: Stored): Unit {
  const drawer = drawerOf(unit)
  const start = drawer && openingTime(drawer) === null && (stored(drawer) as CashDrawer | null)?.active_epoch
  return start && unit.changes.some((change) => isEntryBefore(change, start)) ? untouched(unit, drawer) : unit
}

/**
 * A till whose opening didn't count may have taken cash before the shift that did count began. The entry is dated into
 * that shift, so that its report has the money.
 */
function withinShift(unit: Unit, stored: Stored): Unit {
  const drawer = drawerOf(unit)
  const start = typeof drawer?.patch?.cash_in_drawer === 'number' && (stored(drawer) as CashDrawer | null)?.active_epoch
  if (!start) return unit
  const changes = unit.changes.map((change) =>
    isEntryBefore(change, start) ? withFields(change, { created_at: start }) : change,
  )
  return { ...unit, changes }
}

/**
 * Leaves an empty patch in place of the drawer's change, because a device learns that its unit has arrived from what is
 * left of it.
 */
const untouched = (unit: Unit, drawer: Change): Unit => ({
  ...unit,
  changes: unit.changes.map((change) => (change === drawer ? { type: drawer.type, id: drawer.id, patch: {} } : change)),
})

const withFields = (change: Change, fields: object): Change =>
  change.record
    ? { ...change, record: { ...change.record, ...fields } }
    : { ...change, patch: { ...change.patch, ...fields } }

const drawerOf = ({ changes }: Unit) => changes.find(({ type }) => type === cash_mgt.name)

/** Openings and closings of the same drawer. */
const turnsOf = (drawer: Change) => (change: Change) =>
  change.type === drawer.type && change.id === drawer.id && openingTime(change) !== undefined

/** The time of opening that a change sets: null for a closing, undefined if it neither opens nor closes. */
const openingTime = ({ patch }: Change) => patch?.active_epoch as number | null | undefined

const entryOf = ({ type, record }: Change) => (type === cash_mgt_entry.name ? (record as CashEntry) : undefined)

const isOpening = (change: Change) => entryOf(change)?.type === AppConstants.kOpenCashier

const isEntryBefore = (change: Change, time: number) => (entryOf(change)?.created_at ?? time) < time
