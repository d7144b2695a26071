import { nowInSeconds } from '../../common/clock'
import { isDeletedOrder, ItemStatus } from '../../common/orderStatus'
import { newUuid } from '../../common/randomText'
import { isNewDish, owePrint, type Editor, type Realm } from '../../database'
import { order_detail, rd, type Order } from '../../database/schema'
import { device } from '../../platform/device'
import { after } from '../../platform/timers'
import { tellsKitchenOfVoids } from '../../slips'
import { lineOf } from './voidDish'

/** The till that has accepted a dish hands its docket over first. It may be asleep, and then another tells of the change. */
const othersTellAfter = 60_000

/**
 * Staff may void a dish that another till is just accepting, or has accepted while theirs had no network, or put one
 * back: they believe that nobody cooks it, and the kitchen has it on a docket. So each such change is noted on the
 * order. Whichever write came first, the order shows both, and the kitchen hears of the change. Returns what ends it.
 */
export function tellOfUnheardChanges(realm: Realm): () => void {
  const waiting = new Map<string, () => void>()
  const tell = (id: string) => {
    waiting.delete(id)
    realm.write((edit) => {
      const order = edit.objectForPrimaryKey(order_detail, id)
      for (const dish of new Set(order?.unheard_changes.map(({ order_item_id }) => order_item_id!))) {
        tellKitchen(edit, order!, dish)
      }
    })
  }
  const look = (order: Order) => {
    const unheard = order.unheard_changes.find((change) => unheardOf(order, change.order_item_id!).includes(change))
    if (!unheard || waiting.has(order._id)) return
    if (acceptanceOf(order, unheard.order_item_id!)!.device_uid === device.uniqueId) return tell(order._id)
    const stop = after(othersTellAfter, () => tell(order._id))
    waiting.set(order._id, stop)
  }
  let isFirst = true
  const unfollow = realm.objects(order_detail).addListener((orders, { insertions, modifications }) => {
    const changed = isFirst ? orders : [...insertions, ...modifications].map((place) => orders[place])
    isFirst = false
    changed.forEach(look)
  })
  return () => {
    unfollow()
    for (const stop of waiting.values()) stop()
  }
}

function tellKitchen(edit: Editor, order: Order, orderItemId: string): void {
  const unheard = unheardOf(order, orderItemId)
  const units = takeUnheard(order, orderItemId)
  if (!units || !tellsKitchenOfVoids(edit.objects(rd)[0])) return
  owePrint(edit, order, {
    kind: units < 0 ? 'voidItem' : 'unvoidItem',
    orderItemId,
    quantity: Math.abs(units),
    staffName: lineOf(order.void_items, orderItemId)?.voided_by?.user_name,
    unheard: {
      name: unheard.map(({ id }) => id).join('/'),
      since: Math.max(...unheard.map(({ changed_at }) => changed_at!)),
    },
  })
}

/** Notes in an open write what staff have done to a dish that nobody has accepted, as far as they know. */
export function noteUnheard(order: Order, order_item_id: string, item_quantity: number): void {
  order.unheard_changes.push({ id: newUuid(), order_item_id, item_quantity, changed_at: nowInSeconds() })
}

/** The units that have come to a dish since its docket, or left it, unheard so far. Whoever takes them tells the kitchen. */
export function takeUnheard(order: Order, orderItemId: string): number {
  const unheard = unheardOf(order, orderItemId)
  if (!unheard.length) return 0
  const voided = lineOf(order.void_items, orderItemId)
  if (voided && isNewDish(voided)) voided.item_status = ItemStatus.Accepted
  order.unheard_changes = order.unheard_changes.filter((change) => !unheard.includes(change))
  return unheard.reduce((sum, { item_quantity }) => sum + item_quantity!, 0)
}

function unheardOf(order: Order, orderItemId: string): Order['unheard_changes'] {
  const known = acceptanceOf(order, orderItemId)?.known_changes
  const isUnheard = ({ id, order_item_id }: Order['unheard_changes'][number]) =>
    order_item_id === orderItemId && !known!.includes(id!)
  return known ? order.unheard_changes.filter(isUnheard) : []
}

/** Of two tills, the one that is back first has its docket printed, too. None if it has heard that all of the order is off. */
function acceptanceOf(order: Order, orderItemId: string): Order['acceptances'][number] | undefined {
  if (order.canceled_at || order.is_reverted || isDeletedOrder(order)) return undefined
  return order.acceptances.find(({ dishes }) => dishes.includes(orderItemId))
}
