import { nowInSeconds } from '../../common/clock'
import { ItemStatus, OrderStatus, staffCancelCode } from '../../common/orderStatus'
import { createNewItemObject, ItemOperationType } from '../../common/voidItem'
import { isNewDish, isUnanswered, mendStatus, newRecord, nextBatch } from '../../database'
import { order_detail_itemsSchema, order_detail_void_itemsSchema, type Bill, type Order } from '../../database/schema'

export interface DishUnits {
  orderItemId: string | null
  quantity: number
}

export interface VoidRequest extends DishUnits {
  reason: string
  by: { user_id: string; user_name: string }
}

/**
 * Takes units of a dish off an order in an open write, and returns how many: another device may have been quicker.
 * With its last dish the order is cancelled.
 */
export function voidDish(order: Order, bill: Bill | undefined, request: VoidRequest): number {
  const { orderItemId, reason, by } = request
  const dish = lineOf(order.items, orderItemId)
  const taken = Math.min(request.quantity, dish?.item_quantity ?? 0)
  if (!dish || taken <= 0) return 0

  const entry = createNewItemObject(dish, ItemOperationType.Void, by.user_id, by.user_name, taken, reason)
  // It tells from now on whether the kitchen has had the dish.
  if (isNewDish(dish) && !isUnanswered(dish)) entry.item_status = ItemStatus.Accepted
  const earlier = lineOf(order.void_items, orderItemId)
  if (earlier) {
    const { void_at, voided_by, decline_reason } = entry
    Object.assign(earlier, { void_at, voided_by, decline_reason, item_quantity: unitsOf(earlier) + taken })
    // The kitchen has the others by now.
    if (isNewDish(earlier)) earlier.item_status = entry.item_status
  } else order.void_items.push(newRecord(order_detail_void_itemsSchema, entry))

  order.items = withFewer(order.items, dish, taken)
  fitGuestShares(order, bill, orderItemId)
  if (order.items.length === 0) {
    const now = nowInSeconds()
    order.order_status = OrderStatus.Cancelled
    Object.assign(order, { cancel_code: staffCancelCode, finished_at: now, completed_at: now })
  }
  return taken
}

/** Puts voided units back in an open write, and returns how many. They are on no guest's share yet. */
export function unvoidDish(order: Order, { orderItemId, quantity }: DishUnits): number {
  const entry = lineOf(order.void_items, orderItemId)
  const restored = Math.min(quantity, entry?.item_quantity ?? 0)
  if (!entry || restored <= 0) return 0

  const dish = lineOf(order.items, orderItemId)
  if (dish) dish.item_quantity = unitsOf(dish) + restored
  else {
    const line = createNewItemObject(entry, ItemOperationType.Unvoid, '', '', restored, '')
    const others = [...order.items, ...order.void_items]
    const isLeftBehind = isNewDish(line) && others.some((other) => other.itr === line.itr && !isNewDish(other))
    if (isLeftBehind) line.itr = splitBatch(order, line.itr)
    order.items.push(newRecord(order_detail_itemsSchema, line))
    mendStatus(order, nowInSeconds())
  }
  order.void_items = withFewer(order.void_items, entry, restored)
  return restored
}

/** A batch of its own, with the same notes, for a dish that is accepted after the kitchen has had the rest. */
function splitBatch(order: Order, batch: number | null): number {
  const itr = nextBatch(order)
  const notes = order.special_notes.filter((note) => note.itr === batch)
  order.special_notes.push(...notes.map((note) => ({ ...note, itr })))
  return itr
}

/** Guests who have yet to pay give up their units first, the last of them first, until the shares fit the dish. */
function fitGuestShares(order: Order, bill: Bill | undefined, orderItemId: string | null): void {
  const hasPaid = ({ guest_id }: Order['guests'][number]) =>
    Number(bill?.guests.some((share) => share.guest_id === guest_id && (share.paid ?? 0) > 0))
  const holders = order.guests.filter(({ items }) => lineOf(items, orderItemId))
  const shared = holders.reduce((units, { items }) => units + unitsOf(lineOf(items, orderItemId)), 0)
  let excess = shared - unitsOf(lineOf(order.items, orderItemId))

  for (const guest of holders.toReversed().sort((one, other) => hasPaid(one) - hasPaid(other))) {
    if (excess <= 0) return
    const share = lineOf(guest.items, orderItemId)!
    const taken = Math.min(excess, unitsOf(share))
    excess -= taken
    guest.items = withFewer(guest.items, share, taken)
  }
}

interface Line {
  order_item_id: string | null
  item_quantity: number | null
}

export const lineOf = <L extends Line>(lines: readonly L[] | undefined, orderItemId: string | null): L | undefined =>
  lines?.find(({ order_item_id }) => order_item_id === orderItemId)

const unitsOf = (line: Line | undefined) => line?.item_quantity ?? 0

function withFewer<L extends Line>(lines: L[], line: L, units: number): L[] {
  line.item_quantity = unitsOf(line) - units
  return line.item_quantity > 0 ? lines : lines.filter((other) => other !== line)
}
