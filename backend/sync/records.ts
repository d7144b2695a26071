import type { Pool, PoolClient } from 'pg'
import type { Change, Unit } from '../../src/database/engine/sync/protocol'
import { SyncedSchemas, type RecordType } from '../../src/database/schema'
import { merge } from '../../src/database/schema/changes'
import { conform, type Complaints } from '../../src/database/schema/records'
import { tellTrouble } from '../trouble'
import { asSent, besideMates } from './oldOrders'
import { keyOf, ownerOf, type Scope, type StoredRow } from './tables'

export const types = new Map<string, RecordType>(SyncedSchemas.map((type) => [type.name, type]))

/** Who writes: one device's copy of the database, or the server itself. */
export interface Writer extends Scope {
  device: string
}

/** Devices choose their names by themselves, so a name counts within its restaurant only. */
export const writerOf = ({ restaurant_id, hq_id }: Scope, device: string): Writer => ({
  restaurant_id,
  hq_id,
  device: `${restaurant_id}/${device}`,
})

/** A device's unit, and up to which number of each owner it knew the server's when it wrote this one. */
export interface SentUnit extends Unit {
  knew: { [owner: string]: number }
}

/** Stores the units and numbers them. Every device gets them in the order of these numbers. */
export async function save(
  client: PoolClient,
  writer: Writer,
  counters: Map<string, number>,
  records: Map<string, StoredRow>,
  units: readonly Unit[],
): Promise<void> {
  const log: { owner: string; number: number; id: string; changes: Change[] }[] = []
  const changed = new Set<StoredRow>()
  for (const unit of await besideMates(client, writer, records, units)) {
    const owners = new Set(unit.changes.map(({ type }) => ownerOf(type, writer)))
    for (const owner of owners) {
      const number = counters.get(owner)! + 1
      counters.set(owner, number)
      const changes: Change[] = []
      log.push({ owner, number, id: unit.id, changes })
      for (const change of unit.changes) {
        if (ownerOf(change.type, writer) !== owner) continue
        const key = keyOf(owner, change)
        const row = records.get(key) ?? { owner, type: change.type, id: change.id, number, device: '', body: null }
        records.set(key, row)
        changed.add(Object.assign(row, { number, device: writer.device, body: applied(unit, change, row.body) }))
        changes.push(asSent(change, row.body))
      }
    }
  }
  if (!log.length) return

  const rows = [...changed]
  const column = <T, K extends keyof T>(list: readonly T[], name: K) => list.map((each) => each[name])
  await client.query({
    name: 'save units',
    text: `
     with records as (
       insert into sync_records (owner, type, id, number, body, device)
       select *, $6 from unnest($1::text[], $2::text[], $3::text[], $4::bigint[], $5::json[])
       on conflict (owner, type, id) do update
       set number = excluded.number, device = excluded.device, body = excluded.body
     ), units as (
       insert into sync_units (owner, number, id, changes, device)
       select *, $6 from unnest($7::text[], $8::bigint[], $9::text[], $10::json[])
     ), counters as (
       update sync_counters set number = latest.number
       from unnest($11::text[], $12::bigint[]) as latest (owner, number) where sync_counters.owner = latest.owner
     )
     select pg_notify('sync', owner) from unnest($11::text[]) as owner`,
    values: [
      column(rows, 'owner'),
      column(rows, 'type'),
      column(rows, 'id'),
      column(rows, 'number'),
      rows.map(({ body }) => body && JSON.stringify(body)),
      writer.device,
      column(log, 'owner'),
      column(log, 'number'),
      column(log, 'id'),
      log.map(({ changes }) => JSON.stringify(changes)),
      [...counters.keys()],
      [...counters.values()],
    ],
  })
}

export async function transaction<T>(pool: Pool, work: (client: PoolClient) => Promise<T>): Promise<T> {
  const client = await pool.connect()
  let broken: Error | undefined
  try {
    // The first queries are sent along with "begin", which saves waiting for its answer.
    const [, result] = await Promise.all([client.query('begin'), work(client)])
    await client.query('commit')
    return result
  } catch (error) {
    await client.query('rollback').catch((cause: Error) => (broken = cause))
    throw error
  } finally {
    client.release(broken)
  }
}

/** Locks the counters of these owners until the transaction ends. Nobody else writes an owner's records meanwhile. */
export async function lockCounters(client: PoolClient, owners: readonly string[]): Promise<Map<string, number>> {
  const wanted = [...new Set(owners)].sort()
  const lock = () =>
    client.query('select owner, number from sync_counters where owner = any($1) order by owner desc for update', [
      wanted,
    ])
  let { rows } = await lock()
  if (rows.length < wanted.length) {
    await openCounters(client, wanted)
    rows = (await lock()).rows
  }
  return new Map(rows.map(({ owner, number }) => [owner, Number(number)]))
}

export async function openCounters(db: Pick<Pool, 'query'>, owners: readonly string[]): Promise<void> {
  await db.query('insert into sync_counters select unnest($1::text[]), 0 on conflict do nothing', [owners])
}

export async function findRecords(
  client: PoolClient,
  changes: readonly Change[],
  scope: Scope,
): Promise<Map<string, StoredRow>> {
  const { rows } = await client.query(
    `select sync_records.* from sync_records
     join (select distinct * from unnest($1::text[], $2::text[], $3::text[])) as wanted (owner, type, id)
     using (owner, type, id)`,
    [changes.map(({ type }) => ownerOf(type, scope)), changes.map(({ type }) => type), changes.map(({ id }) => id)],
  )
  return new Map(rows.map((row) => [keyOf(row.owner, row), { ...row, number: Number(row.number) }]))
}

/**
 * A unit that can't be applied. It is refused, because otherwise nothing that its device has written after it would be
 * stored.
 */
export class BrokenUnit extends Error {
  constructor(
    readonly unit: string,
    cause: unknown,
  ) {
    super(`It can't be applied: ${(cause as Error).message}`, { cause })
  }
}

export function applied(
  unit: Unit,
  { type: name, id, record, patch, asOf }: Change,
  body: object | null,
): object | null {
  const type = types.get(name)!
  try {
    // Two devices may have created the same. The second must not undo what was done since to the first's.
    if (record && body && !asOf) return body
    const after = record ?? (patch && body ? merge(type, body, patch) : null)
    return after && conform(type, { ...after, _id: id }, complaints, body)
  } catch (cause) {
    throw new BrokenUnit(unit.id, cause)
  }
}

/** A wrong value is left out and the rest of the write is stored. */
const complaints: Complaints = {
  wrong: (message) => tellTrouble('From a device:', message),
  undeclared: (message) => tellTrouble('From a device:', message),
}
