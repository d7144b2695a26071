import { unitsIn, unitsOfPiece } from '../../billing/measures'
import { nowInSeconds } from '../../common/clock'
import { docketPatience } from '../../common/hostCalls'
import { isDeclined, isDeletedOrder, ItemStatus } from '../../common/orderStatus'
import { newUuid } from '../../common/randomText'
import { isNewDish, isUnanswered, owePrint, printOfChange, putBackFirst, type Editor, type Realm } from '../../database'
import { order_detail, rd, type Order, type Restaurant } from '../../database/schema'
import { dockets } from '../../platform/printer'
import { lineOf } from './voidDish'

type Change = Order['dish_changes'][number]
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

/**
 * Two tills may void the same units apart, or put them back, and the order has them once. Then it has more or fewer of
 * them than its changes say, and so may the kitchen. That takes a dish of which all was called off, or some put back:
 * any other difference is the work of a page from before an update, which notes nothing and tells the kitchen itself.
 */
function miscountsOf(order: Order) {
  const { dish_changes, items, void_items } = order
  const isCountable = (dish: string) =>
    -unitsIn(dish_changes, dish) >= unitsIn([...items, ...void_items], dish) ||
    dish_changes.some((change) => change.order_item_id === dish && change.item_quantity! > 0)
  // The kitchen makes these for a deleted order, unless somebody has called them off.
  const made = items.filter((dish) => isOff(order, dish) && !isDeclined(dish) && !isUnanswered(dish))
  return [...new Set([...dish_changes, ...made].map(({ order_item_id }) => order_item_id!))]
    .map((dish) => ({ dish, units: isCountable(dish) ? unitsUnnoted(order, dish) : -unitsIn(made, dish) }))
    .filter(({ units }) => units)
}

const unitsUnnoted = (order: Order, dish: string) =>
  -unitsIn(order.dish_changes, dish) -
  unitsIn([...order.void_items, ...order.items.filter((line) => isOff(order, line))], dish)

/** Of a deleted order nobody wants more than what is on the table. */
const isOff = (order: Order, dish: Order['items'][number]) =>
  isDeclined(dish) || (isDeletedOrder(order) && dish.item_status !== ItemStatus.Served)

/**
 * Notes in an open write that units have come to a dish, or left it. What nobody has noted before comes first, or it
 * would pass for a miscount.
 */
export function noteChange(order: Order, dish: string, units: number, name = nameOfWhole(order, dish)): Change {
  const earlier = unitsUnnoted(order, dish) - units
  if (earlier) Object.assign(addChange(order, dish, earlier, 'earlier'), { is_told: 1, changed_at: 0 })
  return addChange(order, dish, units, name)
}

/**
 * What two tills note under the same name after the same change is one: they void all that there is, or put all of it
 * back.
 */
function addChange(order: Order, order_item_id: string, item_quantity: number, name: string): Change {
  const last = order.dish_changes.findLast((change) => change.order_item_id === order_item_id)
  const id = name ? `${last?.id ?? order_item_id}/${name}` : newUuid()
  order.dish_changes.push({ id, order_item_id, item_quantity, changed_at: nowInSeconds(), is_told: 0 })
  return order.dish_changes.at(-1)!
}

function nameOfWhole({ items, void_items }: Order, dish: string): string {
  if (!lineOf(items, dish)) return 'off'
  return lineOf(void_items, dish) ? '' : 'on'
}

/** Each printer's share in them is a setting of its own. */
export const printsVoids = (restaurant: Restaurant | null): boolean => restaurant?.settings?.print?.void_enabled === 1

/** Several tills may tell of a change: the kitchen reads of it once. */
export const tellKitchen = (edit: Editor, order: Order, change: Change, staffName?: string | null): void =>
  owePrint(edit, order, printOfChange(change, staffName))
