/*
 * Does a waiter's work on one device: takes an order, adds a round, moves the table, voids a dish,
 * answers a guest's order and takes payment. Each step goes through the device's seeThrough, which
 * ends the page after the press and repeats the step until the books show its outcome. Steps must
 * therefore start from a freshly opened page, and outcomes must be readable from the books alone.
 * The orders collected along the way are what the final audit counts.
 */
import { takeGuestOrder } from '../../backend/sample/guestOrder'
import {
  addDishes,
  beginOrder,
  button,
  choose,
  chooseTable,
  closeCashier,
  findInvoice,
  openCashier,
  openOrder,
  panel,
  payCash,
  pressCreateOrder,
  pressVoidDish,
  settle,
  showCart,
} from '../../e2e/staff'
import { AppConstants } from '../../src/common/appConstants'
import { isReceived, OrderStatus } from '../../src/common/orderStatus'
import type { Order } from '../../src/database/schema'
import { house, type Restaurant } from '../atDesk'
import type { Books } from '../books'
import { inDrawer } from '../hours/audit'
import type { Device } from './Device'

/** The screen waits so long for second thoughts before it creates an order. */
const secondThoughts = 3000
const dishes = ['Sirap Bandung', 'Kangkung Belacan', 'Kuih Nyonya (5)']
/**
 * Has to be one of the dishes in the first order, or there would be nothing to void.
 */
const voided = dishes[1]
/** Comes with a further round. */
export const later = 'Rendang Daging Tok'

/** Serves one table after another, always with the same device. */
export class Waiter {
  /** Those that staff have seen on the desk. */
  readonly taken: Order[] = []
  /** Those that guests have sent from their phones. */
  readonly answered: Order[] = []

  constructor(
    readonly device: Device,
    private readonly restaurant: Restaurant,
    private readonly tables: readonly [string, string],
    private readonly earlier: ReadonlySet<string>,
  ) {}

  async serve(turn: number): Promise<void> {
    const { device } = this
    const order = await this.seat(turn + 1)
    // Looks the order up in the latest books, as the object that seat returned doesn't change with
    // later steps.
    const now = ({ orders }: Books) => orders.find(({ _id }) => _id === order._id)!
    const open = () => this.open(order)

    // With 3,000 ms until the effect, the page ends 2.7 to 5.7 seconds after the press, so
    // sometimes before the order is created and sometimes after.
    await device.seeThrough({
      takesEffectAfter: secondThoughts,
      async act(page) {
        await open()
        await button(panel(page), 'Add Item').tap()
        await addDishes(page, [later])
        await showCart(page)
        await pressCreateOrder(page)
      },
      // This dish isn't part of the first order, so finding it proves that the further round
      // arrived.
      outcome: (books) => now(books).items.some(({ item_name }) => item_name === later),
    })
    await device.seeThrough({
      act: async (page) => {
        await open()
        await chooseTable(page, this.tables[1])
      },
      outcome: (books) => now(books).table_no === this.tables[1],
    })
    await device.seeThrough({
      async act(page) {
        await open()
        await pressVoidDish(page, voided, 'Dish Out Of Stock')
      },
      outcome: (books) => now(books).void_items.length > 0,
    })
    // Accepts in even turns and declines in odd ones.
    await this.answerGuests(turn % 2 === 0)
    await device.seeThrough({
      async act(page) {
        await open()
        await settle(page)
        await payCash(page, '200')
      },
      outcome: ({ bills }) => bills.find(({ order_id }) => order_id === order.order_id)!.payments.some(isReceived),
    })
  }

  /** The number of guests tells the orders that staff take at a table apart. */
  private async seat(guests: number): Promise<Order> {
    const [table] = this.tables
    // A repeated attempt has to recognise an order that an earlier one did create, without knowing
    // its id. Table and guests suffice among the new ones: in turn 2 the first device looks for
    // table 1 with 3 guests.
    const order = await this.device.seeThrough({
      takesEffectAfter: secondThoughts,
      async act(page) {
        await beginOrder(page)
        await addDishes(page, dishes)
        await showCart(page)
        await pressCreateOrder(page, { table, guests })
      },
      outcome: ({ orders }) =>
        orders.find(
          ({ _id, order_by, table_no, pax }) =>
            order_by === AppConstants.kOrderByMM && table_no === table && pax === guests && !this.earlier.has(_id),
        ),
    })
    this.taken.push(order)
    return order
  }

  private async answerGuests(accepts: boolean): Promise<void> {
    // Sent once, outside the step, so a repeated attempt answers the same order instead of a new
    // one.
    const order = await takeGuestOrder(this.restaurant.pool, house, false)
    this.answered.push(order)
    await this.device.seeThrough({
      act: async (page) => {
        await this.open(order)
        if (accepts) return button(page, 'Accept').tap()
        await button(page, 'Decline').tap()
        await choose(page, 'Fake Order')
        await button(page, 'Decline Order').tap()
      },
      // Either answer moves the order on from JustPlaced, so one test serves both.
      outcome: ({ orders }) =>
        orders.some(({ _id, order_status }) => _id === order._id && order_status !== OrderStatus.JustPlaced),
    })
  }

  /** Ends the shift and begins the next. */
  async changeShift(): Promise<void> {
    const isOpen = ({ drawers }: Books) => Boolean(drawers[0].active_epoch)
    await this.device.seeThrough({
      // The amount is read anew for each attempt, just before it is entered.
      act: async (page) => closeCashier(page, await inDrawer(this.restaurant.pool)),
      outcome: (books) => !isOpen(books),
    })
    await this.device.seeThrough({ act: (page) => openCashier(page, '200'), outcome: isOpen })
  }

  private async open({ order_no, order_seq }: Order): Promise<void> {
    // Reads the page from the device at each call, because a crash or a closed page puts a new one
    // in its place.
    await findInvoice(this.device.page, order_no!)
    await openOrder(this.device.page, order_seq!)
  }
}
