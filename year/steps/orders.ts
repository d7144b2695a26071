import { AppConstants } from '../../src/common/appConstants'
import { changeRefusal, refuseIfEnded } from '../../src/common/orderEnding'
import { isRunningOrder, OrderType } from '../../src/common/orderStatus'
import { staticOrderType } from '../../src/common/restaurantTables'
import { owePrint, repriceIfBilled } from '../../src/database'
import { order_detail, type Order } from '../../src/database/schema'
import { orderTypeOf, takesMoreDishes } from '../../src/orders/orderRules'
import { voidDish } from '../../src/orders/void/voidDish'
import * as command from '../../src/store/commands'
import type { Till } from '../page/app'
import { pickOrder } from './pick'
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

export const takeOrder: Step = async function* (till, chance) {
  const entry = chance.pick(staticOrderType)
  command.chooseOrderType(till.store.dispatch, { entry })
  await fillCart(till, 1 + chance.below(3), chance)
  yield
  const tables = till.state.realmReducer.restTableObject?.tables ?? []
  const away = entry.order_type === OrderType.DineIn ? null : AppConstants.kTakeaway
  const table = chance.pick(tables.filter(({ table_id }) => (away ? table_id === away : !awayTables.has(table_id))))
  await till.ask(command.placeOrder, { pax: 1 + chance.below(4), table: table ?? null })
  await till.ask(command.closeCart)
}

/** Guests who are eating already order more. */
export const takeRound: Step = async function* (till, chance) {
  const order = pickOrder(running(till).filter(takesMoreDishes), chance)
  if (!order) return
  command.chooseOrderType(till.store.dispatch, {
    entry: orderTypeOf(order, till.state.realmReducer.restaurantDetail),
  })
  await fillCart(till, 1, chance)
  yield
  await till.ask(command.placeOrder, { pax: order.pax ?? 0, table: tableOf(order), addTo: order })
  await till.ask(command.closeCart)
}

export const voidUnits: Step = async function* (till, chance) {
  const order = pickOrder(running(till), chance)
  const dish = order && chance.pick(order.items)
  if (!dish) return
  yield
  till.attempt(() =>
    till.realm.write((edit) => {
      const draft = edit.objectForPrimaryKey(order_detail, order._id)
      refuseIfEnded(draft, changeRefusal)
      const units = { orderItemId: dish.order_item_id, quantity: 1 + chance.below(2) }
      const by = { user_id: '1', user_name: 'Aisyah' }
      const quantity = voidDish(draft, till.billOf(order), { ...units, reason: 'Dish out of stock', by })
      if (!quantity) return
      owePrint(edit, draft, { kind: 'voidItem', orderItemId: dish.order_item_id!, quantity })
      repriceIfBilled(edit, draft, till.state)
    }),
  )
}

export const giveDiscount: Step = async function* (till, chance) {
  const order = pickOrder(running(till), chance)
  if (!order) return
  yield
  const discount = { id: 'mm_discount', name: 'By Restaurant', type: 'per', value: chance.pick([10, 50]), reason: '' }
  await till.ask(command.setOrderDiscount, { order, discount })
}

export const addTopup: Step = async function* (till, chance) {
  const order = pickOrder(running(till), chance)
  if (!order) return
  yield
  const topup = { id: 'mm_topup', name: 'By Restaurant', type: 'fixed', value: 5, reason: '' }
  await till.ask(command.setOrderTopup, { order, topup })
}

const running = (till: Till): Order[] =>
  till
    .tabs()
    .running.map(({ orderDetailObj }) => orderDetailObj)
    .filter(isRunningOrder)

const awayTables = new Set<string | null>([AppConstants.kTakeaway, 'dl'])

const tableOf = ({ table_id, table_no, floor_id, floor_name }: Order) => ({ table_id, table_no, floor_id, floor_name })

async function fillCart(till: Till, lines: number, chance: Parameters<Step>[1]): Promise<void> {
  const dishes = till.state.realmReducer.menuItemsList.filter(
    ({ status, open_price, next_available, variations }) =>
      status === 1 && !open_price && !next_available && variations.length === 0,
  )
  await till.ask(command.openCart)
  for (let line = 0; line < lines; line++) await till.ask(command.addDish, { dish: chance.pick(dishes) })
}
