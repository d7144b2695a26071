import { Chance } from '../../backend/sample/random'
import type { Order } from '../../src/database/schema'

/**
 * One of these by chance. It depends on each one's own time and not on its place in the list, so that a history goes on
 * doing the same when parts are taken out of it.
 */
export function pickOrder<T extends Pick<Order, 'created_at'>>(orders: readonly T[], chance: Chance): T | undefined {
  const draw = chance.below(2 ** 31)
  const luckOf = ({ created_at }: T) => new Chance(draw ^ Math.round(created_at! / 60)).next()
  return orders.toSorted((one, other) => luckOf(other) - luckOf(one))[0]
}
