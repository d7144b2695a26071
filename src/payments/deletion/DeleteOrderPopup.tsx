import { useState } from 'react'
import { string } from '../../i18n'
import { orderTitle } from '../../orders/orderLabels'
import { showToast } from '../../platform/toast'
import { usePopupOrder } from '../../shared/usePopupOrder'
import { ActionCreators, ActionTypes, useAppStore } from '../../store'
import { MyAppText } from '../../ui'
import { requestOrderDeletion } from '../requests'
import { DeletePaymentPopup, DeleteType } from './DeletePaymentPopup'

/** Only the server deletes an order; it leaves the desk at once, ahead of the news by sync. */
export function DeleteOrderPopup() {
  const { getState, dispatch } = useAppStore()
  const [order] = useState(usePopupOrder('deletePaymentVisible').order)
  const [isBusy, setBusy] = useState(false)

  const deleteHandler = async () => {
    if (!order) return
    if (!getState().user.netStatus) {
      showToast(string('needToBeOnlineToDeleteOrder'))
      return false
    }
    setBusy(true)
    const message = await requestOrderDeletion(order, getState())
    showToast(message ?? string('somethingWentWrong'))
    if (message === null) return
    const { realmReducer, dashboard } = getState()
    dispatch(ActionCreators.setOrderList(realmReducer.orderList.filter(({ order_id }) => order_id !== order.order_id)))
    if (dashboard.selectedOrderId !== order.order_id) return
    dispatch({ type: ActionTypes.SET_SELECTED_ORDER_ID, payload: null })
  }

  return (
    <DeletePaymentPopup deleteType={DeleteType.Order} isBusy={isBusy} onConfirm={deleteHandler}>
      {order && <MyAppText center size={20} weight="bold" tone="ink">{orderTitle(order)}</MyAppText>}
    </DeletePaymentPopup>
  )
}
