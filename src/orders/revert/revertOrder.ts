import { AppConstants } from '../../common/appConstants'
import { isPastOrder, OrderStatus } from '../../common/orderStatus'
import { string } from '../../i18n'
import { apiClient } from '../../net'
import type { ReplyBody } from '../../net/requests'
import { showToast } from '../../platform/toast'
import { ActionCreators, type AppStore } from '../../store'
import { isDoneByServer } from '../isDoneByServer'

/** Asks the server to make a finished order run again. Sync brings it back; until then it is on no tab. */
export async function revertOrder({ dispatch, getState }: AppStore, order_id: string | null): Promise<void> {
  if (!getState().user.netStatus) return showToast(string('noInternetConnection'))
  const request = apiClient.patch(AppConstants.revertOrder, { order_id, status: OrderStatus.Preparing })
  if (!(await isDoneByServer(request, isNoRefusal))) return
  showToast(string('revertSuccessful'))
  // Sync may have been quicker than the reply: an order that runs already must stay.
  const others = getState().realmReducer.orderList.filter((order) => order.order_id !== order_id || !isPastOrder(order))
  dispatch(ActionCreators.setOrderList(others))
}

const isNoRefusal = ({ status, statusCode }: ReplyBody) => Number(status ?? 1) !== 0 && Number(statusCode ?? 200) < 400
