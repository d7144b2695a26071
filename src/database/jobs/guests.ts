import { coinOf } from '../../billing/roundOff'
import { hasPaid, withGuests } from '../../billing/splits'
import { openBalance } from '../../billing/storedBill'
import { paymentRefusal, refuseIfEnded } from '../../common/orderEnding'
import { mendSplit } from '../mendOrders'
import { order_billing, order_detail, rd } from '../schema'
import type { Job } from './context'

/** Stores how the selected order is split between guests, in place of any earlier split, and what each owes. */
export const updateOrderGuests: Job = ({ realm }, { dashboard }) => {
  const { selectedOrderBill, selectedOrderDetail } = dashboard
  realm.write((edit) => {
    const bill = selectedOrderBill && edit.objectForPrimaryKey(order_billing, selectedOrderBill._id)
    const order = selectedOrderDetail && edit.objectForPrimaryKey(order_detail, selectedOrderDetail._id)
    if (!bill || !order) throw new Error('The order or its bill is gone')
    refuseIfEnded(order, paymentRefusal)
    // Guests who have paid, perhaps at another till in the meantime, keep the dishes and the share that they paid for.
    const paid = bill.guests.filter(hasPaid)
    const payers = order.guests.filter((guest) => paid.some(({ guest_id }) => guest_id === guest.guest_id))
    edit.set(order, 'guests', withGuests(selectedOrderDetail.guests, payers))
    edit.set(bill, 'guests', paid)
    mendSplit(edit, order, bill)
    bill.balance = openBalance(bill, coinOf(edit.objects(rd)[0], order.order_type))
  })
}
