/*
 * Collects the texts a slip shows about its order, keyed as the field tables and header rows look
 * them up. `orderBody` puts them together, with `invoiceNumber` choosing between the restaurant's
 * own number and the platform's.
 */
import type { SlipBit } from './constants'
import { getSettingVal, type SlipRestaurant } from './printSettings'
import type { SlipOrder } from './slipInputs'
import { addDateTime } from './texts/orderDateTime'
import { getModifiedOrderNo, getOrderTypeString } from './texts/orderTexts'

/** What a slip says about its order. The people show only where the restaurant wants them. */
export function orderBody(order: SlipOrder, restaurant: SlipRestaurant, slip: SlipBit, batch?: number) {
  const { order_type, table_no } = getOrderTypeString(order, restaurant)
  const { date, time } = addDateTime(order, restaurant, batch)
  // Values that are undefined or blank print no row, so a field that is switched off leaves no
  // bare label behind.
  return {
    order_type,
    table: table_no || undefined,
    invoice_no: invoiceNumber(order, restaurant, slip),
    order_seq: order.order_seq,
    date,
    time,
    pax: getSettingVal(restaurant, 'pax') === 1 ? String(order.pax || '') : undefined,
    staff_name: getSettingVal(restaurant, 'sname') === 1 ? order.sname : undefined,
    customer_name: getSettingVal(restaurant, 'uname') === 1 ? (order.name ?? '') : undefined,
  }
}

export function invoiceNumber(order: SlipOrder, restaurant: SlipRestaurant, slip: SlipBit): string {
  // The setting holds one bit per kind of slip, so the choice can differ between them.
  const showsPlatformNumber = (getSettingVal(restaurant, 'show_op_order_id', order) & slip) !== 0
  return showsPlatformNumber ? getModifiedOrderNo(order) : `#${order.order_no ?? ''}`
}

/** Long numbers belong to delivery platforms, not to guests. */
export function customerPhone({ phone }: SlipOrder): string {
  // A number of 13 characters is printed, one of 14 gives an empty text.
  return phone && phone.length < 14 ? phone : ''
}
