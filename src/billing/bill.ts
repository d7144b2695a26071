import { isReceived, OrderType } from '../common/orderStatus'
import { billAmount, sum } from './amounts'
import { calculateAndApplyPlatformChargesAuto } from './automaticOrders'
import { calculateAndUpdateLoyaltyCashback } from './cashback'
import { calculateAndApplyCharges } from './charges'
import {
  applyDiscount,
  getDiscountInfoFromCart,
  getDiscountInfoFromOrder,
  type DiscountCalculationDtoImpl,
} from './discounts'
import { lineUnlessZero, localize, type FeeLine } from './feeLines'
import type { Cart, Coupon, Maybe, Order, Restaurant, Sale, StoredBill } from './inputs'
import {
  getCartItemInfoNew,
  getOrderItemInfoNew,
  type Delivery,
  type ItemCalculationDtoImpl,
  type ItemInfoDtoImpl,
} from './items'
import { getPlatformCommission, Platform } from './platforms'
import { getRoundOffObject, getRoundOffValue } from './roundOff'

export interface PricedBill {
  readonly fees: readonly FeeLine[]
  readonly item_total: number
  readonly bill_total: number
  readonly paid: number
  readonly balance: number
  /** What a delivery platform collected; above 0 it is the total, whatever the lines add up to. */
  readonly subtotal: number
}

/** Only what is left out takes its default: with a null platform or country there simply is none. */
export interface Terms {
  readonly platform?: string | null
  readonly language?: string | null
  readonly country?: string | null
}

export function priceCart(
  cart: Cart,
  restaurant: Restaurant,
  coupon: Maybe<Coupon>,
  { platform = Platform.CORVANA, language = 'en-US', country = 'MY' }: Terms,
): PricedBill {
  return assembleBill({
    sale: cart,
    restaurant,
    platform,
    language,
    country,
    info: getCartItemInfoNew(cart.cart_items ?? [], cart.order_type, platform),
    discounts: getDiscountInfoFromCart(cart, coupon),
    bill: null,
    storedSubtotal: null,
  })
}

export function priceOrder(
  order: Order,
  restaurant: Restaurant,
  coupon: Maybe<Coupon>,
  bill: Maybe<StoredBill>,
  storedSubtotal: Maybe<number>,
  { platform = Platform.CORVANA, language = 'en-US' }: Omit<Terms, 'country'>,
): PricedBill & { itemInfo: ItemCalculationDtoImpl[] } {
  const info = getOrderItemInfoNew(order.items ?? [], order.order_type, getDeliveryObj(order, bill))
  const priced = assembleBill({
    sale: order,
    restaurant,
    platform,
    language,
    country: order.country_code || 'MY',
    info,
    discounts: getDiscountInfoFromOrder(order, coupon),
    bill,
    storedSubtotal,
  })
  return { ...priced, itemInfo: info.itemInfo }
}

interface Assembly extends Required<Terms> {
  readonly sale: Sale & Pick<Order, 'loyalty'>
  readonly restaurant: Restaurant
  readonly info: ItemInfoDtoImpl
  readonly discounts: DiscountCalculationDtoImpl
  readonly bill: Maybe<StoredBill>
  readonly storedSubtotal: Maybe<number>
}

/**
 * Every step works on what the steps before it have left of the dishes' prices. The server takes the same steps
 * in the same order: moving one of them moves cents.
 */
function assembleBill(assembly: Assembly): PricedBill {
  const { sale, restaurant, platform, language, info, bill } = assembly
  const deliveryFee = sale.delivery_fee ?? 0

  const itemTotal = lineUnlessZero('item_total', localize('itemTotal', language), info.itemTotal)
  const delivery = calculateAndAddDeliveryFee(info, deliveryFee, language)
  const discount = calculateAndApplyDiscount(info, assembly.discounts, language)
  const cashback = calculateAndUpdateLoyaltyCashback(info, sale.loyalty, bill)
  calculateAndApplyCharges(info, sale, platform, restaurant, assembly.country)
  const { charges, subtotal } =
    sale.order_by === 'auto'
      ? calculateAndApplyPlatformChargesAuto(info, platform, restaurant, discount[0]?.value ?? 0, deliveryFee)
      : applyChargesAndCalculateCommission(info, platform, restaurant)
  const topup = getTopUpFeeObj(sale, language)

  const lines = [...itemTotal, ...delivery, ...discount, ...cashback, ...charges, ...topup]
  if (!discount.length) lines.push(emptyLine('coupon_discount', localize('discount', language)))
  if (!topup.length) lines.push(emptyLine('topup', localize('topup', language)))

  const total = billAmount(sum(lines, (line) => billAmount(line.value)))
  const collected = assembly.storedSubtotal || subtotal
  // What a platform has collected is the total as it stands: a line that rounds it would not be part of it.
  const payable = collected > 0 ? total : getRoundOffValue(total, getRoundOffObject(restaurant, sale.order_type))
  if (payable !== total) {
    // A residue too small to show still gives a line of 0, as on the server.
    lines.push({ id: 'round_off', name: localize('roundOff', language), value: billAmount(payable - total) })
  }

  const billTotal = collected > 0 ? collected : billAmount(payable)
  const paid = sum(bill?.payments ?? [], (payment) => (isReceived(payment) ? (payment.amount ?? 0) : 0))
  return {
    fees: lines,
    item_total: info.itemTotal,
    bill_total: billTotal,
    paid,
    balance: billTotal - paid,
    subtotal: collected,
  }
}

/** Only a delivery order whose bill is stored has a delivery record; the bill's last delivery fee holds. */
function getDeliveryObj(order: Order, bill: Maybe<StoredBill>): Delivery | null {
  const fee = order.order_type === OrderType.Delivery ? bill?.fees?.findLast(({ id }) => id === 'delivery') : null
  return fee ? { distance: order.distance ?? 0, fee: fee.fee ?? 0 } : null
}

function calculateAndAddDeliveryFee(info: ItemInfoDtoImpl, deliveryFee: number, language: string | null): FeeLine[] {
  const fee = info.deliveryInfo ? info.deliveryInfo.fee || deliveryFee : 0
  return lineUnlessZero('delivery', localize('deliveryFee', language), fee)
}

function calculateAndApplyDiscount(
  info: ItemInfoDtoImpl,
  discounts: DiscountCalculationDtoImpl,
  language: string | null,
): FeeLine[] {
  applyDiscount(info, discounts)
  for (const item of info.itemInfo) item.effectivePrice = billAmount(item.effectivePrice)
  const onDishes = sum(info.itemInfo, (item) => billAmount(item.discount))
  const total = onDishes + Math.max(info.deliveryInfo?.discount ?? 0, 0)
  const name = `${localize('discount', language)}(${info.discountName})`
  return lineUnlessZero('coupon_discount', name, -billAmount(total))
}

function applyChargesAndCalculateCommission(
  info: ItemInfoDtoImpl,
  platform: string | null,
  restaurant: Restaurant,
): { subtotal: number; charges: FeeLine[] } {
  const charges = info.charges.flatMap(({ id, name, value }) => lineUnlessZero(id, name, value))
  const commission = getPlatformCommission(platform, restaurant.offline_platforms, info.itemTotal)
  return { subtotal: 0, charges: [...charges, ...commission] }
}

function getTopUpFeeObj(sale: Sale, language: string | null): FeeLine[] {
  if (sale.topup_id !== 'mm_topup') return []
  const label = sale.treason || sale.topup_name
  const name = localize('topup', language)
  return lineUnlessZero('topup', label ? `${name}(${label})` : name, billAmount(sale.tvalue ?? 0))
}

/** Screens show discount and top-up even when there is none, so that staff can add one. */
function emptyLine(id: string, name: string): FeeLine {
  return { id, name, value: 0, reason: '' }
}
