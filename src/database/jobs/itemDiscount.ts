import { measureOf } from '../../billing/measures'
import { parseValueUptoNDigit } from '../../common/money'
import type { DishDiscount } from '../../store/commands'
import type { CartItem, ItemDiscount, StaffAccount } from '../schema'

/** Staff's discount on one dish. Its amount is what slips show; the bill works from the terms. */
export function itemDiscount(terms: DishDiscount, price: number, staff: StaffAccount | null): ItemDiscount {
  const { type, value, qty, reason } = terms
  return {
    type,
    value,
    // Stored whole: of a weight sold in fractions the bill covers no more than there is.
    qty: Math.ceil(qty),
    reason: reason || 'item-level',
    amount: parseValueUptoNDigit(type === 'percent' ? price * qty * (value / 100) : value * qty),
    given_by: {
      user_id: staff?.user_id ?? '',
      user_name: staff?.user_name ?? '',
      user_role: staff?.user_role ?? '',
    },
  }
}

/** The discount on a line of the cart after its quantity has changed: a weighed dish has it as a whole. */
export function discountAfter({ unit, item_discount: given }: CartItem, quantity: number): CartItem['item_discount'] {
  if (!measureOf({ unit }) || !given?.value) return given
  const value = given.type === 'percent' ? given.value : (given.value * (given.qty ?? 0)) / quantity
  return { ...given, value, qty: quantity }
}
