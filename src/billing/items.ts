import { isDeclined, OrderType } from '../common/orderStatus'
import { sum } from './amounts'
import type { CartLine, Maybe, OrderLine } from './inputs'
import { piecesOf } from './measures'
import { Platform } from './platforms'

/** One line of a cart or order as it is priced; an order keeps these records in its `item_info`. */
export interface ItemCalculationDtoImpl {
  originalItemId: string
  price: number
  quantity: number
  /** All discounts on the line. */
  discount: number
  /** The line's own id, not the dish's. */
  itemId: string
  subCatId: string
  catId: string
  /** Staff's discount on the line: `value` for each of `qty` units. */
  itemLevelDiscount: { value: number; qty: number }
  /** What the line still costs after the discounts and cash-back so far. */
  effectivePrice: number
  loyaltyItemAmount: number
  serviceCharge: number
  itemCharges: { id: string; value: number }[]
}

/** What one calculation knows; discounts, cash-back and charges change it in place, one after the other. */
export interface ItemInfoDtoImpl {
  readonly itemInfo: ItemCalculationDtoImpl[]
  /** What a fixed charge counts of each line. */
  readonly pieces: ReadonlyMap<ItemCalculationDtoImpl, number>
  /** The price of all lines before any discount. */
  readonly itemTotal: number
  readonly deliveryInfo: DeliveryInfoImpl | null
  readonly charges: ChargesObjImpl[]
  isCouponDiscountApplied: boolean
  couponDiscount: number
  /** The names of the discounts given, as the bill shows them. */
  discountName: string
  /** Why the coupon gave something or nothing. */
  discountMessage: string
  loyaltyAmount: number
}

export interface DeliveryInfoImpl {
  readonly distance: number
  readonly fee: number
  discount: number
}

export interface ChargesObjImpl {
  readonly value: number
  readonly name: string
  readonly id: string
}

export type Delivery = Omit<DeliveryInfoImpl, 'discount'>

export function getCartItemInfoNew(
  lines: readonly CartLine[],
  orderType: Maybe<number>,
  platform: string | null = Platform.CORVANA,
  delivery: Delivery | null = null,
): ItemInfoDtoImpl {
  const priceKey = getPriceKeyByOrderType(orderType, platform)
  const items = lines.map((line) => pricedItem(line, line.cart_item_id, line[priceKey], line.quantity))
  return startOf(items, lines, orderType, delivery)
}

/** Dishes that were declined or cancelled cost nothing and leave no record. */
export function getOrderItemInfoNew(
  lines: readonly OrderLine[],
  orderType: Maybe<number>,
  delivery: Delivery | null = null,
): ItemInfoDtoImpl {
  const charged = lines.filter((line) => !isDeclined(line))
  const items = charged.map((line) => pricedItem(line, line.order_item_id, line.item_price, line.item_quantity))
  return startOf(items, charged, orderType, delivery)
}

/** What the lines cost after all that was taken off them so far. */
export function effectiveTotal(items: readonly ItemCalculationDtoImpl[]): number {
  return sum(items, (item) => item.effectivePrice)
}

/** Only the restaurant's own channel has a price for each order type. */
export function getPriceKeyByOrderType(orderType: Maybe<number>, platform: string | null) {
  if (platform !== Platform.CORVANA) return 'original_price'
  if (orderType === OrderType.Delivery) return 'delivery_price'
  return orderType === OrderType.Takeaway ? 'takeaway_price' : 'price'
}

function pricedItem(
  dish: Pick<CartLine, 'item_id' | 'subcategory_id' | 'category_id'>,
  lineId: Maybe<string>,
  price: Maybe<number>,
  quantity: Maybe<number>,
): ItemCalculationDtoImpl {
  return {
    originalItemId: dish.item_id ?? '',
    price: price ?? 0,
    quantity: quantity ?? 0,
    discount: 0,
    itemId: lineId ?? '',
    subCatId: dish.subcategory_id ?? '',
    catId: dish.category_id ?? '',
    itemLevelDiscount: { value: 0, qty: 0 },
    effectivePrice: (price ?? 0) * (quantity ?? 0),
    loyaltyItemAmount: 0,
    serviceCharge: 0,
    itemCharges: [],
  }
}

function startOf(
  itemInfo: ItemCalculationDtoImpl[],
  lines: readonly { readonly unit?: Maybe<string> }[],
  orderType: Maybe<number>,
  delivery: Delivery | null,
): ItemInfoDtoImpl {
  return {
    itemInfo,
    pieces: new Map(itemInfo.map((item, place) => [item, piecesOf(lines[place], item.quantity)])),
    itemTotal: effectiveTotal(itemInfo),
    deliveryInfo: orderType === OrderType.Delivery && delivery ? { ...delivery, discount: 0 } : null,
    charges: [],
    isCouponDiscountApplied: false,
    couponDiscount: 0,
    discountName: '',
    discountMessage: '',
    loyaltyAmount: 0,
  }
}
