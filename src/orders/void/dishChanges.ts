import { unitsIn } from '../../billing/measures'
import { nowInSeconds } from '../../common/clock'
import { isDeclined, isDeletedOrder, ItemStatus } from '../../common/orderStatus'
import { newUuid } from '../../common/randomText'
import { isUnanswered, owePrint, printOfChange, type Editor } from '../../database'
import type { Order, Restaurant } from '../../database/schema'
import { lineOf } from './voidDish'

export type Change = Order['dish_changes'][number]

/**
 * Notes in an open write that units have come to a dish, or left it. What nobody has noted before comes first, or it
 * would pass for a miscount.
 */
export function noteChange(order: Order, dish: string, units: number, name = nameOfWhole(order, dish)): Change {
  const earlier = unitsUnnoted(order, dish) - units
  if (earlier) Object.assign(addChange(order, dish, earlier, 'earlier'), { is_told: 1, changed_at: 0 })
  return addChange(order, dish, units, name)
}

/**
 * What two tills note under the same name after the same change is one: they void all that there is, or put all of it
 * back.
 */
export function addChange(order: Order, order_item_id: string, item_quantity: number, name: string): Change {
  const last = order.dish_changes.findLast((change) => change.order_item_id === order_item_id)
  const id = name ? `${last?.id ?? order_item_id}/${name}` : newUuid()
  order.dish_changes.push({ id, order_item_id, item_quantity, changed_at: nowInSeconds(), is_told: 0 })
  return order.dish_changes.at(-1)!
}

function nameOfWhole({ items, void_items }: Order, dish: string): string {
  if (!lineOf(items, dish)) return 'off'
  return lineOf(void_items, dish) ? '' : 'on'
}

/**
 * Two tills may void the same units apart, or put them back, and the order has them once. Then it has more or fewer of
 * them than its changes say, and so may the kitchen. That takes a dish of which all was called off, or some put back:
 * any other difference is the work of a page from before an update, which notes nothing and tells the kitchen itself.
 */
export function miscountsOf(order: Order) {
  const { dish_changes, items, void_items } = order
  const isCountable = (dish: string) =>
    -unitsIn(dish_changes, dish) >= unitsIn([...items, ...void_items], dish) ||
    dish_changes.some((change) => change.order_item_id === dish && change.item_quantity! > 0)
  // The kitchen makes these for a deleted order, unless somebody has called them off.
  const made = items.filter((dish) => isOff(order, dish) && !isDeclined(dish) && !isUnanswered(dish))
  return [...new Set([...dish_changes, ...made].map(({ order_item_id }) => order_item_id!))]
    .map((dish) => ({ dish, units: isCountable(dish) ? unitsUnnoted(order, dish) : -unitsIn(made, dish) }))
    .filter(({ units }) => units)
}

const unitsUnnoted = (order: Order, dish: string) =>
  -unitsIn(order.dish_changes, dish) -
  unitsIn([...order.void_items, ...order.items.filter((line) => isOff(order, line))], dish)

/** Of a deleted order nobody wants more than what is on the table. */
const isOff = (order: Order, dish: Order['items'][number]) =>
  isDeclined(dish) || (isDeletedOrder(order) && dish.item_status !== ItemStatus.Served)

/** Each printer's share in them is a setting of its own. */
export const printsVoids = (restaurant: Restaurant | null): boolean => restaurant?.settings?.print?.void_enabled === 1

/** Several tills may tell of a change: the kitchen reads of it once. */
export const tellKitchen = (edit: Editor, order: Order, change: Change, staffName?: string | null): void =>
  owePrint(edit, order, printOfChange(change, staffName))
