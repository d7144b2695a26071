import type { Table } from '../../database/schema'
import { TableGrid, TableTabs, useFloors } from '../../shared/tables'
import { useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { Popup, useString } from '../../ui'

interface TableSelectionPopupProps {
  setTableDetail(table: Table): void
  /** The popup is a question on the way to an order, and its answer goes on with `createOrderHandler`. */
  isOrderFlow: boolean
  createOrderHandler?(): void
  /** Names the order that is moved, or says what has ended it meanwhile. */
  subHeading?: string
  disabled?: boolean
}

/** Lets staff pick a table, for the order being taken or to move one. It writes nothing itself. */
export function TableSelectionPopup(props: TableSelectionPopupProps) {
  const { setTableDetail, isOrderFlow, createOrderHandler, subHeading, disabled } = props
  const string = useString()
  const dispatch = useAppDispatch()
  const isOpen = useAppSelector(({ popup }) => popup.tableSelectionModalVisible)
  const { floors, tables, ...floorChoice } = useFloors()
  if (!isOpen) return null

  const close = () => dispatch(setPopupVisible('tableSelectionModalVisible', false))
  const tableOnSelect = (table: Table) => {
    setTableDetail(table)
    close()
    if (isOrderFlow) createOrderHandler?.()
  }
  return (
    <Popup title={string('selectTable')} header={{ subHeading }} onClose={close} width={778} scrolls={false}>
      <TableGrid
        key={floorChoice.selectedTableTab?.floor_id}
        tables={tables}
        disabled={disabled}
        tableOnSelect={tableOnSelect}
      />
      <TableTabs data={floors} {...floorChoice} />
    </Popup>
  )
}
