import { getDateTimeInFormat } from '../../src/common/time'
import { order_detail, type Discount, type Restaurant } from '../../src/database/schema'
import { objectIdAt } from '../../src/database/schema/objectId'
import type { Editor } from '../sync'
import { addJournal } from './cashDrawer'
import type { Catalogue } from './catalogue'
import { tablesOf } from './floorPlan'
import type { House } from './house'
import { addOrder, type OrderPlan } from './orders'
import { inGuestApp } from './paymentMethods'
import { Chance } from './random'
import type { Records } from './records'
import { clockIn, staffId } from './staff'

export interface Setting {
  restaurant: Restaurant
  menu: Catalogue
  discounts: Discount[]
}

/** Where the restaurant's books stand before a new day is told. */
export interface Past {
  /** The second of its last order or cash entry. */
  end: number
  lastNumber: number
  /** The till's by now. */
  code?: string
}

/** Minutes. Just after midnight the guests, and the shift, are of the evening before. */
const longestStay = 90

/**
 * A day that is under way: staff at work, finished orders since the morning, and every kind of order that is met on
 * the floor. The same guests order the same dishes each time. Returns when the drawer was opened and what lies in it.
 */
export function addDay(records: Records, house: House, setting: Setting, now: number, past: Past) {
  const start = Math.max(startOfDay(now), past.end + 60)
  const minutesOpen = Math.min((now - start) / 60, 9 * 60)
  const openedAt = Math.round(now - Math.max(minutesOpen, longestStay) * 60)
  const chance = new Chance(Number(house.id))
  clockIn(records, house, now, start)

  const plans = [...finishedOrders(house, setting, chance, minutesOpen), ...openOrders(house, setting, now)].sort(
    (a, b) => b.minutesAgo - a.minutesAgo,
  )
  const kitchen = { records, ...setting, owner: staffId(house, 0), chance, now, code: past.code }
  const orders = plans.map((plan, index) => addOrder(kitchen, plan, past.lastNumber + index + 1, dayNumberOf(now)))
  return { openedAt, inDrawer: addJournal(records, house, orders, openedAt) }
}

/** The number that today's orders have come to, on whichever device. */
export function lastNumberOfDay(edit: Editor, now: number): number {
  const today = edit.objects(order_detail, { _id: { atLeast: objectIdAt(startOfDay(now) * 1000) } })
  return Math.max(0, ...today.map(({ order_seq }) => Number(order_seq?.split('-').at(-1)) || 0))
}

/** Counts calendar days, so that order numbers of one day begin after those of the day before. */
export const dayNumberOf = (seconds: number) => Math.floor((startOfDay(seconds) + 43_200) / 86_400)

export const startOfDay = (seconds: number) => new Date(seconds * 1000).setHours(0, 0, 0, 0) / 1000

const channels = {
  MY: ['cash', 'cash', 'offline_credit_card', 'offline_tng-ewallet', 'offline_duitnow'],
  ID: ['cash', 'offline_qris', 'edc_bca_debit', 'offline_gopay'],
}

function finishedOrders(house: House, { restaurant, discounts }: Setting, chance: Chance, minutesOpen: number) {
  const tables = tablesOf(house)
  return Array.from({ length: 24 }, (_, index): OrderPlan => {
    const { seats, ...table } = chance.pick(tables)
    const served: OrderPlan = {
      state: 'served',
      minutesAgo: minutesOpen * (1 - (index / 24) * 0.85),
      orderType: 0,
      table,
      pax: 1 + chance.below(seats),
      rounds: chance.happens(0.3) ? 2 : 1,
      paid: [[chance.pick(channels[restaurant.country_code as 'MY' | 'ID']), 1]],
    }
    const guest = chance.pick(house.guests)
    const takenAway: OrderPlan = { ...served, orderType: 2, table: undefined, rounds: 1, guest }
    if (index === 5) return { ...takenAway, state: 'declined', by: 'user', pax: 2, paid: [] }
    if (index === 9) return { ...takenAway, state: 'deleted', pax: 1, paid: [] }
    if (index === 12) return { ...served, voids: 1 }
    // Paid beyond the bill, so that there is something to refund.
    if (index === 21) return { ...served, voids: 1, paid: [[channels[restaurant.country_code as 'MY' | 'ID'][2], 1.2]] }
    if (index === 15) return { ...served, pax: 6, discount: discounts.find((one) => one.discount_type === 'fixed') }
    return index % 5 === 3 ? { ...takenAway, pax: 1 + chance.below(3) } : served
  })
}

/** One of each kind, at tables of their own. */
function openOrders(house: House, { restaurant, discounts }: Setting, now: number): OrderPlan[] {
  const tables = tablesOf(house).map(({ seats: _seats, ...table }) => table)
  const at = (index: number) => ({ orderType: 0, table: tables[index] }) as const
  // The desk shows orders from afar only once they are paid.
  const byPlatform: OrderPlan['paid'] = [['offline_grab_settle', 1]]
  const orderedAhead = (minutes: number): Omit<OrderPlan, 'state' | 'minutesAgo'> => {
    const time_epoch = now + minutes * 60
    const sch_time = getDateTimeInFormat(time_epoch * 1000, 'D MMM, hh:mm A')
    return { by: 'user', orderType: 2, paid: [[inGuestApp, 1]], more: { scheduled: 1, time_epoch, sch_time } }
  }
  const [first, second, third] = house.guests
  const isIndonesian = restaurant.country_code === 'ID'
  const special_notes = [{ itr: 1, note: isIndonesian ? 'Ulang tahun, bawa lilin' : 'Birthday, bring a candle' }]
  const percent = discounts.find((one) => one.discount_type === 'percentage' && one.order_type.includes(0))
  return [
    { state: 'new', minutesAgo: 2, by: 'user', pax: 2, guest: first, ...at(1) },
    { state: 'new', minutesAgo: 4, by: 'user', pax: 1, guest: second, orderType: 2, more: { pay_with_cash: 1 } },
    { state: 'new', minutesAgo: 3, by: 'auto', platform: 'grab', pax: 2, guest: third, orderType: 1, paid: byPlatform },
    { state: 'confirmed', minutesAgo: 8, pax: 4, ...at(3) },
    { state: 'confirmed', minutesAgo: 11, pax: 6, more: { special_notes }, ...at(6) },
    { state: 'confirmed', minutesAgo: 6, pax: 2, guest: second, orderType: 2 },
    { state: 'cooking', minutesAgo: 24, pax: 4, rounds: 2, ...at(4) },
    { state: 'addedTo', minutesAgo: 32, by: 'user', pax: 3, rounds: 2, guest: first, ...at(7) },
    { state: 'prepared', minutesAgo: 36, pax: 2, discount: percent, ...at(0) },
    { state: 'prepared', minutesAgo: 48, pax: 4, voids: 1, paid: [['cash', 0.4]], ...at(10) },
    { state: 'prepared', minutesAgo: 55, pax: 4, split: 2, ...at(5) },
    { state: 'prepared', minutesAgo: 62, pax: 2, paid: [[channels[isIndonesian ? 'ID' : 'MY'][2], 1]], ...at(8) },
    { state: 'scheduled', minutesAgo: 14, pax: 6, guest: third, ...orderedAhead(120) },
    { state: 'scheduledConfirmed', minutesAgo: 27, pax: 3, guest: first, ...orderedAhead(75) },
  ]
}
