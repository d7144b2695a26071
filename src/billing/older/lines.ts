// Part of the older calculator, which the app itself doesn't use: see index.ts.

import { sum } from '../amounts'
import type { CartLine, Maybe, OrderLine } from '../inputs'
import { getPriceKeyByOrderType } from '../items'

/** A priced line as the older engine's callers hand it in. */
interface Line {
  readonly itemId: string
  readonly categoryId: string
  readonly subcategoryId: string
  readonly price: number
  readonly quantity: number
}

export interface OrderItemInfo extends Line {
  readonly orderItemId: string
}

/** Here options and add-ons are not yet part of the price. */
export interface CartItemInfo extends Line {
  readonly cartItemId: string
  readonly addons?: readonly { readonly price: number; readonly quantity: number }[]
  readonly variants?: readonly { readonly options: readonly { readonly price: number }[] }[]
}

/** What the lines cost before any discount. */
export function getCartItemTotal(lines: readonly Line[]): number {
  return sum(lines, (line) => line.price * line.quantity)
}

/** A stored cart's prices hold options and add-ons already, so that it is priced like an order. */
export function getCartItemInfo(
  lines: readonly CartLine[],
  orderType: Maybe<number>,
  platform: string | null,
): OrderItemInfo[] {
  const priceKey = getPriceKeyByOrderType(orderType, platform)
  return lines.map((line) => lineOf(line, line.cart_item_id, line[priceKey], line.quantity))
}

/** Declined dishes are priced, too. */
export function getOrderItemInfo(lines: readonly OrderLine[]): OrderItemInfo[] {
  return lines.map((line) => lineOf(line, line.order_item_id, line.item_price, line.item_quantity))
}

function lineOf(
  dish: Pick<CartLine, 'item_id' | 'category_id' | 'subcategory_id'>,
  lineId: Maybe<string>,
  price: Maybe<number>,
  quantity: Maybe<number>,
): OrderItemInfo {
  return {
    itemId: dish.item_id ?? '',
    categoryId: dish.category_id ?? '',
    subcategoryId: dish.subcategory_id ?? '',
    orderItemId: lineId ?? '',
    price: price ?? 0,
    quantity: quantity ?? 0,
  }
}
