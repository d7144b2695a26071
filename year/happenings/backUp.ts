import { ownersFor } from '../../backend/sync/tables'
import { getObjectIdFromDate } from '../../src/database/restaurantSubscriptions'
import { secondsOf } from '../../src/database/schema/objectId'
import { now } from '../clock'
import type { Restaurant } from '../restaurant'
import { readAnew } from '../rules/books'

/** The tables in which a restaurant's records lie. Banks, and the services that guests order by, lose nothing. */
const tables = ['sync_records', 'sync_units', 'sync_counters', 'sync_runs']
/** All restaurants share the server's runs, which are as old as the copy by then. */
const isShared = (table: string) => table === 'sync_runs'

const copied = new WeakSet<Restaurant>()

/** Somebody copies the server's data; the next time its disk is broken, and the copy is put back. */
export async function copyOrPutBack(restaurant: Restaurant): Promise<void> {
  const { pool, house, server } = restaurant
  const owners = ownersFor({ restaurant_id: house.id, hq_id: house.hq_id }).slice(0, 2)
  const isBroken = copied.delete(restaurant)
  if (!isBroken) copied.add(restaurant)
  await server.standStill(async () => {
    if (isBroken) await noteForgotten(restaurant)
    for (const table of tables) {
      const copy = `copy_of_${table}_${house.id}`
      const own = `from ${table} where owner = any($1) or ${isShared(table)}`
      if (isBroken) {
        await pool.query(`delete ${own}`, [owners])
        await pool.query(`insert into ${table} table ${copy}`)
      } else {
        await pool.query(`drop table if exists ${copy}`)
        await pool.query(`create table ${copy} as table ${table} with no data`)
        await pool.query(`insert into ${copy} select * ${own}`, [owners])
      }
    }
  })
  if (!isBroken) return
  restaurant.hasLostRecords = true
  readAnew(restaurant)
}

/** What was done since the copy to orders that had left the tills by now is gone for good. */
async function noteForgotten({ pool, house, forgottenOrders }: Restaurant): Promise<void> {
  const { rows } = await pool.query(
    `select id from sync_records as record join copy_of_sync_records_${house.id} as copy using (owner, type, id)
     where type = 'order_detail' and record.number > copy.number and (record.body->>'finished_at')::int < $1`,
    [secondsOf(getObjectIdFromDate(1, now()))],
  )
  for (const { id } of rows) forgottenOrders.add(id)
}
