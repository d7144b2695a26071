import type { Editor } from '../../database'
import { order_detail } from '../../database/schema'
import type { ChosenTable } from '../../store'

/** Moves an order and notes the table that it leaves. Answers whether the order is still there. */
export function moveToTable(edit: Editor, id: string, table: ChosenTable, now: number): boolean {
  const order = edit.objectForPrimaryKey(order_detail, id)
  if (!order) return false
  const { table_id, table_no, floor_id, floor_name } = order
  order.analytics ??= { old_tables: [] }
  const { old_tables } = order.analytics
  // The moves are told apart by their second.
  const epoch = Math.max(now, (old_tables.at(-1)?.epoch ?? 0) + 1)
  old_tables.push({ epoch, table_id, table_no, floor_id, floor_name })
  order.table_id = table.table_id
  order.table_no = table.table_no
  order.floor_id = table.floor_id
  order.floor_name = table.floor_name
  order.table_changed_by = 'staff'
  return true
}

export function setGuestCount(edit: Editor, id: string, pax: number): void {
  const order = edit.objectForPrimaryKey(order_detail, id)
  if (order) order.pax = pax
}
