import { nowInSeconds } from '../../common/clock'
import { ItemStatus } from '../../common/orderStatus'
import { isUnanswered, owePrint, type Editor } from '../../database'
import type { Bill, Order } from '../../database/schema'
import { tellsKitchenOfVoids } from '../../slips'
import type { RootState } from '../../store'
import { noteUnheard, takeUnheard } from './unheardChanges'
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
  if (!taken) return 0
  const unheard = takeUnheard(order, orderItemId)
  const voided = lineOf(order.void_items, orderItemId)!
  const { restaurantDetail } = state.realmReducer
  const isHeard = !isUnanswered(voided) || (restaurantDetail && tellsKitchenOfVoids(restaurantDetail, voided))
  if (!isHeard) noteUnheard(order, orderItemId, -taken)
  tellKitchen(edit, order, orderItemId, unheard - taken, state)
  return taken
}

/** Puts them back. Who has read that they are off, or has only the docket of the others, must read that they are wanted. */
export function unvoidAndTell(edit: Editor, order: Order, units: DishUnits, state: RootState): number {
  const orderItemId = units.orderItemId!
  const voided = lineOf(order.void_items, orderItemId)
  if (!voided) return 0
  const unheard = takeUnheard(order, orderItemId)
  const statusAtVoid = voided.item_status ?? ItemStatus.New
  const { void_at } = voided
  const restored = unvoidDish(order, units)
  const dish = lineOf(order.items, orderItemId)
  if (!dish) return restored
  if (isUnanswered(dish)) noteUnheard(order, orderItemId, restored)
  else if (statusAtVoid < ItemStatus.Served) {
    // Another till may put all of them back too, and the order has them once.
    const name = lineOf(order.void_items, orderItemId) ? undefined : `${orderItemId}/${void_at}`
    tellKitchen(edit, order, orderItemId, unheard + restored, state, name)
  }
  return restored
}

/** `units` have come to the dish since the kitchen last heard of it, or left it. */
function tellKitchen(
  edit: Editor,
  order: Order,
  orderItemId: string,
  units: number,
  { realmReducer, dashboard }: RootState,
  name?: string,
): void {
  if (!units || realmReducer.restaurantDetail?.settings?.print?.void_enabled !== 1) return
  const kind = units < 0 ? 'voidItem' : 'unvoidItem'
  const staffName = dashboard.staffDetails?.user_name
  const unheard = name ? { name, changes: [], since: nowInSeconds() } : undefined
  owePrint(edit, order, { kind, orderItemId, quantity: Math.abs(units), staffName, unheard })
}
