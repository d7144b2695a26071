// Part of the older calculator, which the app itself doesn't use: see index.ts.

import { getCountryLanguage } from '../../common/countries'
import { billAmount, sum } from '../amounts'
import type { ChargeDescriptor } from '../charges/descriptors'
import type { FeeLine } from '../feeLines'
import { getRoundOffValue, type RoundOff } from '../roundOff'
import { cartCharges, deliveryCharge, isOrderDelivery } from './charges'
import { bookDiscounts, bookFreeDelivery, mergeItemAndMerchantDiscount, type Pass } from './discountLines'
import { getCartItemTotal, type CartItemInfo } from './lines'
import type { AppliedDiscount } from './spreading'

interface CartCalculationInfo extends CartItemInfo {
  readonly effectivePrice: number
  /** The signed sum of the discounts and top-ups on the line. */
  appliedDiscount: number
}

/** Each line carries its own discounts here: a charge on some lines is taken on what those still cost. */
export function getCartBill(
  items: readonly CartItemInfo[],
  discounts: readonly AppliedDiscount[],
  charges: readonly ChargeDescriptor[],
  roundOff: RoundOff,
  country?: string,
): { fees: FeeLine[]; bill_total: number; message: string; status: number } {
  const itemTotal = billAmount(getCartItemTotal(items))
  const lines = items.map((item) => ({
    ...item,
    effectivePrice: item.price * item.quantity,
    appliedDiscount: 0,
  }))
  const booked = bookDiscounts(itemTotal, discounts, ['topUp', 'itemLevel', 'other'], (discount, pass) =>
    bookOnLines(lines, discount, pass),
  )
  const discounted = lines.map((line) => ({ ...line, effectivePrice: costOf(line) }))
  const applied = charges.flatMap((charge) => cartCharges(charge, isOrderDelivery(charge) ? lines : discounted))
  const freeDelivery = bookFreeDelivery(discounts, deliveryCharge(applied))

  const fees: FeeLine[] = [
    { name: 'Item Total', value: itemTotal, id: 'item_total' },
    ...mergeItemAndMerchantDiscount([...booked, ...freeDelivery], getCountryLanguage(country)),
    ...applied.map(({ fee }) => fee),
  ]
  const total = sum(fees, (fee) => fee.value)
  const difference = billAmount(getRoundOffValue(total, roundOff) - total)
  if (difference !== 0) fees.push({ name: 'Round Off', value: difference, id: 'round_off' })
  return { fees, bill_total: sum(fees, (fee) => fee.value), message: 'Bill generated', status: 1 }
}

/** A discount on the bill falls on the lines that still cost something; the others keep their shares. */
function bookOnLines(lines: readonly CartCalculationInfo[], discount: AppliedDiscount, pass: Pass): void {
  const shares = new Map(discount.itemDiscountInfo.map(({ lineId, itemDiscountValue }) => [lineId, itemDiscountValue]))
  const shared = lines.filter((line) => shares.has(line.cartItemId) && (pass === 'topUp' || costOf(line) > 0))
  const base = sum(shared, costOf)
  for (const line of shared) {
    line.appliedDiscount +=
      pass === 'other' ? (line.effectivePrice * discount.discountValue) / base : (shares.get(line.cartItemId) ?? 0)
  }
}

function costOf(line: CartCalculationInfo): number {
  return line.effectivePrice + line.appliedDiscount
}
