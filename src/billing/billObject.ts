// The app itself doesn't call this: bill.ts prices what it shows, storedBill.ts what it stores.

import { generateRandomString } from '../common/randomText'
import { priceCart, priceOrder, type PricedBill } from './bill'
import type { Cart, Coupon, Maybe, Order, Payment, Restaurant, StoredBill } from './inputs'
import type { ItemCalculationDtoImpl } from './items'

/** A priced bill as a record of its own, with an id and the day it was made. */
export interface BillObjectDto extends PricedBill {
  /**
   * Random text followed by `timestamp`, so bills made at different milliseconds differ even if
   * the random part repeats.
   */
  readonly bill_id: string
  readonly order_id: string
  readonly user_id: string
  readonly restaurant_id: string
  readonly curr_code: string
  readonly payments: readonly Payment[]
  readonly tax: number
  readonly savings: number
  readonly earnings: number
  /**
   * The day in UTC, not at the restaurant: a bill made at 2 a.m. in Kuala Lumpur (UTC+8) carries
   * the day before.
   */
  readonly date: string
  readonly timestamp: number
}

/**
 * The cart's token takes the place of an order id, and the list of payments starts out empty.
 */
export function getCartBill(
  cart: Cart,
  restaurant: Restaurant,
  language?: string | null,
  platform?: string | null,
  coupon: Maybe<Coupon> = null,
  country?: string | null,
  now = Date.now(),
  random = Math.random,
): BillObjectDto {
  const priced = priceCart(cart, restaurant, coupon, { platform, language, country })
  const owner = { order_id: cart.token, restaurant_id: cart.current_restaurant_id, user_id: cart.user_id }
  return billObject(priced, owner, '', [], now, random)
}

/**
 * Payments come from the stored bill, and without one there are none; the same bill and the stored
 * subtotal also go into the pricing.
 */
export function getOrderBill(
  order: Order,
  restaurant: Restaurant,
  language?: string | null,
  platform?: string | null,
  storedSubtotal: number | null = null,
  currencyCode = 'MYR',
  bill: Maybe<StoredBill> = null,
  coupon: Maybe<Coupon> = null,
  now = Date.now(),
  random = Math.random,
): { orderBill: BillObjectDto; itemInfo: ItemCalculationDtoImpl[] } {
  // `itemInfo` is split off first, because billObject spreads everything else that it gets into
  // the record.
  const { itemInfo, ...priced } = priceOrder(order, restaurant, coupon, bill, storedSubtotal, {
    platform,
    language,
  })
  return { orderBill: billObject(priced, order, currencyCode, bill?.payments ?? [], now, random), itemInfo }
}

function billObject(
  priced: PricedBill,
  owner: Pick<Order, 'order_id' | 'restaurant_id' | 'user_id'>,
  currencyCode: string,
  payments: readonly Payment[],
  now: number,
  random: () => number,
): BillObjectDto {
  // The spread comes first, so the fields below win over any of the same name in the priced bill.
  return {
    ...priced,
    bill_id: `${generateRandomString(10, undefined, random)}${now}`,
    order_id: owner.order_id ?? '',
    restaurant_id: owner.restaurant_id ?? '',
    user_id: owner.user_id ?? '',
    curr_code: currencyCode,
    payments,
    tax: 0,
    savings: 0,
    earnings: 0,
    date: new Date(now).toISOString().slice(0, 10),
    timestamp: now,
  }
}
