import { parseValueUptoNDigit } from '../../common/money'
import type { DishDiscount } from '../../store/commands'
import type { ItemDiscount, StaffAccount } from '../schema'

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
