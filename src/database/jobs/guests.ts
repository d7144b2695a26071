import { order_billing, order_detail } from '../schema'
import type { Job } from './context'

/** Stores how the selected order is split between guests, with what each of them owes. */
export const updateOrderGuests: Job = ({ realm }, { dashboard }) => {
  const { selectedOrderBill, selectedOrderDetail } = dashboard
  realm.write((edit) => {
    const bill = selectedOrderBill && edit.objectForPrimaryKey(order_billing, selectedOrderBill._id)
    const order = selectedOrderDetail && edit.objectForPrimaryKey(order_detail, selectedOrderDetail._id)
    if (!bill || !order) throw new Error('The order or its bill is gone')
    bill.guests = selectedOrderBill.guests
    order.guests = selectedOrderDetail.guests
  })
}
