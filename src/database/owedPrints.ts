import { createPrinterMappingsHelper } from '../slips/kitchen/printerMappings'
import type { Editor } from './engine/editor'
import { menu_items, order_detail, sub_category, type Order, type OrderItem } from './schema'

/** Who has done it: it may be printed after a restart, when nobody or somebody else is on duty. */
interface ByStaff {
  staffName?: string | null
}

interface AcceptedBatch extends ByStaff {
  itr: number
  /** Those of the batch that were accepted with it; all of them unless it is said. */
  dishes?: readonly (string | null)[]
}

/** One of the order's `dish_changes`. Several tills may tell the kitchen of it, and it must read it once. */
interface DishChange {
  id: string
  changed_at: number
}

/** What has to come onto paper because an order was changed, or because staff want a counter's docket once more. */
export type OwedPrint = ByStaff &
  (
    | ({ kind: 'acceptOrderPrint' } & AcceptedBatch)
    | { kind: 'declineOrderPrint'; itr: number }
    | { kind: 'voidItem' | 'unvoidItem'; orderItemId: string; quantity: number; change?: DishChange }
    | { kind: 'tableChangePrint' | 'finalBill' }
    | { kind: 'counterReceipt'; itr: number; counterId: string }
  )

/**
 * Notes a print together with the open write. It is made once the write is stored, or after a restart if the app ends
 * before that.
 */
export function owePrint(edit: Editor, { _id }: Pick<Order, '_id'>, print: OwedPrint): void {
  edit.owe(order_detail, _id, print)
}

type Change = Order['dish_changes'][number]

export const printOfChange = (
  { id, order_item_id, item_quantity, changed_at }: Change,
  staffName?: string | null,
): Extract<OwedPrint, { orderItemId: string }> => ({
  kind: item_quantity! < 0 ? 'voidItem' : 'unvoidItem',
  orderItemId: order_item_id!,
  quantity: Math.abs(item_quantity!),
  staffName,
  change: { id: id!, changed_at: changed_at! },
})

/** The order in which the kitchen reads of several changes: it can't leave out what it doesn't have yet. */
export const putBackFirst = (one: Change, other: Change): number =>
  Number(other.item_quantity! > 0) - Number(one.item_quantity! > 0)

/**
 * Notes the dockets of dishes together with the open write that accepts them, and on each dish who gets them: when it is
 * voided, the menu may have moved it to another counter.
 */
export function oweDockets(edit: Editor, order: Pick<Order, '_id' | 'items'>, batch: AcceptedBatch): void {
  const { itr, dishes } = batch
  const isAccepted = (line: OrderItem) => (line.itr || 1) === itr && (dishes?.includes(line.order_item_id) ?? true)
  const countersOf = lookUpCounters(edit, order.items.filter(isAccepted))
  const withCounters = (line: OrderItem): OrderItem => ({
    ...line,
    kitchen_counter_id: countersOf(line.item_id),
    combo_items: line.combo_items.map((part) => {
      return part.kitchen_counter_id?.trim() ? part : { ...part, kitchen_counter_id: countersOf(part.mapped_item_id) }
    }),
  })
  order.items = order.items.map((line) => (isAccepted(line) ? withCounters(line) : line))
  owePrint(edit, order, { kind: 'acceptOrderPrint', ...batch })
}

function lookUpCounters(edit: Editor, lines: readonly OrderItem[]): (dishId: string | null) => string {
  const ids = lines.flatMap(({ item_id, combo_items }) => [item_id, ...combo_items.map((part) => part.mapped_item_id)])
  const dishes = edit.objects(menu_items, { id: ids })
  const subcategories = edit.objects(sub_category, { id: dishes.map(({ subcategory_id }) => subcategory_id) })
  const { itemPrinterMap } = createPrinterMappingsHelper([], dishes, subcategories)
  return (dishId) => [...(itemPrinterMap.get(dishId ?? '')?.keys() ?? [])].join(',')
}
