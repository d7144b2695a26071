import { dayNumberOf, lastNumberOfDay } from '../../backend/sample/day'
import { tablesOf } from '../../backend/sample/floorPlan'
import { addOrder, inGuestApp, type OrderPlan } from '../../backend/sample/orders'
import type { Chance } from '../../backend/sample/random'
import { Records } from '../../backend/sample/records'
import { staffId } from '../../backend/sample/staff'
import { writeAsServer } from '../../backend/sync'
import type { Restaurant } from '../restaurant'

const hour = 3600

/** A guest orders with their own phone, at the table or from afar, or through a delivery platform. Some never pay. */
export async function takeGuestOrder({ pool, house, setting }: Restaurant, chance: Chance): Promise<void> {
  // Without tables there are no codes to order by.
  if (!house.floors.length) return
  const seconds = Math.floor(Date.now() / 1000)
  const { seats, ...table } = chance.pick(tablesOf(house))
  const time_epoch = seconds + (1 + chance.below(72)) * hour
  const wishes: Omit<OrderPlan, 'minutesAgo'>[] = [
    { state: 'new', orderType: 0, table, pax: 1 + chance.below(seats) },
    { state: 'new', orderType: 2, paid: [[inGuestApp, 1]] },
    { state: 'scheduled', orderType: 2, paid: [[inGuestApp, 1]], more: { scheduled: 1, time_epoch } },
    { state: 'new', orderType: 1, paid: [[inGuestApp, 1]] },
    { state: 'new', orderType: 1 },
    { state: 'new', orderType: 1, by: 'auto', platform: 'grab', paid: [['offline_grab_settle', 1]] },
  ]
  const plan: OrderPlan = { by: 'user', ...chance.pick(wishes), minutesAgo: 0, guest: chance.pick(house.guests) }
  await writeAsServer(pool, house.id, (edit) => {
    const records = new Records()
    const number = lastNumberOfDay(edit, seconds) + 1
    const kitchen = { records, ...setting, owner: staffId(house, 0), chance, now: seconds }
    addOrder(kitchen, plan, number, dayNumberOf(seconds))
    records.createIn(edit)
  })
}
