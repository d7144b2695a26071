/*
 * Connects the table picker and the guest count popup to the order they were opened for. The
 * refusal is worked out here for display, and ./seating asks for it again when it writes, since
 * the order may have ended in between.
 */
import { changeRefusal, refusalText } from '../../common/orderEnding'
import { useRealm } from '../../database'
import { EditPaxPopup } from '../../ordering/popups/EditPaxPopup'
import { TableSelectionPopup } from '../../ordering/popups/TableSelectionPopup'
import { orderTitle } from '../../orders/orderLabels'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { useAppDispatch, useAppSelector, type ChosenTable } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { moveToTable, setGuestCount } from './seating'

export function OrderTable() {
  const realm = useRealm()
  const { order } = usePopupOrder('tableSelectionModalVisible')
  const staffName = useAppSelector(({ dashboard }) => dashboard.staffDetails?.user_name)
  const handleUpdateTableDetail = (table: ChosenTable) => order && moveToTable(realm, order, table, staffName)
  // The picker is given no refusal of its own, so the reason takes the place of the order's title
  // in the subheading.
  return (
    <TableSelectionPopup
      subHeading={order && (refusalText(order, changeRefusal) ?? orderTitle(order))}
      disabled={changeRefusal(order) !== null}
      setTableDetail={handleUpdateTableDetail}
      isOrderFlow={false}
    />
  )
}

export function OrderGuestCount() {
  const realm = useRealm()
  const dispatch = useAppDispatch()
  const { order } = usePopupOrder('editPaxVisible')
  const handleUpdatePax = (pax: number) => order && setGuestCount(realm, order, pax)
  // `isVisible` can be constant: popups.ts lists this component under 'editPaxVisible', the same
  // flag that the setter below writes.
  return (
    <EditPaxPopup
      isVisible
      isOrderFlow={false}
      pax={order?.pax}
      refusal={changeRefusal(order)}
      setPAX={handleUpdatePax}
      setPAXModalVisible={(isVisible) => dispatch(setPopupVisible('editPaxVisible', isVisible))}
    />
  )
}
