import {
  dishesOfCombo,
  extrasPrice,
  lessPercent,
  optionsOf,
  portionOf,
  unitPrice,
  type ChosenOption,
} from '../../billing/dishes'
import { measureOf } from '../../billing/measures'
import { generateRandomString } from '../../common/randomText'
import {
  oc_cart_itmSchema,
  type CartComboItem,
  type CartItem,
  type ChosenAddOn,
  type InputOf,
  type MenuItem,
} from '../schema'
import { newRecord } from '../schema/records'

/** A dish without options. Price and quantity are those typed for an open item, else the menu's price and 1. */
export function createCartItem(dish: MenuItem, menu: readonly MenuItem[], price?: string, quantity?: string): CartItem {
  const menuPrice = price === undefined ? (dish.original_price ?? 0) : Number(price)
  return cartLine(dish, menu, menuPrice / (dish.base_qty || 1), 0, {
    quantity: quantity === undefined ? 1 : Number(quantity),
    new_variation: '[]',
    variation_name: '',
    new_variation_name: '',
    gvariation_name: '',
    addon_ids: '',
    addon_quantity: '',
    addons_name: '',
    new_addons_name: '',
  })
}

/** `price` and `quantity` are of portions as the menu prices them: options and add-ons are chosen for a whole one. */
export function createAddonVariantCartItem(
  dish: MenuItem,
  menu: readonly MenuItem[],
  price: number,
  quantity: number,
  options: readonly ChosenOption[],
  addOns: readonly ChosenAddOn[],
): CartItem {
  const names = options
    .map(({ option_name }) => option_name)
    .sort()
    .join(', ')
  const addOnNames = addOns.map(({ name, qty }) => `${name} x${qty}`)
  const piped = (values: readonly unknown[]) => values.map((value) => `|${value}`).join('')
  const portion = portionOf(dish)
  return cartLine(dish, menu, price / portion, extrasPrice(options, addOns) / portion, {
    quantity: quantity * portion,
    new_variation: JSON.stringify(options),
    variation_name: names,
    new_variation_name: names && `(${names})`,
    gvariation_name: options.map(({ group_name }) => group_name).join('|'),
    addons: addOns.map(({ id, itemids, max_qty, name, price, qty, status }) => ({
      id,
      itemids,
      max_qty,
      name,
      price,
      qty,
      status,
    })),
    addon_ids: piped(addOns.map(({ id }) => id)),
    addon_quantity: piped(addOns.map(({ qty }) => qty)),
    addons_name: addOnNames.join(','),
    new_addons_name: addOnNames.join(', '),
  })
}

/** The dish's own discount is taken off its menu price only; options and add-ons are added in full. */
function cartLine(
  dish: MenuItem,
  menu: readonly MenuItem[],
  menuPrice: number,
  extras: number,
  chosen: InputOf<typeof oc_cart_itmSchema>,
): CartItem {
  const { di_dp, ta_dp, dl_dp } = dish
  // Rounded in the cart already: else the same dishes may cost five cents more when their order is priced again.
  const less = (percent: number | null) => unitPrice(lessPercent(menuPrice, percent) + extras, dish.base_qty)
  return newRecord(oc_cart_itmSchema, {
    cart_item_id: generateRandomString(5) + dish.id,
    item_id: dish.id,
    item_name: dish.item_name,
    category_id: dish.category_id,
    subcategory_id: dish.subcategory_id,
    unit: dish.unit,
    item_code: dish.item_code ?? '',
    base_qty: String(dish.base_qty ?? ''),
    original_price: less(0),
    price: less(di_dp),
    takeaway_price: less(ta_dp),
    delivery_price: less(dl_dp),
    discount: di_dp,
    price_pricecut: di_dp,
    price_slash: di_dp,
    takeaway_discount: ta_dp,
    takeaway_pricecut: ta_dp,
    delivery_discount: dl_dp,
    delivery_pricecut: dl_dp,
    is_combo_item: dish.is_combo_item ?? 0,
    combo_items: prepareComboItemsForOrderCart(dish, menu),
    variation_ids: '',
    special_note: '',
    item_discount: {},
    ...chosen,
  })
}

function prepareComboItemsForOrderCart(combo: MenuItem, menu: readonly MenuItem[]): CartComboItem[] {
  return dishesOfCombo(combo, menu).map(({ part, dish }) => {
    const price = dish.original_price || dish.price || 0
    return {
      kitchen_counter_id: part.kitchen_counter_id,
      mapped_item_id: part.mapped_item_id,
      quantity: String(part.quantity),
      item_name: dish.item_name,
      price: dish.original_price,
      di_price: lessPercent(price, dish.di_dp),
      ta_price: lessPercent(price, dish.ta_dp),
      dl_price: lessPercent(price, dish.dl_dp),
    }
  })
}

/** The line that holds the same as `added` at the same price, when the cart has one. Each fish has its own. */
export function checkUpdateQuantityOrAddItem(lines: readonly CartItem[], added: CartItem): CartItem | undefined {
  if (measureOf(added)) return undefined
  const choices = choicesOf(added)
  return lines.find(
    (line) =>
      line.item_id === added.item_id &&
      isSamePrice(line.original_price, added.original_price) &&
      choicesOf(line) === choices,
  )
}

export const isSamePrice = (one: number | null, other: number | string | null): boolean =>
  Number(one).toFixed(2) === Number(other).toFixed(2)

/** Names may repeat across groups ("Less" ice, "Less" sugar), so a choice is told by its ids. */
const choicesOf = (line: CartItem): string =>
  JSON.stringify([
    optionsOf(line)
      .map(({ group_id, option_id }) => `${group_id}/${option_id}`)
      .sort(),
    line.addons.map(({ id, qty }) => `${id}/${qty}`).sort(),
  ])
