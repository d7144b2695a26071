import { nowInSeconds } from '../common/clock'
import { docketPatience, type LostDocket } from '../common/hostCalls'
import { isDeclined, isDeletedOrder, isOff, ItemStatus } from '../common/orderStatus'
import { printOfChange, putBackFirst } from '../database'
import type { Order } from '../database/schema'
import { PrintType } from '../slips/constants'
import type { AppStore, RootState } from '../store'
import { selectGlobalSettings } from '../store/selectors/restaurant'
import { getPrintingInputData, withVoidedParts } from './composeSlips'
import { docketTags, nameOf, unitsOrdered } from './docketTags'
import type { OrderAsk } from './printAsk'
import type { PrintRequest } from './printRequest'
import { printOfServer, type AnyRecord } from './renderJobs'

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
  const asked = isMine ? ordersOf(store.getState(), ask) : []
  const orders = asked.map((each) => withAllThatWas(each, ask))
  if (orders.length === 0) return { records: [], request: {} }
  const [order] = orders
  const request = { order_id: order.order_id, staffName: ask.staffName, ...requestFor(ask) }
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
  const tagOf = docketTags(store.getState(), ask, request, { order: asked[0], name })
  const isShared = Boolean(sharedName) && first === ask
  return {
    request,
    records: records.map((record, place) => ({
      ...record,
      slip_id: `${names[place]}/${nth(place)}`,
      // From a docket that is printed again nobody learns that a dish is off because it isn't there.
      docket: tagOf(record, { dishes: sharedName ? asOrdered[place] : record.dishes, isShared }),
    })),
  }
}

/**
 * What the kitchen must have read before a change to a dish: the changes before it, whose tills may be without their line.
 * The host prints each once. First comes what was put back, as nobody can leave out what isn't there yet.
 */
export function docketsBefore(store: AppStore, ask: OrderAsk): AnyRecord[] {
  if (!('change' in ask) || typeof ask.order === 'string') return []
  const { order, change } = ask
  const ofDish = order.dish_changes.filter(({ order_item_id }) => order_item_id === ask.orderItemId)
  const own = ofDish.findIndex(({ id }) => id === change?.id)
  const isDue = ({ is_told, changed_at }: Change) => is_told && changed_at! > nowInSeconds() - docketPatience / 1000
  const inTurn = ofDish.filter((each, place) => place === own || (place < own && isDue(each))).toSorted(putBackFirst)
  const by = order.void_items.find(({ order_item_id }) => order_item_id === ask.orderItemId)?.voided_by?.user_name
  const askFor = (each: Change) => ({ ...printOfChange(each, each.item_quantity! < 0 ? by : undefined), order })
  return inTurn
    .slice(0, inTurn.indexOf(ofDish[own]))
    .flatMap((each) => composeOrderSlips(store, askFor(each), each.id!).records.filter(isDocket))
}

type Change = Order['dish_changes'][number]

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
    // They ask for what was ordered, voided or not. This device may have yet to hear of a dish.
    const units = docket?.dishes?.map((dish) => unitsOrdered(ask.order, dish))
    const asOrdered = units?.every(Boolean) && { units, tells: [] }
    return { ...record, docket: docket && { ...docket, ...print, ...asOrdered } }
  })
}

/** True for what the kitchen must hear of, false for slips for a guest or the till. */
export const isDocket = ({ docket }: AnyRecord): boolean => docket !== undefined

/** What a slip tells of may be wanted again by now, or off again: another slip tells of that. */
function withAllThatWas(order: Order, ask: OrderAsk): Order {
  if (ask.kind !== 'voidItem' && ask.kind !== 'unvoidItem') return order
  const isMeant = ({ order_item_id }: DishLine) => order_item_id === ask.orderItemId
  const [ordered, voided] = [order.items.find(isMeant), order.void_items.find(isMeant)]
  const isVoid = ask.kind === 'voidItem'
  // The reason of an earlier void isn't why the order was deleted.
  const isDeleted = isDeletedOrder(order)
  const line = isVoid && !isDeleted ? (voided ?? ordered) : (ordered ?? voided)
  const isThere = isVoid
    ? !isDeleted && voided && !isDeclined(voided) && voided.item_quantity! >= ask.quantity
    : ordered && !isDeclined(ordered)
  if (!line || isThere) return order
  // The kitchen has it, though another till has declined it.
  const item_status = isDeclined(line) ? ItemStatus.Accepted : line.item_status
  const lines = isVoid ? 'void_items' : 'items'
  const others = (order[lines] as readonly DishLine[]).filter((other) => !isMeant(other))
  const left = isDeleted ? { items: [] } : {}
  return { ...order, ...left, [lines]: [...others, { ...line, item_quantity: ask.quantity, item_status }] }
}

type DishLine = Pick<Order['items'][number], 'order_item_id'>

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
    // A void may have followed what was put back, and the kitchen reads of both.
    const isOver = ask.kind === 'unvoidItem' ? isDeletedOrder : isOff
    if (stored && isOver(stored) && toldOfRunningOrders.has(ask.kind)) return []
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

function requestFor(ask: OrderAsk): PrintRequest {
  switch (ask.kind) {
    case 'finalBill':
      return { type: PrintType.BILL }
    case 'tableChangePrint':
      return { type: PrintType.TABLE_CHANGE }
    case 'acceptOrderPrint':
      return { type: PrintType.ACCEPTED_BATCH, itr: ask.itr, dishes: ask.dishes }
    case 'declineOrderPrint':
      return { type: PrintType.DECLINE, itr: ask.itr }
    case 'masterOrderList':
      return { type: PrintType.MASTER_LIST, new_format: 1 }
    case 'counterReceipt':
      return { type: PrintType.COUNTER_DOCKET, counter_id: ask.counterId, itr: ask.itr, new_format: 1 }
    case 'voidItem':
    case 'unvoidItem': {
      const type = ask.kind === 'voidItem' ? PrintType.VOID : PrintType.PUT_BACK
      return { type, oid: ask.orderItemId, qty: ask.quantity }
    }
  }
}
