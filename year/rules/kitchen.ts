import { isDeclined, isDeletedOrder, ItemStatus } from '../../src/common/orderStatus'
import { getObjectIdFromDate } from '../../src/database/restaurantSubscriptions'
import type { Order, OrderItem } from '../../src/database/schema'
import { secondsOf } from '../../src/database/schema/objectId'
import { unheardOf } from '../../src/orders/void/unheardChanges'
import type { PrintedSlip } from '../printers'
import type { Books } from './books'

/**
 * Every dish that was ordered is on paper once, or staff have been told that it isn't. Nothing is called off that was
 * never asked for, and whoever adds up all that they read of a dish cooks as many as are wanted in the end: none for an
 * order that was deleted.
 */
export function kitchenHears({ order_detail: orders, paper, told, forgotten }: Books): string[] {
  const known = orders.filter(({ _id }) => !forgotten.has(_id))
  return known.flatMap((order) => {
    const slips = paper.filter(({ docket }) => docket?.orderId === order.order_id)
    const dockets = slips.filter(({ docket }) => docket!.itr !== undefined)
    const texts = dockets.map(({ lines }) => lettersOf(lines.join('')))
    const isOn = (place: number, { item_name }: Dish) => texts[place].includes(lettersOf(item_name!))
    const repeats = (place: number, earlier: number) => {
      const [one, other] = [dockets[place].docket!, dockets[earlier].docket!]
      const isOfSameRound = one.itr === other.itr && one.counterId === other.counterId
      const isRepeat = one.printId !== other.printId || dockets[place].id === dockets[earlier].id
      // Two tills that are apart may order the same dish, and number their rounds alike.
      const isOnBoth = ({ order_item_id: id }: Line) => [one, other].every(({ dishes }) => dishes?.includes(id!))
      return isOfSameRound && isRepeat && order.items.some(isOnBoth)
    }
    // An order that was declined and taken back is accepted anew, and cooked from new dockets.
    const doubled = order.is_reverted
      ? []
      : dockets.filter((_, place) => texts.slice(0, place).some((_text, earlier) => repeats(place, earlier)))
    const isTold = told.some((text) => text.includes(`#${order.order_seq}`) && text.startsWith('Not printed'))
    const isOnPaper = (dish: Dish) => texts.some((_, place) => isOn(place, dish))
    const isCalledOff = ({ order_item_id: id }: Line) =>
      slips.some(({ docket }) => docket!.changes === id && !docket!.dishes)
    // By its id: of a set meal a counter reads only what it makes.
    const isAskedFor = ({ order_item_id: id }: Line) => dockets.some(({ docket }) => docket!.dishes?.includes(id!))
    const calledOff = isTold ? [] : linesOf(order).filter((dish) => isCalledOff(dish) && !isAskedFor(dish))
    // What waits for a printer when its order is deleted needn't be cooked any more.
    const isDue = !isTold && !isDeletedOrder(order)
    const missing = isDue ? order.items.filter((dish) => isAccepted(dish) && !isOnPaper(dish)) : []
    const isCounted = !isTold && !order.is_reverted && !isVoidedTooLate(order) && !isServedApart(order)
    const miscounted = isCounted ? linesOf(order).flatMap((line) => miscount(order, line, slips)) : []
    return [
      ...miscounted,
      ...doubled.map(({ id, docket }) => `round ${docket!.itr} of ${nameOf(order)} is on paper twice, now as ${id}`),
      ...missing.map((dish) => `${dish.item_name} of ${nameOf(order)} is on no paper`),
      ...calledOff.map((dish) => `${dish.item_name} of ${nameOf(order)} is called off and was never asked for`),
    ]
  })
}

/** By a till that was away for a day: the others don't have the order any more, and nobody cooks it. */
const isVoidedTooLate = (order: Order) =>
  unheardOf(order).length > 0 &&
  Boolean(order.finished_at) &&
  order.finished_at! < secondsOf(getObjectIdFromDate(1, Date.now()))

/** While two tills were apart, one served it and the other had it deleted: then the kitchen reads that its dishes are off. */
const isServedApart = (order: Order) => isDeletedOrder(order) && Boolean(order.completed_at)

type Dish = Pick<OrderItem, 'item_name'>

/** By its name alone paper can't tell a dish from another of the same kind, which may be part of a set meal. */
function miscount(order: Order, { order_item_id: id, item_name }: Line, slips: readonly PrintedSlip[]): string[] {
  const about = slips.filter(({ docket }) => docket!.changes === id || docket!.dishes?.includes(id!))
  const isCalledSo = (dish: { item_name: string | null }) => dish.item_name === item_name
  const isAlone = linesOf(order).every(
    (line) => !line.combo_items.some(isCalledSo) && (line.order_item_id === id || !isCalledSo(line)),
  )
  const left = order.items.find(({ order_item_id }) => order_item_id === id)
  if (!isAlone) return []
  // The kitchen doesn't hear of a void if the dish has been served.
  const served = order.void_items.find((line) => line.order_item_id === id && line.item_status === ItemStatus.Served)
  const isWanted = left && (isDeletedOrder(order) ? left.item_status === ItemStatus.Served : !isDeclined(left))
  const wanted = (isWanted ? left.item_quantity! : 0) + (served?.item_quantity ?? 0)
  return [...new Set(about.map(({ docket }) => docket!.printsAt))].flatMap((counter) => {
    const atCounter = about.filter(({ docket }) => docket!.printsAt === counter)
    const cooked = atCounter.reduce((sum, slip) => {
      const units = unitsOn(slip, item_name!)
      const isInPlace = slip.docket!.changes === undefined && slip.lines.includes('REPRINTED')
      if (units && isInPlace) return units
      return Math.max(0, sum + (slip.docket!.dishes ? units : -units))
    }, 0)
    const hasDish = atCounter.some((slip) => slip.docket!.dishes && unitsOn(slip, item_name!))
    return hasDish && cooked !== wanted
      ? [`${counter} cooks ${cooked} ${item_name} of ${nameOf(order)}, and ${wanted} are wanted`]
      : []
  })
}

/** How many of a dish a slip is about. */
function unitsOn({ lines }: PrintedSlip, name: string): number {
  const rows = lines.map((line) => /^(?:\(\w+\) )?(.*?) +(\d+)$/.exec(line))
  return rows.reduce((sum, row) => sum + (row && lettersOf(row[1]) === lettersOf(name) ? Number(row[2]) : 0), 0)
}

type Line = Pick<OrderItem, 'order_item_id' | 'item_name' | 'combo_items'>

const linesOf = ({ items, void_items }: Order): readonly Line[] => [...items, ...void_items]

const isAccepted = (dish: OrderItem) => !isDeclined(dish) && dish.item_status! >= ItemStatus.Accepted
/** Names are broken into lines. */
const lettersOf = (text: string) => text.replace(/[^\p{L}\d]/gu, '').toUpperCase()
const nameOf = ({ order_seq, order_id }: Order) => `order ${order_seq} (${order_id})`
