/*
 * Writes an order's table or guest count to the database. Both exported functions pass their
 * change to tryToWrite, which finds the order by its id within the write, refuses one that may no
 * longer change, and only then applies it. Failures end in tellFailure, so callers get no error to
 * handle.
 */
import { changeRefusal, refuseIfEnded } from '../../common/orderEnding'
import { moveOrder, type Editor, type Realm } from '../../database'
import { order_detail, type Order } from '../../database/schema'
import { tellFailure } from '../../platform/tellFailure'
import type { ChosenTable } from '../../store'

/** Moves an order to another table, and tells the kitchen. */
export function moveToTable(realm: Realm, { _id }: Order, table: ChosenTable, staffName?: string | null): void {
  tryToWrite(realm, _id, (order, edit) => moveOrder(edit, order, table, staffName))
}

export function setGuestCount(realm: Realm, { _id }: Order, pax: number): void {
  tryToWrite(realm, _id, (order) => void (order.pax = pax))
}

/** Staff are told where the order can't be changed. */
function tryToWrite(realm: Realm, id: string, change: (order: Order, edit: Editor) => void): void {
  try {
    realm.write((edit) => {
      const order = edit.objectForPrimaryKey(order_detail, id)
      // Comes before the change and in the same transaction, so the order can't end between the
      // check and the write.
      refuseIfEnded(order, changeRefusal)
      change(order, edit)
    })
  } catch (error) {
    tellFailure("An order's table or guests could not be changed", error)
  }
}
