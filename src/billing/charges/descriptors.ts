import type { DeliveryPlatform, Maybe, RestaurantFee, Sale } from '../inputs'
import { paysForPackaging } from '../platforms'

/** One charge of the restaurant (service, tax, packaging), ready to be applied. */
export interface ChargeDescriptor {
  readonly chargeType: string
  /** Percent, or an amount for each unit or for the whole order. */
  readonly chargeValue: number
  readonly chargeApplicableType: string
  /** The sub-categories that are charged. */
  readonly applicableOn: readonly string[]
  readonly id: string
  readonly name: string
  readonly class: string
  readonly subName: string
}

/** The charges that a cart or order pays, in the restaurant's order. */
export function getRestaurantCharges(
  sale: Sale,
  fees: Maybe<readonly RestaurantFee[]>,
  platform: Maybe<string>,
  platforms: Maybe<readonly DeliveryPlatform[]>,
): ChargeDescriptor[] {
  const skipsPackaging = sale.skip_packaging_charge_operation || !paysForPackaging(platform, platforms)
  return getTransformedRestaurantCharges(fees ?? [], sale.order_type).filter(
    (charge) =>
      !(skipsPackaging && charge.class === 'packaging_charge') &&
      !(sale.skip_service_charge_operation && charge.class === 'service_tax'),
  )
}

/** A charge that is set up only in part is left out: no bill waits for somebody to mend the settings. */
function getTransformedRestaurantCharges(fees: readonly RestaurantFee[], orderType: Maybe<number>): ChargeDescriptor[] {
  return fees
    .filter((fee) => fee.status && fee.id !== 'delivery' && fee.order_type?.some((type) => type === orderType))
    .flatMap((fee) => descriptorOf(fee) ?? [])
}

function descriptorOf(fee: RestaurantFee): ChargeDescriptor | null {
  const subName = fee.sub_name ?? ''
  const common = { id: fee.id ?? '', class: fee.class ?? '', subName }
  const reach = reachOf(fee)
  if (!fee.data || !reach) return null
  if (fee.type === 'fixed') {
    return { chargeType: 'fixed', chargeValue: fee.data.fixed_amount ?? 0, ...reach, ...common, name: subName }
  }
  if (fee.type === 'percentage') {
    const rate = fee.data.percentage_amount ?? 0
    return { chargeType: 'percentage', chargeValue: rate, ...reach, ...common, name: `${subName} @${rate}%` }
  }
  return null
}

function reachOf(fee: RestaurantFee): Pick<ChargeDescriptor, 'chargeApplicableType' | 'applicableOn'> | null {
  switch (fee.applicable_on?.[0]) {
    case 'category':
      return { chargeApplicableType: 'subCategory', applicableOn: fee.applicable_subcat ?? [] }
    case 'order':
      return { chargeApplicableType: 'order', applicableOn: [] }
    default:
      return null
  }
}
