/*
 * Turns lines of the cart into the dishes that an order keeps. Most fields are copied from the
 * line; helpers work out the rest: quantity and money, the options by group, and the parts of a
 * combo. What the line doesn't hold is looked up by id in the menu, the option groups and the
 * restaurant that the round brings along.
 */
import { dishesOfCombo, linePrice, openItemStatus, optionsOf, unitPrice } from '../../billing/dishes'
import { parseValueUptoNDigit } from '../../common/money'
import { ItemStatus } from '../../common/orderStatus'
import {
  order_detail_itemsSchema,
  type CartItem,
  type ItemDiscount,
  type MenuItem,
  type OptionGroup,
  type OrderItem,
  type Restaurant,
} from '../schema'
import { newRecord } from '../schema/records'

/** What the dishes of one order or batch have in common. */
export interface Round {
  platform: string
  order_type: number | null
  order_by: string
  /** The kitchen doesn't report back here: dishes count as prepared at once. */
  isPrepared: boolean
  /** Unix seconds. */
  now: number
  /**
   * Its id picks the kitchen counters of an option group.
   */
  restaurant: Restaurant
  menu: readonly MenuItem[]
  optionGroups: readonly OptionGroup[]
}

/** The dish of an order that a line of the cart becomes. */
export function createOrderDetailCartItem(line: CartItem, round: Round, itr = 1): OrderItem {
  const { isPrepared, now } = round
  // Undefined when the menu doesn't have the dish: the line still becomes a dish of the order,
  // without image or combo parts and with is_combo_item and open_item at 0.
  const dish = round.menu.find(({ id }) => id === line.item_id)
  // The order of the fields matters: amountOf is spread after item_name, so that the name it makes
  // for a fraction replaces the line's own.
  return newRecord(order_detail_itemsSchema, {
    order_item_id: line.cart_item_id,
    item_id: line.item_id,
    item_name: line.item_name,
    item_code: line.item_code,
    category_id: line.category_id,
    subcategory_id: line.subcategory_id,
    unit: line.unit,
    special_note: line.special_note,
    base_qty: Number(line.base_qty),
    ...amountOf(line, round),
    discount_per: line.price_slash,
    addons: line.addons,
    addon_ids: line.addon_ids,
    addons_name: line.addons_name,
    new_addons_name: line.new_addons_name,
    variation_ids: line.variation_ids,
    variation_name: line.variation_name,
    new_variation_name: line.new_variation_name,
    ...chosenOptions(line, round),
    is_new_variation: 0,
    item_image: dish?.image,
    kitchen_time_to_complete: dish?.preparation_minutes,
    is_combo_item: dish?.is_combo_item ?? 0,
    combo_items: dish && prepareComboItems(dish, round.menu),
    open_item: dish?.status === openItemStatus ? 1 : 0,
    item_status: isPrepared ? ItemStatus.Prepared : ItemStatus.Accepted,
    itr,
    order_by: round.order_by,
    created_at: now,
    confirmed_at: now,
    prepared_at: isPrepared ? now : 0,
    ...nothingYet,
  })
}

/**
 * A time of 0 means that it hasn't happened, as with prepared_at of a dish that isn't prepared.
 */
const nothingYet = {
  canceled_at: 0,
  completed_at: 0,
  declined_at: 0,
  finished_at: 0,
  void_at: 0,
  cmm_id: '',
  kitchen_picked_at: '',
  kitchen_picked_by: '',
  reward_id: '',
}

/** Orders count whole units, so a dish sold in a fraction becomes one unit whose name tells how much it is. */
function amountOf(line: CartItem, round: Round) {
  // A missing quantity counts as 0, which is a whole number and so takes the first branch.
  const quantity = line.quantity ?? 0
  const price = linePrice(line, round)
  if (Number.isInteger(quantity)) {
    return {
      item_quantity: quantity,
      item_price: unitPrice(price, Number(line.base_qty)),
      original_price: line.original_price,
      item_discount: line.item_discount,
    }
  }
  // 1.5 of a dish at 20 becomes one unit at 30. Its discount must be recast for that one unit as
  // well; a discount without a value is dropped.
  return {
    item_name: `${line.item_name} x ${quantity}`,
    item_quantity: 1,
    item_price: parseValueUptoNDigit(price * quantity),
    original_price: parseValueUptoNDigit((line.original_price ?? 0) * quantity),
    item_discount: line.item_discount?.value ? wholeDiscount(line.item_discount, price, quantity) : null,
  }
}

function wholeDiscount(discount: ItemDiscount, price: number, quantity: number): ItemDiscount {
  const { type, value, qty } = discount
  // A fixed value is capped at the price, so a unit never gets more off than it costs. 10 percent
  // of 20 is 2.
  const ofUnit = type === 'percent' ? (price * value!) / 100 : Math.min(value!, price)
  // The discount covers no more than is sold: given on 2 units where the line has 1.5, those 2 off
  // each unit come to 3.
  const amount = parseValueUptoNDigit(ofUnit * Math.min(qty ?? 0, quantity))
  return { ...discount, type: 'fixed', value: amount, qty: 1, amount }
}

function chosenOptions(line: CartItem, { restaurant, optionGroups }: Round) {
  const options = optionsOf(line)
  // The Set keeps the order of first appearance: options 1 of A, 2 of B and 3 of A give group A
  // with 1 and 3, then B with 2.
  const groups = [...new Set(options.map(({ group_id }) => group_id))].map((group_id) => {
    const ofGroup = options.filter((option) => option.group_id === group_id)
    return { group_id, options: ofGroup.map(({ option_id, price }) => ({ id: option_id, price })) }
  })
  return {
    new_variation_ids: options.map(({ option_id }) => `|${option_id}`).join(''),
    variant_info: groups,
    variant_printer: groups.flatMap((group) => {
      // The check that group_id is set keeps options without a group from matching a stored group
      // that has no id either. An option whose group isn't found stays in variant_info but is left
      // out of variant_printer.
      const known = optionGroups.find(({ group_id }) => group_id && group_id === group.group_id)
      if (!known) return []
      // Without an enabled entry for this restaurant the option is still listed, with kc_id_list
      // undefined.
      const counters = known.kitchen_counters.find(({ rest_id, enable }) => rest_id === restaurant.id && enable === 1)
      return group.options.map(({ id }) => ({
        name: known.options.find(({ option_id }) => option_id === id)?.option_name,
        kc_id_list: counters?.kc_id_list,
      }))
    }),
  }
}

/**
 * Both prices are the dish's original_price; the counter, the id and the quantity come from the
 * combo's part.
 */
export function prepareComboItems(combo: MenuItem, menu: readonly MenuItem[]) {
  return dishesOfCombo(combo, menu).map(({ part, dish }) => ({
    kitchen_counter_id: part.kitchen_counter_id,
    mapped_item_id: part.mapped_item_id,
    quantity: String(part.quantity),
    item_name: dish.item_name,
    original_price: dish.original_price,
    item_price: dish.original_price,
  }))
}
