/*
 * Gets the charges that a sale pays and hands them one by one to the rules of the country, which
 * add to `info` in place.
 */
import { billAmount } from '../amounts'
import type { Maybe, Restaurant, Sale } from '../inputs'
import type { ItemInfoDtoImpl } from '../items'
import { getRestaurantCharges } from './descriptors'
import { applyIndonesiaChargesOnItems, serviceChargeFirst } from './indonesia'
import { applyChargesOnItems } from './malaysia'

/** Books the restaurant's charges on what the dishes still cost; without a known country there are none. */
export function calculateAndApplyCharges(
  info: ItemInfoDtoImpl,
  sale: Sale,
  platform: Maybe<string>,
  restaurant: Restaurant,
  country: Maybe<string>,
): void {
  const charges = getRestaurantCharges(sale, restaurant.fees, platform, restaurant.offline_platforms)
  if (country === 'MY') {
    for (const charge of charges) applyChargesOnItems(info, charge)
  } else if (country === 'ID') {
    // The order matters: the sales tax reads what the service charge has written on the lines.
    for (const charge of serviceChargeFirst(charges)) applyIndonesiaChargesOnItems(info, charge)
  }
  // Waits for the last charge, so that all shares are taken on the same prices.
  for (const item of info.itemInfo) item.effectivePrice = billAmount(item.effectivePrice)
}
