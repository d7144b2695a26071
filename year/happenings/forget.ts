import { cleanUp, ownerOf, remembered } from '../../backend/sync/tables'
import { rd } from '../../src/database/schema'
import type { Restaurant } from '../restaurant'
import { readAnew } from '../rules/books'

/** So much has been written since that the server forgets what came before. A till that comes back gets everything anew. */
export async function forgetPast(restaurant: Restaurant): Promise<void> {
  const { pool, house, hasLostRecords } = restaurant
  // The units between are only counted, and by them a till would learn that an old copy was put back.
  if (hasLostRecords) return
  await pool.query(
    `with counter as (update sync_counters set number = number + $2 where owner = $1 returning *)
     insert into sync_units select owner, number, gen_random_uuid(), 'server', '[]' from counter`,
    [ownerOf(rd.name, { restaurant_id: house.id, hq_id: house.hq_id }), remembered + 1],
  )
  await cleanUp(pool)
  readAnew(restaurant)
}
