import { KitchenCounterStatus } from '../constants'
import type { Stored } from '../printSettings'

/** A station of the kitchen with its own printer; some print labels for cups and boxes instead of dockets. */
export type KitchenCounterRecord = Stored<{
  kitchen_counter_id: string
  counter_name: string
  printer_name: string
  is_sticker_printer: number
  sticker_width: string
  sticker_height: string
  auto_cut_enabled: number
  is_single_roll: number
}>

/** Who cooks what, indexed once for all slips of a request. */
export interface PrinterMappings {
  readonly kitchenCounterMap: ReadonlyMap<string, KitchenCounterRecord>
  /**
   * Menu item to its counters, in the menu's order, or to those of its sub-category; a counter that no longer exists has no
   * record.
   */
  readonly itemPrinterMap: ReadonlyMap<string, ReadonlyMap<string, KitchenCounterRecord | undefined>>
  readonly subcategoryPrinterMap: ReadonlyMap<string, readonly KitchenCounterRecord[]>
}

type DishOnCounters = Stored<{ id: string; kitchen_counter_id: string; subcategory_id: string }>
type SubcategoryOnCounters = Stored<{
  id: string
  kitchen_counters: readonly (KitchenCounterRecord & { readonly status?: number | null })[]
}>

export function createPrinterMappingsHelper(
  kitchenCounters: readonly KitchenCounterRecord[],
  menuItems: readonly DishOnCounters[],
  subcategories: readonly SubcategoryOnCounters[],
): PrinterMappings {
  const kitchenCounterMap = new Map(kitchenCounters.map((counter) => [counter.kitchen_counter_id ?? '', counter]))
  const subcategoryPrinterMap = new Map(
    subcategories.map(({ id, kitchen_counters }) => {
      const mapped = (kitchen_counters ?? []).filter(({ status }) => isMapped(status))
      return [id ?? '', mapped.map((entry) => withLabelOf(entry, kitchenCounterMap))]
    }),
  )
  const countersOf = ({ kitchen_counter_id, subcategory_id }: DishOnCounters) => {
    const own = counterIds(kitchen_counter_id).map((id) => [id, kitchenCounterMap.get(id)] as const)
    const shared = subcategoryPrinterMap.get(subcategory_id ?? '') ?? []
    return new Map(own.length ? own : shared.map((counter) => [counter.kitchen_counter_id ?? '', counter]))
  }
  const itemPrinterMap = new Map(
    menuItems.map((dish) => [dish.id ?? '', countersOf(dish)] as const).filter(([, counters]) => counters.size > 0),
  )
  return { kitchenCounterMap, itemPrinterMap, subcategoryPrinterMap }
}

/** A disabled counter still gets its dockets. */
function isMapped(status: number | null | undefined): boolean {
  return status === KitchenCounterStatus.ACTIVE || status === KitchenCounterStatus.DISABLED
}

/** The sub-category knows its counters by name and printer; how a label looks only the counter itself knows. */
function withLabelOf(
  entry: KitchenCounterRecord,
  counters: PrinterMappings['kitchenCounterMap'],
): KitchenCounterRecord {
  const counter = counters.get(entry.kitchen_counter_id ?? '')
  return {
    ...entry,
    counter_name: entry.counter_name || counter?.counter_name,
    is_sticker_printer: counter?.is_sticker_printer || entry.is_sticker_printer,
    sticker_width: counter?.sticker_width || entry.sticker_width,
    sticker_height: counter?.sticker_height || entry.sticker_height,
    auto_cut_enabled: counter?.auto_cut_enabled || entry.auto_cut_enabled,
    is_single_roll: counter?.is_single_roll || entry.is_single_roll,
  }
}

/** The ids in a list such as "12, 3", each once. */
export function counterIds(list: string | readonly string[] | null | undefined): string[] {
  const ids = typeof list === 'string' ? list.split(',') : (list ?? [])
  return [...new Set(ids.map((id) => id.trim()).filter(Boolean))]
}
