/*
 * Plays the staff at one device. A sitting seats four tables, accepts one guest's order, adds to
 * one order and voids a dish of another, and then has all five paid and completed. The sitting's
 * number and the station's place add up to a turn, which picks dishes and ways to pay, so that
 * nothing here is left to chance. What staff would know goes to the shared pad: the orders once
 * they are placed, the takings and slips after each payment.
 */
import type { Page } from 'playwright-core'
import { tablesOf } from '../../backend/sample/floorPlan'
import { takeGuestOrder } from '../../backend/sample/guestOrder'
import { readAsServer } from '../../backend/sync'
import {
  addDishes,
  addNote,
  backToDesk,
  backToList,
  beginOrder,
  button,
  cookAndComplete,
  findInvoice,
  handOver,
  managerAllows,
  openOrder,
  paidPopup,
  panel,
  sendToKitchen,
  settle,
  showCart,
  voidDish,
  type Wish,
} from '../../e2e/staff'
import { AppConstants } from '../../src/common/appConstants'
import { OrderStatus } from '../../src/common/orderStatus'
import { order_detail, type Order } from '../../src/database/schema'
import { house, type Restaurant } from '../atDesk'
import type { Pad } from './Pad'
import { until } from './until'
import { mergedWays, singleWays, split, type Way } from './ways'

const tablesPerStation = 4
/** One more comes from a guest's own phone. */
export const ordersPerSitting = tablesPerStation + 1

const mains: Wish[] = [
  { dish: 'Nasi Goreng Kampung', options: ['Pedas Sikit'], addOns: ['Telur Mata'] },
  'Rendang Daging Tok',
  { dish: 'Kerapu Seekor', options: ['Tiga Rasa'] },
  'Sambal Udang Petai',
  { dish: 'Curry Laksa', options: ['Bihun'] },
]
const drinks = ['Sirap Bandung', 'Milo Dinosaur', 'Air Kelapa Muda']

/** One device and the tables that are served with it. */
export class Station {
  private readonly tables: string[]

  constructor(
    private readonly page: Page,
    private readonly restaurant: Restaurant,
    private readonly pad: Pad,
    private readonly place: number,
  ) {
    // Place 1 gets the fifth to the eighth table of the floor plan. As stations share no table, a
    // new staff order at one of them is this station's own.
    this.tables = tablesOf(house)
      .map(({ table_no }) => table_no)
      .splice(place * tablesPerStation, tablesPerStation)
  }

  /** A waiter fills the tables and a cashier empties them. No two stations do the same at one sitting. */
  async sitting(number: number): Promise<void> {
    const turn = number + this.place
    await handOver(this.page, 'waiter')
    const orders: Order[] = []
    for (const [seat, table] of this.tables.entries()) orders.push(await this.seat(table, turn + seat))
    orders.push(await this.acceptGuests())
    this.pad.orders.push(...orders)
    // The first table was seated with turn and so has the drink before this one in the list. The
    // new round therefore brings a different drink.
    await this.bringMore(orders[0], inTurn(drinks, turn + 1))
    await this.open(orders[1])
    // The second table was seated with turn + 1, so this is the very drink it ordered. If the
    // seating changes, this has to change with it.
    await voidDish(this.page, inTurn(drinks, turn + 1), 'Dish Out Of Stock', managerAllows)
    await backToList(this.page)

    await handOver(this.page, 'cashier')
    // A copy, because orders are taken out of it as they are paid, while all five are still to be
    // completed below.
    const unpaid = [...orders]
    // An odd turn splits the first bill and leaves four to pay singly; an even one merges the
    // first two and leaves three. Only even turns are halved, so the index stays whole: turn 6
    // asks for index 3.
    if (turn % 2) await this.settleOne(unpaid.shift()!, split)
    else await this.settleAsOne(unpaid.splice(0, 2), inTurn(mergedWays, turn / 2))
    for (const [seat, order] of unpaid.entries()) await this.settleOne(order, inTurn(singleWays, turn * 3 + seat))
    for (const order of orders) await this.complete(order)
  }

  private async seat(table: string, turn: number): Promise<Order> {
    const { page } = this
    const drink = inTurn(drinks, turn)
    await beginOrder(page)
    await addDishes(page, [inTurn(mains, turn), drink])
    await showCart(page)
    if (turn % 4 === 0) await addNote(page, drink, 'No ice')
    // Noted before the order is sent, because the table may still have a confirmed order from
    // earlier. The one whose id isn't among these is the new one.
    const earlier = new Set((await this.runningAt(table)).map(({ _id }) => _id))
    await sendToKitchen(page, { table, guests: 2 })
    const placed = async () => (await this.runningAt(table)).find(({ _id }) => !earlier.has(_id))
    return until(`the order of table ${table}`, placed)
  }

  private runningAt(table_no: string): Promise<Order[]> {
    const where = { table_no, order_by: AppConstants.kOrderByMM, order_status: OrderStatus.Confirmed }
    return readAsServer(this.restaurant.pool, house.id, order_detail, where)
  }

  private async acceptGuests(): Promise<Order> {
    // This order comes by way of the pool and not through the page, so the device must have heard
    // of it before it can be opened and accepted.
    const order = await takeGuestOrder(this.restaurant.pool, house, false)
    await this.open(order)
    await button(this.page, 'Accept').tap()
    return order
  }

  private async bringMore(order: Order, dish: string): Promise<void> {
    const { page } = this
    await this.open(order)
    await button(page, 'Add Item').tap()
    await addDishes(page, [dish])
    await showCart(page)
    await sendToKitchen(page)
  }

  private async settleOne(order: Order, way: Way): Promise<void> {
    await this.open(order)
    await settle(this.page)
    await this.pay(order, way, way === split)
  }

  private async settleAsOne(orders: Order[], way: Way): Promise<void> {
    // The invoices are looked up one at a time, and the ticks have to outlast the next search, as
    // Merge Bill is tapped only after the last of them.
    for (const { order_no, order_seq } of orders) {
      await findInvoice(this.page, order_no!)
      await this.page.getByRole('checkbox', { name: `#${order_seq} ` }).tap()
    }
    await button(this.page, 'Merge Bill').tap()
    // The guests pay once for the whole merged bill, so the first order stands for the others and
    // the takings are noted a single time.
    await this.pay(orders[0], way, true)
  }

  /** The receipt of a split or merged bill doesn't come by itself. */
  private async pay(order: Order, way: Way, printsReceipt: boolean): Promise<void> {
    // Each way to pay answers what the guests gave, by method. The audit later holds these amounts
    // against the bills and the drawer.
    this.pad.takings.push(...(await way({ page: this.page, pool: this.restaurant.pool, order })))
    if (printsReceipt) await button(paidPopup(this.page), 'Print').tap()
    await backToDesk(this.page)
    await this.pad.tearOffSlips()
  }

  private async complete(order: Order): Promise<void> {
    await this.open(order)
    await cookAndComplete(this.page)
    // The next order is opened only when this one's panel is gone, so its buttons can't be
    // mistaken for the next one's.
    await panel(this.page)
      .filter({ hasText: `#${order.order_no}` })
      .waitFor({ state: 'detached' })
  }

  private async open({ order_no, order_seq }: Order): Promise<void> {
    await findInvoice(this.page, order_no!)
    await openOrder(this.page, order_seq!)
  }
}

/**
 * Starts again at the end of the list: turn 5 among three drinks is index 2, Air Kelapa Muda. The
 * turn must be whole, as a fraction finds nothing.
 */
const inTurn = <T>(choices: T[], turn: number): T => choices[turn % choices.length]
