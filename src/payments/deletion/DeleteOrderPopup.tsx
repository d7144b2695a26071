/*
 * Confirms the deletion of an order in the shared deletion popup. The live order decides whether
 * deletion is refused, while a copy kept from the first render is what gets named and deleted.
 */
import { useState } from 'react'
import { deletionRefusal } from '../../common/orderEnding'
import { string } from '../../i18n'
import { orderTitle } from '../../orders/orderLabels'
import { PaidMeanwhile } from '../../orders/PaidMeanwhile'
import { showToast } from '../../platform/toast'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { useAppStore } from '../../store'
import { MyAppText } from '../../ui'
import { deleteOrder } from './deleteOrder'
import { DeletePaymentPopup, DeleteType } from './DeletePaymentPopup'

/** Asks before the order that it was opened for is deleted. */
export function DeleteOrderPopup() {
  const store = useAppStore()
  const { order: current, bill } = usePopupOrder('deletePaymentVisible')
  const [order] = useState(current)
  const [isBusy, setBusy] = useState(false)

  // Offline nothing is deleted, and a toast says why. Once the deletion starts, `isBusy` also
  // withholds the refusal, so that changes to the live order in the meantime do not bring one up.
  const deleteHandler = async () => {
    if (!order) return
    if (!store.getState().user.netStatus) {
      showToast(string('needToBeOnlineToDeleteOrder'))
      return false
    }
    setBusy(true)
    await deleteOrder(store, order)
  }

  return (
    <DeletePaymentPopup
      deleteType={DeleteType.Order}
      refusal={isBusy ? null : deletionRefusal(current)}
      isBusy={isBusy}
      onConfirm={deleteHandler}
    >
      {order && (
        <MyAppText center size={20} weight="bold" tone="ink">
          {orderTitle(order)}
        </MyAppText>
      )}
      <PaidMeanwhile bill={bill} />
    </DeletePaymentPopup>
  )
}
