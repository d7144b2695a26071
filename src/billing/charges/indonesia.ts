/*
 * Books a charge twice, as a share on each line and as a whole on the bill. The service charge
 * also leaves its share in `serviceCharge`, where a later sales tax finds it, so the calls must
 * follow the order of serviceChargeFirst.
 */
import { sum } from '../amounts'
import { effectiveTotal, type ItemInfoDtoImpl } from '../items'
import type { ChargeDescriptor } from './descriptors'
import { amountOf, coveredItems, shareOf } from './shares'

/** In Indonesia the sales tax is also taken on the service charge, which must therefore come first. */
export function applyIndonesiaChargesOnItems(info: ItemInfoDtoImpl, charge: ChargeDescriptor): void {
  const items = coveredItems(info, charge)
  const base = effectiveTotal(items)
  // By sub-category, a line that costs nothing gets no entry, just as amountOf doesn't count its
  // pieces.
  const sharing = charge.chargeApplicableType === 'order' ? items : items.filter((item) => item.effectivePrice > 0)
  const taxesService = charge.chargeType === 'percentage' && isSalesTax(charge)
  // Dishes at 100 with a service charge of 5 make the base 105, so a tax of 10% comes to 10.5.
  const serviceCharges = taxesService ? sum(sharing, (item) => item.serviceCharge) : 0

  for (const item of sharing) {
    const value = shareOf(info, charge, item, base)
    item.itemCharges.push({ id: charge.id, value })
    if (isServiceCharge(charge)) item.serviceCharge = value
  }
  if (base > 0) {
    info.charges.push({
      id: charge.id,
      name: charge.name,
      value: amountOf(info, charge, items, base + serviceCharges),
    })
  }
}

/** One service charge at most, before everything that may be taken on it. */
export function serviceChargeFirst(charges: readonly ChargeDescriptor[]): ChargeDescriptor[] {
  return [...charges.filter(isServiceCharge).slice(0, 1), ...charges.filter((charge) => !isServiceCharge(charge))]
}

export function isServiceCharge(charge: Pick<ChargeDescriptor, 'id'>): boolean {
  return charge.id === 'service_tax'
}

export function isSalesTax(charge: Pick<ChargeDescriptor, 'id'>): boolean {
  return charge.id.includes('sst_tax')
}
