import { order_billing, order_detail } from '../schema'
import type { Job } from './context'

/** Stores how the selected order is split between guests, with what each of them owes. */
export const updateOrderGuests: Job = ({ realm }, { dashboard }) => {
  const { selectedOrderBill, selectedOrderDetail } = dashboard
  realm.write((edit) => {
    const bill = selectedOrderBill && edit.objectForPrimaryKey(order_billing, selectedOrderBill._id)
    const order = selectedOrderDetail && edit.objectForPrimaryKey(order_detail, selectedOrderDetail._id)
    if (!bill || !order) throw new Error('The order or its bill is gone')
    // Whoever has paid at another till since keeps the share that they paid.
    const paid = bill.guests.filter(({ payment_ids }) => payment_ids.length > 0)
    bill.guests = selectedOrderBill.guests.map(
      (guest) => paid.find(({ guest_id }) => guest_id === guest.guest_id) ?? guest,
    )
    order.guests = selectedOrderDetail.guests
  })
}
