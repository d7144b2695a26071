/**
 * The service notes how far it was when each of its runs began. A device knows when the latest began that it has heard
 * of. Where an old copy of the data was put back, whatever is numbered from the next one on is new to the device.
 */
import type { Pool } from 'pg'
import type { Position } from './feed'

/** No run begins before another that the data tell of, whatever the clock says. */
export async function beginRun(pool: Pool): Promise<void> {
  await pool.query(
    `insert into sync_runs (owner, number, began)
     select owner, number, greatest($1, (select max(began) + 1 from sync_runs)) from sync_counters
     on conflict do nothing`,
    [Date.now()],
  )
}

/**
 * When this run began. If a device has heard of a later one, the clock was wrong as well when the old copy was put back:
 * then this one counts from there.
 */
export async function latestRun(pool: Pool, position: Position | null): Promise<number> {
  const began = position?.began ?? 0
  const latest = async () => Number((await pool.query('select max(began) as began from sync_runs')).rows[0].began)
  const known = await latest()
  if (known >= began) return known
  await pool.query('update sync_runs set began = $2 where began = $1', [known, began + 1])
  return latest()
}

export async function noteMadeUp(pool: Pool): Promise<void> {
  await pool.query('update sync_runs set made_up = true where began = (select max(began) from sync_runs)')
}

/** A device that comes back days after a restore proves it anew. */
export async function isMadeUpFor(pool: Pool, { began = 0 }: Position): Promise<boolean> {
  const { rowCount } = await pool.query('select from sync_runs where made_up and began > $1', [began])
  return rowCount! > 0
}

/** Up to which number of each owner a device at this position knows the same units as the server. */
export async function sharedWith(pool: Pool, { numbers, began = 0 }: Position): Promise<Position['numbers']> {
  const { rows } = await pool.query(
    'select owner, min(number) as number from sync_runs where owner = any($1) and began > $2 group by owner',
    [Object.keys(numbers), began],
  )
  const next = new Map(rows.map(({ owner, number }) => [owner, Number(number)]))
  return Object.fromEntries(
    Object.entries(numbers).map(([owner, number]) => [owner, Math.min(number, next.get(owner) ?? number)]),
  )
}
