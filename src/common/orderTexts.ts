import { string } from '../i18n'

interface Order {
  readonly order_status?: number | null
  readonly items?: readonly { readonly item_status?: number | null }[] | null
}

/** How the status pill shows an order. */
export interface OrderStatusTag {
  orderStatusText: string
  orderStatusColor: 'warning' | 'success' | 'disabled' | ''
}

const tags: Record<number, [text: string, color: OrderStatusTag['orderStatusColor']]> = {
  1: ['justPlaced', 'warning'],
  2: ['confirmed', 'warning'],
  3: ['preparing', 'warning'],
  4: ['served', 'disabled'],
  5: ['justPlaced', 'warning'],
  6: ['cancelled', 'disabled'],
  9: ['deleted', 'disabled'],
  11: ['scheduled', 'disabled'],
  12: ['scheduled', 'disabled'],
}
const preparing = 3
const preparedItem = 3

export function showOrderStatusTag(order: Order | null | undefined): OrderStatusTag {
  const status = order?.order_status ?? 0
  const isPrepared = status === preparing && order?.items?.some((item) => item.item_status === preparedItem)
  const [text, orderStatusColor] = isPrepared ? (['prepared', 'success'] as const) : (tags[status] ?? ['', ''])
  return { orderStatusText: text && string(text), orderStatusColor }
}

interface ComboItem {
  readonly item_name?: string | null
  readonly quantity?: number | null
}

/** What a combo consists of: "ITEMS: 2 x Fries 1 x Cola ". */
export function getComboItemDetails(item: {
  readonly is_combo_item?: number | null
  readonly combo_items?: readonly ComboItem[] | null
}): string | undefined {
  if (!item.is_combo_item || !item.combo_items?.length) return undefined
  const named = item.combo_items.filter(({ item_name, quantity }) => item_name && quantity)
  return `${string('ITEMS')}: ${named.map(({ item_name, quantity }) => `${quantity} x ${item_name} `).join('')}`
}
