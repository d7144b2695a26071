import { DatabaseError, type Pool, type PoolClient } from 'pg'
import type { Editor } from '../../src/database/engine/editor'
import { touchedBy, type Change, type Unit } from '../../src/database/engine/sync/protocol'
import { cash_mgt, cash_mgt_entry, restaurant_device } from '../../src/database/schema'
import { settleBills } from '../../src/database/settleBills'
import { movedBy, settleDrawers, withDrawers } from './drawers'
import { BrokenUnit, findRecords, lockCounters, save, transaction, types, type SentUnit, type Writer } from './records'
import { broughtUpToDate } from './returned'
import { mayWrite } from './rights'
import { editInside } from './services'
import { keyOf, ownerOf, type Scope } from './tables'

/** `known`: units that had arrived before, though their device never heard so. */
export type Outcome = { known: string[] } | { refused: string; reason: string }

/**
 * Stores a device's units, all of them or none, and each only once. Bills that others have changed since it wrote them
 * are computed again in the same transaction.
 */
export async function takeIn(pool: Pool, writer: Writer, units: readonly SentUnit[]): Promise<Outcome> {
  const unfit = units.map((unit) => ({ unit, reason: reasonAgainst(unit) })).find(({ reason }) => reason)
  if (unfit) return { refused: unfit.unit.id, reason: unfit.reason! }

  return transaction(pool, async (client) => {
    const all = units.flatMap((unit) => unit.changes)
    // The queries are sent together and answered in turn. So the last two already see what was written while the lock
    // was waited for.
    const [counters, known, records] = await Promise.all([
      lockCounters(
        client,
        all.map(({ type }) => ownerOf(type, writer)),
      ),
      findKnown(client, writer.device, units),
      findRecords(client, all, writer),
    ])
    const fresh = units.filter(({ id }) => !known.includes(id))
    const stored = (change: Change) => records.get(keyOf(ownerOf(change.type, writer), change))?.body
    for (const unit of fresh) {
      const forbidden = unit.changes.find((change) => !mayWrite(change))
      if (forbidden) return { refused: unit.id, reason: `Devices don't write this into ${forbidden.type}` }
      const code = await findHeldCode(client, writer, unit.changes)
      if (code) return { refused: unit.id, reason: `Another device has the code ${code}` }
    }

    const current = await broughtUpToDate(client, writer, counters, records, fresh)
    const changes = current.flatMap((unit) => unit.changes)
    const theirs = await changesOfOthers(client, writer.device, counters, units)
    const moved = movedBy(changes, stored)
    await save(client, writer, counters, records, current)

    const settle = (work: (edit: Editor) => void) =>
      editInside(client, writer, counters, work).catch((error: unknown) => {
        // A sum that can't be worked out must not keep the orders of a whole evening from being stored.
        if (error instanceof DatabaseError) throw error
        console.error('Bills or drawers were not settled:', error)
      })
    if (theirs.length) await settle(withDrawers((edit) => settleBills(edit, touchedBy(changes), touchedBy(theirs))))
    const isInformed = !theirs.some(({ type }) => type === cash_mgt.name || type === cash_mgt_entry.name)
    await settle((edit) => settleDrawers(edit, moved, isInformed))
    return { known }
  }).catch((error: unknown) => {
    if (error instanceof BrokenUnit) return { refused: error.unit, reason: error.message }
    if (error instanceof DatabaseError && isAboutContent(error)) return takeInApart(pool, writer, units, error)
    throw error
  })
}

/** Takes the units in one by one, to find the one that the database refuses: the others must not wait for it. */
async function takeInApart(
  pool: Pool,
  writer: Writer,
  units: readonly SentUnit[],
  cause: DatabaseError,
): Promise<Outcome> {
  if (units.length === 1) return { refused: units[0].id, reason: cause.message }
  const known: string[] = []
  for (const unit of units) {
    const outcome = await takeIn(pool, writer, [unit])
    if ('refused' in outcome) return outcome
    known.push(...outcome.known)
  }
  return { known }
}

/**
 * PostgreSQL's error classes for wrong values, broken constraints and texts too long for an index. Trying again would
 * change nothing.
 */
const isAboutContent = ({ code = '' }: DatabaseError): boolean => ['22', '23', '54'].includes(code.slice(0, 2))

async function findKnown(client: PoolClient, device: string, units: readonly Unit[]): Promise<string[]> {
  const { rows } = await client.query('select distinct id from sync_units where id = any($1) and device = $2', [
    units.map(({ id }) => id),
    device,
  ])
  return rows.map(({ id }) => id)
}

async function changesOfOthers(
  client: PoolClient,
  device: string,
  counters: ReadonlyMap<string, number>,
  units: readonly SentUnit[],
): Promise<Change[]> {
  // Others may have changed whatever a till touched that knew nothing. Reading all that they did takes seconds, in which
  // nobody else could write.
  if (units.some(({ knew }) => !Object.keys(knew).length)) return units.flatMap(({ changes }) => changes)
  // The unit that knew least decides.
  const seen = (owner: string) => Math.min(...units.map(({ knew }) => knew[owner] ?? 0))
  const behind = [...counters].filter(([owner, number]) => number > seen(owner)).map(([owner]) => owner)
  if (!behind.length) return []
  const { rows } = await client.query(
    `select changes from sync_units join unnest($1::text[], $2::bigint[]) as seen (owner, last) using (owner)
     where number > last and device <> $3 order by number`,
    [behind, behind.map(seen), device],
  )
  return rows.flatMap(({ changes }) => changes)
}

/**
 * A device code that the units claim and another device has. Devices number their orders by themselves under their
 * code, so two with the same code would give two orders the same number.
 */
async function findHeldCode(client: PoolClient, scope: Scope, changes: readonly Change[]): Promise<string | null> {
  for (const { type, id, record, patch } of changes) {
    const { udc } = (record ?? patch ?? {}) as { udc?: string }
    if (type !== restaurant_device.name || !udc) continue
    const { rowCount } = await client.query(
      `select from sync_records where owner = $1 and type = $2 and id <> $3 and upper(body->>'udc') = upper($4)`,
      [ownerOf(type, scope), type, id, udc],
    )
    if (rowCount) return udc
  }
  return null
}

function reasonAgainst({ id, changes }: Unit): string | null {
  if (typeof id !== 'string' || !Array.isArray(changes)) return 'This is not a unit'
  const unknown = changes.find(({ type }) => !types.has(type))
  return unknown ? `There is no collection ${unknown.type}` : null
}
