import { sum } from '../amounts'
import type { ItemCalculationDtoImpl, ItemInfoDtoImpl } from '../items'
import type { ChargeDescriptor } from './descriptors'

/** The lines that a charge falls on. */
export function coveredItems(info: ItemInfoDtoImpl, charge: ChargeDescriptor): readonly ItemCalculationDtoImpl[] {
  if (charge.chargeApplicableType === 'order') return info.itemInfo
  return info.itemInfo.filter((item) => charge.applicableOn.includes(item.subCatId))
}

/** One line's part of the charge; `base` is what the charged lines cost together. */
export function shareOf(
  { pieces }: ItemInfoDtoImpl,
  charge: ChargeDescriptor,
  item: ItemCalculationDtoImpl,
  base: number,
): number {
  if (charge.chargeType === 'percentage') return (item.effectivePrice * charge.chargeValue) / 100
  if (charge.chargeApplicableType === 'subCategory') return charge.chargeValue * pieces.get(item)!
  return base === 0 ? 0 : (item.effectivePrice * charge.chargeValue) / base
}

/** The whole charge. A fixed one counts once for the order, or for each piece that still costs something. */
export function amountOf(
  { pieces }: ItemInfoDtoImpl,
  charge: ChargeDescriptor,
  items: readonly ItemCalculationDtoImpl[],
  base: number,
): number {
  if (charge.chargeType === 'percentage') return (charge.chargeValue * base) / 100
  if (charge.chargeApplicableType === 'order') return charge.chargeValue
  return charge.chargeValue * sum(items, (item) => (item.effectivePrice > 0 ? pieces.get(item)! : 0))
}
