import { localize } from '../feeLines'
import { effectiveTotal, type ItemInfoDtoImpl } from '../items'
import { addDiscountName, calculateUseValue } from './applying'
import type { MerchantDescriptor } from './descriptors'

/** Staff's discount on the whole bill, spread over the lines by what they still cost. */
export function applyMerchantDiscount(info: ItemInfoDtoImpl, merchant: MerchantDescriptor): void {
  const total = effectiveTotal(info.itemInfo)
  const amount = calculateUseValue(total, merchant.value, Infinity, merchant.discountType)
  if (amount > 0) addDiscountName(info, merchant.reason || localize('byRest'))
  if (total === 0) return
  for (const item of info.itemInfo) {
    const share = (amount * item.effectivePrice) / total
    item.discount += share
    item.effectivePrice -= share
  }
}
