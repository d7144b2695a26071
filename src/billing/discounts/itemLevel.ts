/*
 * Takes each entry's discount off the line with its item id, changing the items in place, and
 * names the discount once if at least one entry found its dish.
 */
import { localize } from '../feeLines'
import type { ItemInfoDtoImpl } from '../items'
import { addDiscountName } from './applying'
import type { ItemLevelEntry } from './descriptors'

/** Staff's discounts on single lines. One on a dish that was declined meanwhile falls away with it. */
export function applyItemLevelDiscount(info: ItemInfoDtoImpl, entries: readonly ItemLevelEntry[]): void {
  // The callback does the pricing as well as the filtering, so it has to run for every entry.
  const applied = entries.filter((entry) => {
    const item = info.itemInfo.find(({ itemId }) => itemId === entry.itemId)
    if (!item) return false
    const units = Math.min(item.quantity, entry.quantity)
    // A fixed value stops at the price: 12 off a dish of 10 takes 10 per unit.
    const perUnit =
      entry.discountType === 'percentage' ? (item.price * entry.value) / 100 : Math.min(entry.value, item.price)
    item.discount += perUnit * units
    item.effectivePrice -= perUnit * units
    item.itemLevelDiscount = { value: perUnit, qty: units }
    return true
  })
  if (applied.length) addDiscountName(info, localize('itemLevel'))
}
