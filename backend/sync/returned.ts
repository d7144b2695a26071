/**
 * After an old copy of the data was put back, tills return what they hold of the time since. All of that happened before
 * whatever the copy has got since.
 */
import type { PoolClient } from 'pg'
import type { Change } from '../../src/database/engine/sync/protocol'
import { cash_mgt } from '../../src/database/schema'
import type { Patch } from '../../src/database/schema/changes'
import { applied, type SentUnit } from './records'
import { mayWrite } from './rights'
import { keyOf, ownerOf, remembered, type Scope, type StoredRow } from './tables'

/**
 * The units with each returned record as it is by now: with what was done since to the one that the server has. Of
 * several versions that counts whose till had heard the server last.
 */
export async function broughtUpToDate(
  client: PoolClient,
  scope: Scope,
  counters: ReadonlyMap<string, number>,
  records: ReadonlyMap<string, StoredRow>,
  units: readonly SentUnit[],
): Promise<readonly SentUnit[]> {
  const rowOf = (change: Change) => (change.asOf ? records.get(keyOf(ownerOf(change.type, scope), change)) : undefined)
  const returned = units.filter(({ changes }) => changes.some(rowOf))
  if (!returned.length) return units

  const owners = [...counters.keys()]
  const { rows } = await client.query(
    `select unit.owner, number, change from unnest($1::text[], $2::bigint[]) as seen (owner, last)
     join sync_units as unit using (owner), json_array_elements(changes) as change
     where number > last and change->>'id' = any($3) order by number`,
    [
      owners,
      owners.map((owner) => Math.min(...returned.map(({ knew }) => knew[owner] ?? 0))),
      returned.flatMap(({ changes }) => changes.map(({ id }) => id)),
    ],
  )
  const upToDate = (unit: SentUnit, change: Change): Change => {
    const row = rowOf(change)
    if (!row) return change
    const { type, id, record, asOf } = change
    const { owner, body } = row
    const last = unit.knew[owner] ?? 0
    const since: Change[] = rows
      .filter((each) => each.owner === owner && Number(each.number) > last && each.change.id === id)
      .map((each) => each.change)
    const stays =
      // A drawer follows from its journal.
      type === cash_mgt.name ||
      !mayWrite({ type, id, patch: record as Patch }) ||
      // What has been done since isn't known any more.
      counters.get(owner)! - last > remembered ||
      // Another till has returned it that knew as much, or somebody has written it whole.
      since.some((each) => each.record && !(each.asOf! < asOf!))
    if (stays) return { type, id, ...(body && { record: body, asOf }) }
    const patches = since.filter(({ patch }) => patch)
    return {
      ...change,
      record: patches.reduce((after, each) => applied(unit, each, after), applied(unit, change, body))!,
    }
  }
  return units.map((unit) => ({ ...unit, changes: unit.changes.map((change) => upToDate(unit, change)) }))
}
