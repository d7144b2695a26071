import { nowInSeconds } from '../../common/clock'
import { useRealm, type Editor, type Realm } from '../../database'
import { order_detail } from '../../database/schema'
import { EditPaxPopup } from '../../ordering/popups/EditPaxPopup'
import { TableSelectionPopup } from '../../ordering/popups/TableSelectionPopup'
import { orderTitle } from '../../orders/orderLabels'
import { tellFailure } from '../../platform/tellFailure'
import { usePrint } from '../../print'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { useAppDispatch, type ChosenTable } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { moveToTable, setGuestCount } from './seating'

/** Moves an order to another table, and tells the kitchen. */
export function OrderTable() {
  const realm = useRealm()
  const print = usePrint()
  const { order } = usePopupOrder('tableSelectionModalVisible')
  const handleUpdateTableDetail = (table: ChosenTable) => {
    if (!order || !tryToWrite(realm, (edit) => moveToTable(edit, order._id, table, nowInSeconds()))) return
    void print({ kind: 'tableChangePrint', order: realm.objectForPrimaryKey(order_detail, order._id)! })
  }
  return (
    <TableSelectionPopup
      subHeading={order && orderTitle(order)}
      setTableDetail={handleUpdateTableDetail}
      isOrderFlow={false}
    />
  )
}

export function OrderGuestCount() {
  const realm = useRealm()
  const dispatch = useAppDispatch()
  const { order } = usePopupOrder('editPaxVisible')
  const handleUpdatePax = (pax: number) => order && tryToWrite(realm, (edit) => setGuestCount(edit, order._id, pax))
  return (
    <EditPaxPopup
      isVisible
      isOrderFlow={false}
      pax={order?.pax}
      setPAX={handleUpdatePax}
      setPAXModalVisible={(isVisible) => dispatch(setPopupVisible('editPaxVisible', isVisible))}
    />
  )
}

function tryToWrite<T>(realm: Realm, block: (edit: Editor) => T): T | undefined {
  try {
    return realm.write(block)
  } catch (error) {
    tellFailure("An order's table or guests could not be changed", error)
    return undefined
  }
}
