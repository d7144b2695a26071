import { roundUptoN } from '../common/money'
import { isPaidExactly } from '../common/orderStatus'
import type { Bill, BillGuest } from '../database/schema'
import { sum } from './amounts'

interface GuestItem {
  item_quantity: number | null
  item_price: number | null
}

/**
 * Divides a bill by what each guest had. A guest who has paid keeps the share that they paid, also when guests before
 * them have left the split.
 */
export function updateBillGuestsAfterSave(
  bill: Bill, guests: readonly { guest_id: string | null }[], items: readonly (readonly GuestItem[])[],
): BillGuest[] {
  const { item_total, bill_total, savings, earnings, tax } = bill
  return items.flatMap((own, index) => {
    const guest_id = guests[index]?.guest_id ?? ''
    const before = bill.guests.find((guest) => guest.guest_id === guest_id)
    if (before && isPaidExactly(before)) return before
    if (item_total == null || bill_total == null || savings == null || earnings == null || tax == null) return []

    const total = calculateItemTotal(own)
    const part = item_total ? total / item_total : 0
    const share = (amount: number | null) => roundUptoN((amount ?? 0) * part)
    return {
      guest_id,
      item_total: roundUptoN(total),
      bill_total: share(bill_total),
      balance: share(bill_total),
      paid: 0,
      payment_ids: [],
      savings: share(savings),
      earnings: share(earnings),
      tax: share(tax),
      fees: bill.fees.map((line) => ({ ...line, fee: share(line.fee), tax: share(line.tax) })),
    }
  })
}

export const calculateItemTotal = (items: readonly GuestItem[]): number =>
  sum(items, ({ item_quantity, item_price }) => (item_quantity ?? 0) * (item_price ?? 0))
