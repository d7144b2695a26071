// Part of the older calculator, which the app itself doesn't use: see index.ts.

import { getCountryLanguage } from '../../common/countries'
import { billAmount, sum } from '../amounts'
import type { ChargeDescriptor } from '../charges/descriptors'
import { serviceChargeFirst } from '../charges/indonesia'
import { localize, type FeeLine } from '../feeLines'
import type { DeliveryPlatform, Maybe } from '../inputs'
import { getPlatformCommission } from '../platforms'
import { billResult, type BillResult } from '../result'
import { getRoundOffValue, type RoundOff } from '../roundOff'
import { deliveryCharge, orderCharges, type AppliedCharge, type ChargedLine } from './charges'
import { bookDiscounts, bookFreeDelivery, mergeItemAndMerchantDiscount } from './discountLines'
import { getCartItemTotal, type OrderItemInfo } from './lines'
import type { AppliedDiscount } from './spreading'

export interface OrderBillInput {
  readonly lines: readonly OrderItemInfo[]
  readonly discounts: readonly AppliedDiscount[]
  readonly charges: readonly ChargeDescriptor[]
  readonly roundOff: RoundOff
  readonly country: string
  readonly platform: Maybe<string>
  readonly platforms: Maybe<readonly DeliveryPlatform[]>
}

/** Malaysian: every charge is taken on the lines after all discounts. */
export function getOrderBill(bill: OrderBillInput): BillResult {
  return assemble(bill, (lines, discounts) => orderCharges(bill.charges, lines, discounts, false))
}

/** Indonesian: the sales tax is also taken on the service charge; charges may come before discounts. */
export function getIndonesiaOrderBill(bill: OrderBillInput, taxAfterDiscount: boolean): BillResult {
  const charges = serviceChargeFirst(bill.charges)
  return assemble(bill, (lines, discounts) => orderCharges(charges, lines, taxAfterDiscount ? discounts : 0, true))
}

function assemble(
  { lines, discounts, roundOff, country, platform, platforms }: OrderBillInput,
  charge: (lines: readonly ChargedLine[], discounts: number) => AppliedCharge[],
): BillResult {
  const language = getCountryLanguage(country)
  const itemTotal = billAmount(getCartItemTotal(lines))
  const booked = bookDiscounts(itemTotal, discounts, ['topUp', 'loyalty', 'itemLevel', 'other'])
  const charges = charge(
    lines.map((line) => ({ ...line, effectivePrice: line.price * line.quantity })),
    sum(discounts, (discount) => discount.discountValue),
  )
  const freeDelivery = bookFreeDelivery(discounts, deliveryCharge(charges))

  const fees: FeeLine[] = [
    { name: localize('itemTotal', language), value: itemTotal, id: 'item_total' },
    ...mergeItemAndMerchantDiscount([...booked, ...freeDelivery], language),
    ...charges.map(({ fee }) => fee).filter((fee) => fee.value > 0),
    ...getPlatformCommission(platform, platforms, itemTotal),
  ]
  const total = sum(fees, (fee) => fee.value)
  const difference = billAmount(getRoundOffValue(total, roundOff) - total)
  fees.push({ name: localize('roundOff', language), value: difference, id: 'round_off' })
  return billResult(
    fees,
    sum(fees, (fee) => fee.value),
    country,
  )
}
