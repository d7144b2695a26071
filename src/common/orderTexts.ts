/*
 * Turns order data into short texts for staff to read: a status pill, the word after a count, a
 * combo's contents and a guest's name. Fixed words are fetched by key through string, while names
 * and quantities go in as the data holds them.
 */
import { string, type TextKey } from '../i18n'
import { ItemStatus, OrderStatus } from './orderStatus'

interface Order {
  readonly order_status?: number | null
  readonly items?: readonly { readonly item_status?: number | null }[] | null
}

/** How the status pill shows an order. */
export interface OrderStatusTag {
  orderStatusText: string
  orderStatusColor: 'warning' | 'success' | 'disabled' | ''
}

/**
 * Dishes added to a running order read as just placed, because the restaurant's answer is awaited
 * again. A status without an entry leaves the pill blank.
 */
const tags: Record<number, [text: TextKey, color: OrderStatusTag['orderStatusColor']]> = {
  [OrderStatus.JustPlaced]: ['justPlaced', 'warning'],
  [OrderStatus.Confirmed]: ['confirmed', 'warning'],
  [OrderStatus.Preparing]: ['preparing', 'warning'],
  [OrderStatus.Served]: ['served', 'disabled'],
  [OrderStatus.ItemsAdded]: ['justPlaced', 'warning'],
  [OrderStatus.Cancelled]: ['cancelled', 'disabled'],
  [OrderStatus.Deleted]: ['deleted', 'disabled'],
  [OrderStatus.ScheduledNew]: ['scheduled', 'disabled'],
  [OrderStatus.ScheduledConfirmed]: ['scheduled', 'disabled'],
}

export function showOrderStatusTag(order: Order | null | undefined): OrderStatusTag {
  const status = order?.order_status ?? 0
  // One prepared dish is enough, but only while the order itself is at Preparing; the pill then
  // turns from warning to success.
  const isPrepared =
    status === OrderStatus.Preparing && order?.items?.some((item) => item.item_status === ItemStatus.Prepared)
  const [text, orderStatusColor] = isPrepared ? (['prepared', 'success'] as const) : (tags[status] ?? ['', ''])
  // An empty text is passed on as it is, so string is asked only for real keys.
  return { orderStatusText: text && string(text), orderStatusColor }
}

/** What stands after a count of dishes. */
export const itemsWord = (count: number): string => string(count === 1 ? 'item' : 'items')

interface ComboItem {
  readonly item_name?: string | null
  readonly quantity?: number | string | null
}

/** What a combo consists of: "ITEMS: 2 x Fries 1 x Cola ". */
export function getComboItemDetails(item: {
  readonly is_combo_item?: number | null
  readonly combo_items?: readonly ComboItem[] | null
}): string | undefined {
  if (!item.is_combo_item || !item.combo_items?.length) return undefined
  // Parts without a name or with a quantity of 0 are left out. Number is needed because the text
  // "0" would count as true.
  const named = item.combo_items.filter(({ item_name, quantity }) => item_name && Number(quantity))
  return `${string('ITEMS')}: ${named.map(({ item_name, quantity }) => `${quantity} x ${item_name} `).join('')}`
}

/** A split bill's guests may go without a name of their own. */
export const guestName = ({ guest_name }: { readonly guest_name: string | null }, position: number): string =>
  guest_name || string('guest', { number: position + 1 })
