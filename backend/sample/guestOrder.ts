import type { Pool } from 'pg'
import { runningStatuses } from '../../src/common/orderStatus'
import { order_detail, type Order } from '../../src/database/schema'
import { writeAsServer, type Editor } from '../sync'
import { dayNumberOf, lastNumberOfDay } from './day'
import { tablesOf } from './floorPlan'
import type { House } from './house'
import { addOrder, type OrderPlan } from './orders'
import { Chance } from './random'
import { Records } from './records'
import { buildRestaurant } from './restaurant'
import { staffId } from './staff'
import { codesOfTill } from './till'

/** A guest orders from the table with their phone; the server accepts the order itself, or leaves that to staff. */
export function takeGuestOrder(pool: Pool, house: House, accepts: boolean): Promise<Order> {
  return writeAsServer(pool, house.id, (edit) =>
    takeOrder(edit, house, (chance) => {
      const { seats, ...table } = chance.pick(freeTables(edit, house))
      return { state: accepts ? 'confirmed' : 'new', by: 'user', orderType: 0, table, pax: 1 + chance.below(seats) }
    }),
  )
}

/** In a full house guests share a table. */
function freeTables(edit: Editor, house: House) {
  const taken = new Set(edit.objects(order_detail, { order_status: runningStatuses }).map(({ table_id }) => table_id))
  const free = tablesOf(house).filter(({ table_id }) => !taken.has(table_id))
  return free.length > 0 ? free : tablesOf(house)
}

interface PlatformOrder {
  platform: string
  op_no: string
  /** The channel over which the platform pays. */
  settlement: string
}

/** An order that was placed and paid on a delivery platform. Answers false for one that the restaurant already has. */
export function takePlatformOrder(pool: Pool, house: House, order: PlatformOrder): Promise<boolean> {
  const { platform, op_no, settlement } = order
  const plan: Wish = { state: 'new', by: 'auto', orderType: 1, platform, paid: [[settlement, 1]], more: { op_no } }
  return writeAsServer(pool, house.id, (edit) => {
    const isNew = edit.objects(order_detail, { op_no }).length === 0
    if (isNew) takeOrder(edit, house, () => plan)
    return isNew
  })
}

type Wish = Omit<OrderPlan, 'minutesAgo' | 'guest'>

function takeOrder(edit: Editor, house: House, wish: (chance: Chance) => Wish): Order {
  const now = Math.floor(Date.now() / 1000)
  // For the menu and the prices; where the printers are plays no part.
  const { setting } = buildRestaurant(house, 0, now)
  const number = lastNumberOfDay(edit, now) + 1
  // By its number: two orders of one second draw different ids, and a trial turns out the same each time.
  const chance = new Chance(number)
  const records = new Records()
  const { order } = addOrder(
    { records, ...setting, owner: staffId(house, 0), chance, now, code: codesOfTill(edit).at(-1) },
    { ...wish(chance), minutesAgo: 0, guest: chance.pick(house.guests) },
    number,
    dayNumberOf(now),
  )
  records.createIn(edit)
  return order
}
