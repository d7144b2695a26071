import { ItemCodeBit } from '../constants'
import type { SlipRestaurant, Stored } from '../printSettings'
import { dishName, type SlipAddon } from '../texts/itemTexts'
import { isAmong, type DocketHead } from './docket'
import { counterIds, type KitchenCounterRecord, type PrinterMappings } from './printerMappings'

/** A dish as the order lists it. */
export type SlipItem = Stored<{
  order_item_id: string
  item_id: string
  item_name: string
  item_code: string
  item_quantity: number
  item_status: number
  base_qty: number
  unit: string
  itr: number
  subcategory_id: string
  /** Where its docket went, ids joined by ",". */
  kitchen_counter_id: string
  variation_name: string
  new_variation_name: string
  /** Options that counters of their own prepare. */
  variant_printer: readonly Stored<{ name: string; kc_id_list: readonly string[] }>[]
  addons: readonly SlipAddon[]
  addons_name: string
  special_note: string
  is_combo_item: number
  combo_items: readonly Stored<{
    mapped_item_id: string
    item_name: string
    quantity: string | number
    kitchen_counter_id: string
  }>[]
}>

/** A dish at one of its counters: a dish for three counters is three of these. */
export interface RoutedItem {
  readonly item: SlipItem
  readonly counter: DocketHead
  /** All counters of the dish. What it sends elsewhere goes to none of these and leaves from the first. */
  readonly counters: readonly DocketHead[]
}

/** Every dish at every counter that it goes to. */
export function getItemsList(
  items: readonly SlipItem[],
  restaurant: SlipRestaurant,
  mappings: PrinterMappings,
  findCounters = countersOf,
): RoutedItem[] {
  return items.flatMap((ordered) => {
    const item = { ...ordered, item_name: dishName(ordered, restaurant, ItemCodeBit.KITCHEN) }
    const counters = findCounters(item, restaurant, mappings)
    return counters.map((counter) => ({ item, counter, counters }))
  })
}

/** Who must hear news of a dish: its counters, and those that have its docket from before the menu moved it. */
export function countersToTell(item: SlipItem, restaurant: SlipRestaurant, mappings: PrinterMappings): DocketHead[] {
  const counters = countersOf(item, restaurant, mappings)
  return [...counters, ...countersWithDocket(item, mappings).filter((head) => !isAmong(counters, head))]
}

/** Who cooks more of a dish that is on paper: whoever has its docket, although the menu may have moved it since. */
export function countersAtWork(item: SlipItem, restaurant: SlipRestaurant, mappings: PrinterMappings): DocketHead[] {
  const counters = countersWithDocket(item, mappings)
  return counters.length ? counters : countersOf(item, restaurant, mappings)
}

function countersWithDocket({ kitchen_counter_id }: SlipItem, { kitchenCounterMap }: PrinterMappings): DocketHead[] {
  return counterIds(kitchen_counter_id).flatMap((id) => {
    const record = kitchenCounterMap.get(id)
    return record ? headOf(id, record) : []
  })
}

/** The dish's counters on the menu, else those of its sub-category, else the bucket for dishes that have neither. */
export function countersOf(
  { item_id, subcategory_id }: SlipItem,
  restaurant: SlipRestaurant,
  { itemPrinterMap, subcategoryPrinterMap }: PrinterMappings,
): DocketHead[] {
  const onMenu = itemPrinterMap.get(item_id ?? '')
  // The sub-category's counters don't step in for a dish's own that are gone.
  if (onMenu?.size) return headsOf([...onMenu], restaurant)
  const shared = subcategoryPrinterMap.get(subcategory_id ?? '')
  if (shared?.length) return shared.map((record) => headOf(record.kitchen_counter_id ?? '', record))
  return [bucket('default', 'Unmapped Items', restaurant)]
}

/** Counters that are gone share one docket, so that someone notices. */
export function headsOf(
  counters: readonly (readonly [id: string, record: KitchenCounterRecord | undefined])[],
  restaurant: SlipRestaurant,
): DocketHead[] {
  const invalid = bucket('default_override', 'Invalid Counters', restaurant)
  return [...new Set(counters.map(([id, record]) => (record?.counter_name ? headOf(id, record) : invalid)))]
}

/** The head of a counter's dockets, or of its labels if it prints those. */
function headOf(id: string, record: KitchenCounterRecord): DocketHead {
  const head = docketHeadOf(id, record)
  if (!record.is_sticker_printer) return head
  const label = {
    sticker_width: record.sticker_width || '48',
    sticker_height: record.sticker_height || '40',
    auto_cut_enabled: record.auto_cut_enabled || 0,
    is_single_roll: record.is_single_roll || 0,
  }
  return { ...head, label }
}

export function docketHeadOf(id: string, record: KitchenCounterRecord): DocketHead {
  return {
    kitchen_counter_id: id,
    counterName: record.counter_name || 'Default Counter',
    printerName: record.printer_name || 'Default Printer',
    ptr_id: id,
  }
}

/** A docket at the restaurant's own printer, for what no kitchen counter takes. */
export function bucket(id: string, counterName: string, restaurant: SlipRestaurant): DocketHead {
  return {
    kitchen_counter_id: id,
    counterName,
    printerName: restaurant.printer || 'Default Printer',
    ptr_id: 'master',
  }
}
