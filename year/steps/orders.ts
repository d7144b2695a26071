/*
 * Does what staff do with orders: takes them, adds rounds, voids dishes and puts them back, moves
 * guests, and sets discounts and top-ups. The generator steps choose an order or fill the cart,
 * yield, and only then change anything, so the order may have changed in between. They end without
 * effect when nothing fits. The helpers at the end decide which orders and tables can be drawn.
 */
import { AppConstants } from '../../src/common/appConstants'
import { changeRefusal, refuseIfEnded } from '../../src/common/orderEnding'
import { isRunningOrder, OrderType } from '../../src/common/orderStatus'
import { staticOrderType } from '../../src/common/restaurantTables'
import { isUnanswered, repriceIfBilled } from '../../src/database'
import { order_detail, type Order, type Table } from '../../src/database/schema'
import { moveToTable } from '../../src/home/orderEdits/seating'
import { selectParticulars } from '../../src/ordering/creation/particulars'
import { isAutoSynced, orderTypeOf, takesMoreDishes } from '../../src/orders/orderRules'
import { unvoidAndTell, voidAndTell } from '../../src/orders/void/voidAndTell'
import * as command from '../../src/store/commands'
import type { Till } from '../page/app'
import { fillCart } from './cart'
import { pickOrder } from './pick'
import { choosePromotion } from './promotions'
import type { Step } from './step'

/** Staff tap an order's row, and its panel stays open. */
export const show: Step = (till, chance) => {
  const { running, past } = till.tabs()
  const order = pickOrder(
    [...running, ...past].map(({ orderDetailObj }) => orderDetailObj),
    chance,
  )
  if (order) till.show(order)
}

/**
 * The order type is chosen before the cart is filled. The cart then stays as it is over the yield,
 * and is closed only after the order has been placed.
 */
export const takeOrder: Step = async function* (till, chance) {
  const entry = chance.pick(staticOrderType)
  command.chooseOrderType(till.store.dispatch, { entry })
  await fillCart(till, 1 + chance.below(3), chance)
  const discount = chance.happens(0.1) && choosePromotion(till, chance, true)
  if (discount) await till.ask(command.setCartDiscount, { discount })
  yield
  // Two of the four entries are undefined, so that many orders name no customer.
  const customer = chance.pick([undefined, undefined, ...regulars])
  const table = entry.order_type === OrderType.DineIn ? chance.pick(floorOf(till)) : takeaway
  // Without a table null is sent, while without a customer the key is left out altogether.
  await till.ask(command.placeOrder, { pax: 1 + chance.below(4), table: table ?? null, ...(customer && { customer }) })
  await till.ask(command.closeCart)
}

/** Guests who are eating already order more. */
export const takeRound: Step = async function* (till, chance) {
  const order = pickOrder(running(till).filter(takesMoreDishes), chance)
  if (!order) return
  // The cart takes over the type of the order to which its dishes will be added.
  command.chooseOrderType(till.store.dispatch, {
    entry: orderTypeOf(order, till.state.realmReducer.restaurantDetail),
  })
  await fillCart(till, 1, chance)
  yield
  // The particulars of the order go along with the new round, except for this one flag, which is
  // taken out.
  const { isCustomerDetailSkipped: _, ...particulars } = selectParticulars(till.state, order, {})
  await till.ask(command.placeOrder, { ...particulars, addTo: order })
  await till.ask(command.closeCart)
}

export const voidUnits: Step = async function* (till, chance) {
  const orders = runningOrForLater(till)
  // Staff often learn that a dish has run out when guests have just ordered it.
  const unanswered = orders.filter(({ items }) => items.some(isUnanswered))
  // Chance is asked before the length, so the number of draws here doesn't depend on whether any
  // dish is unanswered.
  const order = pickOrder(chance.happens(0.5) && unanswered.length ? unanswered : orders, chance)
  const dish = order && chance.pick(order.items)
  if (!dish) return
  yield
  till.attempt(() =>
    till.realm.write((edit) => {
      // The order was picked before the yield and may have ended since. It is therefore read again
      // by its key inside the write, and checked before anything is voided.
      const draft = edit.objectForPrimaryKey(order_detail, order._id)
      refuseIfEnded(draft, changeRefusal)
      // One or two units are asked for without a look at how many the dish has.
      const units = { orderItemId: dish.order_item_id, quantity: 1 + chance.below(2) }
      const by = { user_id: '1', user_name: 'Aisyah' }
      const request = { ...units, reason: 'Dish out of stock', by }
      // The bill is repriced only if the voiding reports success, and in the same write, so that
      // order and bill change together.
      if (voidAndTell(edit, draft, till.billOf(order), request, till.state)) repriceIfBilled(edit, draft, till.state)
    }),
  )
}

/** The guests want what was voided after all. */
export const putBack: Step = async function* (till, chance) {
  const order = pickOrder(
    running(till).filter(({ void_items }) => void_items.length),
    chance,
  )
  if (!order) return
  // The filter above leaves only orders with voided items, so there is one to draw.
  const { order_item_id: orderItemId } = chance.pick(order.void_items)
  yield
  till.attempt(() =>
    till.realm.write((edit) => {
      const draft = edit.objectForPrimaryKey(order_detail, order._id)
      refuseIfEnded(draft, changeRefusal)
      const units = { orderItemId, quantity: 1 + chance.below(2) }
      // As with voiding, the price follows only when units did come back.
      if (unvoidAndTell(edit, draft, units, till.state)) repriceIfBilled(edit, draft, till.state)
    }),
  )
}

export const discountDish: Step = async function* (till, chance) {
  const order = pickOrder(running(till).filter(isPricedHere), chance)
  const dish = order && chance.pick(order.items)
  if (!dish) return
  yield
  const discount = { type: chance.pick(['percent', 'fixed']), value: 1 + chance.below(5), qty: 1, reason: '' }
  // In one case of five null is sent in place of a discount.
  await till.ask(command.setDishDiscount, { order, dish, discount: chance.happens(0.8) ? discount : null })
}

export const moveGuests: Step = async function* (till, chance) {
  const order = pickOrder(
    running(till).filter(({ order_type }) => order_type === OrderType.DineIn),
    chance,
  )
  if (!order) return
  yield
  // Drawn after the yield from the tables as they are then. The table where the guests already sit
  // is not left out, so a move may lead nowhere.
  const table = chance.pick(floorOf(till))
  if (table) moveToTable(till.realm, order, tableOf(table))
}

export const giveDiscount: Step = async function* (till, chance) {
  const order = pickOrder(running(till).filter(isPricedHere), chance)
  if (!order) return
  yield
  const discount = { id: 'mm_discount', name: 'By Restaurant', type: 'per', value: chance.pick([10, 50]), reason: '' }
  await till.ask(command.setOrderDiscount, { order, discount })
}

/** Some promotions may be used only so often. Staff take one off again where they have given it to the wrong guests. */
export const givePromotion: Step = async function* (till, chance) {
  const order = pickOrder(running(till).filter(isPricedHere), chance)
  if (!order) return
  yield
  const discount = order.coupon_id ? null : choosePromotion(till, chance, false)
  // A null discount has two meanings here. For an order with a coupon it is sent, to take the
  // promotion off; for one without, it means that no promotion was found, and nothing is sent.
  if (order.coupon_id || discount) await till.ask(command.setOrderDiscount, { order, discount })
}

/**
 * Scheduled orders can get a top-up too, whereas the discounts here go to running ones only.
 */
export const addTopup: Step = async function* (till, chance) {
  const order = pickOrder(runningOrForLater(till).filter(isPricedHere), chance)
  if (!order) return
  yield
  const topup = { id: 'mm_topup', name: 'By Restaurant', type: 'fixed', value: 5, reason: '' }
  await till.ask(command.setOrderTopup, { order, topup })
}

/**
 * The place in the list ends the phone number, so that the two guests differ.
 */
const regulars = ['Aina', 'Farid'].map((name, place) => ({ dialCode: '+60', phone: `12345670${place}`, name }))

const isPricedHere = (order: Order) => !isAutoSynced(order)

/**
 * The tab's entries are checked once more by their own status, so an order that is listed there
 * but not running is never drawn.
 */
const running = (till: Till): Order[] =>
  till
    .tabs()
    .running.map(({ orderDetailObj }) => orderDetailObj)
    .filter(isRunningOrder)

const runningOrForLater = (till: Till): Order[] => [
  ...running(till),
  ...till.tabs().scheduled.map(({ orderDetailObj }) => orderDetailObj),
]

/**
 * `floorOf` leaves out the tables with this `floor_id`, so a change to it also changes where
 * guests can be seated.
 */
const takeaway = { table_id: AppConstants.kTakeaway, table_no: AppConstants.kTakeaway, floor_id: 'dlf', floor_name: '' }

/** The tables at which guests sit. */
const floorOf = ({ state }: Till) =>
  (state.realmReducer.restTableObject?.tables ?? []).filter(({ floor_id }) => floor_id !== takeaway.floor_id)

/**
 * Orders and tables both carry these four fields. Copying just them keeps everything else about a
 * table out of the move.
 */
const tableOf = ({ table_id, table_no, floor_id, floor_name }: Order | Table) => ({
  table_id,
  table_no,
  floor_id,
  floor_name,
})
