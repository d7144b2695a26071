import type { Server } from 'node:http'
import type { Pool } from 'pg'
import { Editor, type Table } from '../../src/database/editor'
import { matcher, type Row, type Where } from '../../src/database/query'
import type { StoredRecord } from '../../src/database/results'
import { SyncedSchemas, type RecordType } from '../../src/database/schema'

export type { Editor }

/** Synced records, read and written by the server's own services. */
export async function readAsServer<T extends RecordType>(
  pool: Pool, restaurantId: string, type: T, where?: Where<T>,
): Promise<Row<T>[]> {
  const tables = await load(pool, restaurantId, [type.name])
  return [...(tables.get(type.name)?.values() ?? [])].filter(matcher(where) as (record: object) => boolean) as Row<T>[]
}

export async function writeAsServer<Result>(
  pool: Pool, restaurantId: string, run: (edit: Editor) => Result,
): Promise<Result> {
  const client = await pool.connect()
  try {
    await client.query('begin')
    await client.query('select pg_advisory_xact_lock(hashtext($1))', [restaurantId])
    const tables = await load(client, restaurantId, SyncedSchemas.map(({ name }) => name))
    const edit = new Editor((type) => tables.get(type.name) ?? new Map())
    const result = run(edit)
    for (const [type, changes] of edit.commit()) {
      for (const [id, { after }] of changes) {
        await client.query('delete from server_records where type = $1 and id = $2', [type.name, id])
        if (after) await client.query('insert into server_records values ($1, $2, $3, $4)', [restaurantId, type.name, id, after])
      }
    }
    await client.query('commit')
    return result
  } catch (cause) {
    await client.query('rollback')
    throw cause
  } finally {
    client.release()
  }
}

async function load(db: Pick<Pool, 'query'>, restaurantId: string, types: string[]) {
  const { rows } = await db.query(
    'select type, id, record from server_records where restaurant_id = $1 and type = any($2) order by id', [restaurantId, types])
  const tables = new Map<string, Map<string, StoredRecord>>()
  for (const { type, id, record } of rows) {
    if (!tables.has(type)) tables.set(type, new Map())
    tables.get(type)!.set(id, record)
  }
  return tables as Map<string, Table>
}

export interface SyncService {
  close(): Promise<void>
  connectedDevices(): number
  /** For trying things out: what a device must cope with. */
  sendError(message: string): void
  resetClients(options: { recovers: boolean }): void
  setAway(away: boolean): void
}

export async function attachSync(_server: Server, pool: Pool): Promise<SyncService> {
  await pool.query(`create table if not exists server_records (
    restaurant_id text not null, type text not null, id text not null, record jsonb not null,
    primary key (restaurant_id, type, id))`)
  return { close: async () => {}, connectedDevices: () => 0, sendError() {}, resetClients() {}, setAway() {} }
}
