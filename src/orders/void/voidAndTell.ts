import { isDeclined, ItemStatus } from '../../common/orderStatus'
import { isUnanswered, type Editor } from '../../database'
import type { Bill, Order } from '../../database/schema'
import { tellsKitchenOfVoids } from '../../slips'
import type { RootState } from '../../store'
import { noteChange, printsVoids, tellKitchen } from './dishChanges'
import { lineOf, unvoidDish, voidDish, type DishUnits, type VoidRequest } from './voidDish'

/** Voids units of a dish in an open write, and has the kitchen read of it where the restaurant wants that. */
export function voidAndTell(
  edit: Editor,
  order: Order,
  bill: Bill | undefined,
  request: VoidRequest,
  state: RootState,
): number {
  const orderItemId = request.orderItemId!
  const taken = voidDish(order, bill, request)
  const voided = lineOf(order.void_items, orderItemId)
  if (!taken || !voided || isDeclined(voided)) return taken
  const change = noteChange(order, orderItemId, -taken)
  const { restaurantDetail } = state.realmReducer
  const isHeard = !isUnanswered(voided) || (restaurantDetail && tellsKitchenOfVoids(restaurantDetail, voided))
  change.is_told = Number(isHeard)
  if (printsVoids(state.realmReducer.restaurantDetail))
    tellKitchen(edit, order, change, state.dashboard.staffDetails?.user_name)
  return taken
}

/** Puts them back. Who has read that they are off, or has only the docket of the others, must read that they are wanted. */
export function unvoidAndTell(edit: Editor, order: Order, units: DishUnits, state: RootState): number {
  const orderItemId = units.orderItemId!
  const voided = lineOf(order.void_items, orderItemId)
  if (!voided) return 0
  const wasServed = voided.item_status === ItemStatus.Served
  const restored = unvoidDish(order, units)
  const dish = lineOf(order.items, orderItemId)
  if (!restored || !dish || isDeclined(dish)) return restored
  const change = noteChange(order, orderItemId, restored)
  if (isUnanswered(dish)) return restored
  change.is_told = 1
  if (printsVoids(state.realmReducer.restaurantDetail) && !wasServed)
    tellKitchen(edit, order, change, state.dashboard.staffDetails?.user_name)
  return restored
}
