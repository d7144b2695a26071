import { nowInSeconds } from '../common/clock'
import type { ChosenTable } from '../store'
import type { Editor } from './engine/editor'
import { owePrint } from './owedPrints'
import type { Order } from './schema'

/** Seats an order at a table in an open write. If its guests have left another one, that is noted and the kitchen told. */
export function moveOrder(edit: Editor, order: Order, table: ChosenTable, staffName?: string | null): void {
  const { table_id, table_no, floor_id, floor_name } = order
  if (table_id === table.table_id && table_no === table.table_no) return
  if (table_no) {
    order.analytics ??= { old_tables: [] }
    const { old_tables } = order.analytics
    // The moves are told apart by their second.
    const epoch = Math.max(nowInSeconds(), (old_tables.at(-1)?.epoch ?? 0) + 1)
    old_tables.push({ epoch, table_id, table_no, floor_id, floor_name })
    order.table_changed_by = 'staff'
    owePrint(edit, order, { kind: 'tableChangePrint', staffName })
  }
  order.table_id = table.table_id
  order.table_no = table.table_no
  order.floor_id = table.floor_id
  order.floor_name = table.floor_name
}
