import { nowInSeconds } from '../../common/clock'
import { changeRefusal, refuseIfEnded } from '../../common/orderEnding'
import { owePrint, type Editor, type Realm } from '../../database'
import { order_detail, type Order } from '../../database/schema'
import { tellFailure } from '../../platform/tellFailure'
import type { ChosenTable } from '../../store'

/** Moves an order to another table, and tells the kitchen. */
export function moveToTable(realm: Realm, { _id }: Order, table: ChosenTable): void {
  tryToWrite(realm, _id, (order, edit) => {
    writeMove(order, table)
    owePrint(edit, order, { kind: 'tableChangePrint' })
  })
}

export function setGuestCount(realm: Realm, { _id }: Order, pax: number): void {
  tryToWrite(realm, _id, (order) => void (order.pax = pax))
}

/** Also notes the table that the order leaves. */
function writeMove(order: Order, table: ChosenTable): void {
  const { table_id, table_no, floor_id, floor_name } = order
  order.analytics ??= { old_tables: [] }
  const { old_tables } = order.analytics
  // The moves are told apart by their second.
  const epoch = Math.max(nowInSeconds(), (old_tables.at(-1)?.epoch ?? 0) + 1)
  old_tables.push({ epoch, table_id, table_no, floor_id, floor_name })
  order.table_id = table.table_id
  order.table_no = table.table_no
  order.floor_id = table.floor_id
  order.floor_name = table.floor_name
  order.table_changed_by = 'staff'
}

/** Staff are told where the order can't be changed. */
function tryToWrite(realm: Realm, id: string, change: (order: Order, edit: Editor) => void): void {
  try {
    realm.write((edit) => {
      const order = edit.objectForPrimaryKey(order_detail, id)
      refuseIfEnded(order, changeRefusal)
      change(order, edit)
    })
  } catch (error) {
    tellFailure("An order's table or guests could not be changed", error)
  }
}
