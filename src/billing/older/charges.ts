// Part of the older calculator, which the app itself doesn't use: see index.ts.

import { billAmount, sum } from '../amounts'
import type { ChargeDescriptor } from '../charges/descriptors'
import { isSalesTax, isServiceCharge } from '../charges/indonesia'
import type { FeeLine } from '../feeLines'

export interface ChargedLine {
  readonly itemId: string
  readonly subcategoryId: string
  readonly quantity: number
  readonly effectivePrice: number
}

/** A charge that applies, and the line it makes. */
export interface AppliedCharge {
  readonly charge: ChargeDescriptor
  readonly fee: FeeLine
}

/** `discounts`, a negative amount, lowers what every charge is taken on. */
export function orderCharges(
  charges: readonly ChargeDescriptor[],
  lines: readonly ChargedLine[],
  discounts: number,
  taxesServiceCharge: boolean,
): AppliedCharge[] {
  const applied: AppliedCharge[] = []
  for (const charge of charges) {
    const counted = chargedLines(charge, lines)
    const base = counted ? sum(counted, (line) => line.effectivePrice) + discounts : 0
    if (!counted || base <= 0) continue
    const units = isForWholeOrder(charge) ? 1 : sum(counted, (line) => line.quantity)
    const service = applied.find((one) => isServiceCharge(one.charge))?.fee.value ?? 0
    const taxed = taxesServiceCharge && isSalesTax(charge) ? base + service : base
    applied.push(...applyCharge(charge, taxed, units))
  }
  return applied
}

/** In a cart a fixed charge counts once, whatever it covers. */
export function cartCharges(charge: ChargeDescriptor, lines: readonly ChargedLine[]): AppliedCharge[] {
  const base = sum(chargedLines(charge, lines) ?? [], (line) => line.effectivePrice)
  return base > 0 ? applyCharge(charge, base, 1) : []
}

/** What a free delivery can pay. */
export function deliveryCharge(applied: readonly AppliedCharge[]): number {
  const delivery = applied.findLast(({ charge }) => ['DeliveryFee', 'DeliveryCharge'].includes(charge.class))
  return delivery?.charge.chargeValue ?? 0
}

function applyCharge(charge: ChargeDescriptor, base: number, units: number): AppliedCharge[] {
  const { id, name, chargeType, chargeValue } = charge
  if (chargeType !== 'fixed' && chargeType !== 'percentage') return []
  const value = billAmount(chargeType === 'fixed' ? chargeValue * units : (base * chargeValue) / 100)
  return [{ charge, fee: { name, value, id } }]
}

/** The delivery of an order costs the same whatever is taken off the dishes. */
export function isOrderDelivery(charge: ChargeDescriptor): boolean {
  return charge.class === 'DeliveryCharge' && isForWholeOrder(charge)
}

function isForWholeOrder({ chargeApplicableType }: ChargeDescriptor): boolean {
  return chargeApplicableType === 'overAll' || chargeApplicableType === 'order'
}

/** The lines that a charge counts; null when it doesn't say which. */
function chargedLines(charge: ChargeDescriptor, lines: readonly ChargedLine[]): readonly ChargedLine[] | null {
  const priced = lines.filter((line) => line.effectivePrice > 0)
  switch (charge.chargeApplicableType) {
    case 'overAll':
    case 'order':
      return isOrderDelivery(charge) ? lines : priced
    case 'subCategory':
      return priced.filter((line) => charge.applicableOn.includes(line.subcategoryId))
    case 'item':
      return priced.filter((line) => charge.applicableOn.includes(line.itemId))
    default:
      return null
  }
}
