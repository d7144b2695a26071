// The app itself doesn't use this older calculator. What its screens and slips show is priced in ../bill.ts.

import { OrderType } from '../../common/orderStatus'
import { getRestaurantCharges, type ChargeDescriptor } from '../charges/descriptors'
import type { Cart, Coupon, DeliveryPlatform, Maybe, Order, Restaurant, RestaurantFee, StoredBill } from '../inputs'
import { Platform } from '../platforms'
import type { BillResult } from '../result'
import { getRoundOffDisableStatus, type RoundOff } from '../roundOff'
import { getIndonesiaOrderBill, getOrderBill, type OrderBillInput } from './assembly'
import { getDiscountFromCart, getDiscountOnOrder } from './descriptors'
import { getCartItemInfo, getOrderItemInfo, type OrderItemInfo } from './lines'
import { applyDiscountOnOrder, type DiscountInterface } from './spreading'
import { validateDiscount } from './validateDiscount'

/** The restaurant's fields that say how totals are rounded. */
type RoundOffSettings = Maybe<Pick<Restaurant, 'base_roundoff' | 'roundup' | 'round_off_close'>>

/** No texts and no lines: the discounts can't stand on one bill. */
interface RefusedBill {
  /**
   * With `never[]` here, `fees` can be read from either result, as in `.fees[1].value`, without
   * first asking which one came back.
   */
  fees: never[]
  bill_total: 0
  status: 0
  message: string
}

/** Prices lines, discounts and charges that the caller has put together; the country only chooses the words. */
export function calculateBill(
  lines: readonly OrderItemInfo[],
  discounts: readonly DiscountInterface[],
  charges: readonly ChargeDescriptor[],
  settings?: RoundOffSettings,
  country = 'MY',
  platform?: Maybe<string>,
  platforms?: Maybe<readonly DeliveryPlatform[]>,
): BillResult | RefusedBill {
  // No order type is known here, so any `round_off_close` other than 0 switches rounding off. The
  // other two calculators ask `getRoundOffDisableStatus`, for which the value 1 still lets a
  // delivery order be rounded.
  const roundOff = roundOffOf(settings, Boolean(settings?.round_off_close))
  return checkedBill(discounts, { lines, charges, roundOff, country, platform, platforms }, getOrderBill)
}

/**
 * Turns the cart into the same kind of lines as an order's and then takes the same way to the
 * bill, so that both are priced by one set of rules. The discounts need the finished lines, so
 * these come first.
 */
export function calculateOfflineCartBill(
  cart: Cart,
  fees: Maybe<readonly RestaurantFee[]>,
  coupon: Maybe<Coupon>,
  platforms: Maybe<readonly DeliveryPlatform[]>,
  platform: string | null = Platform.CORVANA,
  settings?: RoundOffSettings,
  taxAfterDiscount = 1,
  country = 'MY',
): BillResult | RefusedBill {
  const lines = getCartItemInfo(cart.cart_items ?? [], cart.order_type, platform)
  const charges = getRestaurantCharges(cart, fees, platform, platforms)
  const roundOff = roundOffOf(settings, getRoundOffDisableStatus(cart.order_type, settings?.round_off_close))
  const discounts = getDiscountFromCart(cart, lines, coupon)
  const input = { lines, charges, roundOff, country, platform, platforms }
  return checkedBill(discounts, input, assemblyFor(country, taxAfterDiscount))
}

/** Delivery fee and loyalty cash-back come from the order's stored bill. */
export function calculateOfflineOrderBill(
  order: Order,
  fees: Maybe<readonly RestaurantFee[]>,
  coupon: Maybe<Coupon>,
  bill: Maybe<StoredBill>,
  platforms: Maybe<readonly DeliveryPlatform[]>,
  settings?: RoundOffSettings,
  taxAfterDiscount = 1,
  country = 'MY',
): BillResult | RefusedBill {
  const { platform } = order
  const lines = getOrderItemInfo(order.items ?? [])
  // The stored delivery fee goes behind the restaurant's own charges, and the bill shows them in
  // that order.
  const charges = [...getRestaurantCharges(order, fees, platform, platforms), ...deliveryCharges(order, bill)]
  const roundOff = roundOffOf(settings, getRoundOffDisableStatus(order.order_type, settings?.round_off_close))
  // Cash-back stands last in this list but is still booked before a coupon, because booking goes
  // pass by pass. It can't get the bill refused either: `validateDiscount` doesn't look at the
  // loyalty category.
  const discounts = [...getDiscountOnOrder(order, coupon, lines), ...loyaltyDiscounts(bill)]
  const input = { lines, charges, roundOff, country, platform, platforms }
  return checkedBill(discounts, input, assemblyFor(country, taxAfterDiscount))
}

/**
 * `taxAfterDiscount` counts only outside Malaysia. Each other country code, not just Indonesia's,
 * gets the Indonesian assembly, where 0 means that discounts leave the taxed amount as it is.
 */
function assemblyFor(country: string, taxAfterDiscount: number): (bill: OrderBillInput) => BillResult {
  return country === 'MY' ? getOrderBill : (bill) => getIndonesiaOrderBill(bill, Boolean(taxAfterDiscount))
}

function checkedBill(
  discounts: readonly DiscountInterface[],
  input: Omit<OrderBillInput, 'discounts'>,
  assemble: (bill: OrderBillInput) => BillResult,
): BillResult | RefusedBill {
  // This has to come before the spreading, which drops discounts that come to nothing. Two coupons
  // are thus refused even if one of them would have been worth 0.
  const message = validateDiscount(discounts)
  if (message) return { fees: [], bill_total: 0, status: 0, message }
  // Spreading builds new objects. `bookDiscounts` later lowers `discountValue` in place, and that
  // must not reach the descriptors that the caller handed in.
  return assemble({ ...input, discounts: applyDiscountOnOrder(input.lines, discounts) })
}

function roundOffOf(settings: RoundOffSettings, roundOffClose: boolean): RoundOff {
  const { base_roundoff, roundup } = settings ?? {}
  // A step of 0 counts like a missing one and becomes 0.05, hence `||` and not `??`. To switch
  // rounding off takes `roundOffClose`.
  return { baseRoundOff: base_roundoff || 0.05, roundUp: Boolean(roundup), roundDown: false, roundOffClose }
}

/**
 * Only a delivery order takes the fee over; for other types a stored one is ignored. The amount is
 * fixed and applies to the whole bill, so it isn't worked out anew from the lines.
 */
function deliveryCharges(order: Order, bill: Maybe<StoredBill>): ChargeDescriptor[] {
  const fees = order.order_type === OrderType.Delivery ? (bill?.fees ?? []) : []
  return fees
    .filter((fee) => fee.id === 'delivery')
    .map((fee) => ({
      chargeType: 'fixed',
      chargeValue: fee.fee ?? 0,
      applicableOn: [],
      chargeApplicableType: 'overAll',
      id: 'delivery',
      name: fee.fee_name ?? '',
      class: 'DeliveryCharge',
      subName: 'DeliveryCharge',
    }))
}

/** The bill keeps cash-back as a negative fee. */
function loyaltyDiscounts(bill: Maybe<StoredBill>): DiscountInterface[] {
  // The sign is turned because `spread` wants a positive size and makes it negative itself: a
  // stored fee of -3 becomes the value 3 and is booked as -3. Fees of 0 or without an amount are
  // left out here, and a positive one would turn negative and be dropped by `spread`.
  const fees = bill?.fees ?? []
  return fees
    .filter((fee) => fee.id === 'loyalty_cashback' && fee.fee)
    .map((fee) => ({
      name: fee.fee_name ?? '',
      discountType: 'fixed',
      value: -(fee.fee ?? 0),
      applicableOn: [],
      discountApplicableType: 'overAll',
      id: 'loyalty_cashback',
      discountAction: 'normal',
      discountCategory: 'loyalty',
    }))
}
