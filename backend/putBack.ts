import type { Pool } from 'pg'

export const placeTable = 'create table if not exists data_place (place text not null)'

/**
 * Calls `makeUp` if an old copy of the data was put back before this start. The database knows where it lies: a copy of
 * the folder lies elsewhere, and so does a dump that was read in.
 */
export async function ifPutBack(pool: Pool, folder: string, makeUp: () => Promise<void>): Promise<void> {
  const here = `$1::text || '/' || 'data_place'::regclass::oid`
  const { rowCount } = await pool.query(`select from data_place where place <> ${here}`, [folder])
  if (rowCount) await makeUp()
  await pool.query(`with last as (delete from data_place) insert into data_place select ${here}`, [folder])
}

/**
 * A copy of the whole machine lies where the data lay: only a device that knows more than they do proves it. All devices
 * do, one after the other, and whatever was noticed at the start is made up for already.
 */
export function onceInRun(makeUp: () => Promise<void>): () => Promise<void> {
  let making: Promise<void> | null = null
  return () =>
    (making ??= makeUp().catch((cause) => {
      making = null
      throw cause
    }))
}
