import type { Order } from '../../database/schema'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { ActionCreators, ActionTypes, type AppStore } from '../../store'
import { requestOrderDeletion } from '../requests'

/** Only the server deletes an order; it leaves the desk at once, ahead of the news by sync. */
export async function deleteOrder({ getState, dispatch }: AppStore, order: Order): Promise<void> {
  const message = await requestOrderDeletion(order, getState())
  showToast(message ?? string('somethingWentWrong'))
  if (message === null) return
  const { realmReducer, dashboard } = getState()
  dispatch(ActionCreators.setOrderList(realmReducer.orderList.filter(({ order_id }) => order_id !== order.order_id)))
  if (dashboard.selectedOrderId === order.order_id) dispatch({ type: ActionTypes.SET_SELECTED_ORDER_ID, payload: null })
}
