/*
 * Builds an order line from a dish of the menu: it draws options and add-ons, works out the unit
 * prices and copies the choices into the name, id and nested fields of the line. The random
 * choices, the line's id included, come from the one chance that the caller passes on. An extra
 * draw, or draws in another order, would therefore change what later lines turn out to be.
 */
import { billAmount, sum } from '../../src/billing/amounts'
import { generateRandomString } from '../../src/common/randomText'
import type { InputOf, MenuItem, OptionGroup, order_detail_itemsSchema } from '../../src/database/schema'
import type { Catalogue } from './catalogue'
import type { Chance } from './random'

export type DishLine = InputOf<typeof order_detail_itemsSchema>

/** One line of an order: the dish with the options that it asks for, and now and then an add-on. */
export function orderDish(
  dish: MenuItem,
  quantity: number,
  orderType: number,
  menu: Catalogue,
  chance: Chance,
): DishLine {
  // Every group that the dish refers to must be among the menu's options, since the result of the
  // search is used unchecked.
  const chosen = dish.variations.flatMap(({ group_id }) =>
    chooseOptions(
      [...menu.options.values()].find((group) => group.group_id === group_id)!,
      chance,
    ),
  )
  const offered = [...menu.addOns.values()].filter(({ itemids }) => itemids.includes(dish.id!))
  // A dish without add-ons makes no draw here, and no line gets more than one.
  const addOns = offered.length > 0 && chance.happens(0.3) ? [{ ...chance.pick(offered), qty: 1 }] : []

  const extras = sum(chosen, ({ option }) => option.price!) + sum(addOns, ({ price }) => price!)
  // The list price is for base_qty units: 12 for 100 gm makes 0.12 a gram, and the quantity is
  // then 400 to 800 grams for each one ordered.
  const listed = dish.original_price! / dish.base_qty!
  // A percentage that lowers the dish but not its extras: 10 listed, 15 off and 2 of extras give
  // 12 as original price and 10.5 as item price.
  const cut = (orderType === 0 ? dish.di_dp : orderType === 1 ? dish.dl_dp : dish.ta_dp) ?? 0
  const names = chosen.map(({ option }) => option.option_name).join(', ')
  const addOnNames = addOns.map(({ name, qty }) => `${name} x${qty}`).join(', ')
  return {
    order_item_id: generateRandomString(5, undefined, () => chance.next()) + dish.id,
    item_id: dish.id,
    item_name: dish.item_name,
    item_code: dish.item_code,
    category_id: dish.category_id,
    subcategory_id: dish.subcategory_id,
    item_quantity: quantity * (dish.unit === 'gm' ? 100 * (4 + chance.below(5)) : 1),
    base_qty: dish.base_qty,
    unit: dish.unit,
    original_price: billAmount(listed + extras),
    item_price: billAmount(listed * (1 - cut / 100) + extras),
    discount_per: cut,
    itr: 1,
    special_note: '',
    addons: addOns.map(({ id, name, price, qty, max_qty, itemids, status }) => ({
      id,
      name,
      price,
      qty,
      max_qty,
      itemids,
      status,
    })),
    addon_ids: addOns.map(({ id }) => `|${id}`).join(''),
    addons_name: addOnNames,
    new_addons_name: addOnNames,
    variation_name: names,
    new_variation_name: names && `(${names})`,
    variation_ids: '',
    new_variation_ids: chosen.length > 0 ? `|${chosen.map(({ option }) => option.option_id).join('|')}` : '',
    variant_info: dish.variations
      .map(({ group_id }) => ({ group_id, options: chosen.filter((one) => one.group_id === group_id) }))
      .filter(({ options }) => options.length > 0)
      .map(({ group_id, options }) => ({
        group_id,
        options: options.map(({ option }) => ({ id: option.option_id, price: option.price })),
      })),
    variant_printer: chosen.map(({ option, kc_id_list }) => ({ name: option.option_name, kc_id_list })),
    is_combo_item: dish.is_combo_item,
    combo_items: dish.combo_items.map(({ mapped_item_id, quantity: units, kitchen_counter_id }) => {
      // A combo may only name dishes of this menu; taking the fields of a missing one would throw.
      const part = [...menu.dishes.values()].find(({ id }) => id === mapped_item_id)!
      const { item_name, original_price } = part
      return {
        mapped_item_id,
        kitchen_counter_id,
        quantity: String(units),
        item_name,
        original_price,
        item_price: original_price,
      }
    }),
    kitchen_time_to_complete: dish.preparation_minutes,
    open_item: 0,
  }
}

function chooseOptions({ group_id, min_choice, options, kitchen_counters }: OptionGroup, chance: Chance) {
  // A group that asks for no choice still gets one option three times in ten.
  const wanted = min_choice || (chance.happens(0.3) ? 1 : 0)
  const first = chance.below(options.length)
  // Wraps around from a random start, so the options differ as long as no more are wanted than
  // there are. With three options, two wanted and a start at 2, it takes 2 and then 0.
  const optionAt = (index: number) => options[(first + index) % options.length]
  const kc_id_list = kitchen_counters.flatMap((entry) => entry.kc_id_list)
  return Array.from({ length: wanted }, (_, index) => ({ group_id, option: optionAt(index), kc_id_list }))
}
