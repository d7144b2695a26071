/*
 * Turns cash-back redeemed on an order into a bill line, and spreads it over the dishes by what
 * each still costs.
 */
import type { FeeLine } from './feeLines'
import type { Maybe, Order, StoredBill } from './inputs'
import { effectiveTotal, type ItemInfoDtoImpl } from './items'

/** Cash-back is redeemed elsewhere: the order says so, its stored bill holds the amount as a negative fee. */
export function calculateAndUpdateLoyaltyCashback(
  info: ItemInfoDtoImpl,
  loyalty: Order['loyalty'],
  bill: Maybe<StoredBill>,
): FeeLine[] {
  const stored = bill?.fees?.findLast((fee) => fee.id === 'loyalty_cashback')
  if (!stored || (loyalty?.amount ?? 0) <= 0) return []
  const value = stored.fee ?? 0
  // A stored -6 takes 6 off the dishes; zero or more leaves them alone.
  prorateLoyalty(info, -value)
  return [{ id: 'loyalty_cashback', name: 'Loyalty Cashback', value }]
}

function prorateLoyalty(info: ItemInfoDtoImpl, amount: number): void {
  if (amount <= 0) return
  const total = effectiveTotal(info.itemInfo)
  for (const item of info.itemInfo) {
    // 6 off dishes at 20 and 10 is 4 and 2. The total is read beforehand, because prices fall
    // within the loop.
    item.loyaltyItemAmount = total === 0 ? 0 : item.effectivePrice * (amount / total)
    item.effectivePrice -= item.loyaltyItemAmount
  }
  info.loyaltyAmount = amount
}
