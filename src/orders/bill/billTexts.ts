import { AppConstants } from '../../common/appConstants'
import { isReceived } from '../../common/orderStatus'
import type { Bill, BillFeeLine, Order, Payment, Restaurant } from '../../database/schema'
import { string, stringE } from '../../i18n'
import type { Money } from '../../shared/useMoney'
import { isAutoSynced } from '../orderRules'

export const serviceCharge = 'service_tax'
const couponDiscount = 'coupon_discount'

/** A fee's name in the reader's language; a rate after "@" stays as it is. */
export function getFeeName({ id, fee_name }: Pick<BillFeeLine, 'id' | 'fee_name'>, order: Order, bill: Bill): string {
  if (!fee_name) return ''
  const [name, rate] = fee_name.split('@')
  if (rate !== undefined) return `${stringE(name.trim())} @${rate}`
  return (id === couponDiscount && getCouponTypeWithReason(order, bill)) || stringE(name)
}

function getCouponTypeWithReason(order: Order, bill: Bill): string | null {
  const discountReason = couponFeeOf(order, bill)?.reason
  return discountReason ? `${couponLabel(order)} ${string('discountWithReason', { discountReason })}` : null
}

/** A line with which staff give a discount or a top-up, or take it back. `terms` is null while there is none. */
export interface Adjustment {
  label: string
  terms: string | null
}

export function getCouponDict(order: Order, bill: Bill, orderTab: string, money: Money): Adjustment {
  const fee = couponFeeOf(order, bill)
  const label = fee && order.dtype ? couponLabel(order) : string('discount')
  const mayBeGiven =
    orderTab !== AppConstants.SCHEDULED_TAB &&
    !isAutoSynced(order) &&
    order.foodcourt !== '0' &&
    !bill.fees.some((each) => each.id === couponDiscount && each.fee)
  return { label, terms: !fee || mayBeGiven ? null : couponTerms(order, money) }
}

export function getDictForTopup(bill: Bill, money: Money): Adjustment {
  const amount = bill.fees.find(({ id }) => id === 'topup')?.fee ?? 0
  return { label: string('topUp'), terms: amount > 0 ? `(${money(amount)})` : null }
}

/** The restaurant charges for service on such orders, and this bill goes without. */
export function lacksServiceCharge(order: Order, bill: Bill, restaurant: Restaurant | null): boolean {
  const charge = restaurant?.fees.find(({ id, status }) => status && id?.includes(serviceCharge))
  const isDue = charge?.order_type.some((type) => type === order.order_type) ?? false
  return isDue && !bill.fees.some(({ id }) => id === serviceCharge)
}

/** What was received for the bill, or from one of its guests. */
export const getSuccessPaymentMethods = ({ payments }: Bill, guestId?: string | null): Payment[] =>
  payments.filter((payment) => isReceived(payment) && (!guestId || payment.guest_amounts[0]?.guest_id === guestId))

const couponFeeOf = (order: Order, bill: Bill) =>
  order.coupon_id ? bill.fees.find(({ id }) => id === couponDiscount) : undefined

/** Older orders keep their top-up where the discount is. */
const isTopup = ({ coupon_id }: Order) => coupon_id === 'mm_topup'

const couponLabel = (order: Order) => string(isTopup(order) ? 'topUp' : 'discount')

/** In steps, or on the delivery fee, a promotion takes off something else than its value says. */
const takesSomethingElse = ({ coupon_id, coupon_terms: terms }: Order) =>
  terms !== null && terms.coupon_id === coupon_id && (terms.value_ranges.length > 0 || terms.discount_type === 'sxgdo')

function couponTerms(order: Order, money: Money): string {
  const value = order.dvalue ?? 0
  const name = order.coupon_name ?? ''
  if (takesSomethingElse(order)) return name
  if (order.dtype === 'per') return value > 0 ? string('discountTypePer', { percentageVal: value }) : name
  if (order.dtype !== AppConstants.kDiscountFixed) return order.dtype ? '' : name.toUpperCase()
  if (isTopup(order)) return `(${money(value)})`
  return `(${string('flat').toUpperCase()} ${money(Math.abs(value))} ${string('Off').toUpperCase()})`
}
