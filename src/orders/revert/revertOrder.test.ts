/*
 * Runs revertOrder against a real store with a replaced patch call, and checks the last toast and
 * whether the order is still listed. Each case pairs a server reply with the status that the order
 * has on this device.
 */
import { AxiosError } from 'axios'
import { expect, test, vi } from 'vitest'
import { order_detail } from '../../database/schema'
import { newRecord } from '../../database/schema/records'
import { apiClient } from '../../net'
import { showToast } from '../../platform/toast'
import { ActionCreators, configureStore } from '../../store'
import { revertOrder } from './revertOrder'

vi.mock('../../net', () => ({ apiClient: { patch: vi.fn() } }))
vi.mock('../../platform/toast')
vi.mock('../../platform/reportFailure')
vi.mock('../../platform/storage')
vi.mock('../../platform/protectedStore')

// After a success, an order in status 4 is past and leaves the list, while one in status 3 runs
// already and stays. A refusal or a network error removes nothing.
test.each([
  { reply: { status: 1 }, order_status: 4, toast: 'Order reverted successfully', isListed: false },
  { reply: { status: 1 }, order_status: 3, toast: 'Order reverted successfully', isListed: true },
  { reply: { status: 0, message: 'Too late' }, order_status: 4, toast: 'Too late', isListed: true },
  { reply: new AxiosError('Network Error'), order_status: 4, toast: 'Something went wrong', isListed: true },
])('$toast with the order in status $order_status', async ({ reply, order_status, toast, isListed }) => {
  const store = configureStore()
  // Without this, revertOrder would stop at its connection check and never reach the patch call.
  store.dispatch(ActionCreators.checkInternet(true))
  store.dispatch(ActionCreators.setOrderList([newRecord(order_detail, { order_id: 'a', order_status })]))
  // An Error among the cases becomes a rejected request; the others become the body of a reply.
  vi.mocked(apiClient.patch).mockImplementation(async () =>
    reply instanceof Error ? Promise.reject(reply) : { data: reply },
  )
  await revertOrder(store, 'a')
  expect(showToast).toHaveBeenLastCalledWith(toast)
  expect(store.getState().realmReducer.orderList.length > 0).toBe(isListed)
})
