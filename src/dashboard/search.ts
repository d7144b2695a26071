import { isInNumber } from '../common/phoneNumber'
import type { Order } from '../database/schema'
import type { TextKey } from '../i18n'
import type { OrderListEntry } from './orderLists'

/** What staff can search by, in the order of the list that they choose from. */
export const filters = {
  table: { field: 'table_no', placeholder: 'searchOrdersTable' },
  name: { field: 'name', placeholder: 'searchOrdersName' },
  order: { field: 'order_seq', placeholder: 'searchOrders' },
  phone: { field: 'phone', placeholder: 'searchOrdersPhone' },
  invoice: { field: 'order_no', placeholder: 'searchOrdersInvoice' },
} as const satisfies Record<string, { field: keyof Order; placeholder: TextKey }>

export type FilterKey = keyof typeof filters

export const isFilterKey = (key: string): key is FilterKey => Object.hasOwn(filters, key)

/**
 * The entries that hold the text, in any case, as it stands on paper or as guests say it. An unknown filter looks into
 * every field.
 */
export function searchOrders(
  entries: readonly OrderListEntry[],
  filter: string,
  text: string,
): readonly OrderListEntry[] {
  const wanted = text.trim().toLowerCase()
  if (!wanted) return entries
  const fields = (isFilterKey(filter) ? [filters[filter]] : Object.values(filters)).map(({ field }) => field)
  return entries.filter(({ orderDetailObj: order }) => fields.some((field) => holds(order, field, wanted)))
}

function holds(order: Order, field: (typeof filters)[FilterKey]['field'], wanted: string): boolean {
  const value = order[field] ?? ''
  if (field === 'phone') return isInNumber(wanted, order.dial_code, value)
  const isNumber = field === 'order_no' || field === 'order_seq'
  return value.toLowerCase().includes(isNumber ? wanted.replace(/^#\s*/, '') : wanted)
}
