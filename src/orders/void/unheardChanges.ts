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
        for (const changes of unheardOf(order!, dish)) tellKitchen(edit, order!, changes)
      }
    })
  }
  const look = (order: Order) => {
    const unheard = order.unheard_changes.find(({ order_item_id }) => unheardOf(order, order_item_id!).length)
    if (!unheard || waiting.has(order._id)) return
    if (acceptancesOf(order, unheard.order_item_id!)[0].device_uid === device.uniqueId) return tell(order._id)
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

function tellKitchen(edit: Editor, order: Order, unheard: readonly Change[]): void {
  const orderItemId = unheard[0].order_item_id!
  const changes = unheard.map(({ id }) => id!)
  const since = Math.max(...unheard.map(({ changed_at }) => changed_at!))
  const units = take(order, unheard)
  if (!units || !tellsKitchenOfVoids(edit.objects(rd)[0])) return
  owePrint(edit, order, {
    kind: units < 0 ? 'voidItem' : 'unvoidItem',
    orderItemId,
    quantity: Math.abs(units),
    staffName: lineOf(order.void_items, orderItemId)?.voided_by?.user_name,
    unheard: { name: changes.join('/'), changes, since },
  })
}

/** Notes in an open write what staff have done to a dish that nobody has accepted, as far as they know. */
export function noteUnheard(order: Order, order_item_id: string, item_quantity: number): void {
  order.unheard_changes.push({ id: newUuid(), order_item_id, item_quantity, changed_at: nowInSeconds() })
}

/** The units that have come to a dish since its docket, or left it, unheard so far. Whoever takes them tells the kitchen. */
export function takeUnheard(order: Order, orderItemId: string): number {
  const isOnNoDocket = ([change]: readonly Change[]) => !docketsWith(change, acceptancesOf(order, orderItemId)).length
  return take(order, unheardOf(order, orderItemId).find(isOnNoDocket) ?? [])
}

function take(order: Order, unheard: readonly Change[]): number {
  if (!unheard.length) return 0
  const ids = unheard.map(({ id }) => id)
  const voided = lineOf(order.void_items, unheard[0].order_item_id)
  if (voided && isNewDish(voided)) voided.item_status = ItemStatus.Accepted
  order.unheard_changes = order.unheard_changes.filter(({ id }) => !ids.includes(id))
  return unheard.reduce((sum, { item_quantity }) => sum + item_quantity!, 0)
}

type Change = Order['unheard_changes'][number]
type Acceptances = Order['acceptances']

/**
 * The changes to a dish that some docket of it lacks. Of two tills that accept it apart, one has its docket printed, and
 * only the host knows which. So what is on the same dockets is told together, and the host leaves it out if the kitchen
 * has one of these.
 */
function unheardOf(order: Order, orderItemId: string): Change[][] {
  const acceptances = acceptancesOf(order, orderItemId)
  const isLacking = (change: Change) => docketsWith(change, acceptances).length < acceptances.length
  const unheard = order.unheard_changes.filter((change) => change.order_item_id === orderItemId && isLacking(change))
  const placeOf = (change: Change) => docketsWith(change, acceptances).join()
  return [...new Set(unheard.map(placeOf))].map((place) => unheard.filter((change) => placeOf(change) === place))
}

/** The acceptances whose dockets take a change into account. */
const docketsWith = ({ id }: Change, acceptances: Acceptances) =>
  acceptances.flatMap((acceptance) => (acceptance.known_changes.includes(id!) ? acceptance.id : []))

/** Who has accepted a dish, the earliest first. Nobody if the kitchen has heard that all of the order is off. */
function acceptancesOf(order: Order, orderItemId: string): Acceptances {
  if (order.canceled_at || isDeletedOrder(order)) return []
  return order.acceptances.filter(({ dishes }) => dishes.includes(orderItemId))
}
