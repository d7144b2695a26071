import { dayNumberOf } from '../../backend/sample/day'
import { orderDish } from '../../backend/sample/dishLine'
import { tablesOf } from '../../backend/sample/floorPlan'
import { addOrder, type OrderPlan } from '../../backend/sample/orders'
import { inGuestApp } from '../../backend/sample/paymentMethods'
import { Chance } from '../../backend/sample/random'
import { Records } from '../../backend/sample/records'
import { staffId } from '../../backend/sample/staff'
import { writeAsServer } from '../../backend/sync'
import { repriceOrder } from '../../src/billing/storedBill'
import { ItemStatus, OrderStatus } from '../../src/common/orderStatus'
import { order_billing, order_detail, order_detail_itemsSchema, rd } from '../../src/database/schema'
import { newRecord } from '../../src/database/schema/records'
import { presetOf } from '../../src/database/settleBills'
import { nextBatch } from '../../src/database/steps/decideStep'
import type { Restaurant } from '../restaurant'
import { pickOrder } from '../steps/pick'

const hour = 3600

/** A guest orders with their own phone, at the table or from afar, or through a delivery platform. Some never pay. */
export async function takeGuestOrder(restaurant: Restaurant, chance: Chance): Promise<void> {
  const { pool, house, setting } = restaurant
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
  const isUnnumbered = chance.happens(0.3)
  // Their service numbers orders by itself, and has lost nothing when an old copy of the records is put back.
  const number = ++restaurant.guestOrders
  await writeAsServer(pool, house.id, (edit) => {
    const records = new Records()
    const kitchen = { records, ...setting, owner: staffId(house, 0), chance, now: seconds }
    const { order } = addOrder(kitchen, plan, number, dayNumberOf(seconds))
    records.createIn(edit)
    // Other servers number no round before the second.
    if (isUnnumbered) for (const dish of edit.objectForPrimaryKey(order_detail, order._id)!.items) dish.itr = null
  })
}

/** Guests who sit at a table already add a dish with their phone. */
export async function orderMore({ pool, house, setting }: Restaurant, chance: Chance): Promise<void> {
  const seed = chance.below(2 ** 31)
  await writeAsServer(pool, house.id, (edit) => {
    const luck = new Chance(seed)
    const theirs = { order_by: 'user', order_type: 0, order_status: [2, 3, 5] }
    const order = pickOrder(edit.objects(order_detail, theirs), luck)
    const [bill] = order ? edit.objects(order_billing, { order_id: order.order_id }) : []
    if (!order || !bill) return
    const dishes = [...setting.menu.dishes.values()].filter((dish) => dish.status === 1 && !dish.open_price)
    const created_at = Math.floor(Date.now() / 1000)
    const line = orderDish(luck.pick(dishes), 1, 0, setting.menu, luck)
    const added = { item_status: ItemStatus.New, itr: nextBatch(order), order_by: 'user', created_at, confirmed_at: 0 }
    order.items.push(newRecord(order_detail_itemsSchema, { ...line, ...added }))
    order.order_status = OrderStatus.ItemsAdded
    const priced = repriceOrder(order, bill, edit.objects(rd)[0], presetOf(edit, order))
    Object.assign(bill, priced.bill)
    Object.assign(order, priced.order)
  })
}
