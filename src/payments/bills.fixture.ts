/*
 * Builds bills, orders and settlements for tests from a few values, with defaults for the rest.
 * Bills and orders share the order id 'a' unless a bill is given another.
 */
import { order_billing, order_detail, type Bill, type InputOf } from '../database/schema'
import { newRecord } from '../database/schema/records'
import { settlementOf } from './settlement'

/** An unpaid bill. */
export const billOf = (total: number | null, more: InputOf<typeof order_billing> = {}) =>
  newRecord(order_billing, {
    order_id: 'a',
    item_total: total,
    bill_total: total,
    balance: total,
    paid: 0,
    savings: 0,
    earnings: 0,
    tax: 0,
    ...more,
  })

/** An order in which the name of each dish is also its id. */
export const orderOf = (...dishes: [name: string, quantity: number, price: number, status?: number][]) =>
  newRecord(order_detail, {
    order_id: 'a',
    items: dishes.map(([item_name, item_quantity, item_price, item_status = 1]) => ({
      order_item_id: item_name,
      item_name,
      item_quantity,
      item_price,
      item_status,
    })),
  })

/**
 * The order ids are taken from the bills, in the same sequence, so each bill passed in needs an
 * `order_id`.
 */
export const settling = (bills: readonly Bill[], guestId: string | null = null) =>
  settlementOf(
    bills.map(({ order_id }) => order_id!),
    bills,
    [],
    guestId,
  )
