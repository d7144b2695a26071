import { AppConstants } from '../common/appConstants'
import type { DocketTag, LostDocket } from '../common/hostCalls'
import { isDeclined, isOff, ItemStatus, OrderType } from '../common/orderStatus'
import { isUnanswered } from '../database'
import type { Order } from '../database/schema'
import { device } from '../platform/device'
import { printsDocketsOf } from '../slips'
import { PrintType } from '../slips/constants'
import type { AppStore, RootState } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { getPrintingInputData, withVoidedParts } from './composeSlips'
import type { OrderAsk } from './printAsk'
import { nameOfPrinter } from './printerList'
import type { PrintRequest } from './printRequest'
import { addressOf, isForKitchen, printOfServer, type AnyRecord } from './renderJobs'

export interface Slips {
  readonly records: readonly AnyRecord[]
  readonly request: PrintRequest
}

/**
 * What an ask brings onto paper. `name` is part of the slips' ids, so that each prints once
 * however often it is composed and handed over: `first` is the ask as it was at the first time.
 */
export function composeOrderSlips(store: AppStore, ask: OrderAsk, name: string, first = ask): Slips {
  const isMine = !('isAutomatic' in ask && ask.isAutomatic) || isPrintingDefaultDevice(store.getState())
  const orders = isMine ? ordersOf(store.getState(), ask).map((each) => withAllThatWas(each, ask)) : []
  if (orders.length === 0) return { records: [], request: {} }
  const [order] = orders
  const request = { order_id: order.order_id, ...requestFor(ask) }
  const records = getPrintingInputData(store, request, orders, 'guestId' in ask ? ask.guestId : null)
  const [asFirst] = first === ask ? orders : ordersOf(store.getState(), first)
  // Two tills may accept the same dishes, and the kitchen must get them once. After a decline it needs them again.
  const sharedName = ask.kind === 'acceptOrderPrint' && (asFirst.is_reverted ? asFirst.revert_id : asFirst.order_id)
  const dishesOf = records.some(({ dishes }) => dishes)
    ? dishesAsOrdered(store, request, asFirst, asFirst !== order)
    : () => undefined
  const asOrdered = records.map(dishesOf)
  const names = records.map(({ type, ptr_id }, place) => {
    const dishes = asOrdered[place]
    return dishes ? [sharedName || name, request.itr, ptr_id, ...dishes].join('/') : [name, type, ptr_id].join('/')
  })
  const nth = (place: number) => names.slice(0, place).filter((earlier) => earlier === names[place]).length
  const tagOf = docketTags(store.getState(), ask, request, { order, name })
  const known = sharedName && first === ask ? withoutSingles(store.getState(), order) : order
  return {
    request,
    records: records.map((record, place) => ({
      ...record,
      slip_id: `${names[place]}/${nth(place)}`,
      // From a docket that is printed again nobody learns that a dish is off because it isn't there.
      docket: tagOf(record, changesOf(known, sharedName ? asOrdered[place] : record.dishes)),
    })),
  }
}

/** The changes that a docket of these dishes takes into account, made of the order as it stands. */
const changesOf = ({ dish_changes }: Order, dishes: readonly string[] = []) =>
  dish_changes.flatMap(({ id, order_item_id }) => (id && dishes.includes(order_item_id!) ? id : []))

/**
 * Some dishes print one by one. Of two tills that accept such a dish apart, one may know of a change and the other prints
 * the rest all the same: so these slips take no change into account.
 */
function withoutSingles({ realmReducer }: RootState, order: Order): Order {
  const singles = new Set(realmReducer.restaurantDetail?.custom_print.map(({ item_id }) => item_id))
  const isSingle = (id: string | null) =>
    [...order.items, ...order.void_items].some((dish) => dish.order_item_id === id && singles.has(dish.item_id))
  return { ...order, dish_changes: order.dish_changes.filter(({ order_item_id }) => !isSingle(order_item_id)) }
}

/** Slips of an order that the server has composed, as dockets that the host sees through. */
export function asDockets(
  { getState }: AppStore,
  ask: OrderAsk & { order: Order; itr: number },
  records: readonly AnyRecord[],
) {
  const print = printOfServer({ order_id: ask.order.order_id, itr: ask.itr })
  const tagOf = docketTags(getState(), ask, requestFor(ask), { order: ask.order, name: print.printId })
  return records.map((record) => {
    const docket = tagOf(record)
    return { ...record, docket: docket && { ...docket, ...print } }
  })
}

/** True for what the kitchen must hear of, false for slips for a guest or the till. */
export const isDocket = ({ docket }: AnyRecord): boolean => docket !== undefined

function docketTags(state: RootState, ask: OrderAsk, request: PrintRequest, { order, name }: Composed) {
  const orderId = order.order_id ?? ''
  const common = {
    orderId,
    printId: name,
    order: nameOf(order),
    device: device.uniqueId,
    isAskedFor: ask.kind === 'counterReceipt',
    ...changeBy(ask),
    source: { name, ask: { ...ask, order: orderId, isAutomatic: false } },
  }
  // Of the dishes on its lists the master printer gets no docket.
  const docketSince = docketSinceOf(state, ask, order)
  return (record: AnyRecord, changes?: readonly string[]): DocketTag | undefined => {
    if (!isForKitchen(record) || request.type === PrintType.MASTER_LIST) return undefined
    const { ptr_id = '', counter_id: counterId, dishes } = record
    return {
      tells: changes,
      units: record.dishes?.map(
        (id) => order.items.find(({ order_item_id }) => order_item_id === id)?.item_quantity ?? 0,
      ),
      ...common,
      docketSince: ptr_id === AppConstants.kMaster ? undefined : docketSince,
      ...(counterId && { counterId, itr: request.itr ?? undefined }),
      // A docket printed by hand replaces the one that waits for the same counter. Parts that its dishes send to other
      // counters don't replace those counters' dockets.
      isByHand: counterId !== undefined && counterId === request.counter_id,
      dishes,
      printsAt: ptr_id,
      counter: nameOfPrinter(state, addressOf(record), [ptr_id]),
    }
  }
}

function changeBy(ask: OrderAsk) {
  if (ask.kind !== 'voidItem' && ask.kind !== 'unvoidItem') return {}
  return {
    changes: ask.orderItemId,
    tells: ask.change && [ask.change.id],
    left: ask.change?.left,
    units: [ask.kind === 'voidItem' ? -ask.quantity : ask.quantity],
  }
}

/** Of a change to a dish that has a docket, at the earliest from then. */
function docketSinceOf({ realmReducer }: RootState, ask: OrderAsk, { items, void_items, created_at }: Order) {
  if (ask.kind !== 'voidItem' && ask.kind !== 'unvoidItem') return undefined
  const lines = [...void_items, ...items].filter(({ order_item_id }) => order_item_id === ask.orderItemId)
  const restaurant = realmReducer.restaurantDetail
  const hasDocket = !lines.some(isUnanswered) && restaurant && printsDocketsOf(restaurant, lines[0]?.itr)
  return hasDocket && created_at ? created_at * 1000 : undefined
}

/** Of what a slip calls off, some may be wanted again by now: another slip tells of that. */
function withAllThatWas(order: Order, ask: OrderAsk): Order {
  if (ask.kind !== 'voidItem') return order
  const { items, void_items } = order
  const isMeant = ({ order_item_id }: DishLine) => order_item_id === ask.orderItemId
  const line = void_items.find(isMeant) ?? items.find(isMeant)
  const isWhole = void_items.some((voided) => isMeant(voided) && voided.item_quantity! >= ask.quantity)
  if (!line || isWhole) return order
  // The kitchen has it, though another till has declined it.
  const item_status = isDeclined(line) ? ItemStatus.Accepted : line.item_status
  const voided = { ...line, item_quantity: ask.quantity, item_status } as Order['void_items'][number]
  return { ...order, void_items: [...void_items.filter((other) => !isMeant(other)), voided] }
}

type DishLine = Pick<Order['items'][number], 'order_item_id'>

interface Composed {
  order: Order
  name: string
}

/**
 * The dishes by which a docket is known, voided ones included: were it known by those that are left, the kitchen would
 * get them a second time when another till accepts them after a void.
 */
function dishesAsOrdered(store: AppStore, request: PrintRequest, order: Order, hasChanged: boolean) {
  const { items, void_items } = withVoidedParts(order, store.getState().realmReducer.menuItemsList)
  const left = new Set(items.map(({ order_item_id }) => order_item_id))
  const gone = void_items.filter(({ order_item_id }) => !left.has(order_item_id))
  const asOrdered = { ...order, items: [...items, ...gone] as Order['items'] }
  const meant = request.dishes && [...request.dishes, ...gone.map(({ order_item_id }) => order_item_id)]
  const isSame = !hasChanged && gone.length === 0
  const whole = isSame ? [] : getPrintingInputData(store, { ...request, dishes: meant }, [asOrdered])
  return ({ ptr_id, dishes }: AnyRecord) => {
    const first = whole.find((slip) => slip.ptr_id === ptr_id && dishes?.every((dish) => slip.dishes?.includes(dish)))
    return (first?.dishes ?? dishes)?.toSorted()
  }
}

/** The same with the order as it is by now: dishes may have been voided since. */
export function withOrderOfNow({ getState }: AppStore, ask: OrderAsk): OrderAsk {
  const stored = storedOrder(getState(), ask.order)
  return stored && !staysAsItWas(ask) ? { ...ask, order: stored } : ask
}

/** What tells of a change says the same whatever has followed, as that has a docket of its own. */
export const staysAsItWas = ({ kind }: OrderAsk): boolean =>
  kind === 'tableChangePrint' || kind === 'voidItem' || kind === 'unvoidItem'

/** None when the kitchen needn't hear of it any more, because the order was called off. */
function ordersOf(state: RootState, ask: OrderAsk): Order[] {
  const orders = typeof ask.order === 'string' || '_id' in ask.order ? [ask.order] : ask.order
  return orders.flatMap((asked) => {
    const stored = storedOrder(state, asked)
    if (stored && isOff(stored) && toldOfRunningOrders.has(ask.kind)) return []
    // The sums of a bill are those in the store, so its dishes must be, too.
    if (typeof asked === 'string' || ask.kind === 'finalBill') return stored ?? []
    return asked
  })
}

/**
 * Whether the order of a docket was called off since, or all that it asks for. What this device hasn't heard of may
 * still have to come from another one.
 */
export function isCalledOff({ getState }: AppStore, { orderId, dishes, source }: LostDocket): boolean {
  const order = storedOrder(getState(), orderId)
  if (!order || !toldOfRunningOrders.has((source.ask as OrderAsk).kind)) return false
  const isGone = (dish: string) => {
    const left = order.items.find(({ order_item_id }) => order_item_id === dish)
    return left ? isDeclined(left) : order.void_items.some(({ order_item_id }) => order_item_id === dish)
  }
  return isOff(order) || (dishes?.length ? dishes.every(isGone) : false)
}

export const storedOrder = ({ realmReducer }: RootState, asked: OrderAsk['order']): Order | undefined =>
  realmReducer.orderList.find(({ _id, order_id }) =>
    typeof asked === 'string' ? order_id === asked : '_id' in asked && _id === asked._id,
  )

function isPrintingDefaultDevice(state: RootState): boolean {
  const uid = selectGlobalSettings(state)?.default_device?.uid
  return Boolean(uid) && uid === state.user.keyChainUniqueId
}

const toldOfRunningOrders: ReadonlySet<OrderAsk['kind']> = new Set([
  'acceptOrderPrint',
  'counterReceipt',
  'tableChangePrint',
  'unvoidItem',
])

export const nameOfOrder = ({ getState }: AppStore, ask: OrderAsk): string =>
  ordersOf(getState(), ask).map(nameOf).join(', ')

/** "#A-12 (T4)" */
const nameOf = ({ order_seq, order_no, order_type, table_no }: Order) =>
  `#${order_seq || order_no}${order_type === OrderType.DineIn && table_no ? ` (${table_no})` : ''}`

function requestFor(ask: OrderAsk): PrintRequest {
  switch (ask.kind) {
    case 'finalBill':
      return { type: PrintType.BILL }
    case 'tableChangePrint':
      return { type: PrintType.TABLE_CHANGE }
    case 'acceptOrderPrint':
      return { type: PrintType.ACCEPTED_BATCH, itr: ask.itr, dishes: ask.dishes, staffName: ask.staffName }
    case 'declineOrderPrint':
      return { type: PrintType.DECLINE, itr: ask.itr, staffName: ask.staffName }
    case 'masterOrderList':
      return { type: PrintType.MASTER_LIST, new_format: 1 }
    case 'counterReceipt':
      return { type: PrintType.COUNTER_DOCKET, counter_id: ask.counterId, itr: ask.itr, new_format: 1 }
    case 'voidItem':
    case 'unvoidItem': {
      const type = ask.kind === 'voidItem' ? PrintType.VOID : PrintType.PUT_BACK
      return { type, oid: ask.orderItemId, qty: ask.quantity, staffName: ask.staffName }
    }
  }
}
