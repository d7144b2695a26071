/*
 * Marks an order as deleted, with the time and the person, instead of removing its record. Checks
 * and change happen in one `writeAsServer` call, on the objects of the same edit.
 */
import { OrderStatus } from '../../src/common/orderStatus'
import { order_billing, order_detail } from '../../src/database/schema'
import { done, refused, type Route } from '../router'
import { writeAsServer } from '../sync'

/** A deleted order stays on record, but leaves every list and report. */
export const routes: Route[] = [
  {
    method: 'POST',
    path: 'api/admin/order/update',
    handle: ({ account, body, pool }) =>
      writeAsServer(pool, account.restaurant_id, (edit) => {
        if (body.order_status !== OrderStatus.Deleted) return refused('Orders can only be deleted here')
        const ofOrder = { order_id: String(body.order_id ?? '') }
        const [order] = edit.objects(order_detail, ofOrder)
        const [bill] = edit.objects(order_billing, ofOrder)
        if (!order) return refused('This order is not known yet. Please try again.')
        // Money has already moved for such an order. A missing bill doesn't stand in the way,
        // since an order may have none yet.
        if (order.is_refunded || bill?.settlements.length) return refused('This order can no longer be deleted')
        // A repeated request still succeeds, but keeps the time and name of the first deletion.
        if (order.order_status !== OrderStatus.Deleted) {
          order.order_status = OrderStatus.Deleted
          order.deleted_at = Math.floor(Date.now() / 1000)
          const user_name = String(body.deleted_by ?? '')
          order.deleted = { user_id: account.user_id, user_type: account.role, user_name }
        }
        return done({ statusCode: 201, data: { status: 1, message: 'Order deleted successfully' } })
      }),
  },
]
