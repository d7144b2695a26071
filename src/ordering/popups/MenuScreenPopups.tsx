import { PopupHost, type HostedPopup } from '../../shared/PopupHost'
import { useAppDispatch, useAppSelector } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { PopupBoundary } from '../../ui'
import { useOrderTaking, useParticulars, useTaking } from '../creation/useOrderTaking'
import { CartDiscount, CartLineDiscount, CartTopup } from '../discounts/cartPopups'
import { FoodPandaLoading } from '../platformImport/FoodPandaLoading'
import { FoodPandaSyncPopup } from '../platformImport/FoodPandaSyncPopup'
import { isImporting } from '../platformImport/platforms'
import { AddInstructionsPopup } from './AddInstructionsPopup'
import { EditCustomerDetails } from './EditCustomerDetails'
import { EditPaxPopup } from './EditPaxPopup'
import { SelectOrderTypePopup } from './SelectOrderTypePopup'
import { TableSelectionPopup } from './TableSelectionPopup'

/** What opens over the order-taking screen by a flag of the store. A new popup is a line here. */
const popups: readonly HostedPopup[] = [
  ['selectOrderTypeVisible', SelectOrderTypePopup],
  ['addInstructionsVisible', AddInstructionsPopup],
  ['discountOnBillVisible', CartDiscount, 'modal'],
  ['topupOnBillVisible', CartTopup, 'modal'],
  ['discountOnItemVisible', CartLineDiscount, 'modal'],
  [isImporting, FoodPandaSyncPopup, 'modal'],
  ['foodPandaLoading', FoodPandaLoading, 'modal'],
]

export function MenuScreenPopups() {
  return (
    <>
      <PopupHost popups={popups} />
      <Questions />
    </>
  )
}

/** Guests, customer and table: asked on the way to an order, each answer leads to the next. */
function Questions() {
  const taking = useOrderTaking()
  const dispatch = useAppDispatch()
  const { pax, customer } = useParticulars()
  const question = useTaking((state) => state.question)
  const isTableAsked = useAppSelector(({ popup }) => popup.tableSelectionModalVisible)
  const isOrderFlow = useTaking(({ step }) => step === 'asking')
  const flow = { isOrderFlow, createOrderHandler: taking.createOrderHandler }
  const close = () => taking.closeQuestion()
  const closeAll = () => {
    close()
    dispatch(setPopupVisible('tableSelectionModalVisible', false))
  }
  return (
    <PopupBoundary isOpen={Boolean(question) || isTableAsked} close={closeAll}>
      <EditPaxPopup
        isVisible={question === 'pax'}
        pax={pax}
        setPAX={(count) => taking.enter({ pax: count })}
        setPAXModalVisible={close}
        {...flow}
      />
      {question === 'customer' && (
        <EditCustomerDetails
          customer={customer}
          setCustomer={(entered) => taking.enter({ customer: entered, isCustomerDetailSkipped: true })}
          onClose={close}
          {...flow}
        />
      )}
      <TableSelectionPopup setTableDetail={(table) => taking.enter({ table })} {...flow} />
    </PopupBoundary>
  )
}
