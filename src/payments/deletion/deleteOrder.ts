import { OrderStatus } from '../../common/orderStatus'
import type { Order } from '../../database/schema'
import { string } from '../../i18n'
import { showToast } from '../../platform/toast'
import { ActionCreators, ActionTypes, type AppStore } from '../../store'
import { requestOrderDeletion } from '../requests'

/**
 * Only the server deletes an order. The store has it as deleted at once, ahead of the news by sync, so it leaves the desk
 * and staff are told what its guests get back.
 */
export async function deleteOrder({ getState, dispatch }: AppStore, order: Order): Promise<void> {
  const message = await requestOrderDeletion(order, getState())
  showToast(message ?? string('somethingWentWrong'))
  if (message === null) return
  const { realmReducer, dashboard } = getState()
  const asDeleted = (each: Order) =>
    each.order_id === order.order_id ? { ...each, order_status: OrderStatus.Deleted } : each
  dispatch(ActionCreators.setOrderList(realmReducer.orderList.map(asDeleted)))
  if (dashboard.selectedOrderId === order.order_id) dispatch({ type: ActionTypes.SET_SELECTED_ORDER_ID, payload: null })
}
