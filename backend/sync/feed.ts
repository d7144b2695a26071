import type { Pool, PoolClient } from 'pg'
import type { Change, Wanted } from '../../src/database/engine/sync/protocol'
import { restaurantSubscriptions } from '../../src/database/restaurantSubscriptions'
import { types, type Writer } from './records'
import { ask } from './services'
import { remembered } from './tables'

/**
 * How far a device has received the units of each owner (the restaurant, its group, and what all restaurants share).
 */
export interface Position {
  service: string
  numbers: { [owner: string]: number }
  /**
   * The ids of the units with these numbers. After a restore from a backup the server gives the same numbers to other
   * units; a device that has the old ones must start anew.
   */
  units: { [owner: string]: string }
  /** When the server's latest run began that the device has heard of. */
  began?: number
}

export interface Follower extends Writer {
  owners: readonly string[]
  wanted: Wanted
  unsent: readonly string[]
}

/** What goes to a device: each unit is already JSON text, because the server passes records on without reading them. */
export interface Feed {
  position: Position
  units: string[]
  confirmed: string[]
}

/** A device that is further behind gets the changed records as they are now, instead of every step that led to them. */
const longWay = 1000

/**
 * Whether a device can go on from its position: "unknown" if the server was restored from an older backup, "forgotten"
 * if the device was away for too long.
 */
export async function checkPosition(
  pool: Pool,
  owners: readonly string[],
  { numbers, units }: Position,
): Promise<'fine' | 'forgotten' | 'unknown'> {
  const { rows } = await pool.query('select owner, number from sync_counters where owner = any($1)', [owners])
  const last = new Map(rows.map(({ owner, number }) => [owner, Number(number)]))
  if (Object.entries(numbers).some(([owner, number]) => number > (last.get(owner) ?? 0))) return 'unknown'
  const others = await pool.query(
    `select from sync_units join unnest($1::text[], $2::bigint[], $3::text[]) as seen (owner, number, unit)
     using (owner, number)
     where id <> unit`,
    [Object.keys(units), Object.keys(units).map((owner) => numbers[owner]), Object.values(units)],
  )
  if (others.rowCount) return 'unknown'
  return [...last].some(([owner, number]) => number - (numbers[owner] ?? 0) > remembered) ? 'forgotten' : 'fine'
}

/** Null for a device that is too far behind: it gets whole records. */
export async function newsSince(pool: Pool, follower: Follower, position: Position): Promise<Feed | null> {
  const { rows } = await pool.query(
    `select owner, news.* from unnest($1::text[], $2::bigint[]) as seen (owner, last),
     lateral (
       select number, id, device, changes from sync_units as unit
       where unit.owner = seen.owner and number > last order by number limit ${longWay + 1}
     ) as news
     order by owner, number`,
    [follower.owners, follower.owners.map((owner) => position.numbers[owner] ?? 0)],
  )
  if (rows.length > longWay) return null

  const at = { ...position, numbers: { ...position.numbers }, units: { ...position.units } }
  const units: string[] = []
  for (const { owner, number, id, device, changes } of rows) {
    at.numbers[owner] = Number(number)
    at.units[owner] = id
    const isWanted = ({ type }: Change) => type in follower.wanted
    // A device gets all changes of its own units back, also those to records that it has otherwise stopped following.
    if (device === follower.device) units.push(JSON.stringify({ id, changes }))
    // A unit of another device is sent as separate changes without its id: only the sender needs the id, as a receipt,
    // and a long unit would not fit into one part of the news.
    else for (const change of changes.filter(isWanted)) units.push(JSON.stringify({ id: '', changes: [change] }))
  }
  return { position: at, units, confirmed: [] }
}

/**
 * All that the device needs of the `missing` collections, and of the others what has changed, as it stood at one moment.
 */
export async function recordsSince(
  pool: Pool,
  follower: Follower,
  position: Position,
  missing: readonly string[],
): Promise<Feed> {
  const { device, owners, wanted, unsent } = follower
  return snapshot(pool, async (client) => {
    const counters = await client.query(
      'select owner, number, id from sync_counters left join sync_units using (owner, number) where owner = any($1)',
      [owners],
    )
    const numbers = Object.fromEntries(counters.rows.map(({ owner, number }) => [owner, Number(number)]))
    const collections = Object.keys(wanted).filter((type) => types.has(type))
    const whole = collections.filter((type) => missing.includes(type))
    const lasting = await lastingIds(client, follower, whole)
    // "offset 0" and closed ranges keep PostgreSQL to its indexes: by itself it expects that a third of all records fit,
    // and reads those of years.
    const records = await client.query(
      `select json_build_object('type', type, 'id', id)::text as name, body::text from (
         select found.* from unnest($1::text[], $2::text[]) as whole (type, since), unnest($3::text[]) as owners (owner),
         lateral (
           select type, id, body from sync_records as record
           where record.owner = owners.owner and record.type = whole.type and id >= since and body is not null offset 0
         ) as found
         union all
         select found.* from unnest($4::text[], $5::text[]) as lasting (type, id),
         lateral (
           select type, id, body from sync_records as record
           where record.owner = any($3) and record.type = lasting.type and record.id = lasting.id offset 0
         ) as found
         union all
         select found.* from unnest($3::text[], $6::bigint[], $7::bigint[]) as seen (owner, last, latest),
         lateral (
           select type, id, body from sync_records as record
           where record.owner = seen.owner and number > last and number <= latest and type = any($8) offset 0
         ) as found
       ) as needed`,
      [
        whole,
        whole.map((type) => wanted[type]),
        owners,
        lasting.map(([type]) => type),
        lasting.map(([, id]) => id),
        owners.map((owner) => position.numbers[owner] ?? 0),
        owners.map((owner) => numbers[owner] ?? 0),
        collections.filter((type) => !whole.includes(type)),
      ],
    )
    const confirmed = await client.query(
      `select id from sync_units where id = any($1) and device = $4 union
       select id from sync_units join unnest($2::text[], $3::bigint[]) as seen (owner, last) using (owner)
       where last > 0 and number > last and device = $4`,
      [unsent, owners, owners.map((owner) => position.numbers[owner] ?? 0), device],
    )
    return {
      position: {
        ...position,
        numbers,
        units: Object.fromEntries(counters.rows.flatMap(({ owner, id }) => (id ? [[owner, id]] : []))),
      },
      units: records.rows.map(({ name, body }) => {
        const change = body === null ? name : `${name.slice(0, -1)},"record":${body}}`
        return `{"id":"","changes":[${change}]}`
      }),
      confirmed: confirmed.rows.map(({ id }) => id),
    }
  })
}

/** Collections and ids of what a device needs although it is older than its window. */
async function lastingIds(
  client: PoolClient,
  follower: Follower,
  collections: readonly string[],
): Promise<[type: string, id: string][]> {
  const questions = restaurantSubscriptions(follower.restaurant_id, follower.hq_id).filter(
    ({ type, lasting }) => lasting && collections.includes(type.name),
  )
  return ask(client, follower, (records) =>
    questions.flatMap(({ type, lasting }) =>
      lasting!(records, follower.wanted[type.name]).map(({ _id }): [string, string] => [type.name, _id]),
    ),
  )
}

async function snapshot<T>(pool: Pool, read: (client: PoolClient) => Promise<T>): Promise<T> {
  const client = await pool.connect()
  try {
    await client.query('begin isolation level repeatable read read only')
    return await read(client)
  } finally {
    await client.query('commit').then(
      () => client.release(),
      (error: Error) => client.release(error),
    )
  }
}
