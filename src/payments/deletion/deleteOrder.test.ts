/*
 * Takes a paid order of 40 through deletion at a counter from the fixture, with the request to the
 * server mocked. The synced change of status arrives either while that request is pending or after
 * it has been answered. Both sequences must give the same result: one refund of 40 to tell staff
 * about and no order left running.
 */
import { expect, test, vi } from 'vitest'
import { isRunningOrder, OrderStatus } from '../../common/orderStatus'
import { openCounter, settled } from '../../database/jobs/counter.fixture'
import { order_billing, order_detail } from '../../database/schema'
import { apisRequest } from '../../net'
import { selectRefundsToTell } from '../../shared/refundsToTell'
import { deleteOrder } from './deleteOrder'

vi.mock('../../net', async (original) => ({ ...(await original<object>()), apisRequest: vi.fn() }))
vi.mock('../../platform/storage')
vi.mock('../../platform/timers')
vi.mock('../../platform/toast')

test.each(['before', 'after'])(
  'a paid order that is deleted here is told when its news come %s the answer',
  async (when) => {
    const { realm, store } = openCounter()
    realm.write((edit) => {
      const ids = { order_id: 'ours', restaurant_id: '12' }
      edit.create(order_detail, { ...ids, order_status: OrderStatus.Preparing })
      edit.create(order_billing, { ...ids, bill_total: 40, paid: 40, balance: 0 })
    })
    await settled()
    const hearOfIt = async () => {
      realm.write((edit) => void (edit.objects(order_detail)[0].order_status = OrderStatus.Deleted))
      await settled()
    }
    // In the 'before' case the news lands while the answer is still awaited, so deleteOrder then
    // maps a list read after the sync had its turn.
    vi.mocked(apisRequest).mockImplementation(async () => {
      if (when === 'before') await hearOfIt()
      return { data: { statusCode: 201, data: { status: 1, message: 'Order deleted successfully' } } } as never
    })
    const shown = () => ({
      told: selectRefundsToTell(store.getState()).map(({ amount }) => amount),
      running: store.getState().realmReducer.orderList.filter(isRunningOrder),
    })

    await deleteOrder(store, store.getState().realmReducer.orderList[0])
    expect(shown()).toEqual({ told: [40], running: [] })
    // The late news must neither add a second 40 nor bring the order back among the running ones.
    if (when === 'after') await hearOfIt()
    expect(shown()).toEqual({ told: [40], running: [] })
  },
)
