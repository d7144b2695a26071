import { unitsOfPiece } from '../../billing/measures'
import { nowInSeconds } from '../../common/clock'
import { docketPatience } from '../../common/hostCalls'
import { isDeclined, isDeletedOrder, ItemStatus } from '../../common/orderStatus'
import { isNewDish, isUnanswered, putBackFirst, type Realm } from '../../database'
import { order_detail, rd, type Order } from '../../database/schema'
import { dockets } from '../../platform/printer'
import { addChange, miscountsOf, noteChange, printsVoids, tellKitchen, type Change } from './dishChanges'
import { lineOf } from './voidDish'

type Acceptance = Order['acceptances'][number]

/**
 * Staff may void a dish that another till is just accepting, or has accepted while theirs had no network, or put one
 * back: they believe that nobody cooks it, and the kitchen has it on a docket. So each change is noted on the order, and
 * each acceptance says which of them its dockets take into account. Whichever write came first, the order shows both,
 * and the kitchen hears of the change. Returns what ends it.
 */
export function tellOfUnheardChanges(realm: Realm): () => void {
  const tell = ({ _id }: Order) =>
    realm.write((edit) => {
      const order = edit.objectForPrimaryKey(order_detail, _id)!
      const [restaurant] = edit.objects(rd)
      const isDeleted = isDeletedOrder(order)
      const unheard = unheardOf(order)
      for (const { dish, units } of miscountsOf(order)) {
        const lines = [...order.items, ...order.void_items].filter((line) => line.order_item_id === dish)
        const isInKitchen =
          lines.some((line) => !isDeclined(line) && !isUnanswered(line)) ||
          unheard.some(({ order_item_id }) => order_item_id === dish)
        // Piece by piece, as the kitchen may have some of them right. Of a deleted order it makes none.
        const piece = lines.length && !isDeleted ? Math.sign(units) * unitsOfPiece(lines[0], Math.abs(units)) : units
        for (let left = units; left !== 0; left -= piece) {
          const change = isDeleted ? noteChange(order, dish, piece, 'deleted') : addChange(order, dish, piece, 'sum')
          if (isInKitchen) unheard.push(change)
        }
      }
      for (const change of unheard.toSorted(putBackFirst)) {
        change.is_told = 1
        const voided = lineOf(order.void_items, change.order_item_id)
        for (const line of [voided, lineOf(order.items, change.order_item_id)]) {
          if (line && isNewDish(line)) line.item_status = ItemStatus.Accepted
        }
        const by = isDeleted ? order.deleted : voided?.voided_by
        if (printsVoids(restaurant)) tellKitchen(edit, order, change, by?.user_name)
      }
    })
  let isFirst = true
  /** A page from before an update takes a deletion for a miscount, and puts it right time and again. */
  const calledOff = new WeakSet<Order['items']>()
  return realm.objects(order_detail).addListener((orders, { insertions, modifications }) => {
    const changed = isFirst ? orders : [...insertions, ...modifications].map((place) => orders[place])
    isFirst = false
    const deleted = changed.filter((order) => isJustDeleted(order) && !calledOff.has(order.items))
    for (const { order_id, items, void_items } of deleted) {
      calledOff.add(items)
      const dishes = [...items, ...void_items].map(({ order_item_id }) => order_item_id)
      void dockets.callOff([order_id, ...dishes].flatMap((id) => id ?? []))
    }
    const isUnheard = (order: Order) => unheardOf(order).length || miscountsOf(order).length
    const running = changed.filter((order) => !isDeletedOrder(order))
    for (const order of [...running, ...deleted]) if (isUnheard(order)) tell(order)
  })
}

/**
 * Of earlier deletions the kitchen has heard in person. Where a server doesn't say when, it was after the order came. A
 * till whose clock is years behind leaves it to the others.
 */
const isJustDeleted = (order: Order) =>
  isDeletedOrder(order) && Math.abs(nowInSeconds() - (order.deleted_at || order.created_at!)) < docketPatience / 1000

/**
 * The changes that some docket of their dish lacks. Of two tills that accept the same round apart, one has its docket
 * printed, perhaps without a dish that has come back. Only the host knows which: it leaves out what the kitchen has read.
 */
export function unheardOf(order: Order): Change[] {
  const isLacking = ({ id, order_item_id }: Change) => {
    const accepted = order.acceptances.filter(({ dishes }) => dishes.includes(order_item_id!))
    const isOfSameDocket = (one: Acceptance) =>
      accepted.some(({ dishes }) => dishes.some((dish) => one.dishes.includes(dish)))
    return order.acceptances.some((one) => isOfSameDocket(one) && !one.known_changes.includes(id!))
  }
  return order.dish_changes.filter((change) => !change.is_told && isLacking(change))
}
