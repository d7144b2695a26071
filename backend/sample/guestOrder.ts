import type { Pool } from 'pg'
import { order_detail, type Order } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import { writeAsServer } from '../sync'
import { dayNumberOf, startOfDay } from './day'
import { tablesOf } from './floorPlan'
import type { House } from './house'
import { addOrder } from './orders'
import { Chance } from './random'
import { Records } from './records'
import { buildRestaurant } from './restaurant'
import { staffId } from './staff'

/** A guest orders from the table with their phone; the server accepts the order itself, or leaves that to staff. */
export function takeGuestOrder(pool: Pool, house: House, printerPort: number, accepts: boolean): Promise<Order> {
  const now = Math.floor(Date.now() / 1000)
  const { setting } = buildRestaurant(house, printerPort, now)
  return writeAsServer(pool, house.id, (edit) => {
    const today = edit.objects(order_detail, { _id: { atLeast: objectIdAt(startOfDay(now) * 1000) } })
    const chance = new Chance(now)
    const records = new Records()
    const { seats, ...table } = chance.pick(tablesOf(house))
    const { order } = addOrder(
      { records, ...setting, owner: staffId(house, 0), chance, now },
      {
        state: accepts ? 'confirmed' : 'new',
        minutesAgo: 0,
        by: 'user',
        orderType: 0,
        table,
        pax: 1 + chance.below(seats),
        guest: chance.pick(house.guests),
      },
      today.length + 1,
      dayNumberOf(now),
    )
    records.createIn(edit)
    return order
  })
}
