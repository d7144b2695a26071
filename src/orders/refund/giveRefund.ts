/*
 * Carries a refund from the staff's press to the server's record. It first looks for an obstacle
 * on this device, then posts the request, opens the drawer for cash, and waits for sync before it
 * reports success. The caller gets false when an obstacle or the server stopped it, and may then
 * let staff try again.
 */
import { AppConstants } from '../../common/appConstants'
import type { Order } from '../../database/schema'
import { string } from '../../i18n'
import { apiClient } from '../../net'
import { wait } from '../../platform/timers'
import { showToast } from '../../platform/toast'
import { startPrinting } from '../../print'
import type { AppStore, RefundKind, RootState } from '../../store'
import { setPopupVisible } from '../../store/popup'
import { selectDrawer, selectLacksCounter } from '../../store/selectors/cashiers'
import { isDoneByServer } from '../isDoneByServer'
import { cashRefundObstacle } from './refundRules'

interface Refund {
  order: Order
  amount: number
  kind: RefundKind
}

const doneTexts = { cash: 'refundMarkedCash', offline: 'refundMarkedOffline', online: 'refundMarkedOnline' } as const

/** The order's mark comes by sync; until then its link would offer the refund again. */
const timeToSync = 3000

/** Has the server record a refund, and tells staff how it went. Answers whether it was given. */
export async function giveRefund(store: AppStore, { order, amount, kind }: Refund): Promise<boolean> {
  // One snapshot serves both the checks and the request, so they agree on the device, the
  // restaurant and the staff member.
  const state = store.getState()
  const obstacle = obstacleTo(state, kind, amount)
  if (obstacle === 'noBillingCounter') store.dispatch(setPopupVisible('billCounterAlertVisible', true))
  else if (obstacle) showToast(string(obstacle))
  if (obstacle) return false

  // The amount is not sent: here it serves only the check of the drawer.
  const request = apiClient.post(AppConstants.addRefund, {
    device_id: state.dashboard.deviceIdentifier ?? '',
    order_id: order.order_id,
    order_no: order.order_no,
    request_type: kind,
    restaurant_id: state.realmReducer.restaurantDetail?.id,
    staff_name: state.dashboard.staffDetails?.user_name || ' ',
  })
  // Number lets a status code of "201" pass as well as 201; another code counts as not done.
  if (!(await isDoneByServer(request, ({ statusCode }) => Number(statusCode) === 201))) return false
  // Not awaited, so the drawer is asked to open before the wait for sync and not after it.
  if (kind === AppConstants.cash) void startPrinting(store, { kind: 'openDrawerOnly' })
  await wait(timeToSync)
  showToast(string(doneTexts[kind]))
  return true
}

/**
 * The connection comes first because each kind needs the server. Only cash depends on the drawer
 * and the counter.
 */
function obstacleTo(state: RootState, kind: RefundKind, amount: number) {
  if (!state.user.netStatus) return 'noInternetConnection'
  if (kind !== AppConstants.cash) return null
  return cashRefundObstacle({ drawer: selectDrawer(state), lacksCounter: selectLacksCounter(state) }, amount)
}
