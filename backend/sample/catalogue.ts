/*
 * Turns the menu of a house into records for counters, option groups, categories, dishes and
 * add-ons, and returns those that orders are made from. Ids follow from the position in a list, so
 * a record can point to one that is not made yet. The order of the steps still matters: option
 * groups, subcategories and dishes look up counters, dishes look up option groups, and add-ons
 * come last because they list the dishes they are offered with.
 */
import {
  add_ons_flat,
  category,
  item_image,
  kitchen_counter,
  menu_items,
  mog_flat,
  sub_category,
  type AddOn,
  type KitchenCounter,
  type MenuItem,
  type OptionGroup,
} from '../../src/database/schema'
import { printerAddress, type House } from './house'
import type { Extras, Menu, Section } from './menus/menu'
import type { Records } from './records'

/** What the day's orders are made from, by the codes and keys of the menu. */
export interface Catalogue {
  /**
   * By the code in the menu, also for open items, whose record has an empty `item_code`.
   */
  dishes: Map<string, MenuItem>
  options: Map<string, OptionGroup>
  addOns: Map<string, AddOn>
  /** Where dishes that staff type in at the counter belong. */
  openItems: { def_cat: string; def_subcat: string }
}

export function addCatalogue(records: Records, house: House, at: number, firstPrinterPort: number): Catalogue {
  const { menu } = house
  const ids = new Ids(house.id)
  const owner = { restaurant_id: house.id, hq_id: house.hq_id }
  // The first counter gets printer position 1; no counter here gets position 0.
  const counters = mapTable(house.counters, (counter_name, index) =>
    records.add(kitchen_counter, at, {
      kitchen_counter_id: ids.of('counter', index),
      counter_name,
      printer_name: printerAddress(firstPrinterPort, index + 1),
      status: 1,
      is_sticker_printer: 0,
      ...owner,
    }),
  )
  // An option's id is its group's id plus its place from 1: for restaurant 1201, the second group
  // is 12014002 and its third option 120140023. A minimum of 0 alone decides the choice type.
  const options = mapTable(menu.options, ({ name, choose: [min_choice, max_choice], options }, index, key) =>
    records.add(mog_flat, at, {
      group_id: ids.of('options', index),
      group_name: name,
      choice_type: min_choice === 0 ? 3 : 1,
      min_choice,
      max_choice,
      options: options.map(([option_name, price], place) => ({
        option_id: `${ids.of('options', index)}${place + 1}`,
        option_name,
        price,
        status: 1,
        visible: 7,
      })),
      status: 1,
      visible: 7,
      kitchen_counters: [
        {
          rest_id: house.id,
          enable: 1,
          kc_id_list: countersOffering(menu, key).map((counter) => counters.get(counter)!.kitchen_counter_id!),
        },
      ],
      ...owner,
    }),
  )

  // Open items go last, because the returned defaults take the last category and the last
  // subcategory. No section of a menu may use the same category name, or the last category would
  // be a different one.
  const sections = [...menu.sections, { ...openItems, dishes: menu.openItems }]
  // Sections may share a category; the set keeps it once, at its first appearance, which also sets
  // its priority.
  const categories = [...new Set(sections.map((section) => section.category))]
  for (const [index, name] of categories.entries()) {
    records.add(category, at, { id: ids.of('category', index), name, priority: index + 1, status: 1, ...owner })
  }

  // Collected before any dish is made, so that a combo can name parts from later sections. Codes
  // must be unique over all sections, as a repeated one would get the id of the first.
  const codes = sections.flatMap(({ dishes }) => dishes.map(([code]) => code))
  const dishId = (code: string) => ids.of('dish', codes.indexOf(code))
  const dishes = new Map<string, MenuItem>()
  const offeredWith = new Map<string, string[]>()
  for (const [index, section] of sections.entries()) {
    const place = {
      category_id: ids.of('category', categories.indexOf(section.category)),
      subcategory_id: ids.of('subCategory', index),
    }
    const { name, counter } = section
    records.add(sub_category, at, {
      id: place.subcategory_id,
      category_id: place.category_id,
      name,
      priority: index + 1,
      status: 1,
      kitchen_counters: [routeTo(counters.get(counter)!, place.subcategory_id)],
      ...owner,
    })
    for (const [code, item_name, price, own] of section.dishes) {
      // What a dish sets itself replaces the section's value and is not merged: with options
      // `size` on the section and `spice` on the dish, only `spice` is offered. `countersOffering`
      // follows the same precedence, so the two must change together.
      const more: Extras = { ...section, ...own }
      const id = dishId(code)
      // The record is made before the map grows, so priorities start at 1 and run on across
      // sections. A sold-out dish becomes available again 20 years of 365 days after `at`, counted
      // in seconds.
      dishes.set(
        code,
        records.add(menu_items, at, {
          id,
          item_name,
          item_code: more.isOpenItem ? '' : code,
          ...place,
          ...priceOf(price, more),
          status: more.isOpenItem ? 7 : 1,
          order_type: more.soldFor ?? 7,
          next_available: more.soldOut ? at + 20 * 365 * 86_400 : 0,
          priority: dishes.size + 1,
          preparation_minutes: more.minutes ?? 10,
          kitchen_counter_id: '',
          is_combo_item: more.combo ? 1 : 0,
          combo_items: (more.combo ?? []).map(([part, quantity]) => ({
            mapped_item_id: dishId(part),
            quantity,
            kitchen_counter_id: counters.get(counterOf(sections, part))!.kitchen_counter_id,
          })),
          variations: (more.options ?? []).map((key) => variationOf(options.get(key)!)),
          ...owner,
        }),
      )
      records.add(item_image, at, { item_id: id, thumb_path: `${section.picture}.svg`, rest_id: house.id })
      // Gathered the other way round, from dish to add-on; an add-on that no dish offers ends with
      // an empty list.
      for (const key of more.addOns ?? []) offeredWith.set(key, [...(offeredWith.get(key) ?? []), id])
    }
  }

  const addOns = mapTable(menu.addOns, ([name, price, max_qty], index, key) =>
    records.add(add_ons_flat, at, {
      id: ids.of('addOn', index),
      name,
      price,
      max_qty,
      itemids: offeredWith.get(key) ?? [],
      status: 1,
      printer: '',
      ...owner,
    }),
  )
  return {
    dishes,
    options,
    addOns,
    openItems: {
      def_cat: ids.of('category', categories.length - 1),
      def_subcat: ids.of('subCategory', sections.length - 1),
    },
  }
}

/**
 * Each house needs a counter with the key `kitchen`, or routing this section throws.
 */
const openItems: Omit<Section, 'dishes'> = {
  category: 'Open Items',
  name: 'Open Items',
  counter: 'kitchen',
  picture: 'rice',
  isOpenItem: true,
}

/** Short numbers, as back offices give them: restaurant, kind, place in the list. */
class Ids {
  /**
   * Each kind needs its own single digit, or ids of two kinds could be the same.
   */
  private static readonly kinds = { category: 1, subCategory: 2, dish: 3, options: 4, addOn: 5, counter: 6 }

  constructor(private readonly restaurantId: string) {}

  /**
   * The first dish of restaurant 1201 is 12013001. Padding never shortens, so the thousandth row
   * gets four digits.
   */
  of(kind: keyof typeof Ids.kinds, index: number): string {
    return `${this.restaurantId}${Ids.kinds[kind]}${String(index + 1).padStart(3, '0')}`
  }
}

/**
 * The index follows the order of the keys and goes into ids, so a row inserted in the middle
 * shifts the ids of those after it.
 */
function mapTable<From, To>(table: Record<string, From>, make: (row: From, index: number, key: string) => To) {
  return new Map(Object.entries(table).map(([key, row], index) => [key, make(row, index, key)]))
}

/**
 * A dish with `grams` 250 gets a base quantity of 250 in `gm`; without it, 1 in `number`. One
 * discount fills both `ta_dp` and `dl_dp`, while `di_dp` stays 0.
 */
function priceOf(price: number, { openPrice, grams, awayDiscount = 0 }: Extras) {
  return {
    original_price: price,
    price,
    open_price: openPrice ? 1 : 0,
    di_dp: 0,
    ta_dp: awayDiscount,
    dl_dp: awayDiscount,
    base_qty: grams ?? 1,
    unit: grams ? 'gm' : 'number',
  }
}

/**
 * Picks the fields by name, so that others of the counter, such as `hq_id`, stay out of the route.
 */
const routeTo = (counter: KitchenCounter, subcat_id: string) => {
  const { kitchen_counter_id, counter_name, printer_name, is_sticker_printer, status, restaurant_id } = counter
  return { kitchen_counter_id, counter_name, printer_name, is_sticker_printer, status, restaurant_id, subcat_id }
}

/** A chosen option prints where the dish is cooked, and only where its group names the counter. */
const countersOffering = ({ sections }: Menu, option: string) => [
  ...new Set(
    sections
      .filter((section) => section.dishes.some(([, , , own]) => (own?.options ?? section.options)?.includes(option)))
      .map(({ counter }) => counter),
  ),
]

/**
 * Gives a combo part the counter of its own section, not that of the combo; throws for a code that
 * no section has.
 */
const counterOf = (sections: Section[], code: string) =>
  sections.find(({ dishes }) => dishes.some(([one]) => one === code))!.counter

/**
 * Refers to options by id alone; names and prices stay in the group.
 */
const variationOf = ({ group_id, options }: OptionGroup) => ({
  group_id,
  options: options.map(({ option_id }) => ({ option_id, status: 1, visible: 7 })),
  status: 1,
  visible: 7,
})
