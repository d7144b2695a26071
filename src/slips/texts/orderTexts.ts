import { OrderType } from '../../common/orderStatus'
import { ForOrderType } from '../constants'
import { getPrintLanguage, type SlipRestaurant } from '../printSettings'
import { localize } from './localize'

/** The kind of an order in the print language. A takeaway without the takeaway table is a pick-up. */
export function getOrderTypeTextv2(orderType: unknown, tableId?: string | null, language?: string | null): string {
  if (orderType === OrderType.DineIn) return localize('dine_in', language)
  if (orderType === OrderType.Delivery) return localize('delivery', language)
  if (orderType === OrderType.Takeaway) return localize(tableId === 'takeaway' ? 'takeaway' : 'pickup', language)
  return 'NA'
}

/** Whether the text names a dine-in or takeaway order. */
export function isCounterOrder(orderType: string | number | null | undefined, language?: string | null): boolean {
  return orderType === localize('dine_in', language) || orderType === localize('takeaway', language)
}

/**
 * The app itself doesn't call this: `getOrderTypeTextv2` for an order type in any form. `letterCase` 1 gives lower
 * case, 2 upper case.
 */
export function getOrderTypeText(orderType: unknown, letterCase = 0, tableId = '', language?: string | null): string {
  const text = getOrderTypeTextv2(Number(orderType), tableId, language)
  if (letterCase === 1) return text.toLowerCase()
  return letterCase === 2 ? text.toUpperCase() : text
}

/** The order's bit in the `o_type` of a field setting. */
export function getOrderTypeBinaryPlace(orderType: unknown): number | 'NA' {
  const bits = [ForOrderType.DINEIN, ForOrderType.DELIVERY, ForOrderType.TAKEAWAY]
  return bits[Number(orderType)] ?? 'NA'
}

interface TypedOrder {
  readonly order_type?: number | string | null
  readonly table_id?: string | null
  readonly table_no?: string | null
  readonly platform?: string | null
}

/** The order with its type as text. A delivery platform's order shows the platform instead, and no table. */
export function getOrderTypeString<T extends TypedOrder>(
  order: T,
  restaurant: SlipRestaurant,
  language?: string | null,
): Omit<T, 'order_type'> & { order_type: string } {
  const { platform } = order
  if (platform && platform !== 'corvana') {
    return { ...order, order_type: platform[0].toUpperCase() + platform.slice(1), table_no: '' }
  }
  const text = getOrderTypeTextv2(order.order_type, order.table_id, language || getPrintLanguage(restaurant))
  return { ...order, order_type: text }
}

/** The invoice text with the number under which the delivery platform knows the order. */
export function getModifiedOrderNo(order: {
  readonly order_no?: string | null
  readonly order_id?: string | null
  readonly op_no?: string | null
  readonly platform?: string | null
}): string {
  const sendsItsNumber = order.platform === 'grab' || order.platform === 'grabfood'
  return `${order.order_no ?? ''} ( ${(sendsItsNumber ? order.op_no : order.order_id) ?? ''} )`
}
