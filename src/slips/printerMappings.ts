import type { Stored } from './printSettings'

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
  /** Menu item to its counters, in the menu's order; a counter that no longer exists has no record. */
  readonly itemPrinterMap: ReadonlyMap<string, ReadonlyMap<string, KitchenCounterRecord | undefined>>
  readonly subcategoryPrinterMap: ReadonlyMap<string, readonly KitchenCounterRecord[]>
}

/** The ids in a list such as "12, 3", each once. */
export function counterIds(list: string | readonly string[] | null | undefined): string[] {
  const ids = typeof list === 'string' ? list.split(',') : (list ?? [])
  return [...new Set(ids.map((id) => id.trim()).filter(Boolean))]
}
