/*
 * Turns the dishes of an order into the lines of its bill. Declined dishes go first, then the
 * costs, the amounts and the lines are made in one order, so that a place in one list means the
 * same dish in the others. Grouping comes last and adds up amounts that are already worked out.
 * The same addition serves where whole bills are merged.
 */
import { billAmounts } from '../../billing/amounts'
import { measureOf } from '../../billing/measures'
import { roundUptoN } from '../../common/money'
import { isDeclined } from '../../common/orderStatus'
import { ItemCodeBit } from '../constants'
import type { SlipRestaurant } from '../printSettings'
import type { SlipBill, SlipOrder } from '../slipInputs'
import { comboText, dishName, getUnit, swapQtyWithaddonName } from '../texts/itemTexts'
import type { BillItem } from './billSlip'

type OrderedItem = NonNullable<SlipOrder['items']>[number]

/** The dishes that a guest pays for; `grouped` puts the same dish of several rounds on one line. */
export function billItems(
  order: SlipOrder,
  restaurant: SlipRestaurant,
  bill: SlipBill | undefined,
  grouped: boolean,
): BillItem[] {
  const ordered = (order.items ?? []).filter((item) => !isDeclined(item))
  // A missing price or quantity counts as 0, so the dish keeps its place: 2 at 4.50 cost 9, and 2
  // without a price cost 0.
  const costs = ordered.map(({ item_price, item_quantity }) => (item_price ?? 0) * (item_quantity ?? 0))
  const amounts = billAmounts(costs, bill?.fees?.find(({ id }) => id === 'item_total')?.fee ?? 0)
  const lines = ordered.map((item, place) => lineOf(item, amounts[place], restaurant))
  return grouped ? groupEqual(lines) : lines
}

function lineOf(item: OrderedItem, amount: number, restaurant: SlipRestaurant): BillItem {
  return {
    name: dishName(item, restaurant, ItemCodeBit.BILL),
    qty: item.item_quantity ?? 0,
    unit: getUnit(item),
    measure: measureOf(item),
    price: item.item_price ?? 0,
    amount,
    addon: swapQtyWithaddonName(item.addons_name),
    variant: item.new_variation_name || item.variation_name || '',
    item_discount: item.item_discount?.amount ?? 0,
    combo_name: item.is_combo_item ? comboText(item.combo_items) : '',
  }
}

/** Each fish keeps its line, as the guest has seen its weight, and so does the same dish at another price. */
function groupEqual(lines: readonly BillItem[]): BillItem[] {
  const groups = new Map<unknown, BillItem>()
  for (const line of lines) {
    // A dish with a measure is its own key and equals no other line. The JSON text keeps the
    // fields apart, which plain joining wouldn't.
    const key = line.measure ? line : JSON.stringify([line.name, line.addon, line.variant, line.price])
    const earlier = groups.get(key)
    // A Map keeps a key where it first came, so the sum stands in the place of the earliest round.
    groups.set(key, earlier ? { ...earlier, ...sumOf(earlier, line) } : line)
  }
  return [...groups.values()]
}

export function sumOf(one: BillItem, other: BillItem): Pick<BillItem, 'qty' | 'amount' | 'item_discount'> {
  return {
    qty: one.qty + other.qty,
    amount: roundUptoN(one.amount + other.amount),
    item_discount: one.item_discount + other.item_discount,
  }
}
