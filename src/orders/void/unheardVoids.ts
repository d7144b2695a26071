import { isDeletedOrder, ItemStatus } from '../../common/orderStatus'
import { isUnanswered, owePrint, type Editor, type Realm } from '../../database'
import { order_detail, rd, type Order } from '../../database/schema'
import { device } from '../../platform/device'
import { after } from '../../platform/timers'
import { tellsKitchenOfVoids } from '../../slips'
import { lineOf } from './voidDish'

/** The till that has accepted a dish hands its docket over first. It may be asleep, and then another tells of the void. */
const othersTellAfter = 60_000

/**
 * Staff may void a dish that another till is just accepting, or has accepted while theirs had no network: they believe
 * that nobody cooks it, and the kitchen has it on a docket. Whichever write came first, the order shows both, and the
 * kitchen hears of the void. Returns what ends it.
 */
export function tellOfUnheardVoids(realm: Realm): () => void {
  const waiting = new Map<string, () => void>()
  const tell = (id: string) => {
    waiting.delete(id)
    realm.write((edit) => {
      const order = edit.objectForPrimaryKey(order_detail, id)
      if (order) for (const unheard of unheardVoids(order)) tellKitchen(edit, order, unheard)
    })
  }
  const look = (order: Order) => {
    const [unheard] = unheardVoids(order)
    if (!unheard || waiting.has(order._id)) return
    if (unheard.acceptedAt === device.uniqueId) return tell(order._id)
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

interface UnheardVoid {
  dish: Order['void_items'][number]
  quantity: number
  acceptedAt: string | null
}

function tellKitchen(edit: Editor, order: Order, { dish, quantity }: UnheardVoid): void {
  const [restaurant] = edit.objects(rd)
  const isDue = tellsKitchenOfVoids(restaurant) && !tellsKitchenOfVoids(restaurant, dish)
  dish.item_status = ItemStatus.Accepted
  const { order_item_id, void_at, voided_by } = dish
  const change = { orderItemId: order_item_id!, quantity, voidedAt: void_at ?? 0, staffName: voided_by?.user_name }
  if (isDue) owePrint(edit, order, { kind: 'voidItem', ...change })
}

/** A docket asks for more units than are left, and whoever voided them took the dish for one that nobody had accepted. */
function unheardVoids(order: Order): UnheardVoid[] {
  const { items, void_items, acceptances, canceled_at, is_reverted } = order
  // The kitchen has heard that all of it is off.
  if (canceled_at || is_reverted || isDeletedOrder(order)) return []
  return void_items.filter(isUnanswered).flatMap((dish) => {
    const id = dish.order_item_id
    const acceptance = acceptances.find(({ dishes }) => lineOf(dishes, id))
    const asked = lineOf(acceptance?.dishes, id)?.item_quantity ?? 0
    const quantity = asked - (lineOf(items, id)?.item_quantity ?? 0)
    return quantity > 0 ? [{ dish, quantity, acceptedAt: acceptance!.device_uid }] : []
  })
}
