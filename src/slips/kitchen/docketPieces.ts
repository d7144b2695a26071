import { measureOf, piecesOf } from '../../billing/measures'
import type { SlipRestaurant } from '../printSettings'
import { comboText, getAddons, getUnit } from '../texts/itemTexts'
import { isAmong, type DocketHead, type DocketLine, type DocketPiece } from './docket'
import { counterIds, type PrinterMappings } from './printerMappings'
import { countersOf, docketHeadOf, headsOf, type RoutedItem, type SlipItem } from './routing'

export interface Kitchen {
  readonly restaurant: SlipRestaurant
  readonly mappings: PrinterMappings
  /** The dishes are off: every line is struck through, and label counters get dockets too. */
  readonly isVoid?: boolean
}

/**
 * All that a dish at one of its counters puts on paper: its own line there and, from its first counter,
 * the combo parts, add-ons and options that others prepare.
 */
export function docketPieces(routed: RoutedItem, kitchen: Kitchen): DocketPiece[] {
  const pieces = [{ head: routed.counter, line: ownLine(routed, kitchen) }]
  if (routed.counter === routed.counters[0]) {
    pieces.push(
      ...comboPrinting(routed, kitchen),
      ...separateAddonsByPrinter(routed),
      ...separateVariantByCounter(routed, kitchen),
    )
  }
  const itr = routed.item.itr ?? 1
  return pieces.map(({ head, line }) => ({ itr, head, line: kitchen.isVoid ? { ...line, strike: 1 } : line }))
}

type Piece = Pick<DocketPiece, 'head' | 'line'>

function ownLine({ item, counter }: RoutedItem, kitchen: Kitchen): DocketLine {
  const addons = getAddons(item).filter(({ printer }) => !printer?.trim() || isAt(counter, printer))
  const line = {
    ...wholeLine(item, item.item_name),
    unit: getUnit(item),
    note: item.special_note ?? '',
    item_id: item.item_id ?? '',
  }
  if (printsLabels(counter, kitchen)) {
    const names = addons.map(({ name, qty }) => (Number(qty) > 1 ? `${qty}x ${name}` : name))
    return { ...line, addon: names.join(', '), variant: item.new_variation_name || item.variation_name || '' }
  }
  return {
    ...line,
    addon: addons.map(({ qty, name }) => (qty ? `${qty}x ${name}` : name)).join(', '),
    variant: item.new_variation_name || getModifiedVariantName(item, counter.kitchen_counter_id, kitchen),
    combo_name: comboText(comboParts(item).filter((part) => isAmong(countersOfPart(part, kitchen), counter))),
  }
}

/** The dish's options without those that only other counters prepare. */
function getModifiedVariantName(item: SlipItem, counterId: string, kitchen: Kitchen): string {
  const names = item.variation_name?.split(',') ?? []
  const leaving = (item.variant_printer ?? []).filter((option) => {
    const counters = countersOfOption(option, kitchen)
    return counters.length > 0 && !counters.includes(counterId)
  })
  const left = leaving.flatMap(({ name }) => namesOf(name, names))
  return names
    .filter((name) => !left.includes(name))
    .join(',')
    .trim()
}

/** "Large" is not "Extra Large": inside other names we look only for what stands nowhere by itself. */
function namesOf(option: string | null | undefined, names: readonly string[]): readonly string[] {
  const wanted = option?.trim().toLowerCase()
  if (!wanted) return []
  const whole = names.filter((name) => name.trim().toLowerCase() === wanted)
  return whole.length ? whole : names.filter((name) => name.toLowerCase().includes(wanted))
}

/** A combo's parts at other counters. Labels list no parts, so at a label counter each part has its own. */
function comboPrinting({ item, counters }: RoutedItem, kitchen: Kitchen): Piece[] {
  return comboParts(item).flatMap((part) => {
    const line = {
      ...lineOf(item, part.item_name, unitsIn(part)),
      note: item.special_note ?? '',
      item_id: item.item_id ?? '',
    }
    const leaving = countersOfPart(part, kitchen).filter(
      (head) => printsLabels(head, kitchen) || !isAmong(counters, head),
    )
    return leaving.map((head) => ({ head, line }))
  })
}

/** A part that names no counters, or only some that are gone, goes where the dish alone would go. */
function countersOfPart({ kitchen_counter_id, mapped_item_id }: ComboPart, kitchen: Kitchen): DocketHead[] {
  const { restaurant, mappings } = kitchen
  const counters = counterIds(kitchen_counter_id).map((id) => [id, mappings.kitchenCounterMap.get(id)] as const)
  const isOnMenu = mappings.itemPrinterMap.has(mapped_item_id ?? '')
  const goesAlone = isOnMenu ? counters.every(([, record]) => !record) : counters.length === 0
  return goesAlone ? countersOf({ item_id: mapped_item_id }, restaurant, mappings) : headsOf(counters, restaurant)
}

/** The add-ons that come from printers where the dish itself doesn't go. */
function separateAddonsByPrinter({ item, counters }: RoutedItem): Piece[] {
  return getAddons(item).flatMap(({ name, qty, printer }) => {
    const address = printer?.trim()
    if (!address || counters.some((own) => isAt(own, address))) return []
    const head = { kitchen_counter_id: address, counterName: address, printerName: address, ptr_id: address }
    return [{ head, line: lineOf(item, name, qty || 1) }]
  })
}

/**
 * The options that other counters prepare, one line for each counter. The note says for which dish: were it named like
 * one that is ordered, this counter would cook it too. A label would lack it.
 */
function separateVariantByCounter({ item, counters }: RoutedItem, kitchen: Kitchen): Piece[] {
  const optionsAt = new Map<string, string[]>()
  for (const option of item.variant_printer ?? []) {
    const name = option.name?.trim()
    for (const id of countersOfOption(option, kitchen)) {
      if (!name || counters.some((own) => isAt(own, id))) continue
      optionsAt.set(id, [...(optionsAt.get(id) ?? []), name])
    }
  }
  const note = [item.item_name, item.special_note].filter(Boolean).join(': ')
  return Array.from(optionsAt, ([id, options]) => {
    return {
      head: docketHeadOf(id, kitchen.mappings.kitchenCounterMap.get(id)!),
      line: { ...wholeLine(item, options.join(', ')), note },
    }
  })
}

/** An option stays with its dish if its counters are gone: without the dish nobody could make anything of it. */
function countersOfOption({ kc_id_list }: Option, { mappings }: Kitchen): string[] {
  return counterIds(kc_id_list).filter((id) => mappings.kitchenCounterMap.has(id))
}

type Option = NonNullable<SlipItem['variant_printer']>[number]

type ComboPart = NonNullable<SlipItem['combo_items']>[number]

function comboParts({ is_combo_item, combo_items }: SlipItem): readonly ComboPart[] {
  return (is_combo_item && combo_items) || []
}

function unitsIn({ quantity }: ComboPart): number {
  return Number(quantity) || 1
}

function wholeLine(item: SlipItem, name: string | null | undefined): DocketLine {
  return { ...lineOf(item, name), qty: item.item_quantity ?? 0, measure: measureOf(item) }
}

/** For what comes with each dish. */
function lineOf(item: SlipItem, name: string | null | undefined, perDish = 1): DocketLine {
  const dishes = piecesOf(item, item.item_quantity ?? 0)
  return { name: name ?? '', qty: dishes * perDish, addon: '', variant: '', note: '', dish: item.order_item_id ?? '' }
}

function printsLabels({ label }: DocketHead, { isVoid }: Kitchen): boolean {
  return !!label && !isVoid
}

/** Add-ons name a printer's address, everything else a counter's id. */
function isAt(counter: DocketHead, place: string): boolean {
  return counter.kitchen_counter_id === place || counter.printerName === place
}
