/** Tills that share a drawer and don't hear of each other: its total stays the sum of its shift's journal. */
import { AppConstants } from '../../src/common/appConstants'
import { isDrawerOpen } from '../../src/common/orderStatus'
import type { Settle } from '../../src/database/engine/settle'
import type { Change, Touched, Unit } from '../../src/database/engine/sync/protocol'
import { cash_mgt, cash_mgt_entry, rd, type CashDrawer, type CashEntry } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { getCashInfo } from '../../src/slips/cash/cashInfo'

/** The record that a change is about, as it stands before the unit. */
type Stored = (change: Change) => object | null | undefined

/** They may do the same thing to it; the money moves once. */
export const withoutRepeatedCash = (unit: Unit, stored: Stored): Unit =>
  [withoutSecondReturn, withoutSecondOpening, withoutSecondDrawer, withoutEarlyClosing, withinShift].reduce(
    (mended, mend) => mend(mended, stored),
    unit,
  )

/**
 * What a till wrote while others closed or opened its drawer too. `unheard`: all that they had done, in order, and that
 * it knew nothing of.
 */
export const besideUnheardShifts = (units: readonly Unit[], unheard: readonly Change[]): Unit[] =>
  units.map((unit, index) => withoutEndedShift(afterLastClosing(unit, units.slice(index + 1), unheard), unheard))

/**
 * If others ended the shift and began the next, the unit's closing and its cash of the old shift go into the journal
 * and leave the new shift's drawer alone.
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

/** A shift that goes on, and began before others closed the one that they knew of, begins with their closing. */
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

/** Where tills moved cash apart, an open drawer is added up again: it holds what its shift's journal comes to. */
export const settleDrawers: Settle = (edit, mine, theirs) => {
  const movesCash = (touched: Touched) => touched.has(cash_mgt.name) || touched.has(cash_mgt_entry.name)
  if (!movesCash(mine) || !movesCash(theirs)) return
  const [restaurant] = edit.objects(rd)
  for (const drawer of edit.objects(cash_mgt).filter(isDrawerOpen)) {
    if (drawer.cash_in_drawer === null) continue
    // Ids tell when entries were written; one that came late into this shift may be older than it.
    const aDayBefore = objectIdAt((drawer.active_epoch! - 86_400) * 1000)
    const journal = edit
      .objects(cash_mgt_entry, { _id: { atLeast: aDayBefore } })
      .filter(({ counter_name }) => (counter_name ?? '') === (drawer.counter_name ?? ''))
    drawer.cash_in_drawer = getCashInfo(restaurant, null, [drawer], journal)['cash-in-drawer']
  }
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

/** A till whose opening didn't count may have closed before the one that did: that shift goes on. */
function withoutEarlyClosing(unit: Unit, stored: Stored): Unit {
  const drawer = drawerOf(unit)
  const start = drawer && openingTime(drawer) === null && (stored(drawer) as CashDrawer | null)?.active_epoch
  return start && unit.changes.some((change) => isEntryBefore(change, start)) ? untouched(unit, drawer) : unit
}

/** A till whose opening didn't count may have taken cash before the one that did; the report has to find it. */
function withinShift(unit: Unit, stored: Stored): Unit {
  const drawer = drawerOf(unit)
  const start = typeof drawer?.patch?.cash_in_drawer === 'number' && (stored(drawer) as CashDrawer | null)?.active_epoch
  if (!start) return unit
  const changes = unit.changes.map((change) =>
    isEntryBefore(change, start) ? withFields(change, { created_at: start }) : change,
  )
  return { ...unit, changes }
}

/** A device hears that its unit has arrived only if something of it is left. */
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

/** Null for a closing, nothing for a change that neither opens nor closes. */
const openingTime = ({ patch }: Change) => patch?.active_epoch as number | null | undefined

const entryOf = ({ type, record }: Change) => (type === cash_mgt_entry.name ? (record as CashEntry) : undefined)

const isOpening = (change: Change) => entryOf(change)?.type === AppConstants.kOpenCashier

const isEntryBefore = (change: Change, time: number) => (entryOf(change)?.created_at ?? time) < time
