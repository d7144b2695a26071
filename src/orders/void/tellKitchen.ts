import { ItemStatus } from '../../common/orderStatus'
import { isUnanswered, owePrint, type Editor } from '../../database'
import type { Bill, Order } from '../../database/schema'
import type { RootState } from '../../store'
import { lineOf, unvoidDish, voidDish, type DishUnits, type VoidRequest } from './voidDish'

/** Voids units of a dish in an open write, and has the kitchen read of it where the restaurant wants that. */
export function voidAndTell(
  edit: Editor,
  order: Order,
  bill: Bill | undefined,
  request: VoidRequest,
  state: RootState,
): number {
  const taken = voidDish(order, bill, request)
  if (taken) tellKitchen(edit, order, { kind: 'voidItem', orderItemId: request.orderItemId, quantity: taken }, state)
  return taken
}

/** Puts them back. Who has read that they are off, or has only the docket of the others, must read that they are wanted. */
export function unvoidAndTell(edit: Editor, order: Order, units: DishUnits, state: RootState): number {
  const { orderItemId } = units
  const statusAtVoid = lineOf(order.void_items, orderItemId)?.item_status ?? ItemStatus.New
  const restored = unvoidDish(order, units)
  const dish = lineOf(order.items, orderItemId)
  const isToCook = dish && !isUnanswered(dish) && statusAtVoid < ItemStatus.Served
  if (restored && isToCook) tellKitchen(edit, order, { kind: 'unvoidItem', orderItemId, quantity: restored }, state)
  return restored
}

function tellKitchen(
  edit: Editor,
  order: Order,
  change: DishUnits & { kind: 'voidItem' | 'unvoidItem' },
  { realmReducer, dashboard }: RootState,
): void {
  if (realmReducer.restaurantDetail?.settings?.print?.void_enabled !== 1) return
  const orderItemId = change.orderItemId!
  owePrint(edit, order, { ...change, orderItemId, staffName: dashboard.staffDetails?.user_name })
}
