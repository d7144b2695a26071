import { unitsIn } from '../billing/measures'
import { AppConstants } from '../common/appConstants'
import type { DocketTag } from '../common/hostCalls'
import { OrderType } from '../common/orderStatus'
import { isUnanswered } from '../database'
import type { Order } from '../database/schema'
import { device } from '../platform/device'
import { printsDocketsOf } from '../slips'
import { PrintType } from '../slips/constants'
import type { RootState } from '../store'
import type { OrderAsk } from './printAsk'
import { nameOfPrinter } from './printerList'
import type { PrintRequest } from './printRequest'
import { addressOf, isForKitchen, type AnyRecord } from './renderJobs'

interface Composed {
  order: Order
  name: string
}

/** What a docket is made of, the order as it stands. */
interface Known {
  /** Its dishes, with those that aren't there any more. */
  dishes?: readonly string[]
  /** Whether another till may print the same dishes. */
  isShared: boolean
}

/** What the host has to know of each slip of a print: it sees to the kitchen's dockets, and knows what each counter has read. */
export function docketTags(state: RootState, ask: OrderAsk, request: PrintRequest, { order, name }: Composed) {
  const orderId = order.order_id ?? ''
  const common = {
    orderId,
    printId: name,
    order: nameOf(order),
    device: device.uniqueId,
    ...changeBy(ask, order),
    source: { name, ask: { ...ask, order: orderId, isAutomatic: false } },
  }
  // What was declined and taken back is cooked anew.
  const isAccepted = ask.kind === 'acceptOrderPrint' && !order.is_reverted
  // Of the dishes on its lists the master printer gets no docket.
  const docketSince = docketSinceOf(state, ask, order)
  return (record: AnyRecord, known?: Known): DocketTag | undefined => {
    if (!isForKitchen(record) || request.type === PrintType.MASTER_LIST) return undefined
    const { ptr_id = '', counter_id: counterId, dishes } = record
    const tells = known && changesOn(state, order, known)
    return {
      isAskedFor: ask.kind === 'counterReceipt' || (isAccepted && tells !== undefined),
      tells,
      units: tells && dishes?.map((id) => unitsIn(order.items, id)),
      ...common,
      docketSince: ptr_id === AppConstants.kMaster ? undefined : docketSince,
      ...(counterId && { counterId, itr: request.itr ?? undefined }),
      // A docket printed by hand replaces the one that waits for the same counter. Parts that its dishes send to other
      // counters don't replace those counters' dockets.
      isByHand: counterId !== undefined && counterId === request.counter_id,
      dishes,
      gone: dishes && known?.dishes?.filter((id) => !dishes.includes(id)),
      printsAt: ptr_id,
      counter: nameOfPrinter(state, addressOf(record), [ptr_id]),
    }
  }
}

function changeBy(ask: OrderAsk, order: Order) {
  if (ask.kind !== 'voidItem' && ask.kind !== 'unvoidItem') return {}
  return {
    changes: ask.orderItemId,
    tells: ask.change && [ask.change.id],
    units: [ask.kind === 'voidItem' ? -ask.quantity : ask.quantity],
    ordered: unitsOrdered(order, ask.orderItemId) + unitsIn(order.dish_changes.filter(isEarlier), ask.orderItemId),
  }
}

/** What was off before anybody noted it has no time. */
const isEarlier = ({ changed_at }: Order['dish_changes'][number]) => !changed_at

/** Those that are off by now included. */
export const unitsOrdered = ({ items, void_items }: Order, dish: string): number =>
  unitsIn([...items, ...void_items], dish)

/** Of a change to a dish that has a docket, at the earliest from then. */
function docketSinceOf({ realmReducer }: RootState, ask: OrderAsk, { items, void_items, created_at }: Order) {
  if (ask.kind !== 'voidItem' && ask.kind !== 'unvoidItem') return undefined
  const lines = [...void_items, ...items].filter(({ order_item_id }) => order_item_id === ask.orderItemId)
  const restaurant = realmReducer.restaurantDetail
  const hasDocket = !lines.some(isUnanswered) && restaurant && printsDocketsOf(restaurant, lines[0]?.itr)
  return hasDocket && created_at ? created_at * 1000 : undefined
}

/**
 * The changes to its dishes that a docket takes into account. Some dishes print one by one: of two tills that accept such
 * a dish apart, one may know of a change, and the other prints the rest all the same. So of these nobody can tell.
 */
function changesOn(
  { realmReducer }: RootState,
  { items, void_items, dish_changes }: Order,
  { dishes = [], isShared }: Known,
): string[] | undefined {
  const singles = new Set(realmReducer.restaurantDetail?.custom_print.map(({ item_id }) => item_id))
  const isOn = ({ order_item_id }: { order_item_id: string | null }) => dishes.includes(order_item_id!)
  if (isShared && [...items, ...void_items].some((dish) => isOn(dish) && singles.has(dish.item_id))) return undefined
  return dish_changes.filter(isOn).flatMap(({ id }) => id ?? [])
}

/** "#A-12 (T4)" */
export const nameOf = ({ order_seq, order_no, order_type, table_no }: Order) =>
  `#${order_seq || order_no}${order_type === OrderType.DineIn && table_no ? ` (${table_no})` : ''}`
