import { OrderType } from '../common/orderStatus'
import { getBitWiseBoolean } from '../common/restaurantSettings'
import { bitMappings } from '../common/restaurantTables'

const { dine_in, delivery, takeaway } = bitMappings.o_type
const bits = new Map<number | null, number>([
  [OrderType.DineIn, dine_in],
  [OrderType.Delivery, delivery],
  [OrderType.Takeaway, takeaway],
])

/** Whether a dish, group or option with this mask is sold for the order type; an unknown type counts as dine-in. */
export const checkIsAvailable = (mask: number | null, orderType: number | null): boolean =>
  getBitWiseBoolean(mask, bits.get(orderType) ?? dine_in)

/** Whether a setting that names order types names this one. */
export const isSetFor = (mask: number | null | undefined, orderType: number | null): boolean =>
  getBitWiseBoolean(mask, bits.get(orderType))

/** What the kitchen has run out of is paused until `next_available`; `now` is in seconds. */
export const isDue = ({ next_available }: { next_available: number | null }, now: number): boolean =>
  (next_available ?? 0) < now
