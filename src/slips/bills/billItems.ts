import { measureOf } from '../../billing/dishes'
import { isDeclined } from '../../common/orderStatus'
import { ItemCodeBit } from '../constants'
import type { SlipRestaurant } from '../printSettings'
import type { SlipOrder } from '../slipInputs'
import { comboText, dishName, getUnit, swapQtyWithaddonName } from '../texts/itemTexts'
import type { BillItem } from './billSlip'

type OrderedItem = NonNullable<SlipOrder['items']>[number]

/** The dishes that a guest pays for; `grouped` puts the same dish of several rounds on one line. */
export function billItems(order: SlipOrder, restaurant: SlipRestaurant, grouped: boolean): BillItem[] {
  const ordered = (order.items ?? []).filter((item) => !isDeclined(item))
  const lines = ordered.map((item) => lineOf(item, restaurant))
  return grouped ? groupEqual(lines) : lines
}

function lineOf(item: OrderedItem, restaurant: SlipRestaurant): BillItem {
  const qty = item.item_quantity ?? 0
  const price = item.item_price ?? 0
  return {
    name: dishName(item, restaurant, ItemCodeBit.BILL),
    qty,
    unit: getUnit(item),
    measure: measureOf(item),
    price,
    amount: price * qty,
    addon: swapQtyWithaddonName(item.addons_name),
    variant: item.new_variation_name || item.variation_name || '',
    item_discount: item.item_discount?.amount ?? 0,
    combo_name: item.is_combo_item ? comboText(item.combo_items) : '',
  }
}

function groupEqual(lines: readonly BillItem[]): BillItem[] {
  const groups = new Map<string, BillItem>()
  for (const line of lines) {
    const key = JSON.stringify([line.name, line.addon, line.variant])
    const earlier = groups.get(key)
    groups.set(key, earlier ? { ...earlier, ...sumOf(earlier, line) } : line)
  }
  return [...groups.values()]
}

export function sumOf(one: BillItem, other: BillItem): Pick<BillItem, 'qty' | 'amount' | 'item_discount'> {
  return {
    qty: one.qty + other.qty,
    amount: one.amount + other.amount,
    item_discount: one.item_discount + other.item_discount,
  }
}
