import { isDeclined, ItemStatus, OrderStatus } from '../../src/common/orderStatus'
import type { Order, OrderItem } from '../../src/database/schema'
import type { Books } from './books'

/**
 * Every dish that was ordered is on paper once, or staff have been told that it isn't. Nothing is called off that was
 * never asked for.
 */
export function kitchenHears({ order_detail: orders, paper, told }: Books): string[] {
  return orders.flatMap((order) => {
    const dockets = paper.filter(({ docket }) => docket?.orderId === order.order_id && docket?.itr !== undefined)
    const texts = dockets.map(({ lines }) => lettersOf(lines.join('')))
    const isOn = (place: number, { item_name }: Dish) => texts[place].includes(lettersOf(item_name!))
    const repeats = (place: number, earlier: number) => {
      const [one, other] = [dockets[place].docket!, dockets[earlier].docket!]
      const isOfSameRound = one.itr === other.itr && one.counterId === other.counterId && one.printId !== other.printId
      return (
        isOfSameRound &&
        dockets[earlier].isConfirmed &&
        order.items.some((dish) => isOn(place, dish) && isOn(earlier, dish))
      )
    }
    // An order that was declined and taken back is accepted anew, and cooked from new dockets.
    const doubled = order.is_reverted
      ? []
      : dockets.filter((_, place) => texts.slice(0, place).some((_text, earlier) => repeats(place, earlier)))
    const isTold = told.some((text) => text.includes(`#${order.order_seq}`) && text.startsWith('Not printed'))
    const isOnPaper = (dish: Dish) => texts.some((_, place) => isOn(place, dish))
    const calledOff = isTold ? [] : order.void_items.filter((dish) => isAccepted(dish) && !isOnPaper(dish))
    // What waits for a printer when its order is deleted needn't be cooked any more.
    const isDue = !isTold && order.order_status !== OrderStatus.Deleted
    const missing = isDue ? order.items.filter((dish) => isAccepted(dish) && !isOnPaper(dish)) : []
    return [
      ...doubled.map(({ id, docket }) => `round ${docket!.itr} of ${nameOf(order)} is on paper twice, now as ${id}`),
      ...missing.map((dish) => `${dish.item_name} of ${nameOf(order)} is on no paper`),
      ...calledOff.map((dish) => `${dish.item_name} of ${nameOf(order)} is called off and was never asked for`),
    ]
  })
}

type Dish = Pick<OrderItem, 'item_name' | 'item_status'>

const isAccepted = (dish: Dish) => !isDeclined(dish) && dish.item_status! >= ItemStatus.Accepted
/** Names are broken into lines. */
const lettersOf = (text: string) => text.replace(/[^\p{L}\d]/gu, '').toUpperCase()
const nameOf = ({ order_seq, order_id }: Order) => `order ${order_seq} (${order_id})`
