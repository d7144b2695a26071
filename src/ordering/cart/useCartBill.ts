import type { BillResult } from '../../billing'
import { useAppSelector } from '../../store'
import { selectCartBill } from '../../store/selectors/prices'
import { useParticulars } from '../creation/useOrderTaking'

/** Watches one thing of the cart's bill, which is without the charges that staff have taken off. */
export function useCartBill<T>(read: (bill: BillResult | null) => T): T {
  const { skipServiceCharge, skipPackagingCharge } = useParticulars()
  return useAppSelector((state) => read(selectCartBill(state, skipServiceCharge, skipPackagingCharge)))
}
