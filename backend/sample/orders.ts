/*
 * Turns short plans such as "served, 40 minutes ago, two guests" into order and bill records for a
 * sample restaurant. A plan's state gives the order's status and that of its dishes, which are
 * drawn from the menu round by round. Some lines may then be voided before the order is priced,
 * and payments are worked out last because they are shares of the priced total. All draws go
 * through the kitchen's one source of chance, so adding, dropping or reordering a draw can change
 * the orders after it. Times are epoch seconds, with 0 for what has not happened.
 */
import { sum } from '../../src/billing/amounts'
import { givenPreset } from '../../src/billing/presets'
import { repriceOrder } from '../../src/billing/storedBill'
import { anonymousCustomer } from '../../src/common/anonymousCustomer'
import { roundUptoN } from '../../src/common/money'
import { isPastOrder, ItemStatus, OrderStatus, PaymentStatus, staffCancelCode } from '../../src/common/orderStatus'
import { generateRandomString, newUuid } from '../../src/common/randomText'
import {
  order_billing,
  order_detail,
  type Bill,
  type Discount,
  type InputOf,
  type Order,
  type Restaurant,
} from '../../src/database/schema'
import { newRecord } from '../../src/database/schema/records'
import type { Catalogue } from './catalogue'
import { orderDish, type DishLine } from './dishLine'
import { nameOfChannel } from './paymentMethods'
import type { Chance } from './random'
import type { Records } from './records'
import { localDay } from './staff'
import { till } from './till'

/** One order of the sample day, told the way a manager would. */
export interface OrderPlan {
  state: keyof typeof states
  minutesAgo: number
  /**
   * Without a table, 1 is stored under the table name "delivery" and the other two under
   * "takeaway".
   */
  orderType: 0 | 1 | 2
  table?: { table_id: string; table_no: string; floor_id: string; floor_name: string }
  /**
   * Also sets how much the first round orders. When missing, the order stores 0 but still gets a
   * meal for one.
   */
  pax?: number
  guest?: [name: string, phone: string]
  /** Who took it: staff, the guest's own phone, or a delivery platform by itself. */
  by?: 'MM' | 'user' | 'auto'
  /**
   * Its first two letters begin the platform's own order number, which is filled in only for
   * orders taken by "auto".
   */
  platform?: string
  /** Parts of the bill that are paid, with their channels. */
  paid?: [channel: string, share: number][]
  discount?: Discount
  /** Ordering rounds; the dishes of the last one are those that the state tells of. */
  rounds?: number
  /**
   * How many lines to void, counted from the front, so the earliest round loses its dishes first.
   */
  voids?: number
  split?: number
  /**
   * Spread last into the order's input, so it overrides any field worked out from the plan.
   * Pricing comes later and can still replace what it sets.
   */
  more?: InputOf<typeof order_detail>
}

const { New, Accepted, Preparing, Prepared, Served, Declined } = ItemStatus

/** Status of the order, of its latest dishes, and of those ordered in rounds before. */
const states = {
  new: { order: OrderStatus.JustPlaced, latest: New, earlier: New },
  confirmed: { order: OrderStatus.Confirmed, latest: Accepted, earlier: Prepared },
  cooking: { order: OrderStatus.Preparing, latest: Preparing, earlier: Prepared },
  prepared: { order: OrderStatus.Preparing, latest: Prepared, earlier: Prepared },
  served: { order: OrderStatus.Served, latest: Served, earlier: Served },
  addedTo: { order: OrderStatus.ItemsAdded, latest: New, earlier: Prepared },
  declined: { order: OrderStatus.Cancelled, latest: Declined, earlier: Declined },
  deleted: { order: OrderStatus.Deleted, latest: Served, earlier: Served },
  scheduled: { order: OrderStatus.ScheduledNew, latest: New, earlier: New },
  scheduledConfirmed: { order: OrderStatus.ScheduledConfirmed, latest: Accepted, earlier: Accepted },
}

/**
 * What the orders of one restaurant share; now is in epoch seconds and is the moment that
 * minutesAgo counts back from.
 */
export interface Kitchen {
  records: Records
  restaurant: Restaurant
  owner: string
  menu: Catalogue
  chance: Chance
  now: number
  /** What its order numbers begin with. */
  code?: string
}

export interface TakenOrder {
  order: Order
  bill: Bill
}

/** Adds the order and its bill, priced as a device prices them. */
export function addOrder(kitchen: Kitchen, plan: OrderPlan, number: number, dayNumber: number): TakenOrder {
  const { records, restaurant, owner, now, code = till.udc } = kitchen
  const { state, orderType, by = 'MM', platform = 'corvana', guest, discount } = plan
  const at = now - Math.round(plan.minutesAgo * 60)
  const status = states[state].order
  // Decides whether the order gets an end below. One placed 30 minutes ago ends after 24 minutes,
  // one placed 100 minutes ago after 45; an order still open keeps 0, which later steps read as
  // "use now instead".
  const isOver = isPastOrder({ order_status: status }) || status === OrderStatus.Deleted
  // Guests stay 45 minutes. Those who came later have gone sooner, each after who came before.
  const end = isOver ? at + Math.min(45 * 60, Math.floor((now - at) * 0.8)) : 0
  const items = takeRounds(kitchen, plan, at, end)
  const voided = items.slice(0, plan.voids ?? 0)
  // Cuts at the number of lines really voided, so each line is either kept or voided even if the
  // plan asks for more voids than there are lines.
  const kept = items.slice(voided.length)

  // The order of the spreads matters: table and discount fields come after the plain ones, and the
  // plan's extras after them all. The id is ten random characters followed by the order's epoch
  // second.
  const input: InputOf<typeof order_detail> = {
    order_id: generateRandomString(10, undefined, () => kitchen.chance.next()) + at,
    order_seq: `${code}-${number}`,
    order_no: orderNumber(restaurant.ruid! + code, dayNumber, number),
    op_no: by === 'auto' ? `${platform.slice(0, 2).toUpperCase()}-${400 + number}` : '',
    restaurant_id: restaurant.id,
    restaurant_name: restaurant.name,
    user_id: owner,
    device_uid: by === 'MM' ? till.uid : '',
    order_by: by,
    platform,
    order_type: orderType,
    order_status: status,
    created_at: at,
    created_mongodate: new Date(at * 1000).toISOString(),
    date: localDay(at),
    confirmed_at: status === OrderStatus.JustPlaced || status === OrderStatus.ScheduledNew ? 0 : at,
    mark_prepared_at: state === 'prepared' || state === 'served' ? Math.min(end || now, at + 15 * 60) : 0,
    completed_at: state === 'served' ? end : 0,
    finished_at: end,
    canceled_at: state === 'declined' ? end : 0,
    cancel_code: state === 'declined' ? staffCancelCode : 0,
    name: guest?.[0] ?? anonymousCustomer.name,
    phone: guest?.[1] ?? anonymousCustomer.phone,
    dial_code: restaurant.dial_code,
    pax: plan.pax ?? 0,
    ...(plan.table ??
      (orderType === 1 ? { table_id: 'dl', table_no: 'delivery' } : { table_id: 'takeaway', table_no: 'takeaway' })),
    currency: { curr_code: restaurant.curr_code, curr_sym: restaurant.curr_sym },
    country_code: restaurant.country_code,
    base_roundoff: restaurant.base_roundoff,
    ...(discount && givenPreset(discount)),
    delivery_fee: 0,
    items: kept,
    void_items: voided.map(toVoid(kitchen, at)),
    guests: splitEvenly(kept, plan.split ?? 0),
    ...plan.more,
  }
  const order = newRecord(order_detail, input)
  const unpaid = newRecord(order_billing, {
    bill_id: generateRandomString(10, undefined, () => kitchen.chance.next()) + at,
    order_id: order.order_id,
    restaurant_id: order.restaurant_id,
    user_id: owner,
    curr_code: order.currency!.curr_code,
    date: order.date,
    timestamp: at,
    tax: 0,
    savings: 0,
    earnings: 0,
  })
  // Needs both records in place, and must run before payments, which are shares of the total it
  // returns.
  const priced = repriceOrder(order, unpaid, restaurant, discount ?? null)
  // An order not completed has 0 here and counts as paid 30 minutes after it was placed, but never
  // later than now: one placed 10 minutes ago is paid now.
  const paidAt = order.completed_at || Math.min(now, at + 30 * 60)
  const payments = pay(priced.bill.bill_total!, plan, paidAt, restaurant.base_roundoff!)
  const paid = roundUptoN(sum(payments, ({ amount }) => amount))
  // Negative when the shares exceed the total: 44 paid on a bill of 40 leaves -4, stored as a
  // put_off of 4. Otherwise put_off is null.
  const balance = roundUptoN(priced.bill.bill_total! - paid)
  // Staff know of it since the morning.
  const put_off = balance < 0 ? -balance : null
  return {
    order: records.add(order_detail, at, { ...order, ...priced.order }),
    bill: records.add(order_billing, at, { ...unpaid, ...priced.bill, payments, paid, balance, put_off }),
  }
}

/** Four digits of a counter that runs on from day to day, after the restaurant's and the till's code. */
function orderNumber(prefix: string, dayNumber: number, number: number): string {
  // Day 3, number 7 gives 607, which is "gv" in base 36 and ends the order number as 00GV. Numbers
  // from 1 to 200 never collide between days until the count starts again after 8,000 days, and
  // that wrap keeps the counter within four digits.
  const counter = (dayNumber % 8_000) * 200 + number
  return (prefix + counter.toString(36).padStart(4, '0')).toUpperCase()
}

function takeRounds(kitchen: Kitchen, plan: OrderPlan, at: number, end: number): DishLine[] {
  const { latest, earlier } = states[plan.state]
  const rounds = plan.rounds ?? 1
  return Array.from({ length: rounds }, (_, index) => {
    const item_status = index === rounds - 1 ? latest : earlier
    // Spreads the rounds over the first two thirds of the time since the order: with three rounds
    // in an order from 60 minutes ago, they start at 0, 800 and 1,600 seconds.
    const created_at = at + Math.round((index / rounds) * plan.minutesAgo * 40)
    // Only the first round feeds the whole party; each later one adds a meal for a single guest.
    return orderMeal(kitchen, index === 0 ? (plan.pax ?? 1) : 1, plan.orderType).map((line): DishLine => ({
      ...line,
      item_status,
      itr: index + 1,
      order_by: plan.by ?? 'MM',
      created_at,
      confirmed_at: item_status === New ? 0 : created_at,
      prepared_at:
        item_status === Prepared || item_status === Served ? Math.min(end || kitchen.now, created_at + 12 * 60) : 0,
      completed_at: item_status === Served ? end : 0,
      declined_at: item_status === Declined ? end : 0,
      ...(item_status === Declined && {
        decline_reason: { decline_item_code: 1, decline_reason: 'Item not available' },
      }),
    }))
  }).flat()
}

/** What so many guests would order: a dish and a drink each, and something to share. */
function orderMeal({ menu, chance }: Kitchen, guests: number, orderType: number): DishLine[] {
  const dishes = [...menu.dishes.values()].filter(
    (dish) => dish.status === 1 && !dish.open_price && !dish.next_available,
  )
  // The first letter of a dish's code decides its role, so a new letter must be added to one of
  // these lists or its dishes are never ordered.
  const drinks = dishes.filter(({ item_code }) => item_code!.startsWith('D'))
  const mains = dishes.filter(({ item_code }) => 'NMKA'.includes(item_code![0]))
  const shared = dishes.filter(({ item_code }) => 'BLSRPC'.includes(item_code![0]))
  // Keyed by the dish itself, so a dish picked twice becomes one line with quantity 2 instead of
  // two lines.
  const wanted = new Map<(typeof dishes)[number], number>()
  const want = (dish: (typeof dishes)[number]) => wanted.set(dish, (wanted.get(dish) ?? 0) + 1)
  for (let guest = 0; guest < guests; guest++) {
    want(chance.pick(mains))
    want(chance.pick(drinks))
  }
  // One shared plate for each full pair: five guests get two, a lone guest none.
  for (let plate = 0; plate < Math.floor(guests / 2); plate++) want(chance.pick(shared))
  return [...wanted].map(([dish, quantity]) => orderDish(dish, quantity, orderType, menu, chance))
}

/**
 * Takes the kitchen and the order's time first and returns the function that maps each line. The
 * line's creation time is reset to the order's, so the void always falls five minutes after it.
 */
const toVoid =
  ({ owner, restaurant }: Kitchen, at: number) =>
  (line: DishLine) => ({
    ...line,
    created_at: at,
    void_at: at + 5 * 60,
    decline_reason: { decline_item_code: 5, decline_reason: 'Wrong order' },
    voided_by: { user_id: owner, user_name: restaurant.name },
  })

/** Deals the dishes out to so many guests, whole lines at a time. */
function splitEvenly(items: DishLine[], count: number) {
  // Five lines between two guests go 1, 3, 5 and 2, 4. A count of 0 makes no guests, so the
  // remainder is never taken by zero; guests beyond the number of lines get an empty list.
  return Array.from({ length: count }, (_, guest) => ({
    guest_id: `guest${guest + 1}`,
    guest_name: `Guest ${guest + 1}`,
    items: items
      .filter((_line, index) => index % count === guest)
      .map(({ order_item_id, item_quantity }) => ({ order_item_id, item_quantity })),
  }))
}

/** A share comes to what coins can make up, or the drawer could never be counted right. */
function pay(total: number, { paid = [] }: OrderPlan, epoch: number, smallestCoin: number) {
  return paid.map(([payment_channel, share]) => {
    // A full share takes the total as it is, so the balance comes to exactly zero even if coins
    // cannot make it up. Other shares go to the nearest coin: 0.3 of 47.30 is 14.19, which becomes
    // 14.20 with a coin of 0.05. This division needs a coin above zero.
    const amount = share === 1 ? total : roundUptoN(Math.round((total * share) / smallestCoin) * smallestCoin)
    return {
      payment_id: newUuid(),
      status: PaymentStatus.Successful,
      amount,
      collected_amt: amount,
      returned_amt: 0,
      config_id: payment_channel,
      payment_method: nameOfChannel(payment_channel),
      payment_channel,
      transaction_id: '',
      epoch,
      device_id: till.uid,
      counter_name: '',
    }
  })
}
