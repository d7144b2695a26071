import type { BillResult } from '../../billing'
import type { Restaurant } from '../../database/schema'
import { string } from '../../i18n'
import { isSetFor } from '../availability'

/** The two charges that staff may take off a cart, by the name of their mark. */
export type Waiver = 'skipServiceCharge' | 'skipPackagingCharge'

export interface ChargeRow {
  id: string
  name: string
  value: number
  /** Set where the charge can be taken off, or put back. */
  waiver?: Waiver
  isWaived?: boolean
}

/** These have rows of their own, whether the bill has them or not. */
const ownRows = ['item_total', 'coupon_discount', 'topup', 'round_off']

/** A charge that the restaurant has for this order type keeps its row when the bill leaves it out. */
const standingCharges = [
  { id: 'service_tax', name: () => string('serviceCharge'), waiver: 'skipServiceCharge' },
  { id: 'sst_tax', name: () => string('sstWithVal', { sstVal: 0 }), waiver: undefined },
  { id: 'packaging_charge', name: () => string('packagingCharge'), waiver: 'skipPackagingCharge' },
] as const

/** The rows between the top-up and the round-off: the bill's charges, then those that it lacks. */
export function chargeRows(
  { fees }: Pick<BillResult, 'fees'>,
  { fees: charges, settings }: Pick<Restaurant, 'fees' | 'settings'>,
  orderType: number | null,
  marks: Record<Waiver, number>,
): ChargeRow[] {
  const { skip_service_chrg, skip_pkg_chrg, skip_pkg_chrg_order_type } = settings?.global ?? {}
  const skipPkgChargeOrderType = isSetFor(skip_pkg_chrg_order_type, orderType)
  const mayWaive = {
    skipServiceCharge: skip_service_chrg === 1,
    skipPackagingCharge: skip_pkg_chrg === 1 && skipPkgChargeOrderType,
  }
  const allowed = (waiver?: Waiver) => (waiver && mayWaive[waiver] ? waiver : undefined)

  const billed = fees
    .filter(({ id }) => !ownRows.includes(id))
    .map(({ id, name, value }) => ({
      id,
      name,
      value,
      waiver: allowed(standingCharges.find((charge) => id.includes(charge.id))?.waiver),
    }))
  const lacking = standingCharges.flatMap(({ id, name, waiver }) => {
    const charge = charges.find((each) => each.status && each.id?.includes(id))
    if (!charge?.order_type.includes(orderType!) || billed.some((row) => row.id.includes(id))) return []
    const isWaived = Boolean(waiver && marks[waiver])
    return { id, name: name(), value: 0, waiver: isWaived ? waiver : allowed(waiver), isWaived }
  })
  return [...billed, ...lacking]
}
