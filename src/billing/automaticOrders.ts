import type { FeeLine } from './feeLines'
import type { Maybe, Restaurant } from './inputs'
import type { ItemInfoDtoImpl } from './items'
import { getPlatformCommission } from './platforms'

/**
 * An order that came in automatically was paid at the platform. What Grab or foodpanda collected is the bill's
 * total; in place of the restaurant's charges the bill lists what the platform keeps.
 */
export function calculateAndApplyPlatformChargesAuto(
  info: ItemInfoDtoImpl,
  platform: Maybe<string>,
  restaurant: Restaurant,
  discount: number,
  deliveryFee: number,
): { subtotal: number; charges: FeeLine[] } {
  if (platform !== 'grab' && platform !== 'foodpanda') return { subtotal: 0, charges: [] }
  const settings = restaurant.settings?.global
  if (settings?.is_gf_new_calculation || settings?.is_fp_new_calculation) {
    return { subtotal: info.itemTotal, charges: [] }
  }
  const delivery = platform === 'foodpanda' ? (info.deliveryInfo?.fee ?? 0) : 0
  const subtotal = info.itemTotal + delivery - Math.abs(discount)
  return {
    subtotal,
    charges: getPlatformCommission(platform, restaurant.offline_platforms, subtotal - deliveryFee),
  }
}
