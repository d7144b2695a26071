/*
 * Runs the card terminal payments against mocked storage, timers, toasts and network, where each
 * test first queues the replies that the service is to give. The stored list outlives a single
 * test, so the second test starts with what the first has left.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { apisRequest } from '../net'
import { showToast } from '../platform/toast'
import {
  getPaymentInfoObject,
  initiatePineLabPaymentInfoAPI,
  removePaymentObjFromLocalStorage,
} from './cardTerminalPayments'

vi.mock('../platform/storage')
vi.mock('../platform/protectedStore')
vi.mock('../platform/timers')
vi.mock('../platform/toast')
vi.mock('../net', () => ({ apisRequest: vi.fn(), apiClient: { post: async () => ({}) } }))

/**
 * Each call queues one reply for one request, in order; a code other than 201 also turns success
 * off and supplies the message.
 */
const answer = (order_id: string, code = 201) =>
  vi.mocked(apisRequest).mockResolvedValueOnce({
    data: {
      http: { code },
      meta: { success: code === 201, message: code === 201 ? '' : 'The terminal is busy' },
      data: {
        pineLabsResponseCode: 0,
        amount: 50,
        order_id,
        invoice_number: `t-${order_id}`,
        pineLabsPtrId: 7,
        MerchantID: 1,
      },
    },
  } as never)

beforeEach(() => vi.clearAllMocks())

test('payments on the terminal are known to all their orders until they are taken off', async () => {
  expect(await getPaymentInfoObject('1')).toBe(null)
  answer('1')
  answer('3')
  // Both start at once and are saved in the same stored list, so neither may overwrite the other.
  const [merged] = await Promise.all([
    initiatePineLabPaymentInfoAPI({ order_id: '1', merged_order_ids: ['2'], country_code: 'MY' }),
    initiatePineLabPaymentInfoAPI({ order_id: '3' }),
  ])
  expect(merged).toMatchObject({ amount: 50, orderId: '1', transactionId: 't-1', isMergedObj: true, ptrId: 7 })
  expect(merged!.deadlineTime - merged!.startTime).toBe(240)
  expect(await getPaymentInfoObject(2)).toEqual(merged)
  expect(await getPaymentInfoObject('3')).toMatchObject({ transactionId: 't-3' })

  // Order 2 was only merged into the payment of order 1, and removal goes by the payment's own
  // orderId, so nothing goes yet.
  await removePaymentObjFromLocalStorage('2')
  expect(await getPaymentInfoObject('2')).toEqual(merged)
  await removePaymentObjFromLocalStorage(1)
  // Undefined means that a list exists without this order; null, as at the start, that none was
  // ever stored.
  expect(await getPaymentInfoObject('2')).toBe(undefined)
})

test('a refused payment is told and leaves nothing behind', async () => {
  answer('9', 400)
  expect(await initiatePineLabPaymentInfoAPI({ order_id: '9' })).toBe(undefined)
  expect(showToast).toHaveBeenCalledWith('The terminal is busy')
  expect(await getPaymentInfoObject('9')).toBe(undefined)
})
