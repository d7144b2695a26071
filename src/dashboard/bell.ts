import { AppConstants } from '../common/appConstants'
import { isPastOrder, ItemStatus, OrderStatus } from '../common/orderStatus'
import type { Order } from '../database/schema'

export interface BellRules {
  /** Guests' dine-in orders are accepted without staff. */
  acceptsDineIn: boolean
  /** Orders go on to prepared or complete by themselves. */
  progresses: boolean
}

const minute = 60_000

/**
 * For how many milliseconds the bell tells of dishes that guests have added and that were accepted without staff:
 * until the kitchen starts on them or, where nobody marks that, for a minute.
 */
export function bellDuration(order: Order, { acceptsDineIn, progresses }: BellRules, now: number): number {
  const { order_by, order_status, items } = order
  if (order_by !== AppConstants.kOrderByUser || !acceptsDineIn || !items.some(({ itr }) => (itr ?? 1) > 1)) return 0
  const waits = items.some(({ item_status }) => item_status === ItemStatus.New || item_status === ItemStatus.Accepted)
  if (order_status === OrderStatus.Confirmed && waits) return Infinity
  const isRecent = items.some(({ created_at }) => now - (created_at ?? 0) * 1000 <= minute)
  return progresses && isRecent && !isPastOrder(order) ? minute : 0
}
